#include "windows/clans/UIDonateOrbs.h"

#include "core/texts/VeltrinLocalization.h"
#include "core/trade/OrbManager.h"
#include "engine/ui/surface.h"
#include "rules/clans/ClanChat.h"
#include "rules/clans/ClanHelper.h"
#include "windows/common/popups/ErrorMessageManager.h"

DESCRIBE(ClanChatOrbsTemplate) {
  type.Base<Component>();
  FIELDS(orbImage, value);
}
DESCRIBE(UIDonateOrbs) {
  type.Base<QevWindow>();
  FIELDS(orbsTemplate, donationTemplate, wanted, orbsDonatedText, whatHeGets, donateButton);
}

void ClanChatOrbsTemplate::OnCreate() {
  Get<VeltrinButton>()->OnClickEvent.Add(this, [this](Object&) {
    static constexpr const char* WHY[] = {"", "ERROR_ORB_NOT_ENOUGH", "REACH_MAX_DONATIONS",
                                          "NO_ORBS_DONATED_TO_REMOVE"};
    if (refusal_ != Refusal::NONE)
      ErrorMessageManager::Tell({WHY[int(refusal_)]});
    else if (onTap)
      onTap(size_);
  });
}

void ClanChatOrbsTemplate::Initialize(OrbColor color, OrbSize size, int quantity, Refusal refusal) {
  size_ = size;
  refusal_ = refusal;
  orbImage->icon = OrbManager::GetSprite(color, size);
  orbImage->grey = refusal == Refusal::NONE ? 0 : 1;
  value->text = "x" + std::to_string(quantity);
  Get<SurfaceButton>()->look = refusal == Refusal::NONE ? SurfaceLook::Card : SurfaceLook::Locked;
}

void UIDonateOrbs::OnCreate() {
  QevWindow::OnCreate();
  donateButton->OnClickEvent.Add(this, &UIDonateOrbs::OnDonateButtonClicked);
  ClanChat::OnHistory.Add(this, &UIDonateOrbs::HearWhatOthersGave);
}

void UIDonateOrbs::HearWhatOthersGave() {
  if (!IsOpened()) return;
  if (const OrbRequest* request = ClanChat::FindOrbRequest(request_.messageId)) {
    request_ = *request;
    return Refresh();
  }
  Close(true);
  ErrorMessageManager::Tell({"CLAN_ORBS_NOT_WANTED"});
}

void UIDonateOrbs::Open(const OrbRequest& request) {
  isOpening = true;
  QevWindow::Open();
  isOpening = false;
  request_ = request;
  chosen_ = {};
  wanted->icon = OrbManager::GetSprite(request.orbColor, OrbSize::BIG);
  Get<Panel>()->title = Words::Name(Words::Key("CLAN_ORBS_FOR", {request.playerName}));
  Refresh();
}

int UIDonateOrbs::CurrentDonation() const {
  int sum = 0;
  for (int i = 0; i < SIZES; ++i) sum += chosen_[size_t(i)] * ClanHelper::WeightOf(OrbSize(i));
  return sum;
}

void UIDonateOrbs::Refresh() {
  using Refusal = ClanChatOrbsTemplate::Refusal;
  int most = ClanHelper::GetMaxDonation(request_), now = CurrentDonation();
  orbsTemplate.Resize(SIZES);
  donationTemplate.Resize(SIZES);
  for (int i = 0; i < SIZES; ++i) {
    OrbSize size = OrbSize(i);
    int chosen = chosen_[size_t(i)], left = OrbManager::GetOrbQuantity(request_.orbColor, size) - chosen;
    Refusal refusal = left < 1                                  ? Refusal::TOO_FEW
                      : now + ClanHelper::WeightOf(size) > most ? Refusal::LIMIT
                                                                : Refusal::NONE;
    orbsTemplate[i].Initialize(request_.orbColor, size, left, refusal);
    orbsTemplate[i].onTap = [this](OrbSize s) { Move(s, 1); };
    donationTemplate[i].Initialize(request_.orbColor, size, chosen,
                                   chosen > 0 ? Refusal::NONE : Refusal::NOTHING_THERE);
    donationTemplate[i].onTap = [this](OrbSize s) { Move(s, -1); };
  }
  orbsDonatedText->text = Words::Key("CLAN_ORBS_CHOSEN", {std::to_string(now), std::to_string(most)});
  whatHeGets->text =
      Words::Key("CLAN_ORBS_GETS",
                 {request_.playerName, std::to_string(request_.totalDonated + ClanHelper::GetOnTheWay(request_) + now),
                  std::to_string(request_.totalRequested)});
  donateButton->SetInteractable(now > 0 && now <= most);
}

void UIDonateOrbs::Move(OrbSize size, int by) {
  chosen_[size_t(size)] += by;
  Refresh();
}

void UIDonateOrbs::OnDonateButtonClicked(Object&) {
  std::vector<OrbCollection> orbs;
  for (int i = 0; i < SIZES; ++i)
    if (chosen_[size_t(i)] > 0) orbs.push_back({request_.orbColor, OrbSize(i), chosen_[size_t(i)]});
  bool isSent = ClanHelper::DonateOrbs(request_, orbs, [](bool, const std::string& later) {
    if (!later.empty()) ErrorMessageManager::Instance().ShowSuccess(VeltrinLocalization::Get(later));
    ClanChat::GetClanChat();
  });
  if (isSent) Close(true);
}

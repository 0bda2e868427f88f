/*
 * Lets the player gather orbs for a request and sends them together. chosen_ holds a count for
 * each kind, and tray_ points at those above zero. A tap goes through Move, which changes the
 * count and calls Refresh to rebuild both rows, the sums and the button from these two lists. News
 * from the chat replaces the request but leaves the choice alone, and closes the window if the
 * request is gone.
 */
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
  FIELDS(orbsTemplate, donationTemplate, orbsDonatedText, whatHeGets, donateButton);
}

void ClanChatOrbsTemplate::OnCreate() {
  Get<VeltrinButton>()->OnClickEvent.Add(this, [this](Object&) {
    // Indexed by the value of Refusal, so it must keep the order of that enum. The first is not
    // read, as NONE is handled apart.
    static constexpr const char* WHY[] = {"", "ERROR_ORB_NOT_ENOUGH", "REACH_MAX_DONATIONS",
                                          "NO_ORBS_DONATED_TO_REMOVE"};
    if (refusal_ != Refusal::NONE)
      ErrorMessageManager::Tell({WHY[int(refusal_)]});
    else if (onTap)
      onTap();
  });
}

void ClanChatOrbsTemplate::Initialize(const OrbCollection& orbs, Refusal refusal) {
  refusal_ = refusal;
  bool isEmpty = orbs.orbSize == OrbSize::NONE;
  orbImage->object->SetActive(!isEmpty);
  value->object->SetActive(!isEmpty);
  orbImage->icon = isEmpty ? "" : OrbManager::GetSprite(orbs.orbColor, orbs.orbSize);
  orbImage->grey = refusal == Refusal::NONE ? 0 : 0.7f;
  value->text = "x" + std::to_string(orbs.quantity);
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
  // Somebody filled the request or it was withdrawn, so there is nothing left to give to.
  Close(true);
  ErrorMessageManager::Tell({"CLAN_ORBS_NOT_WANTED"});
}

void UIDonateOrbs::Open(const OrbRequest& request) {
  QevWindow::Open();
  request_ = request;
  // tray_ points into chosen_, so both are emptied together. chosen_ gets all its twelve kinds
  // here, before a pointer to one is taken; growing it later would leave the tray and the taps
  // pointing at freed memory.
  chosen_.clear();
  tray_.clear();
  for (OrbColor color : {OrbColor::GREEN, OrbColor::ORANGE, OrbColor::BLUE, OrbColor::PINK})
    for (OrbSize size : {OrbSize::SMALL, OrbSize::MEDIUM, OrbSize::BIG}) chosen_.push_back({color, size, 0});
  Get<Panel>()->title = Words::Name(Words::Key("CLAN_ORBS_FOR", {request.playerName}));
  Refresh();
}

int UIDonateOrbs::CurrentDonation() const {
  int sum = 0;
  for (const OrbCollection& kind : chosen_) sum += kind.Weight();
  return sum;
}

void UIDonateOrbs::Refresh() {
  using Refusal = ClanChatOrbsTemplate::Refusal;
  int most = ClanHelper::GetMaxDonations(request_), now = ClanHelper::GetDonatedSoFar(request_) + CurrentDonation();
  orbsTemplate.Resize(int(chosen_.size()));
  donationTemplate.Resize(PLACES);
  for (int i = 0; i < int(chosen_.size()); ++i) {
    OrbCollection& kind = chosen_[size_t(i)];
    OrbCollection one{kind.orbColor, kind.orbSize, 1}, left = one;
    // Having 5 and 2 in the tray, he sees x3. The stock itself is not touched.
    left.quantity = OrbManager::GetOrbQuantity(kind.GetKey()) - kind.quantity;
    // The limit is looked at before the stock. With 9 of 10 given, an orb that weighs 2 is refused
    // as LIMIT even if he has none of it.
    orbsTemplate[i].Initialize(left, now + one.Weight() > most ? Refusal::LIMIT
                                     : left.quantity < 1       ? Refusal::TOO_FEW
                                                               : Refusal::NONE);
    orbsTemplate[i].onTap = [this, &kind] { Move(kind, 1); };
  }
  for (int place = 0; place < PLACES; ++place) {
    OrbCollection* kind = place < int(tray_.size()) ? tray_[size_t(place)] : nullptr;
    // NOTHING_THERE also guards the tap below: an empty place has a null kind, and a refused tap
    // never reaches onTap.
    donationTemplate[place].Initialize(kind ? *kind : OrbCollection(), kind ? Refusal::NONE : Refusal::NOTHING_THERE);
    donationTemplate[place].onTap = [this, kind] { Move(*kind, -1); };
  }
  orbsDonatedText->text = std::to_string(now) + "/" + std::to_string(most);
  // With 4 given, 2 on the way and 3 in the tray the sum is 9; if 8 were asked for, 8 is shown.
  int gets = request_.totalDonated + ClanHelper::GetOnTheWay(request_) + CurrentDonation();
  whatHeGets->text =
      Words::Key("CLAN_ORBS_GETS", {request_.playerName, std::to_string(std::min(gets, request_.totalRequested)),
                                    std::to_string(request_.totalRequested)});
  // Refresh takes nothing out of the tray, so when a renewed request allows less, the button rests
  // until he takes orbs back.
  donateButton->SetInteractable(now <= most);
}

void UIDonateOrbs::Move(OrbCollection& kind, int by) {
  // A kind enters the tray with its first orb and leaves with its last. Two taps on one kind make
  // one entry with a count of 2, in the place of the first tap.
  if (kind.quantity == 0) tray_.push_back(&kind);
  kind.quantity += by;
  if (kind.quantity == 0) std::erase(tray_, &kind);
  Refresh();
}

void UIDonateOrbs::OnDonateButtonClicked(Object&) {
  std::vector<OrbCollection> orbs;
  std::ranges::copy_if(chosen_, std::back_inserter(orbs), [](auto& kind) { return kind.quantity > 0; });
  // The callback holds nothing of this window, so it can come after the window has closed. If
  // nothing was sent, the window stays open with the choice intact.
  bool isSent = ClanHelper::DonateOrbs(request_, orbs, [](bool, const std::string& later) {
    if (!later.empty()) ErrorMessageManager::Instance().ShowSuccess(VeltrinLocalization::Get(later));
    ClanChat::GetClanChat();
  });
  if (isSent) Close(true);
}

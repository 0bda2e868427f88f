#include "windows/clans/UIClanChat.h"

#include "core/sound/SoundManager.h"
#include "core/texts/VeltrinLocalization.h"
#include "core/trade/OrbManager.h"
#include "data/player/CurrentGame.h"
#include "data/social/OnlineMessageClanAction.h"
#include "data/tasks/Task.h"
#include "engine/base/figures.h"
#include "engine/files/json.h"
#include "engine/input/input.h"
#include "engine/ui/canvas.h"
#include "engine/ui/motion.h"
#include "engine/ui/ui.h"
#include "rules/clan_wars/ClanWarsManager.h"
#include "rules/clans/ClanController.h"
#include "rules/clans/ClanHelper.h"
#include "rules/clans/server/ChatRequests.h"
#include "windows/clan_wars/ClanWarsInfoWindow.h"
#include "windows/clan_wars/ClanWarsMap.h"
#include "windows/clans/ClanWindow.h"
#include "windows/clans/UIClan.h"
#include "windows/clans/UIDonateOrbs.h"
#include "windows/common/AwaitedAnswer.h"
#include "windows/common/account/SyncWindow.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/messages/OnlineMessagesWindow.h"
#include "windows/rivals/PlayerOptionsTooltip.h"

DESCRIBE(UIClanChatTemplate) {
  type.Base<UIScrollerItem>();
  FIELDS(note, others, own, orbRequest, joinRequest, role, orb, playerName, timer, message, ownMessage, asks);
  FIELDS(userMessage, applicantName, power, fame, progressBar, donateButton, rejectButton, acceptButton, answers);
  FIELDS(clanWarStarted, enemyBanner, bodyText, actionButton, socialIcon, ownSocialIcon);
}
DESCRIBE(UIClanChat) {
  type.Base<Component>();
  FIELDS(messagesTab, requestsTab, requestsBadge, scrollRect, empty, writing, chatInput, sendButton, closeButton);
  FIELDS(upButton, downButton, sendIcon, phrasesBox, phrases, preview);
}
DESCRIBE(ChatMessage) {
  type.Base<Component>();
  FIELDS(socialIcon, messageLocalization, accept, reject);
}
DESCRIBE(UIClanChatButton) { type.Base<Component>(); }

namespace {
constexpr int OVER_THE_HUD = 50;  // and under all windows
constexpr float ASKS_EVERY = 3;   // seconds, while it is open

constexpr std::string_view PHRASES = "CLAN_SAY_";

// What the player can say with one touch.
struct ClanMessageData {
  std::string messageKey, messageIcon;
  static const std::vector<ClanMessageData>& All() {
    static const auto all = Assets::LoadTable<ClanMessageData>("Balance/ClanReadyLines");
    return all;
  }
  static std::string IconOf(const std::string& key) {
    auto found = std::ranges::find(All(), key, &ClanMessageData::messageKey);
    return found == All().end() ? "" : found->messageIcon;
  }
  DESCRIBED(ClanMessageData)
};
DESCRIBE(ClanMessageData) { FIELDS(messageKey, messageIcon); }

// Mates speak in keys, so that everybody reads them in his own language.
std::string InOwnLanguage(const std::string& text) {
  return text.starts_with(PHRASES) ? VeltrinLocalization::Get(text) : text;
}

bool IsOthers(const OrbRequest& request) { return request.playerId != CurrentGame::UserId(); }

// The request's id, and how many were asked for; older lines have only the id.
std::pair<std::string, std::string> ReadRequestLine(const std::string& line) {
  size_t end = std::min(line.find('#'), line.size());
  return {line.substr(0, end), line.substr(std::min(end + 1, line.size()))};
}

struct Asker {
  std::string id, name;
};
// None when his request is over and its line is no longer among those that were heard.
std::optional<Asker> AskerOf(const std::string& request) {
  if (const OrbRequest* open = ClanChat::FindOrbRequest(request)) return Asker{open->playerId, open->playerName};
  for (const ClanMessage& line : ClanChat::GetMessages())
    if (line.messageType == ClanMessageType::OrbRequest && line.messageRaw.starts_with(request))
      return Asker{line.playerId, line.playerName};
  return std::nullopt;
}

std::string DonationText(const ClanMessage& message) {
  auto* gift = std::get_if<std::pair<std::string, std::string>>(&message.extraData);
  if (!gift) return "";
  auto asker = AskerOf(gift->first);
  if (!asker) return VeltrinLocalization::Get("CLAN_CHAT_GAVE_TEXT", {message.playerName, gift->second});
  if (asker->id == CurrentGame::UserId())
    return ClanMessage::DonationAsSimpleText(message.playerName, std::atoi(gift->second.c_str())).message;
  return VeltrinLocalization::Get("CLAN_CHAT_GIVEN_TEXT", {message.playerName, gift->second, asker->name});
}

// The war that a line has announced, as long as it lasts.
bool IsOfThisWar(const ClanMessage& message) {
  const ClanWarsManager* wars = ClanWarsManager::Instance;
  if (message.messageSubType != ClanMessageSubType::ClanWarStarted || !wars || !wars->IsAtWar() || !wars->EnemyTeam())
    return false;
  return (CurrentGame::ServerTime() - message.time).TotalHours() <=
         double(ClanWarsRemoteProperties::Get().clanWarDurationInHours);
}

std::optional<ClanChatEntry> EntryOf(const ClanMessage& message) {
  using enum ClanMessageType;
  ClanChatEntry entry{.text = message.message, .time = message.time};
  switch (message.messageType) {
    case Default: {
      bool isOwn = message.playerId == CurrentGame::UserId();
      entry.kind = isOwn ? ClanChatEntry::OWN : ClanChatEntry::OTHERS;
      entry.name = message.playerName;
      entry.text = InOwnLanguage(message.message);
      entry.icon = ClanMessageData::IconOf(message.message);
      const ClanMember* member = Clan::HasClan() ? Clan::Current()->FindMember(message.playerId) : nullptr;
      if (member) entry.role = member->role;
      return entry;
    }
    case OrbRequest: {
      auto [id, amount] = ReadRequestLine(message.messageRaw);
      if (const ::OrbRequest* request = ClanChat::FindOrbRequest(id)) {
        entry.kind = ClanChatEntry::ORBS;
        entry.request = *request;
      } else {
        entry.text = amount.empty()
                         ? VeltrinLocalization::Get("CLAN_CHAT_ASKED_TEXT", {message.playerName})
                         : VeltrinLocalization::Get("CLAN_CHAT_REQUESTED_TEXT", {message.playerName, amount});
      }
      return entry;
    }
    case OrbsDonated:
      entry.text = DonationText(message);
      return entry;
    case System:
      if (IsOfThisWar(message)) {
        entry.kind = ClanChatEntry::WAR;
        entry.enemyBanner = ClanWarsManager::Instance->EnemyTeam()->bannerBase64;
      }
      return entry;
    default:
      return std::nullopt;
  }
}
}  // namespace

std::vector<ClanChatEntry> ClanChatEntry::OfTalk() {
  std::vector<ClanChatEntry> entries;
  std::string speaker;
  DateTime day;
  for (const ClanMessage& message : ClanChat::GetMessages())
    if (auto entry = EntryOf(message)) {
      DateTime before = std::exchange(day, entry->time.ToLocal().Date());
      bool goesOn = entry->kind == OTHERS && message.playerId == speaker && before == day;
      speaker = entry->kind == OTHERS ? message.playerId : "";
      if (goesOn) entry->name.clear();
      entries.push_back(std::move(*entry));
    }
  return entries;
}

std::vector<ClanChatEntry> ClanChatEntry::OfRequests() {
  std::vector<ClanChatEntry> entries;
  for (const ClanMember& member : ClanChat::GetJoinRequests())
    entries.push_back({.kind = APPLICANT, .applicant = member});
  for (const OrbRequest& request : ClanChat::GetOrbRequests()) entries.push_back({.kind = ORBS, .request = request});
  return entries;
}

void UIClanChatTemplate::OnCreate() {
  donateButton->OnClickEvent.Add(this, [this](Object&) { QevWindow::Of<UIDonateOrbs>().Open(entry_.request); });
  acceptButton->OnClickEvent.Add(this, [this](Object&) { Answer(true); });
  rejectButton->OnClickEvent.Add(this, [this](Object&) { Answer(false); });
  actionButton->OnClickEvent.Add(this, [](Object&) { ClanWarsInfoWindow::GoToMap(); });
}

void UIClanChatTemplate::Answer(bool accept) {
  ClanChat::AnswerJoinRequest(entry_.applicant, accept, AwaitedAnswer::To(*answers->object));
}

void UIClanChatTemplate::OnIndexChanged(int index) {
  const ClanChatEntry* entry = UIClanChat::Of().GetEntry(index);
  std::string applicant = entry_.applicant.playFabPlayerId;
  entry_ = entry ? *entry : ClanChatEntry{};
  auto* awaited = answers->object->GetInChildren<AwaitedAnswer>();
  if (awaited && entry_.applicant.playFabPlayerId != applicant) awaited->End();  // it was about somebody else
  using Kind = ClanChatEntry::Kind;
  note->object->SetActive(entry_.kind == Kind::NOTE);
  others->object->SetActive(entry_.kind == Kind::OTHERS);
  own->object->SetActive(entry_.kind == Kind::OWN);
  orbRequest->object->SetActive(entry_.kind == Kind::ORBS);
  joinRequest->object->SetActive(entry_.kind == Kind::APPLICANT);
  clanWarStarted->object->SetActive(entry_.kind == Kind::WAR);
  bodyText->text = entry_.text;
  enemyBanner->RefreshContent(entry_.enemyBanner);
  actionButton->object->SetActive(!ClanWarsMap::Instance);  // it leads there
  note->text = entry_.text;
  message->text = entry_.text;
  ownMessage->text = entry_.text;
  for (Image* icon : {socialIcon.Get(), ownSocialIcon.Get()}) {
    icon->icon = entry_.icon;
    icon->object->SetActive(!entry_.icon.empty());
  }
  playerName->text = entry_.name;
  playerName->Parent()->object->SetActive(!entry_.name.empty());
  double ago = std::max(0.0, (CurrentGame::ServerTime() - entry_.time).TotalSeconds());
  timer->text = Words::Key("DATE_AGO", {Veltrin::TaskManaging::Task::GetFormatedDate(float(ago))});
  timer->align = entry_.kind == Kind::OTHERS ? Align::Start : entry_.kind == Kind::OWN ? Align::End : Align::Middle;
  timer->object->SetActive(entry_.time.IsSet());  // what waits for him has none
  role->icon = UIClan::GetRole(entry_.role).icon;
  role->object->SetActive(!role->icon.empty());
  if (entry_.kind == Kind::ORBS) ShowOrbs(entry_.request);
  if (entry_.kind == Kind::APPLICANT) ShowApplicant(entry_.applicant);
  UIScrollerItem::OnIndexChanged(index);
}

void UIClanChatTemplate::ShowOrbs(const OrbRequest& request) {
  bool isOwn = !IsOthers(request);
  orb->icon = OrbManager::GetSprite(request.orbColor, OrbSize::BIG);
  asks->text = isOwn ? Words::Key("CLAN_CHAT_YOU_ASK") : Words::Key("CLAN_CHAT_ASKS", {request.playerName});
  userMessage->text =
      request.customMessage.empty() ? Words::Key("CLAN_REQUEST_ORBS_DEFAULT_MESSAGE") : Words(request.customMessage);
  int given = request.totalDonated + ClanHelper::GetOnTheWay(request);
  progressBar->value = float(given) / float(std::max(1, request.totalRequested));
  progressBar->text = std::to_string(given) + " / " + std::to_string(request.totalRequested);
  progressBar->Jump();
  donateButton->object->SetActive(!isOwn);
}

void UIClanChatTemplate::ShowApplicant(const ClanMember& member) {
  applicantName->text = member.name;
  power->text = Grouped(member.power);
  fame->text = Grouped(member.fame);
}

UIClanChat& UIClanChat::Of() {
  static Ref<UIClanChat> chat;
  if (chat) return *chat;
  static Ref<Canvas> canvas;
  if (!canvas) canvas = Canvas::Make("ClanChat", OVER_THE_HUD);
  chat =
      World::Get().Instantiate(*Assets::Template("layouts/UIClanChat"), canvas->object).GetInChildren<UIClanChat>(true);
  return *chat;
}

void UIClanChat::OnCreate() {
  object->SetActive(false);
  messagesTab->onPress.Add(this, [this](Pressable&) { SetTab(false); });
  requestsTab->onPress.Add(this, [this](Pressable&) { SetTab(true); });
  sendButton->OnClickEvent.Add(this, [this](Object&) { SendButton_OnClickEvent(); });
  closeButton->OnClickEvent.Add(this, [this](Object&) { Close(); });
  chatInput->onEnd.Add(this, [this](const std::string& text) {
    if (!text.empty()) Send(text);
  });
  upButton->OnClickEvent.Add(
      this, [this](Object&) { scrollRect->AutoScroll(float(FindRequest(scrollRect->MinIndexDrawn() - 1, -1))); });
  downButton->OnClickEvent.Add(
      this, [this](Object&) { scrollRect->AutoScroll(float(FindRequest(scrollRect->MaxIndexDrawn() + 1, 1))); });
  preview->OnSend.Add(this, &UIClanChat::Send);
  preview->OnClean.Add(this, [this] { Preview(""); });
  cameraStays_ = World::Get().Create("CameraStays", object);
  cameraStays_->SetActive(false);
  cameraStays_->Add<BlockInputHelperForWindows>();
  ClanChat::OnHistory.Add(this, [this] {
    if (IsOpen()) Rebuild();
  });
  Clan::OnChanged.Add(this, [this] {
    if (!Clan::HasClan()) Close();
  });
  QevWindow::OnWindowsOpen.Add(this, [this] {
    // A gift comes beside the talk, and what is only waited for goes by itself.
    QevWindow* window = QevWindow::LastToOpen;
    if (!dynamic_cast<UIDonateOrbs*>(window) && !dynamic_cast<SyncWindow*>(window)) Close();
  });
}

void UIClanChat::OnEnable() {
  Every(ASKS_EVERY, [this] { RefreshChat(); });
}

// The city goes on beside it, but not below the finger that scrolls the talk.
void UIClanChat::OnFrame() {
  const Input& input = Input::Get();
  bool isOver = Get<Rect>()->OnCanvas().Contains(Ui::Get().ToCanvas(input.Position()));
  if (input.WasPressed(GetClock())) isPressed_ = isOver;
  cameraStays_->SetActive(input.IsHeld(GetClock()) ? isPressed_ : isOver && input.HasMouse());
  ShowArrows();
  sendIcon->icon = chatInput->Get().empty() ? "chat" : "arrow";
}

int UIClanChat::FindRequest(int from, int step) const {
  for (int i = from; const ClanChatEntry* entry = GetEntry(i); i += step)
    if (entry->kind == ClanChatEntry::APPLICANT || (entry->kind == ClanChatEntry::ORBS && IsOthers(entry->request)))
      return i;
  return -1;
}

void UIClanChat::ShowArrows() {
  upButton->object->SetActive(FindRequest(scrollRect->MinIndexDrawn() - 1, -1) >= 0);
  downButton->object->SetActive(FindRequest(scrollRect->MaxIndexDrawn() + 1, 1) >= 0);
}

void UIClanChat::Open() {
  if (!Clan::HasClan()) return;
  Get<Panel>()->title = Words::Name(Clan::Current()->teamName);
  Motion::Open(*Get<Rect>());
  object->SetActive(true);
  SetTab(false);
}
void UIClanChat::Close() {
  if (!IsOpen()) return;
  ClanChat::UpdateChatLastSeenDate();
  object->SetActive(false);
}

void UIClanChat::RefreshChat() {
  ClanChat::GetClanChat();
  ClanChat::UpdateChatLastSeenDate();
}

void UIClanChat::SetTab(bool requests) {
  isRequests_ = requests;
  (requests ? requestsTab : messagesTab)->Choose();
  Preview("");
  Rebuild();
  SnapToBottom();
}

// The rows are measured first; until then nothing is seen of them.
void UIClanChat::SnapToBottom() {
  constexpr float MEASURED = 0.05f;
  scrollRect->alpha = 0;
  After(MEASURED, [this] {
    scrollRect->alpha = 1;
    scrollRect->Snap(float(scrollRect->ItemCount() - 1));
  });
}

const ClanChatEntry* UIClanChat::GetEntry(int index) const {
  return index >= 0 && index < int(scrollerMessages.size()) ? &scrollerMessages[size_t(index)] : nullptr;
}

void UIClanChat::Rebuild() {
  constexpr int NEAR_THE_END = 3;  // whoever reads what was said before is left in peace
  bool follows = scrollRect->MaxIndexDrawn() >= scrollRect->ItemCount() - NEAR_THE_END;
  size_t before = scrollerMessages.size();
  scrollerMessages = isRequests_ ? ClanChatEntry::OfRequests() : ClanChatEntry::OfTalk();
  scrollRect->SetItemCount(int(scrollerMessages.size()));
  scrollRect->RefreshContent();
  if (follows && scrollerMessages.size() > before) scrollRect->AutoScroll(float(scrollerMessages.size()));
  const auto& requests = ClanChat::GetOrbRequests();
  int waiting = int(ClanChat::GetJoinRequests().size() + std::count_if(requests.begin(), requests.end(), IsOthers));
  requestsBadge->text = waiting > 0 ? std::to_string(waiting) : "";
  empty->text = Words::Key(isRequests_ ? "CLAN_CHAT_NO_REQUESTS" : "CLAN_CHAT_NO_LINES");
  empty->object->SetActive(scrollerMessages.empty());
}

// With nothing written it offers what is said most. The press that has ended the writing is no second one.
void UIClanChat::SendButton_OnClickEvent() {
  constexpr double ONE_PRESS = 0.6;
  std::string text = chatInput->Get();
  if (!text.empty()) return Send(text);
  if (World::Get().screen.time - sent_ > ONE_PRESS) ShowPhrases(!phrasesBox->IsActiveSelf());
}

void UIClanChat::Send(const std::string& text) {
  sent_ = World::Get().screen.time;
  chatInput->SetQuietly("");
  Ref<AwaitedAnswer> awaited = AwaitedAnswer::LieOver(*sendButton->object);
  ClanChat::SendClanChat(text, {this, [this, text, awaited](bool works, const std::string& why) {
                                  if (awaited) awaited->End();
                                  bool isWritten = !text.starts_with(PHRASES);
                                  if (!works && isWritten && chatInput->Get().empty()) chatInput->SetQuietly(text);
                                  ErrorMessageManager::ShowRefusal(works, why);
                                }});
}

void UIClanChat::ShowPhrases(bool on) {
  phrasesBox->SetActive(on);
  if (!on) return;
  phrases.Show(ClanMessageData::All(), [this](Button& button, const ClanMessageData& line) {
    button.icon = line.messageIcon;
    button.label = Words::Key(line.messageKey);
    auto& press = button.Get<VeltrinButton>()->OnClickEvent;
    press.Clear();
    press.Add(this, [this, key = line.messageKey](Object&) { Preview(key); });
  });
}

void UIClanChat::Preview(const std::string& phrase) {
  ShowPhrases(false);
  preview->object->SetActive(!phrase.empty());
  writing->object->SetActive(phrase.empty() && !isRequests_);
  if (!phrase.empty()) preview->Initialize(phrase);
}

void ChatMessage::OnCreate() {
  accept->OnClickEvent.Add(this, [this](Object&) {
    OnSend.Raise(messageKey);
    CleanMessage();
  });
  reject->OnClickEvent.Add(this, [this](Object&) { CleanMessage(); });
}
void ChatMessage::Initialize(const std::string& key) {
  messageKey = key;
  messageLocalization->text = Words::Key(key);
  socialIcon->icon = ClanMessageData::IconOf(key);
}
void ChatMessage::CleanMessage() {
  messageKey.clear();
  OnClean.Raise();
}

void UIClanChatButton::OnCreate() {
  Get<VeltrinButton>()->OnClickEvent.Add(this, [](Object&) { UIClanChat::Of().Open(); });
  Clan::OnChanged.Add(this, &UIClanChatButton::Refresh);
  ClanChat::OnHistory.Add(this, &UIClanChatButton::Refresh);
  Clan::OnChanged.Add(this, &UIClanChatButton::TellOfOrbs);
  ClanHelper::OnOrbsReceived.Add(this, [this](const OrbDonation&) { TellOfOrbs(); });
  ClanHelper::OnOrbsBack.Add(this, &UIClanChatButton::TellOfOrbs);
  PlayerOptionsTooltip::WantsClan.Add(this, &UIClanChatButton::ShowClanOf);
  Clan::OnChanged.Add(this, &UIClanChatButton::TellDecisions);
  OnlineMessagesController::OnMessageArrived.Add(this, &UIClanChatButton::TellDecision);
  if (Clan::HasClan()) Refresh();  // a hidden one has no start
}

// Those that came during a fight, where nobody tells of them.
void UIClanChatButton::TellDecisions() {
  std::vector<OnlineMessage>& untold = ClanController::untold;
  for (const OnlineMessage& letter : std::exchange(untold, {})) TellDecision(letter);
}

// What stands open changes with it.
void UIClanChatButton::TellDecision(const OnlineMessage& letter) {
  std::erase_if(ClanController::untold, [&](const OnlineMessage& other) { return other.id == letter.id; });
  std::string words = OnlineMessagesAndSocialWindow::ClanActionText(letter);
  OnlineMessageClanAction decision;
  if (words.empty() || !FromJson(letter.body, decision)) return;
  bool isSad = decision.actionType == ClanActionType::KICK || decision.actionType == ClanActionType::DEMOTE;
  auto& told = ErrorMessageManager::Instance();
  isSad ? told.ShowError(words) : told.ShowSuccess(words);
}

// One word for all that came, also while no scene was there to tell it, or nobody knew of his clan yet.
void UIClanChatButton::TellOfOrbs() {
  if (bool& areBack = ClanHelper::areUntoldBack; std::exchange(areBack, false))
    ErrorMessageManager::Tell({"CLAN_ORBS_NOT_WANTED"});
  int& untold = ClanHelper::untold;
  if (untold < 1 || !Clan::HasClan()) return;
  ErrorMessageManager::Instance().ShowSuccess(
      ClanMessage::DonationAsSimpleText(Clan::Current()->teamName, std::exchange(untold, 0)).message);
}

void UIClanChatButton::ShowClanOf(const std::string& playerId, Object& pressed) {
  Clan::FindClanOf(playerId, AwaitedAnswer::To(pressed, [](bool works, const std::vector<ClanInfoData>& clans) {
                     if (!clans.empty()) return QevWindow::Of<ClanWindow>().MyClanStateAsVisitor(clans[0]);
                     ErrorMessageManager::Tell({works ? "CLAN_PLAYER_HAS_NONE" : "GENERAL_CONNECTION_ERROR"});
                   }));
}

void UIClanChatButton::Invite(const std::string& playerId, Object& pressed) {
  Clan::InviteUser(playerId, AwaitedAnswer::To(pressed, [] {
                     ErrorMessageManager::Instance().ShowSuccess(VeltrinLocalization::Get("CLAN_PLAYER_INVITED"));
                   }));
}

void UIClanChatButton::Refresh() {
  constexpr int MOST_TOLD = 9;
  PlayerOptionsTooltip::WantsToInvite.RemoveAll(this);
  if (Clan::IsOfficer()) PlayerOptionsTooltip::WantsToInvite.Add(this, &UIClanChatButton::Invite);
  object->SetActive(Clan::HasClan());
  int unseen = ClanChat::GetUnseenCount();
  if (unseen > told_.value_or(unseen)) SoundManager::PlayUI("message");
  told_ = unseen;
  if (auto* badge = object->GetInChildren<Badge>(true))
    badge->text = unseen < 1 ? "" : unseen > MOST_TOLD ? "9+" : std::to_string(unseen);
}

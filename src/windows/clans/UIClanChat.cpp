/*
 * Runs the clan's chat panel: the talk, the requests and the writing of new lines. While the panel
 * is open a timer asks the server, and the history event then rebuilds one list of entries for the
 * chosen tab. The scroller's rows fetch their entry from that list by index, so the list has to be
 * set before the rows are refreshed. Typed lines go out through Send, ready phrases through the
 * preview, which sends for itself and reports back when it is done. Losing the clan or the
 * connection closes the panel, as do most windows that open.
 */
#include "windows/clans/UIClanChat.h"

#include "core/InternetConnectionChecker.h"
#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "data/tasks/Task.h"
#include "engine/base/figures.h"
#include "engine/input/input.h"
#include "engine/ui/canvas.h"
#include "engine/ui/motion.h"
#include "engine/ui/ui.h"
#include "rules/city/CityManager.h"
#include "rules/clans/ClanHelper.h"
#include "windows/clan_wars/ClanWarsInfoWindow.h"
#include "windows/clans/UIClan.h"
#include "windows/clans/UIDonateOrbs.h"
#include "windows/common/AwaitedAnswer.h"
#include "windows/common/account/SyncWindow.h"
#include "windows/common/popups/ErrorMessageManager.h"

DESCRIBE(UIClanChatBackground) { type.Base<Surface>(); }
DESCRIBE(UIClanChatTemplate) {
  type.Base<UIScrollerItem>();
  FIELDS(note, others, own, orbRequest, joinRequest, role, playerName, ownName, timer, message, ownMessage, asks);
  FIELDS(userMessage, progressBar, donateButton);
  FIELDS(clanWarStarted, enemyBanner, bodyText, actionButton, socialIcon, ownSocialIcon, background, ownBackground);
}
DESCRIBE(UIClanChat) {
  type.Base<Component>();
  FIELDS(messagesTab, requestsTab, requestsBadge, scrollRect, empty, writing, chatInput, sendButton, closeButton);
  FIELDS(upButton, downButton, phrasesButton, phrasesBox, phrases, preview);
}
DESCRIBE(ChatMessage) {
  type.Base<Component>();
  FIELDS(socialIcon, messageLocalization, accept, reject);
}

namespace {
constexpr int OVER_THE_HUD = 50;  // and under all windows
constexpr float ASKS_EVERY = 3;   // seconds, while it is open

// Of fills this when it is empty, while IsRead only looks at it.
Ref<UIClanChat> sceneChat;

// Decides who may give, what the arrows stop at and what the badge counts: a player's own request
// is none of these.
bool IsOthers(const OrbRequest& request) { return request.playerId != CurrentGame::UserId(); }
}  // namespace

void UIClanChatTemplate::OnCreate() {
  // A mate's gift may move the rows on before the button has acted.
  donateButton->OnPointerDownEvent.Add(this, [this](Object&) { pressed_ = entry_.request; });
  // Opens the request that was under the finger at the press, not the one the row shows by now.
  donateButton->OnClickEvent.Add(this, [this](Object&) { QevWindow::Of<UIDonateOrbs>().Open(pressed_); });
  actionButton->OnClickEvent.Add(this, [](Object&) { ClanWarsInfoWindow::GoToMap(); });
}

void UIClanChatTemplate::OnIndexChanged(int index) {
  const ClanChatEntry* entry = UIClanChat::Of().GetEntry(index);
  // A copy, since Rebuild replaces the whole list while rows still hold their entry. An index
  // outside the list leaves an empty entry. A row serves one index after another, so everything
  // below is set anew for each kind, also what that kind doesn't show.
  entry_ = entry ? *entry : ClanChatEntry{};
  using Kind = ClanChatEntry::Kind;
  note->object->SetActive(entry_.kind == Kind::NOTE);
  others->object->SetActive(entry_.kind == Kind::OTHERS);
  own->object->SetActive(entry_.kind == Kind::OWN);
  orbRequest->object->SetActive(entry_.kind == Kind::ORBS);
  joinRequest->object->SetActive(entry_.kind == Kind::APPLICANT);
  clanWarStarted->object->SetActive(entry_.kind == Kind::WAR);
  bodyText->text = entry_.text;
  enemyBanner->RefreshContent(entry_.enemyBanner);
  // Without a city there is nothing to leave for the map from, so the button takes no press.
  actionButton->SetInteractable(bool(CityManager::Instance));
  note->text = entry_.text;
  message->text = entry_.text;
  // Rows 0, 2 and 4 have a ground, 1 and 3 have none.
  background->isSeen = ownBackground->isSeen = index % 2 == 0;
  ownMessage->text = entry_.text;
  for (Image* icon : {socialIcon.Get(), ownSocialIcon.Get()}) {
    icon->icon = entry_.icon;
    icon->object->SetActive(!entry_.icon.empty());
  }
  playerName->text = ownName->text = entry_.name;
  playerName->Parent()->object->SetActive(!entry_.name.empty());
  ownName->object->SetActive(!entry_.name.empty());
  // An entry stamped later than the server time counts as just now, not as a negative age.
  double ago = std::max(0.0, (CurrentGame::ServerTime() - entry_.time).TotalSeconds());
  timer->text = Words::Key("DATE_AGO", {Veltrin::TaskManaging::Task::GetFormatedDate(float(ago))});
  timer->align = entry_.kind == Kind::OTHERS ? Align::Start : entry_.kind == Kind::OWN ? Align::End : Align::Middle;
  timer->object->SetActive(entry_.time.IsSet());  // what waits for him has none
  role->icon = UIClan::GetRole(entry_.role).icon;
  role->object->SetActive(!role->icon.empty());
  if (entry_.kind == Kind::ORBS) ShowOrbs(entry_.request);
  if (entry_.kind == Kind::APPLICANT) joinRequest->RefreshContent(entry_.applicant);
  UIScrollerItem::OnIndexChanged(index);
}

void UIClanChatTemplate::ShowOrbs(const OrbRequest& request) {
  bool isOwn = !IsOthers(request);
  asks->text = isOwn ? Words::Key("CLAN_CHAT_YOU_ASK") : Words::Key("CLAN_CHAT_ASKS", {request.playerName});
  userMessage->text =
      request.customMessage.empty() ? Words::Key("CLAN_REQUEST_ORBS_DEFAULT_MESSAGE") : Words(request.customMessage);
  // Gifts still on the way count as given, so the bar and the button don't wait for the server's
  // total.
  int given = request.totalDonated + ClanHelper::GetOnTheWay(request);
  constexpr float START = 0.08f;  // is seen before anybody has given
  // With 3 given, 2 on the way and 10 asked for, the bar stands at 0.08 + 0.92 * 0.5 = 0.54. The
  // divisor is at least 1, so a request for 0 doesn't divide by zero.
  progressBar->value = START + (1 - START) * float(given) / float(std::max(1, request.totalRequested));
  progressBar->text = std::to_string(given) + " / " + std::to_string(request.totalRequested);
  progressBar->Jump();
  // Closed on the player's own request and as soon as the full number is reached.
  donateButton->SetInteractable(!isOwn && given < request.totalRequested);
}

UIClanChat& UIClanChat::Of() {
  if (sceneChat) return *sceneChat;
  static Ref<Canvas> canvas;
  // The canvas has a reference of its own, so a new chat can go onto a canvas that is still there.
  if (!canvas) canvas = Canvas::Make("ClanChat", OVER_THE_HUD);
  sceneChat =
      World::Get().Instantiate(*Assets::Template("layouts/UIClanChat"), canvas->object).GetInChildren<UIClanChat>(true);
  return *sceneChat;
}
// Asks without building a chat, which Of would do. The chat button can thus call it at any time.
bool UIClanChat::IsRead() { return sceneChat && sceneChat->IsOpen(); }

void UIClanChat::OnCreate() {
  // Starts hidden; Open is what makes it active.
  object->SetActive(false);
  messagesTab->onPress.Add(this, [this](Pressable&) { SetTab(false); });
  requestsTab->onPress.Add(this, [this](Pressable&) { SetTab(true); });
  sendButton->OnClickEvent.Add(this, [this](Object&) { Send(std::string(chatInput->Get())); });
  phrasesButton->OnClickEvent.Add(this, [this](Object&) { ShowPhrases(!phrasesBox->IsActiveSelf()); });
  closeButton->OnClickEvent.Add(this, [this](Object&) { Close(); });
  chatInput->onChange.Add(this, &UIClanChat::OnInputChanged);
  chatInput->onEnd.Add(this, &UIClanChat::Send);
  // Looks for the next request above the rows in view. ShowArrows makes the same search and hides
  // the arrow when it finds none.
  upButton->OnClickEvent.Add(
      this, [this](Object&) { scrollRect->AutoScroll(float(FindRequest(scrollRect->MinIndexDrawn() - 1, -1))); });
  downButton->OnClickEvent.Add(
      this, [this](Object&) { scrollRect->AutoScroll(float(FindRequest(scrollRect->MaxIndexDrawn() + 1, 1))); });
  preview->OnClean.Add(this, [this] { Preview(""); });
  landStays_ = World::Get().Create("LandStays", object);
  landStays_->SetActive(false);
  landStays_->Add<BlockInputHelperForWindows>();
  // A closed chat can skip this, because Open rebuilds the list through SetTab.
  ClanChat::OnHistory.Add(this, [this] {
    if (IsOpen()) Rebuild();
  });
  Clan::OnChanged.Add(this, [this] {
    if (!Clan::HasClan()) Close();
  });
  InternetConnectionChecker::OnInternetConnectionLost.Add(this, &UIClanChat::Close);
  QevWindow::OnWindowsOpen.Add(this, [this] {
    // A gift comes beside the talk, and what is only waited for goes by itself.
    QevWindow* window = QevWindow::LastToOpen;
    if (!dynamic_cast<UIDonateOrbs*>(window) && !dynamic_cast<SyncWindow*>(window)) Close();
  });
}

void UIClanChat::OnEnable() {
  Every(ASKS_EVERY, [this] { RefreshChat(); });
}

void UIClanChat::OnFrame() {
  const Input& input = Input::Get();
  bool isOver = Get<Rect>()->OnCanvas().Contains(Ui::Get().ToCanvas(input.Position()));
  // Any press clears the choice in the city, whether it falls on the chat or beside it.
  if (input.WasPressed(GetClock())) LeaveCity();
  // The frame in which the finger lifts counts too, or the land would be free again just as the
  // press ends.
  bool isPress = input.IsHeld(GetClock()) || input.WasReleased(GetClock());
  // A mouse holds the land back by resting over the panel, a finger only while it is down.
  landStays_->SetActive(isPress || (isOver && input.HasMouse()));
  ShowArrows();
}

// Whoever reads the newest lines still does on a lower screen.
void UIClanChat::OnResize() {
  int last = scrollRect->ItemCount() - 1;
  if (scrollRect->MaxIndexDrawn() == last) scrollRect->Snap(float(last));
}

void UIClanChat::LeaveCity() {
  if (CityManager* city = CityManager::Instance; city && !city->selection.IsIdle()) city->selection.GoIdle();
}

// Walks up or down by the step until GetEntry returns null, so a start just outside the list is
// fine. With rows 4 to 9 in view, the search upwards tries 3, 2, 1 and 0, then gives -1.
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
  // The title below reads the current clan, which has to exist by then.
  if (!Clan::HasClan()) return;
  LeaveCity();
  Get<Panel>()->title = Words::Name(Clan::Current()->teamName);
  Motion::Open(*Get<Rect>());
  object->SetActive(true);
  // The field may still hold words from last time, so the send button is set to match them.
  OnInputChanged(chatInput->Get());
  SetTab(false);
}
void UIClanChat::Close() {
  // Several events call this, also while the chat is closed. Without the check each of them would
  // mark the talk as seen.
  if (!IsOpen()) return;
  ClanChat::UpdateChatLastSeenDate();
  object->SetActive(false);
  // The gift that stands beside it goes, too.
  if (auto& gift = QevWindow::Of<UIDonateOrbs>(); gift.IsOpened()) gift.Close(false);
}

void UIClanChat::RefreshChat() {
  ClanChat::GetClanChat();
  // Whatever comes while the chat is open counts as seen, so it is not unread after closing.
  ClanChat::UpdateChatLastSeenDate();
}

void UIClanChat::SetTab(bool requests) {
  isRequests_ = requests;
  (requests ? requestsTab : messagesTab)->Choose();
  // Has to follow isRequests_, which decides whether the writing line returns.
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
  constexpr int SNAP_THRESHOLD = 6, SHORT_THRESHOLD = 10;
  // Kept from the old list, to tell below whether lines were added.
  size_t before = scrollerMessages.size();
  scrollerMessages = isRequests_ ? ClanChatEntry::OfRequests() : ClanChatEntry::OfTalk();
  scrollRect->SetItemCount(int(scrollerMessages.size()));
  scrollRect->RefreshContent();
  // Whoever reads what was said long before is left in peace.
  int count = scrollRect->ItemCount();
  // Of 40 rows with 36 as the last in view, 4 is under the threshold and the list follows. With 30
  // in view it is 10, and the list stays. Fewer than 10 rows follow in any case.
  bool follows = count < SHORT_THRESHOLD || count - scrollRect->MaxIndexDrawn() < SNAP_THRESHOLD;
  if (follows && scrollerMessages.size() > before) scrollRect->AutoScroll(float(count));
  const auto& requests = ClanChat::GetOrbRequests();
  // Counts applicants and the orb requests of others, whichever tab is open: 2 applicants and 3
  // requests, one of them the player's own, make 4.
  int waiting = int(ClanChat::GetJoinRequests().size() + std::count_if(requests.begin(), requests.end(), IsOthers));
  requestsBadge->text = waiting > 0 ? std::to_string(waiting) : "";
  empty->text = Words::Key(isRequests_ ? "CLAN_CHAT_NO_REQUESTS" : "CLAN_CHAT_NO_LINES");
  empty->object->SetActive(scrollerMessages.empty());
}

void UIClanChat::OnInputChanged(const std::string& text) { sendButton->SetInteractable(!text.empty()); }

void UIClanChat::Send(const std::string& text) {
  // Locked until the answer comes, so the same line isn't sent twice or changed on its way.
  chatInput->interactable = false;
  Ref<AwaitedAnswer> awaited = AwaitedAnswer::LieOver(*sendButton->object);
  ClanChat::SendClanChat(text, {this, [this, text, awaited](bool works, const std::string& why) {
                                  if (awaited) awaited->End();
                                  chatInput->interactable = true;
                                  // After a refusal the words stay in the field for another try.
                                  if (works && chatInput->Get() == text) chatInput->Set("");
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
    // The buttons are filled again each time the box opens. Without clearing, one press would also
    // run the handlers of earlier fillings.
    press.Clear();
    press.Add(this, [this, key = line.messageKey](Object&) { Preview(key); });
  });
}

// Shows either the preview or the writing line, never both. On the requests tab an empty phrase
// brings neither, as nothing is written there.
void UIClanChat::Preview(const std::string& phrase) {
  ShowPhrases(false);
  preview->object->SetActive(!phrase.empty());
  writing->object->SetActive(phrase.empty() && !isRequests_);
  if (!phrase.empty()) preview->Initialize(phrase);
}

void ChatMessage::OnCreate() {
  accept->OnClickEvent.Add(this, [this](Object& pressed) {
    // Sends the key and not the translated words. The preview goes away after a refusal, too; a
    // refusal without a reason is told as a connection error.
    ClanChat::SendClanChat(messageKey, AwaitedAnswer::To(pressed, [this](bool works, const std::string& why) {
                             ErrorMessageManager::ShowRefusal(works, why.empty() ? "GENERAL_CONNECTION_ERROR" : why);
                             CleanMessage();
                           }));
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
  // The chat listens to this and goes back to writing, which hides this object.
  OnClean.Raise();
}

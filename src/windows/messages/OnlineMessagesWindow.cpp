/*
 * Shows the player's letters as a list with one of them open, and a badge that counts the new
 * ones. A tap on a row raises OnChosen with its id; Choose finds that letter, marks it seen and
 * calls Refresh, which rebuilds the list and lets ShowLetter fill the page. chosen_ is the open
 * letter, shown_ the one drawn last, and isAlone_ means that a single letter is shown without the
 * list. These must be set before Refresh runs. Changes from the controller arrive through
 * OnMessagesChanged, and a repeating timer keeps the gift's time up to date.
 */
#include "windows/messages/OnlineMessagesWindow.h"

#include <ranges>

#include "core/sound/SoundManager.h"
#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "data/social/OnlineMessageClanAction.h"
#include "engine/files/json.h"
#include "engine/ui/button.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/surface.h"
#include "services/Services.h"
#include "services/Sharing.h"
#include "windows/city/FlagBehaviour.h"
#include "windows/common/AwaitedAnswer.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/common/popups/YesNoWindow.h"
#include "windows/rewards/PendingRewardsWindow.h"

Event<const std::string&> OnlineMessageRow::OnChosen;
Event<const std::string&> OnlineMessagesAndSocialWindow::WantsClan;

DESCRIBE(OnlineMessageRow) {
  type.Base<Component>();
  FIELDS(icon, title, date, isNew);
}
DESCRIBE(OnlineMessagesAndSocialWindow) {
  type.Base<QevWindow>();
  FIELDS(messages, letter, nothing, presentsParent, letterTitle, body, expiry, expires, presents, openGift, openLink);
}
DESCRIBE(OnlineMessagesAtHome) { type.Base<Component>(); }

namespace {
const char* IconOf(OnlineMessageType type) {
  switch (type) {
    case OnlineMessageType::TYPE_GIFT:
    case OnlineMessageType::TYPE_AUTOGIFT:
      return "gift";
    case OnlineMessageType::TYPE_SEASON_END:
      return "trophy";
    case OnlineMessageType::TYPE_CLAN_SEASON_END:
    case OnlineMessageType::TYPE_CLAN_ACTION:
    case OnlineMessageType::TYPE_CLAN_WAR_RESULT:
      return "clan-banner";
    default:
      return "mail";
  }
}

const char* NameOfRestoring(const OnlineMessage& message) {
  return OnlineMessagesController::BeginsAnew(message) ? "MESSAGE_BEGIN_ANEW" : "MESSAGE_RESTORE";
}

// An invitation leads there. Old ones have no more than its name.
bool HasClan(const OnlineMessage& message) {
  return message.titleKey == "CLAN_INVITATION" && !message.targetGroupId.empty();
}

// They have one title and one sender, whoever has written them.
bool AreClanNews(const OnlineMessage& message) { return message.messageType == OnlineMessageType::TYPE_CLAN_ACTION; }
std::string TitleOf(const OnlineMessage& message) {
  return VeltrinLocalization::Get(AreClanNews(message) ? OnlineMessageClanAction::TITLE : message.titleKey);
}

// The count is handed over as an argument too: 0 gives the text for today, 1 the singular and 5
// the plural with "5" in it.
std::string DaysAgo(int days) {
  if (days == 0) return VeltrinLocalization::Get("MESSAGE_TODAY");
  return VeltrinLocalization::Get(days == 1 ? "MESSAGE_DAY_AGO" : "MESSAGE_DAYS_AGO", {std::to_string(days)});
}
bool IsAddress(const std::string& text) {
  return text.starts_with("https://") || text.starts_with("http://") || text.starts_with("mailto:");
}
}  // namespace

void OnlineMessageRow::OnCreate() {
  // id_ is read at the click, not when the handler is added, so a row that is initialized again
  // reports its latest message.
  Get<VeltrinButton>()->OnClickEvent.Add(this, [this](Object&) { OnChosen.Raise(id_); });
}

void OnlineMessageRow::Initialize(const OnlineMessage& message, bool isChosen) {
  id_ = message.id;
  icon->icon = IconOf(message.messageType);
  title->text = TitleOf(message);
  // Part days are cut off, so 1.9 days count as 1. A delivery date ahead of the server's time
  // would be negative and is held at 0, which reads as today.
  date->text = DaysAgo(std::max(0, int((CurrentGame::ServerTime() - message.deliveryDate).TotalDays())));
  // A seen letter whose gift is still there keeps the New look, while the isNew sign goes by seen
  // alone. Being chosen outranks both looks.
  bool waits = !message.seen || OnlineMessagesController::HasGift(message);
  isNew->object->SetActive(!message.seen);
  Get<SurfaceButton>()->look = isChosen ? SurfaceLook::Chosen : waits ? SurfaceLook::New : SurfaceLook::Card;
}

void OnlineMessagesAndSocialWindow::OnCreate() {
  QevWindow::OnCreate();
  OnlineMessageRow::OnChosen.Add(this, &OnlineMessagesAndSocialWindow::Choose);
  OnlineMessagesController::OnMessagesChanged.Add(this, [this] {
    if (!IsOpened()) return;
    auto all = OnlineMessagesController::GetMessages();
    // The condition takes in all three parts before the question mark: with a letter open, in the
    // alone mode or with an empty list it only redraws. Otherwise nothing was open yet and the
    // first letter is chosen.
    chosen_ || isAlone_ || all.empty() ? Refresh() : Choose(all.front()->id);  // the first one has come
  });
  openGift->OnClickEvent.Add(this, &OnlineMessagesAndSocialWindow::OnOpenPressed);
  openLink->OnClickEvent.Add(this, &OnlineMessagesAndSocialWindow::OnOpenPressed);
}

void OnlineMessagesAndSocialWindow::OnEnable() {
  QevWindow::OnEnable();
  Every(1, [this] { ShowTimeLeft(); });
}

// The body of clan news is JSON. Other messages and a body that can't be parsed give an empty
// text, and ShowLetter then falls back to the description key. A promotion that names nobody who
// did it means the player leads now. KICK has a key of its own form, ending in KICKED; the others
// use the enum's name.
std::string OnlineMessagesAndSocialWindow::ClanActionText(const OnlineMessage& message) {
  OnlineMessageClanAction action;
  if (!AreClanNews(message) || !FromJson(message.body, action)) return "";
  if (action.actionType == ClanActionType::PROMOTE && action.clanMemberDoAction.empty())
    return VeltrinLocalization::Get("CLAN_YOU_LEAD", {action.clanName});
  std::string deed = action.actionType == ClanActionType::KICK ? "KICKED" : EnumName(action.actionType);
  return VeltrinLocalization::Get("_CLAN_ONLINE_MESSAGE_" + deed, {action.clanName, action.clanMemberDoAction});
}

// With isAlone_ set, Refresh starts from an empty list and puts in just this letter, and
// OnOpenPressed does nothing.
void OnlineMessagesAndSocialWindow::Show(Message letter) {
  isAlone_ = true;
  chosen_ = std::move(letter);
  QevWindow::Open();
  Refresh();
}

void OnlineMessagesAndSocialWindow::Open() {
  isAlone_ = false;
  chosen_.reset();
  auto all = OnlineMessagesController::GetMessages();
  QevWindow::Open();
  if (auto* letters = OnlineMessagesController::Instance.Get()) letters->ForceCheckForNewOnlineMessages();
  // Choose refreshes by itself, so the Refresh below is for the empty list only.
  if (!all.empty()) return Choose(all.front()->id);
  Refresh();
}

void OnlineMessagesAndSocialWindow::OpenFromStack() {
  // Open would forget the letter and the alone mode, so it is used only when no letter is kept.
  if (!chosen_) return Open();
  QevWindow::Open();
  Refresh();
}

bool OnlineMessagesAndSocialWindow::OpenAutomaticallyIfNeeded() {
  auto newestFirst = OnlineMessagesController::GetMessages();
  // The list has the newest first; walking it backwards shows the oldest waiting letter first.
  // Only one is opened per call.
  for (const Message& message : std::views::reverse(newestFirst)) {
    if (message->seen || !message->hasToShowAutomatically) continue;
    auto& window = Of<OnlineMessagesAndSocialWindow>();
    window.isAlone_ = false;
    // The base's Open is called by name, because the override would choose the first of the list
    // instead of this letter.
    window.QevWindow::Open();
    window.Choose(message->id);
    return true;
  }
  return false;
}

// An id that is no longer in the list leaves chosen_ as it was, and the window is still redrawn.
void OnlineMessagesAndSocialWindow::Choose(const std::string& id) {
  for (const Message& message : OnlineMessagesController::GetMessages()) {
    if (message->id != id) continue;
    chosen_ = message;
    OnlineMessagesController::MarkSeen(*message);
  }
  Refresh();
}

void OnlineMessagesAndSocialWindow::Refresh() {
  auto all = isAlone_ ? std::vector<Message>() : OnlineMessagesController::GetMessages();
  // One whose time is over is gone as soon as it has been seen; it stays while it is read.
  if (chosen_ && std::ranges::find(all, chosen_) == all.end()) {
    // The letter goes in before the first older one, which keeps the newest first: with letters
    // from days 9, 6 and 2, one from day 4 lands before 2. If none is older it goes last.
    auto isOlder = [&](const Message& other) { return other->deliveryDate < chosen_->deliveryDate; };
    all.insert(std::ranges::find_if(all, isOlder), chosen_);
  }
  messages.Show(all, [&](OnlineMessageRow& row, const Message& m) { row.Initialize(*m, m == chosen_); });
  ShowLetter(chosen_.get());
  // The exchange hands back the letter drawn before. If it is the same one, the scroll positions
  // stay, so a refresh doesn't throw the reader back to the top.
  if (std::exchange(shown_, chosen_) == chosen_) return;
  for (ScrollView* part : letter->object->GetAllInChildren<ScrollView>(true)) part->SetOffset(0);
}

void OnlineMessagesAndSocialWindow::ShowLetter(const OnlineMessage* message) {
  letter->object->SetActive(message != nullptr);
  nothing->object->SetActive(!message);
  OnlineMessagesController::Bundle gift;
  if (message && OnlineMessagesController::HasGift(*message)) gift = OnlineMessagesController::ReadGift(*message);
  bool hasGift = gift != nullptr;
  bool isLate = message && message->messageType == OnlineMessageType::TYPE_GIFT &&
                CurrentGame::ServerTime() >= message->dateOfExpiry;
  openGift->object->SetActive(hasGift);
  bool hasLink = message && message->messageType == OnlineMessageType::TYPE_URL && IsAddress(message->body);
  bool hasCity = message && OnlineMessagesController::HasCity(*message);
  bool hasClan = message && HasClan(*message);
  openLink->object->SetActive(hasLink || hasCity || hasClan);
  // One button serves three purposes, so its label is chosen anew for each letter: a city comes
  // first, then a clan, then a link.
  if (auto* button = openLink->object->Get<Button>())
    button->label = Words::Key(hasCity ? NameOfRestoring(*message) : hasClan ? "VIEW_CLAN" : "MESSAGE_OPEN_LINK");
  presentsParent->object->SetActive(hasGift);
  expiry->object->SetActive(hasGift || isLate);
  // Must come after openLink has been switched above, as its own state is read here.
  object->GetInChildren<Foot>(true)->object->SetActive(hasGift || isLate || openLink->object->IsActiveSelf());
  if (!message) return;
  letterTitle->text = TitleOf(*message);
  std::string words = ClanActionText(*message);
  if (words.empty()) words = VeltrinLocalization::Get(message->descriptionKey);
  bool isPlain = message->messageType == OnlineMessageType::TYPE_INFO ||
                 message->messageType == OnlineMessageType::TYPE_ADMIN_CHANGES;
  if (isPlain && !message->body.empty()) words += "\n\n" + message->body;
  std::string source = AreClanNews(*message) ? OnlineMessageClanAction::SOURCE : message->source;
  if (!source.empty()) words += "\n\n" + VeltrinLocalization::Get(source);
  body->text = words;
  if (isLate) expires->text = VeltrinLocalization::Get("MESSAGE_GIFT_EXPIRED");
  if (!hasGift) return;
  ShowTimeLeft();
  presents.Show(gift->GetAllRewards(),
                [](QevResourceIconPair& shown, const RewardsRegistry::Line& line) { shown.SetReward(*line); });
}

void OnlineMessagesAndSocialWindow::ShowTimeLeft() {
  if (!chosen_ || !openGift->object->IsActive()) return;
  // Refresh leads back here through ShowLetter, but not endlessly: without a gift ShowLetter hides
  // openGift and returns before it asks for the time left.
  if (!OnlineMessagesController::HasGift(*chosen_)) return Refresh();  // it has ended while he reads
  expires->text = VeltrinLocalization::Get("TIME_LEFT") + " " + CurrentGame::TimeUntil(chosen_->dateOfExpiry);
}

void OnlineMessagesAndSocialWindow::OnOpenPressed(Object& pressed) {
  if (!chosen_ || isAlone_) return;
  // The answer to the question comes later, when another letter may be chosen; the lambda keeps
  // this one.
  Message message = chosen_;
  if (HasClan(*message)) return WantsClan.Raise(message->targetGroupId);
  if (message->messageType == OnlineMessageType::TYPE_URL) {
    Services::Get().sharing.OpenLink(message->body);
    return;
  }
  if (OnlineMessagesController::HasCity(*message)) {
    auto restore = [message](bool yes) {
      if (yes && !OnlineMessagesController::RestoreCity(*message))
        ErrorMessageManager::Tell({"MESSAGE_RESTORE_FAILED"});
    };
    std::string name = NameOfRestoring(*message);
    return Of<YesNoWindow>().Open(restore, name, name + "_QUESTION", false, YesNoWindow::Yes::Ends);
  }
  OnlineMessagesController::TakeGift(message->id,
                                     AwaitedAnswer::To(pressed, [](const OnlineMessagesController::Bundle& gift) {
                                       // An empty answer means that the gift was not received, and
                                       // the player is told of a connection error.
                                       if (gift) return Of<PendingGiftRewardsWindow>().Open(gift);
                                       ErrorMessageManager::Tell({"GENERAL_CONNECTION_ERROR"});
                                     }));
}

void OnlineMessagesAtHome::OnStart() {
  OnlineMessagesController::OnMessagesChanged.Add(this, &OnlineMessagesAtHome::Refresh);
}

void OnlineMessagesAtHome::OnEnable() {
  Every(1, [this] { Refresh(); });  // gifts end
}

void OnlineMessagesAtHome::Refresh() {
  int count = OnlineMessagesController::CountNew();
  // The two defaults differ on purpose of the first run: with shown_ empty and a count of 2, 2 > 2
  // is false and no sound plays, but 2 > 0 shows the flag. Going from 2 to 3 later does both, from
  // 3 to 1 neither.
  if (count > shown_.value_or(count)) SoundManager::PlayUI("message");
  if (count > shown_.value_or(0)) object->GetInParents<FlagBehaviour>()->ShowIfClosed();
  shown_ = count;
  object->GetInChildren<Badge>(true)->text = count ? std::to_string(count) : "";
}

/*
 * Holds the running game against a set of rules and answers with the first one broken, as a text;
 * an empty text means that all is well. BeforeStep has to come before a step and AfterStep after
 * it, since the price check needs the coins from before. AfterStep looks at the log and the prices
 * even during a start-up, and at records, windows, words and waiting once Plays holds.
 * AfterLeaving, WhatIsHeld and AfterStart carry the comparison over the end of a game: they set
 * lists from Belongings side by side, taken from the save, the game or an earlier life.
 */
#include "WhatMustHold.h"

#include <regex>
#include <sstream>

#include "core/CityCamera.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/storage/SaveGameManager.h"
#include "data/storage/SavedGame.h"
#include "engine/base/plain_text.h"
#include "engine/input/pointer.h"
#include "engine/render/camera.h"
#include "engine/ui/surface.h"
#include "engine/world/scenes.h"
#include "flow/GameFSM.h"
#include "flow/SceneOperations.h"
#include "rules/events/carnival/SpinController.h"
#include "services/standins/StoreBook.h"
#include "tutorials/Tutorial.h"
#include "tutorials/TutorialHelper.h"
#include "windows/common/QevWindow.h"

namespace {
constexpr double LONGEST_WAIT = 20;  // seconds, for a server that answers
constexpr double ON_ITS_WAY = 1.5;   // seconds in which windows come and go

// What the game rightly notes when the server is slow, refuses or is gone, or when something ends while it is pressed.
const char* const RIGHT[] = {
    "Error in retrieving the",
    "Resetting is IsUploading",
    "Error retrieving",
    "Timeout requesting campaigns",
    "Time out downloading the Localization delta",
    "Server sync failed",
    "Server time is null",
    "[Multiplayer] Timeout!",
    "Can't download enemy info",
    "Unable to download game data!",
    "The server did not tell its time",
    "[Internet Connection Checker]",
    "Something wrong downloading userInfo",
    "You can't open this window without seasonEvent Active",
};

// Compares addresses, so it has to be given the state that GameFSM itself owns, not a copy. Before
// the game or its machine exists, the answer is false for every state.
bool IsIn(const FSM::FSMState& state) {
  return GameFSM::Instance && GameFSM::Instance->fsm && GameFSM::Instance->fsm->GetCurrentState() == &state;
}

// Of a text such as "Finish now 1,250".
std::set<int> NumbersIn(const std::string& text) {
  std::set<int> numbers;
  std::string digits;
  // The added space closes a number that ends the text. Commas and dots are passed over without
  // closing one, so "1,250" is read as 1250 and "2.5 of 10" as 25 and 10.
  for (char c : text + " ") {
    if (isdigit(c)) {
      digits += c;
    } else if (c != ',' && c != '.' && !digits.empty()) {
      if (int number = 0; ReadNumber(digits, number)) numbers.insert(number);
      digits.clear();
    }
  }
  return numbers;
}

int HardCoins() {
  auto& all = CurrentGame::gameData->resources;
  return all.contains("HARD_COIN") ? all["HARD_COIN"] : 0;
}

std::string Difference(const std::string& one, const std::vector<std::string>& its, const std::string& other,
                       const std::vector<std::string>& others) {
  // This form of mismatch also stops at the end of the shorter list. Lists are compared place by
  // place and only the first difference is told: {"A 1"} against {"A 1", "B 2"} gives "nothing
  // more" on one side and "B 2" on the other.
  auto [a, b] = std::mismatch(its.begin(), its.end(), others.begin(), others.end());
  if (a == its.end() && b == others.end()) return "";
  auto name = [](auto at, auto& all) { return at == all.end() ? std::string("nothing more") : *at; };
  return one + " holds " + name(a, its) + ", " + other + " " + name(b, others);
}

// Somebody else's city and a fight that goes on are not saved as they stand.
bool IsKept() {
  SaveGameManager* saves = SaveGameManager::Instance;
  return saves && saves->IsActive() && saves->CanSave() && WhatMustHold::Plays() && !WhatMustHold::IsInFight() &&
         !CurrentGame::isSpectator;
}

// Member pointers named through a derived class reach protected members too, and still fit any
// QevWindow. A window is stacked when both of these fields are empty, so it neither is tied to a
// parent nor counts as a pop-up.
struct Windows : QevWindow {
  static bool IsStacked(QevWindow& w) { return !(w.*(&Windows::popUpWindow)) && !(w.*(&Windows::parentWindow)); }
};
}  // namespace

bool WhatMustHold::Plays() {
  GameFSM* game = GameFSM::Instance;
  return game && game->startUp.IsInitializationDone && !CurrentGame::isStartingUp &&
         !SceneOperations::IsTransitionAcitve();
}
bool WhatMustHold::IsHome() { return Plays() && IsIn(GameFSM::Instance->cityState); }
bool WhatMustHold::IsInFight() { return GameFSM::Instance && IsIn(GameFSM::Instance->combatState); }
bool WhatMustHold::IsTaught() { return Tutorial::Instance && Tutorial::Instance->IsSomeTutorialActive(); }

std::string WhatMustHold::Where() {
  auto* state = GameFSM::Instance && GameFSM::Instance->fsm ? GameFSM::Instance->fsm->GetCurrentState() : nullptr;
  QevWindow* window = QevWindow::GetCurrentOpenedWindow();
  return std::string(state ? state->GetName() : "no state") + ", " + Scenes::Active() +
         (SceneOperations::IsTransitionAcitve() ? ", on the way" : "") + ", window " +
         (window ? window->object->name : "none");
}

// Without game data the earlier count stays as it is, and coins_ remains empty if there never was
// one; InPrices then has nothing to compare.
void WhatMustHold::BeforeStep() {
  if (CurrentGame::gameData) coins_ = HardCoins();
}

std::string WhatMustHold::AfterStep(Hands& hands) {
  if (std::string fault = InLog(); !fault.empty()) return fault;
  // Asked before the way out below, because InPrices also renews the numbers that the next step
  // may still be paid by. Moved behind it, presses during a change of scene would go unnoticed.
  std::string price = InPrices(hands);
  if (!price.empty()) return price;
  if (!CurrentGame::gameData || !Plays()) return "";
  if (std::string fault = InRecords(); !fault.empty()) return fault;
  if (std::string fault = InWindows(); !fault.empty()) {
    // A window that is just opening or closing can break a rule for a moment. The fault counts
    // only if the very same text comes back after this pause; another one in its place is let go
    // until the next step.
    hands.Pass(ON_ITS_WAY);
    if (InWindows() == fault) return fault;
  }
  if (std::string fault = InWords(); !fault.empty()) return fault;
  return InWaiting();
}

std::string WhatMustHold::InLog() {
  for (auto& line : log_.Take()) {
    if (line.level != LogLevel::Error && line.text.find("[ERROR]") == std::string::npos) continue;
    // One known part anywhere in the line is enough to excuse it, so an entry in the list should
    // be long enough not to cover other errors.
    bool isKnown = std::any_of(std::begin(RIGHT), std::end(RIGHT),
                               [&](const char* part) { return line.text.find(part) != std::string::npos; });
    if (!isKnown) return "log: " + line.text;
  }
  return "";
}

std::string WhatMustHold::InRecords() const {
  GameData& game = *CurrentGame::gameData;
  for (auto& [name, amount] : game.resources)
    if (amount < 0) return name + " is below 0: " + std::to_string(amount);
  // An insert that adds nothing shows that the id was there before; both sets find their doubles
  // that way. Tasks whose target is not among the fighters are passed over, so fighters has to be
  // filled first.
  std::set<std::string> fighters, busy;
  for (auto& fighter : game.fighters)
    if (!fighters.insert(fighter->id).second) return "a gladiator is there twice";
  // Training that was broken off for a new level waits beside it.
  for (auto& [id, task] : game.taskSaveGame.activeTasks)
    if (fighters.contains(task->targetId) && task->IsActive() &&
        task->status != Veltrin::TaskManaging::Status::PAUSED && task->type != TaskTypes::TRAINING_LOSS &&
        !busy.insert(task->targetId).second)
      return "a gladiator does two things at once: " + EnumName(task->type);
  return "";
}

// Nothing is paid that the player could not read before. Two quick presses may be paid together.
std::string WhatMustHold::InPrices(const Hands& hands) {
  std::set<int> read = NumbersIn(hands.read), before = readBefore_;
  // Steps without a press leave the old numbers standing, so a price read at the last press still
  // explains a payment that arrives later.
  if (!hands.pressed.empty()) readBefore_ = read;
  if (!coins_ || !CurrentGame::gameData) return "";
  // From 500 coins down to 380 makes 120 paid. That is right if 120 was read now or at the last
  // press, or 121 now, or if two numbers make it up, such as 70 from before and 50 from now. Coins
  // gained give a negative amount and pass.
  int paid = *coins_ - HardCoins();
  // Work goes on under the finger: its end may have become cheaper by one.
  bool isOne = paid <= 0 || read.contains(paid) || before.contains(paid) || read.contains(paid + 1);
  if (isOne || std::any_of(before.begin(), before.end(), [&](int first) { return read.contains(paid - first); }))
    return "";
  return "hard coins fell by " + std::to_string(paid) + " after" + hands.pressed.substr(0, 80);
}

std::string WhatMustHold::InWindows() const {
  QevWindow* top = QevWindow::GetCurrentOpenedWindow();
  if (top && !top->IsOpened()) return "a window that nobody sees is on top: " + top->object->name;
  std::string open;
  int count = 0;
  for (QevWindow* window : World::Get().FindAll<QevWindow>())
    if (window->IsOpened() && Windows::IsStacked(*window)) ++count, open += " " + window->object->name;
  if (count > 1) return "several windows are on top:" + open;
  if (count > 0 && !top) return "an open window is on no stack:" + open;
  auto pictures = World::Get().FindAll<Backdrop>();
  // A blurred backdrop stands in for the scene, so the main camera may be off as long as there is
  // one.
  bool isHidden = std::any_of(pictures.begin(), pictures.end(), [](const Backdrop* b) { return b->blurred; });
  const CameraView* scene = CameraView::Main();
  if (!isHidden && !(scene && scene->IsActiveAndEnabled())) return "the scene is not drawn";
  // The checks above hold with windows open as well. Those below would be broken rightly by any
  // window, open or not, or by a change of scene, so they wait until there is neither.
  if (World::Get().Find<QevWindow>() || !Plays()) return "";
  if (World::Get().stageSpeed == 0 && !IsInFight()) return "time stands still";
  // A lesson may hold back input, camera and saving, and other states have rules of their own;
  // what follows is asked in the city and on the map alone.
  if (IsTaught() || !(IsHome() || IsIn(GameFSM::Instance->mapState))) return "";
  // Whatever a window or a start-up has switched off is on again when they have gone.
  if (!Pointers::Get().enabled) return "nothing can be pressed";
  if (BlockInputHelperForWindows::IsBlockingInput()) return "the camera is held without a window";
  if (CityCamera* camera = CityCamera::current; camera && !camera->CanMove()) return "the camera can't be moved";
  SaveGameManager* saves = SaveGameManager::Instance;
  if (!saves || !saves->IsActive() || !saves->CanSave()) return "nothing is saved";
  return "";
}

// Nobody reads the key of a text or the place of a value.
std::string WhatMustHold::InWords() {
  // Finds keys such as "SHOP_TITLE", the start of "[VALUE" and unfilled places such as "{0}". A
  // key needs two signs or more on both sides of the underscore, so "A_B" passes.
  static const std::regex raw(".*(\\b[A-Z0-9]{2,}_[A-Z0-9_]{2,}|\\[VALUE|\\{[0-9]\\}).*");
  for (const Seen& s : ScreenReader::Read())
    if (s.kind == "Text" && std::regex_match(s.words, raw)) return "a text without words: " + s.name + " " + s.words;
  return "";
}

// What says that it waits ends with three dots.
std::string WhatMustHold::InWaiting() {
  std::map<std::string, double> now;
  // While the server is slow, failing or out of reach, waiting is no fault. Nothing is read then,
  // so waits_ ends up empty and the count begins anew once it answers.
  bool answers = fate_.serverDelay == 0 && fate_.serverFails == 0 && fate_.isOnline && !game_.Outside().backend.fails;
  for (const Seen& s : answers ? ScreenReader::Read() : std::vector<Seen>()) {
    const bool isTrainer = IsTaught() && s.object->IsChildOf(*TutorialHelper::Instance().object);
    if (s.kind != "Text" || !s.words.ends_with("…") || s.covered || isTrainer) continue;
    std::string text = s.name + " " + s.words;
    // A text keeps the age at which it was first seen: one that appears at 100 is a fault once the
    // age passes 120. Since the map is built anew each time, a text that vanishes or changes its
    // words starts over.
    now[text] = waits_.contains(text) ? waits_[text] : game_.Age();
    if (game_.Age() - now[text] > LONGEST_WAIT) return "it waits for ever: " + text;
  }
  waits_ = std::move(now);
  return "";
}

// The order of the lines matters, as Difference compares them by place. Buildings and rewards go
// in as bare counts, resources and gladiators one by one.
std::vector<std::string> WhatMustHold::Belongings(const GameData& game) {
  std::vector<std::string> all;
  for (auto& [name, amount] : game.resources) all.push_back(name + " " + std::to_string(amount));
  for (auto& f : game.fighters)
    all.push_back("gladiator " + f->name + ", experience " + std::to_string(f->totalExperience) + ", items " +
                  std::to_string(f->GetAllItems().size()));
  all.push_back("buildings " + std::to_string(game.buildings.size()));
  all.push_back("rewards " + std::to_string(game.pendingRewards.size()));
  return all;
}

std::string WhatMustHold::AfterLeaving() {
  if (!IsKept()) return "";
  SavedGame saved = SavedGame::Load();
  // Has to come before the save's data is used below.
  if (saved.isNew) return "the save can't be read";
  return Difference("the save", Belongings(*saved.gameData), "the game", Belongings(*CurrentGame::gameData));
}

// An empty answer promises nothing, and AfterStart skips its comparison when it is given nothing.
// With `ends` the live game is the measure, otherwise the save, which is what a game broken off in
// the middle leaves behind.
std::string WhatMustHold::WhatIsHeld(bool ends) {
  // What is paid and not handed out yet comes with the next start, and so does what was won at a wheel that is gone.
  bool isOwed = SpinController().HasGame() ||
                std::ranges::any_of(StoreSale::ReadAll(), [](auto& sale) { return !sale.isConfirmed; });
  if (!IsKept() || isOwed) return "";
  SavedGame saved = SavedGame::Load();
  bool isCityStillToCome = saved.isNew || saved.gameData->buildings.empty();
  // A save without buildings is too early to hold the next life to, unless the game was closed in
  // good order.
  if (!ends && isCityStillToCome) return "";
  std::string lines;
  for (auto& line : Belongings(ends ? *CurrentGame::gameData : *saved.gameData)) lines += line + "\n";
  return lines;
}

std::string WhatMustHold::AfterStart() const {
  if (!*fate_.held || !IsKept()) return "";
  std::vector<std::string> before, now = Belongings(*CurrentGame::gameData);
  std::istringstream in(fate_.held);
  for (std::string line; std::getline(in, line);) before.push_back(line);
  // What mates have given him meanwhile comes with the start.
  for (auto* all : {&before, &now})
    std::erase_if(*all, [](const std::string& line) {
      // Dropped from both lists, such as "CLAN_RED_ORB 3", because one line more on one side would
      // shift all that follow and make them differ.
      return line.starts_with("CLAN_") && line.find("_ORB") != std::string::npos;
    });
  return Difference("the last life", before, "the next one", now);
}

/*
 * Keeps the game of one device in a process of its own and drives it over a socket pair: a step
 * goes in as a line, and a DeviceView comes back as a line of JSON. FamilyDevice::Do puts the time
 * into the shared State, starts a life when told to, sends the step and takes a missing answer for
 * the end of that life. On the other side FamilyGame does the step, itself or through Hands, and
 * then looks at the screen and the player's data. What must outlast a life, such as the clock's
 * lead or a full disk, stands in State, which both processes use.
 */
#include "FamilyDevice.h"

#include <sys/socket.h>
#include <unistd.h>

#include <filesystem>
#include <sstream>

#include "Hands.h"
#include "WhatMustHold.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/storage/SaveGameManager.h"
#include "data/storage/SaveSoon.h"
#include "engine/files/files.h"
#include "engine/files/json.h"
#include "flow/GameFSM.h"
#include "online/QevOnlineManager.h"
#include "rules/shop/ShopManager.h"
#include "services/backend/BackendServer.h"

DESCRIBE(DeviceView) { FIELDS(hasCity, isFree, isHome, isOnline, isSignedIn, player, guest, asks, deeds); }

namespace {
namespace fs = std::filesystem;
const std::string DEED = "family ";    // what a player has done once, and would miss
constexpr double A_PRESS = 0.05;       // seconds
constexpr unsigned LONGEST_STEP = 60;  // seconds of real time; then the game hangs

Options For(const std::string& folder) {
  Options options;
  options.headless = options.experienced = true;
  options.dataFolder = folder + "/data";
  return options;
}

// One life of the game on a device.
class FamilyGame {
 public:
  // The comma sets the clock before Game is built, so that its construction already sees this
  // device's time. SetClock reads state_, which is declared first and so is ready by then.
  // silence_ stands before game_ too and therefore outlives it.
  FamilyGame(FamilyDevice::State& state, const std::string& folder)
      : state_(state), game_((SetClock(), For(folder))), hands_(game_, state.fate, folder), folder_(folder) {
    Files::SimulateFullDisk(state_.isFull);
    SetServerClock();
    game_.Begin();
    game_.Outside().purchases.askPlayer = nullptr;  // he always pays
  }
  void Do(const std::string& step);
  DeviceView Look() const;

 private:
  void SetClock() const { DeviceClock::Set(DateTime(state_.fate.now, DateKind::Utc)); }
  void SetServerClock();
  void DoAtHome(const std::string& what, const std::string& value);
  void Answer(const char* button);

  FamilyDevice::State& state_;
  Log::Silence silence_;
  Game game_;
  Hands hands_;
  const std::string folder_;
};

// It has the right time, whatever it thinks of this device's.
void FamilyGame::SetServerClock() {
  BackendStandIn& backend = game_.Outside().backend;
  DateTime now = DeviceClock::UtcNow() - TimeSpan::Hours(state_.hoursAhead);
  // The former lead is taken away before the server is asked for its time, so that the new one is
  // measured without it. With hoursAhead 3 and the device at 21:00, `now` is 18:00.
  backend.SetDeviceClockAhead({});
  backend.SetDeviceClockAhead(backend.Server().Now() - now);
}

void FamilyGame::Do(const std::string& step) {
  SetClock();
  std::istringstream in(step);
  std::string what, value;
  in >> what >> value;
  if (what == "yes" || what == "no") {
    Answer(what == "yes" ? "yesButton" : "noButton");
  } else if (what == "leave" || what == "return") {
    // One assignment serves both: `leave` gives true to State and to Pause, `return` gives false.
    // Look reads isAway, and a device that is away is neither free nor at home.
    game_.Pause(state_.isAway = what == "leave");
  } else if (what == "full" || what == "free") {
    Files::SimulateFullDisk(state_.isFull = what == "full");
  } else if (what == "clock") {
    SetServerClock();
  } else if (what == "look") {
    Files::Write(folder_ + "/screen", WhatMustHold::Where() + "\n" + ScreenReader::Describe());
  } else {
    // Hands passes over words it does not know, such as `earn` or `login`; these are done below. A
    // deed needs only a city with nothing over it, the others one at rest as well. For a deed this
    // is asked again after three frames, since something may have opened meanwhile.
    hands_.Do(step);
    bool earns = what == "earn" && Look().isFree;
    if (earns) hands_.Pass(A_PRESS);  // he can do nothing in a city that is open for a single picture
    if (earns ? Look().isFree : Look().isHome) DoAtHome(what, value);
    if (earns) hands_.Pass(A_PRESS);  // it is saved right after its picture
  }
}

void FamilyGame::DoAtHome(const std::string& what, const std::string& value) {
  AccountLink& account = GameFSM::Instance->account;
  SignInKind kind = value == "Games" ? SignInKind::Games : SignInKind::Identity;
  if (what == "earn") {
    // DeedsIn knows a deed by this prefix and cuts it off again. The same deed done twice stays
    // one, as 1 is assigned and not added.
    CurrentGame::gameData->saveGameStats[DEED + value] = 1;
    SaveSoon("Upgrade Building");
  } else if (what == "buy") {
    ShopManager::Instance->Buy(*TarskShopItem::Find("hardCoinPack1"), {});
  } else if (what == "login") {
    CurrentGame::gameData->hasAccountGift = true;  // it would stand in the way
    account.LoginWithAccount(kind, {});
  } else if (what == "logout") {
    account.LogoutOfAccount(kind, {});
  } else if (what == "unlink") {
    account.UnlinkAccount({});
  }
}

// The other question may follow at once, and is another step.
void FamilyGame::Answer(const char* button) {
  constexpr int MOST_PRESSES = 20;
  // Kept as it was at first: when Look tells another question, the loop ends. If twenty tries do
  // not close this one, it is still open in the view that is sent back.
  const std::string asked = Look().asks;
  for (int i = 0; i < MOST_PRESSES && SaveConflicts::IsAsking() && Look().asks == asked; ++i) {
    hands_.Pass(0.1);
    // Whatever is found as "Yes" goes first if it is uncovered, for `no` as well, so that a
    // refusal that must be confirmed is confirmed.
    auto sure = ScreenReader::Find("Yes");
    if (!sure || sure->covered) sure = ScreenReader::Find(button);
    if (sure && !sure->covered) hands_.Press(*sure);
  }
}

DeviceView FamilyGame::Look() const {
  DeviceView view;
  auto door = ScreenReader::Find("missions");
  view.isFree = !state_.isAway && CurrentGame::gameData && door && !door->covered;
  view.isHome = view.isFree && WhatMustHold::IsHome() && GameFSM::Instance->IsAtRest();
  view.isOnline = QevOnlineManager::IsOnline();
  view.isSignedIn = std::ranges::any_of(std::array{SignInKind::Identity, SignInKind::Games},
                                        [](auto kind) { return Services::Get().signIn.IsSignedIn(kind); });
  view.guest = Services::Get().backend.PlayerId();
  if (SaveConflicts::IsAsking())
    view.asks = ScreenReader::Find("This account has a city") ? DeviceView::ACCOUNT : DeviceView::CITY;
  view.hasCity = CurrentGame::User() && CurrentGame::gameData;
  if (!view.hasCity) return view;
  view.player = CurrentGame::UserId();
  auto deeds = FamilyDevice::DeedsIn(*CurrentGame::gameData);
  view.deeds = {deeds.begin(), deeds.end()};
  return view;
}
}  // namespace

std::set<std::string> FamilyDevice::DeedsIn(const GameData& game) {
  std::set<std::string> all(game.grantedTransactions.begin(), game.grantedTransactions.end());
  for (auto& [name, count] : game.saveGameStats)
    if (name.starts_with(DEED)) all.insert(name.substr(DEED.size()));
  return all;
}

void FamilyDevice::TurnOn() {
  // Only the first start finds no data folder. The link makes backend.db the one file of all
  // devices, and later lives find it in place.
  if (!fs::exists(folder_ + "/data")) {
    fs::create_directories(folder_ + "/data");
    fs::create_symlink(server_, folder_ + "/data/backend.db");
  }
  int ends[2];
  if (socketpair(AF_UNIX, SOCK_STREAM, 0, ends) != 0) throw std::runtime_error("no way to a device");
  state_->isAway = false;
  process_.emplace(folder_ + "/output", [&] {
    FILE* steps = fdopen(ends[1], "r");
    char* line = nullptr;
    size_t room = 0;
    // Set before the game is built and again for each step, so the start has its own 60 seconds.
    // The wait for the next line counts as well: a parent that pauses longer loses the game.
    alarm(LONGEST_STEP);
    auto game = std::make_unique<FamilyGame>(*state_, folder_);
    for (ssize_t length; (length = getline(&line, &room, steps)) > 0;) {
      alarm(LONGEST_STEP);
      std::string step(line, size_t(length - 1));
      // `kill` leaves out the pause that `close` goes through first. Neither sends an answer, and
      // by that the parent knows that this life is over.
      if (step == "kill") return 0;
      if (step == "close") return game->Do("leave"), game.reset(), 0;
      game->Do(step);
      dprintf(ends[1], "%s\n", ToJson(game->Look()).c_str());
    }
    return 0;
  });
  // The parent must give up its copy of the other end. Otherwise getline in Do would wait for ever
  // for a process that has died.
  close(ends[1]);
  line_ = ends[0];
  answers_ = fdopen(line_, "r");
}

std::string FamilyDevice::TurnOff() {
  if (!process_) return "";
  // Shut for writing, not closed: the game reads the end of its input even if another copy of this
  // end is open somewhere. Closing answers_ later closes line_ too, as both are one descriptor.
  shutdown(line_, SHUT_WR);
  std::string death = process_->Wait().death;
  fclose(answers_);
  process_.reset();
  return death;
}

std::string FamilyDevice::Do(const std::string& step, DateTime now) {
  if (step.starts_with("clock ")) state_->hoursAhead = std::stod(step.substr(6));
  // Set even while the device is off, so that the next start finds it. After `clock 3`, 18:00
  // becomes 21:00.
  state_->fate.now = (now + TimeSpan::Hours(state_->hoursAhead)).ticks;
  // `start` is then sent on like any step. Hands presses nothing for it, but the answer fills
  // `view` once the game is up.
  if (step == "start" && !IsOn()) TurnOn();
  if (!IsOn()) return "";
  dprintf(line_, "%s\n", step.c_str());
  char* line = nullptr;
  size_t room = 0;
  bool isAnswered = getline(&line, &room, answers_) > 0;
  if (isAnswered) FromJson(std::string(line), view);
  free(line);
  return isAnswered ? "" : TurnOff();
}

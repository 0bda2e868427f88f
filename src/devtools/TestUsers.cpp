// Ten players for tests. Each is signed in on a way of his own to the server, one after the other, so that the player
// of this machine stays who he is.
#include "data/clans/ClanInfoData.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserInfo.h"
#include "data/serialization/CompactSave.h"
#include "data/serialization/QevSerializator.h"
#include "data/storage/GameRecovery.h"
#include "devtools/DeveloperMenu.h"
#include "devtools/staff/StaffDesk.h"
#include "engine/base/letters.h"
#include "engine/base/log.h"
#include "engine/base/plain_text.h"
#include "engine/input/input.h"
#include "engine/world/awaited.h"
#include "engine/world/world.h"
#include "online/PackedSave.h"
#include "online/PlayFabCore.h"
#include "online/QevOnlineManager.h"
#include "rules/clan_wars/server/WarRequests.h"
#include "rules/clans/Clan.h"
#include "rules/clans/server/ClanRequests.h"
#include "services/backend/NameRequests.h"
#include "services/backend/PlayerRequests.h"
#include "services/backend/StatisticRequests.h"

// Holds the ten players and the batch that runs one step for each chosen one. A button makes a
// step and gives it to StartIterator; Iterator then signs in one player after the other, runs the
// step for him and waits for his Done, whose text lands in said. The choice must not change while
// a batch runs, as both the loop and the progress read it.
class TestUsers : public Component {
 public:
  struct TestUserData {
    // Only what the last clan answer told: empty for no clan, and also before anything was asked.
    std::string clanID;
    bool isSelected = false;
    std::string said;  // how his last step ended
  };
  using Done = std::function<void(std::string)>;
  using StepMethod = std::function<void(TestUsers&, size_t, Done)>;
  static constexpr size_t numberOfTestUsers = 10;
  // For signing in, a first city and the step together.
  static constexpr double LONGEST_STEP = 10;  // seconds
  DESCRIBED_CLASS(TestUsers)
  static TestUsers& Get();

  std::array<TestUserData, numberOfTestUsers> testUsers;
  std::array<std::string, 2> clanIDs;         // that they join and leave
  std::map<std::string, ClanInfoData> clans;  // as last heard of
  std::string fameToSetStr = "1000", powerToSetStr = "1000", arenaIndexStr = "#0", pointsToPostStr = "3";
  bool selectAll = false;  // stays on until the last of them is let go

  void SelectAll();
  // With Shift from the one that was pressed before to this one, with Control none of them.
  void CheckSelection(size_t index);
  size_t SelectedCount() const;
  void MustBeIdle() const;
  void StartIterator(StepMethod step);
  std::string Progress() const;
  std::function<float()> ProgressBar() const;  // none without several to wait for
  std::string TeamSymbol(size_t who) const;    // of the clan that he is in: one of the two, or another

  // An error ends the step at once with its message, and only a success goes on to then. That
  // function has to see to it that done is called in the end, or the batch waits until
  // LONGEST_STEP is over.
  template <class Request, class Then>
  void Ask(size_t who, const Request& request, Done done, Then then) {
    WayOf(who).Ask(request, {this, [done, then](const auto& result) {
                               result.IsSuccess() ? then(result.answer) : done(result.error.message);
                             }});
  }
  // He has that clan now, or none.
  void TakeClan(size_t who, const std::optional<ClanInfoData>& clan, const Done& done);

 private:
  static BackendStandIn& WayOf(size_t who) { return StaffDesk::ServerHere().WayOf(NameOf(who)); }
  static std::string NameOf(size_t who) { return "TestUser" + std::to_string(who + 1); }
  static std::map<std::string, std::string> MakeCity(size_t who);
  void Login(size_t who, std::function<void()> then, Done done);
  Routine Iterator(StepMethod step);
  void RefreshClanDetails(const std::string& clanID);
  RoutineHandle batch_;
  // Those whose turn is over, with an answer or without.
  size_t counted_ = 0;
  // The one that was pressed last, where a range begins; none before the first press.
  std::optional<size_t> lastIndex_;
};
DESCRIBE(TestUsers) { type.Base<Component>(); }

// Found in the world or added to the DeveloperMenu's object, which has to be there by then. The
// buttons ask here each time instead of keeping a reference.
TestUsers& TestUsers::Get() {
  if (auto* users = World::Get().Find<TestUsers>()) return *users;
  return World::Get().Find<DeveloperMenu>()->object->Add<TestUsers>();
}

size_t TestUsers::SelectedCount() const {
  return size_t(std::count_if(testUsers.begin(), testUsers.end(), [](auto& user) { return user.isSelected; }));
}

// Comes before each change of the choice and each start.
void TestUsers::MustBeIdle() const {
  if (batch_.IsRunning()) throw Cheats::Fault{"they are still busy"};
}

void TestUsers::SelectAll() {
  MustBeIdle();
  selectAll = !selectAll;
  for (auto& user : testUsers) user.isSelected = selectAll;
}

// A plain press flips the one. With Shift or Control the whole range from the last pressed is set,
// both ends included: 2 and then Shift with 6 chooses 2 to 6. If both keys are held Shift decides,
// and without an earlier press the keys make no difference.
void TestUsers::CheckSelection(size_t index) {
  MustBeIdle();
  bool shift = Input::Get().IsHeld(GetClock(), Key::Shift), control = Input::Get().IsHeld(GetClock(), Key::Control);
  if ((shift || control) && lastIndex_)
    for (size_t i = std::min(*lastIndex_, index); i <= std::max(*lastIndex_, index); ++i)
      testUsers[i].isSelected = shift;
  else
    testUsers[index].isSelected ^= true;
  lastIndex_ = index;
  // Changes only at the ends, so with some of them chosen it keeps what it was.
  if (const size_t count = SelectedCount(); count == 0 || count == testUsers.size()) selectAll = count > 0;
}

std::string TestUsers::Progress() const {
  if (!batch_.IsRunning()) return "";
  return std::to_string(counted_) + " of " + std::to_string(SelectedCount());
}

std::function<float()> TestUsers::ProgressBar() const {
  if (!batch_.IsRunning() || SelectedCount() < 2) return nullptr;
  // The 1 guards against dividing by zero if this is still called when nobody is chosen any more.
  return [this] { return float(counted_) / float(std::max<size_t>(1, SelectedCount())); };
}

std::string TestUsers::TeamSymbol(size_t who) const {
  const std::string& clan = testUsers[who].clanID;
  // The empty id comes first: otherwise a player without a clan would pass for a member of a clan
  // whose id was not typed yet.
  return clan.empty() ? "" : clan == clanIDs[0] ? " (1)" : clan == clanIDs[1] ? " (2)" : " (?)";
}

void TestUsers::StartIterator(StepMethod step) {
  MustBeIdle();
  if (!SelectedCount()) throw Cheats::Fault{"choose some of them"};
  batch_ = StartRoutine(Iterator(std::move(step)));
}

Routine TestUsers::Iterator(StepMethod step) {
  counted_ = 0;
  for (size_t i = 0; i < testUsers.size(); ++i) {
    if (!testUsers[i].isSelected) continue;
    Awaited<std::string> asked;
    Done done = asked.Taker();
    testUsers[i].said = "...";
    // Login and the step get the same done: a failed login ends the turn with its error, and the
    // step is not run.
    Login(
        i, [this, i, step, done] { step(*this, i, done); }, done);
    co_await asked.Within(LONGEST_STEP);
    testUsers[i].said = asked.Get().value_or("no answer");
    ++counted_;
  }
  if (Clan::HasClan()) Clan::GetMyClan();  // they may have come or gone
  // Only asked for, not waited for: the answers may come after the batch has ended.
  for (const std::string& clan : clanIDs) RefreshClanDetails(clan);
  constexpr float BAR_IS_FULL = 0.35f;
  if (SelectedCount() > 1) co_await Seconds(BAR_IS_FULL);
}

// By one of them who is in it; without any nobody knows it any more.
void TestUsers::RefreshClanDetails(const std::string& clanID) {
  // Forgotten first, so that old numbers don't stay when nobody is in the clan or the request
  // fails.
  clans.erase(clanID);
  for (size_t i = 0; i < testUsers.size(); ++i)
    if (!clanID.empty() && testUsers[i].clanID == clanID)
      return Ask(
          i, GetMyClan{}, [](const std::string&) {},
          [this](const MyClanAnswer& answer) {
            if (answer.clan) clans[answer.clan->teamId] = *answer.clan;
          });
}

// The one that is played here, where everybody and everything has an id of its own.
std::map<std::string, std::string> TestUsers::MakeCity(size_t who) {
  // Written and read again for a copy of its own, so the changes below don't touch the game that
  // is played. A game has to be loaded, as the pointer is not tested.
  auto game = QevSerializator<GameData>::Deserialize(QevSerializator<GameData>::Serialize(*CurrentGame::gameData));
  GameRecovery::ReadOver(*game, CompactSave::Serialize(*game));
  UserInfo user;
  user.OnLoad();
  user.customUsername = user.deviceName = NameOf(who);
  game->FillExtraData(user);  // a first start takes name and level from there
  return {{QevOnlineManager::USER_INFO_KEY, QevSerializator<UserInfo>::Serialize(user)},
          {QevOnlineManager::SAVE_KEY, PackedSave::Pack(QevSerializator<GameData>::Serialize(*game))}};
}

// An account with data is ready at once. A new one gets its name and then its city, each after the
// success of the one before. The city has to come last: data is what tells a finished account, so
// one that broke off halfway is completed at the next login.
void TestUsers::Login(size_t who, std::function<void()> then, Done done) {
  Ask(who, LoginWithCustomID{NameOf(who), true}, done, [=, this](const LoginWithCustomID::Answer& login) {
    if (!login.userData.empty()) return then();
    Ask(who, ChangeUserName{NameOf(who)}, done,
        [=, this](const auto&) { Ask(who, UpdateUserData{MakeCity(who)}, done, [then](const auto&) { then(); }); });
  });
}

void TestUsers::TakeClan(size_t who, const std::optional<ClanInfoData>& clan, const Done& done) {
  testUsers[who].clanID = clan ? clan->teamId : "";
  if (clan) clans[clan->teamId] = *clan;
  Log::Info("<color=green>GetClanID: Success!</color>\nhasClan = {0}, clanID = {1}", clan.has_value(),
            testUsers[who].clanID);
  done(clan ? clan->teamName : "no clan");
}

namespace {
constexpr int MOST = 1'000'000'000;

int ReadWhole(const std::string& text, int most) {
  int number;
  // ReadNumber is tested first, as number has no value until it succeeds. Both 0 and most itself
  // are allowed.
  if (!ReadNumber(text, number) || number < 0 || number > most) throw Cheats::Fault{"Can't parse " + text + " to int!"};
  return number;
}

// Serves the requests that MyClanAnswer answers: joining, leaving and asking differ only in the
// request, and each success ends in TakeClan.
TestUsers::StepMethod AsksClan(auto request) {
  return [request](TestUsers& all, size_t who, TestUsers::Done done) {
    all.Ask(who, request, done,
            [&all, who, done](const MyClanAnswer& answer) { all.TakeClan(who, answer.clan, done); });
  };
}

TestUsers::StepMethod Statistic(const char* name, const std::string& text) {
  // Read once when the step is made, so a wrong text stops it before anybody is signed in. The
  // name is kept as a pointer and has to be a literal.
  int value = ReadWhole(text, MOST);
  return [=](TestUsers& all, size_t who, TestUsers::Done done) {
    all.Ask(who, UpdateStatistics{{{name, value}}}, done,
            [=](const auto&) { done(std::string(name) + " " + std::to_string(value)); });
  };
}

// "#2": the third arena.
TestUsers::StepMethod PostArenaAttack(const TestUsers& typed) {
  std::string text = typed.arenaIndexStr;
  std::erase(text, '#');
  int arena, points;
  // Points go from 0 to 3; the arena has only the lower limit here.
  if (!ReadNumber(text, arena) || !ReadNumber(typed.pointsToPostStr, points) || arena < 0 || points < 0 || points > 3)
    throw Cheats::Fault{"Can't parse both input values: (" + typed.pointsToPostStr + ", " + text + ") to integers!"};
  return [=](TestUsers& all, size_t who, TestUsers::Done done) {
    // The result is posted only after the start was accepted; if the start fails, done gets its
    // error and no points are sent.
    all.Ask(who, ClanWarsAttackStarted{arena}, done, [=, &all](const auto&) {
      all.Ask(who, ClanWarsPostAttackResult{arena, points}, done,
              [done](const ClanWarsPostAttackResult::Answer& answer) {
                done("the score moved by " + std::to_string(answer.Score));
              });
    });
  };
}

// The step is made when the button is pressed, from the fields as they are then. What it throws
// comes before StartIterator, so no batch begins.
Panel::Button Runs(const char* label, std::function<TestUsers::StepMethod()> step) {
  return {label, [step] { TestUsers::Get().StartIterator(step()); }};
}

Panel::Row ClanRow(size_t which) {
  // Cut by letters and not by bytes, so that no letter of several bytes is split.
  constexpr size_t ROOM = 18;  // letters
  std::string label = which ? "Second clan" : "First clan";
  TestUsers& all = TestUsers::Get();
  if (auto known = all.clans.find(all.clanIDs[which]); known != all.clans.end())
    label += Log::Fill(": {0} {1}/{2}",
                       {ToUtf8(ToLetters(known->second.teamName).substr(0, ROOM)),
                        std::to_string(known->second.memberCount), std::to_string(ClanInfoData::MAX_MEMBERS)});
  return {label,
          [which] { return TestUsers::Get().clanIDs[which]; },
          {Runs("Join", [which] { return AsksClan(JoinClan{TestUsers::Get().clanIDs[which]}); }),
           Runs("Leave", [] { return AsksClan(LeaveClan{}); })},
          [which](const std::string& text) { TestUsers::Get().clanIDs[which] = text; },
          "its id"};
}

// Takes the text as typed, without a check; that comes when a step is made from it.
Panel::Row FieldRow(const char* label, std::string TestUsers::*field, const char* name,
                    std::vector<Panel::Button> buttons) {
  return {.label = label,
          .value = [field] { return TestUsers::Get().*field; },
          .buttons = std::move(buttons),
          .write = [field](const std::string& text) { TestUsers::Get().*field = text; },
          .name = name};
}

struct DeviceLoginTest {
  // Goes by a way called device, apart from those of the ten, so signing in here leaves theirs as
  // they are.
  static void LoginButton(const std::string& m_fakeUniqueDeviceID) {
    StaffDesk::ServerHere().WayOf("device").Ask(LoginWithCustomID{m_fakeUniqueDeviceID, true}, [](const auto& login) {
      StaffDesk::Tell(!login.IsSuccess()          ? "Login process failed: " + login.error.message
                      : login.answer.newlyCreated ? "A new player: " + login.answer.playerId
                                                  : login.answer.userName + " " + login.answer.playerId);
    });
  }
};

// They join the player's clan, for what one member alone can't have.
CHEAT("Clan mates", "[NUMBER]") {
  if (!Clan::HasClan()) throw Cheats::Fault{"the player has no clan"};
  TestUsers& all = TestUsers::Get();
  // Asked before the choice is overwritten below, not only in StartIterator.
  all.MustBeIdle();
  int wanted = words.Number("number", 1, TestUsers::numberOfTestUsers, 1);
  // Chooses the first ones and lets all others go: 3 chooses 0 to 2.
  for (size_t i = 0; i < all.testUsers.size(); ++i) all.testUsers[i].isSelected = int(i) < wanted;
  all.StartIterator(AsksClan(JoinClan{Clan::Current()->teamId}));
}

// Whoever belongs to that device; the player of this one stays signed in.
Panel::Row DeviceRow() { return Panel::Asks("Device", "its id", "Login", DeviceLoginTest::LoginButton); }

// The game itself begins again as whoever has that id.
CHEAT("Custom id", "[ID]") {
  PlayFabCore& core = *PlayFabCore::Instance;
  core.customId = words.Text("id", "");
  // Without an id the custom one is switched off, and the restart has to come after both are set.
  core.useCustomID = !core.customId.empty();
  Cheats::Must("Restart");
}

PANEL("Test users") {
  TestUsers& all = TestUsers::Get();
  // Does nothing of its own, since Iterator has signed the player in before it calls the step.
  auto logIn = [] { return [](TestUsers&, size_t, TestUsers::Done done) { done("signed in"); }; };
  std::vector<Panel::Row> rows{
      {.label = "Those chosen below",
       .value = [] { return TestUsers::Get().Progress(); },
       .buttons = {{"ALL", [] { TestUsers::Get().SelectAll(); }, "selectAll", all.selectAll},
                   Runs("Login", logIn),
                   Runs("Get Clan", [] { return AsksClan(GetMyClan{}); })},
       .progress = all.ProgressBar(),
       .fill = "teal"},
      ClanRow(0),
      ClanRow(1),
      FieldRow("Fame", &TestUsers::fameToSetStr, "fameToSetStr",
               {Runs("Set Fame", [] { return Statistic("Fame", TestUsers::Get().fameToSetStr); })}),
      FieldRow("Power", &TestUsers::powerToSetStr, "powerToSetStr",
               {Runs("Set Power", [] { return Statistic("Power", TestUsers::Get().powerToSetStr); })}),
      FieldRow("Arena", &TestUsers::arenaIndexStr, "arenaIndexStr", {}),
      FieldRow("Points there", &TestUsers::pointsToPostStr, "pointsToPostStr",
               {Runs("Attack", [] { return PostArenaAttack(TestUsers::Get()); })})};
  for (size_t i = 0; i < all.testUsers.size(); ++i)
    rows.push_back({.label = Log::Fill("Test {0}", {std::to_string(i + 1)}) + all.TeamSymbol(i),
                    .value =
                        [i] {
                          const auto& user = TestUsers::Get().testUsers[i];
                          return user.said + (user.isSelected ? "  chosen" : "");
                        },
                    .buttons = {{"Choose", [i] { TestUsers::Get().CheckSelection(i); }}}});
  rows.push_back(DeviceRow());
  rows.push_back(Panel::Asks("Play as", "an id; none: the device's", "Begin", [](const std::string& id) {
    Cheats::Must("Custom id", id.empty() ? std::vector<std::string>() : std::vector{id});
  }));
  return rows;
}
}  // namespace

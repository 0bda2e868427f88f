// What happens in fights, in a file for each: a line for every turn, blow, skill and death, with its tick.
#include <fstream>

#include "data/player/DeveloperMode.h"
#include "devtools/Panel.h"
#include "devtools/TheFight.h"
#include "engine/base/log.h"
#include "engine/files/files.h"
#include "engine/files/preferences.h"
#include "engine/world/world.h"
#include "rules/fight/CombatFeedback.h"
#include "rules/fight/ReplayClock.h"
#include "rules/fight/TurnsManager.h"

// The listeners are attached once and stay; whether a fight is written depends only on whether
// Begin has opened a file, because LogLine drops whatever comes while none is open.
class CombatLogger : public Component {
 public:
  static constexpr const char* KEY = "CombatLog";
  static constexpr const char* CONSOLE_KEY = "CombatLogInConsoleToo";
  DESCRIBED_CLASS(CombatLogger)
  static bool IsOn() { return Preferences::GetInt(KEY, 0) > 0; }
  void LogLine(const std::string& text);
  void ClearLog();  // of the last fight
  // Read once when the component is made, unlike IsOn, which asks the preferences at each call.
  bool logInConsoleToo = Preferences::GetInt(CONSOLE_KEY, 0) > 0;

 protected:
  void OnCreate() override;

 private:
  void Begin();
  std::ofstream file_;
  std::string fileName_;
};
DESCRIBE(CombatLogger) { type.Base<Component>(); }

void CombatLogger::OnCreate() {
  CombatManager::OnCombatStarted.Add(this, [this](CombatManager&) { Begin(); });
  AbstractFighter::OnSkillStarted.Add(
      this, [this](AbstractFighter& who, bool) { LogLine(TheFight::NameOf(who) + " uses a skill"); });
  AbstractFighter::OnKilled.Add(this, [this](AbstractFighter& who) { LogLine(TheFight::NameOf(who) + " dies"); });
  // Blows are announced by each fighter and not for all at once, so the logger has to join every
  // fighter when he is equipped. The handler hands the result back unchanged, as it only reads it.
  AbstractFighter::OnEquip.Add(this, [this](AbstractFighter& who) {
    who.OnPreAttack.Add(this, [this](AttackResultPtr result) {
      LogLine(result->ToString());
      return result;
    });
  });
  CombatFeedback::ShowDamageLabel.Add(this, [this](Object& who, float change, AttackTypes type, bool critical,
                                                   DamageTypes) {
    // The label may belong to an object that is no fighter; then the object's own name is written.
    auto* fighter = who.Get<AbstractFighter>();
    LogLine(Log::Fill("{0}: {1} life, {2}{3}", {fighter ? TheFight::NameOf(*fighter) : who.name, Log::ToText(change),
                                                EnumName(type), critical ? ", critical" : ""}));
  });
}

// The switch is read here alone, so turning it on or off during a fight counts from the next one.
// The old file is closed before that test, or a fight with the switch off would be added to the
// log of the one before.
void CombatLogger::Begin() {
  file_.close();
  TurnsManager::OnTurnStepStarts.RemoveAll(this);  // each fight's order of play forgets who listened to it
  if (!IsOn()) return;
  auto logTurn = [this](ITurnTarget* who) {
    // A turn target that is no fighter, or none at all, gives null here and no line.
    if (auto* fighter = dynamic_cast<AbstractFighter*>(who)) LogLine(TheFight::NameOf(*fighter) + " is on turn");
  };
  TurnsManager::OnTurnStepStarts.Add(this, logTurn);
  std::string folder = Files::DataFolder() + "/Combat Logs For Development/";
  Files::MakeFolder(folder);
  // The name goes down to the minute only: fights begun at 14:05:10 and 14:05:50 share one file,
  // and opening it for appending keeps the lines of the first.
  fileName_ = folder + "Replay Log_" + DeviceClock::Now().Format("dd_MM_yyyy_HH_mm") + "_log.txt";
  file_.open(fileName_, std::ios::app);
  Log::Info("[CombatLogger] replayManager: {0}", fileName_);
  logTurn(TheFight::Running().Arena.TurnsManager->StepTarget);  // the first one is already on his way
}

void CombatLogger::LogLine(const std::string& text) {
  if (!file_.is_open()) return;
  std::string line = "[Tick: " + std::to_string(ReplayClock::GetCurrentTick()) + "]" + text;
  // std::endl flushes each line, so the file is complete up to the last event even if the game
  // ends abruptly.
  file_ << line << std::endl;
  if (logInConsoleToo) Log::Info("{0}", line);
}

// Closed before it is deleted, since some systems refuse to delete an open file. The rest of a
// running fight is then not written, until Begin opens the next file. The name is empty until a
// fight has been logged since this component was made, so older logs are out of reach.
void CombatLogger::ClearLog() {
  file_.close();
  if (fileName_.empty() || !Files::Delete(fileName_)) throw Cheats::Fault{"there is no log of a fight"};
  Log::Info("Log Cleared");
}

namespace {
PANEL("Combat log") {
  Ref<CombatLogger> logger = World::Get().Find<CombatLogger>();
  if (!logger) throw Cheats::Fault{"nothing is written down here"};
  return {Panel::Switch("A file for each fight", "recordFile", CombatLogger::IsOn,
                        [](bool on) { Preferences::SetInt(CombatLogger::KEY, on); }),
          Panel::Switch(
              "Also in the console", "logInConsoleToo", [logger] { return logger->logInConsoleToo; },
              [logger](bool on) {
                // Both are needed: the field changes the logger that runs, the preference the one
                // that is made next.
                logger->logInConsoleToo = on;
                Preferences::SetInt(CombatLogger::CONSOLE_KEY, on);
              }),
          {"The last one", {}, {{"Delete", [logger] { logger->ClearLog(); }, "ClearLog"}}},
          {"Missions and their enemies as a table",
           {},
           {{"Export", [] { Cheats::Must("Export missions"); }, "ParseToCSV"}}}};
}
}  // namespace

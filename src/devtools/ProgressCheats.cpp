// Cheats for how far the player has come, and for what takes time.
#include "core/TimeManager.h"
#include "data/enums/MatchDifficulties.h"
#include "data/storage/SaveSoon.h"
#include "devtools/Panel.h"
#include "devtools/ThePlayer.h"
#include "engine/base/date.h"
#include "engine/base/log.h"
#include "rules/league/MultiplayerManager.h"
#include "rules/map/MapPlan.h"
#include "rules/matches/definitions/CampaignMatch.h"
#include "rules/season/SeasonPassManager.h"
#include "tutorials/TutorialConsumableStage.h"

namespace {
// One star for each difficulty. All missions before are won as well.
CHEAT("Won missions", "PATH COUNT [DIFFICULTY]") {
  // Moves the player's progress and clocks by hand, through cheats that check their words and then
  // write straight into the game data or a manager. The pages for tutorials and missions hold no
  // logic of their own for changes: their buttons call these cheats by name with the words filled
  // in. Time is moved for the whole device clock at once, while "Reset timers" only touches chosen
  // records.
  GameData& game = ThePlayer::Game();
  const auto& paths = MissionPath::All();
  int path = words.Number("path", 0, int(paths.size()) - 1);
  int count = words.Number("count", 1, int(paths[size_t(path)]->Missions().size()));
  int stars = int(words.Of("difficulty", MatchDifficulties::NORMAL)) + 1;
  // Has to run before the stars are given, since the loop below raises missions that are already
  // recorded and adds none. The path counts from 0 but the number of missions from 1, hence the
  // minus one.
  if (!MapProgressRules::UnlockPaths(game, size_t(path), size_t(count - 1)))
    throw Cheats::Fault{"the city has no caravan"};
  auto& campaign = MapProgressRules::CampaignOf(game.progress);
  for (int i = 0; i <= path; ++i)
    for (auto& [name, mission] : campaign.pathProgress[paths[size_t(i)]->Id()].missionsData)
      mission.stars = std::max(mission.stars, stars);
  SaveSoon();
}

// How often each mission of the season comes, in the log.
CHEAT("Season draws", "[NUMBER] [LEVEL]") {
  if (!SeasonPassManager::Instance) throw Cheats::Fault{"there is no season"};
  int draws = words.Number("number", 1, 100'000, 1000), level = words.Number("level", 0, 100, 0);
  // Level 0, which is also the default, stands for no level: the second argument is then false.
  SeasonPassManager::Instance->Missions().TestMissionProbabilities(draws, level > 0, level);
}

CHEAT("New challenges", "") {
  auto& campaign = MapProgressRules::CampaignOf(ThePlayer::Game().progress);
  campaign.randonMatchs.clear();
  campaign.generateRandomMatchsDate = {};
}

// Work that was under way ends at its next look at the clock.
void PassTime(double seconds) {
  DeviceClock::Advance(TimeSpan::Seconds(seconds));
  // Kept in step with the clock, because the "Offset Time" button works out its move from this
  // sum. After "Time 2" it has grown by 7200, and setting the offset to 0 takes just that back.
  if (TimeManager::Instance) TimeManager::Instance->devOffsetInSeconds += float(seconds);
}
CHEAT("Time", "HOURS") { PassTime(3600.0 * words.Number("hours", 1, 24 * 400)); }
CHEAT("Seconds later", "NUMBER") { PassTime(words.Number("number", 0, ThePlayer::MOST)); }

CHEAT("Reset timers", "") {
  GameData& game = ThePlayer::Game();
  for (auto& [id, task] : game.taskSaveGame.activeTasks)
    if (task->type == TaskTypes::PRODUCTION) task->status = Veltrin::TaskManaging::Status::CANCELLED;
  Log::Info("Producction timers reset");
  game.merchantChestOpeningTime.clear();
  Log::Info("Merchant open chests timers reset");
  auto& campaign = MapProgressRules::CampaignOf(game.progress);
  campaign.generateRandomMatchsDate = campaign.lastPicked = {};
  Log::Info("Map challenge generation date and Free Chest date reset");
  game.clanDonationsBonuses.clear();
  Log::Info("Clan Orbs Bonus Date reset");
}

// All of them, or one.
CHEAT("Tutorials", "done|again [STAGE]") {
  GameData& game = ThePlayer::Game();
  std::string how = words.Text("word \"done\" or \"again\"");
  // Checked before any stage is touched, so a mistyped word changes nothing.
  if (how != "done" && how != "again") throw Cheats::Fault{"tutorials are \"done\" or begin \"again\""};
  std::string stage = words.Text("stage", "");
  bool isKnown = false;
  for (const TutorialConsumableStage* each : TutorialConsumableStage::All())
    if (stage.empty() || each->name == stage) game.tutorialStages[each->name].consumed = how == "done", isKnown = true;
  if (!isKnown) throw Cheats::Fault{"there is no stage \"" + stage + "\""};
  ThePlayer::Save();
}

PANEL("Tutorials") {
  const GameData& game = ThePlayer::Game();
  // The inner closure copies the stage name, since the reference is gone by the time of the press.
  // An empty name is left out of the words, which makes the cheat take all stages.
  auto sets = [](const char* label, const char* how, const std::string& stage) {
    return Panel::Button{label, [=] {
                           stage.empty() ? Cheats::Must("Tutorials", {how}) : Cheats::Must("Tutorials", {how, stage});
                         }};
  };
  std::vector<Panel::Row> rows{{"All", {}, {sets("Done", "done", ""), sets("Again", "again", "")}}};
  for (const TutorialConsumableStage* stage : TutorialConsumableStage::All()) {
    bool isDone = game.IsTutorialCompleted(stage->name);
    rows.push_back({stage->name,
                    [isDone] { return std::string(isDone ? "done" : ""); },
                    {isDone ? sets("Again", "again", stage->name) : sets("Done", "done", stage->name)}});
  }
  return rows;
}

// All missions of a path up to one, and those of the paths before.
PANEL("Missions") {
  auto& campaign = MapProgressRules::CampaignOf(ThePlayer::Game().progress);
  std::vector<Panel::Row> rows{{"Challenges", {}, {{"New ones", [] { Cheats::Must("New challenges"); }}}}};
  // Counts on across the paths: if the first has 10 missions, the second begins with 11.
  int running = 0;
  for (size_t path = 0; path < MissionPath::All().size(); ++path) {
    const MissionPath& way = *MissionPath::All()[path];
    auto open = campaign.pathProgress.find(way.Id());  // a record made here would open the path
    // A path without a record gives an empty map, so its missions all show no stars.
    const auto won =
        open == campaign.pathProgress.end() ? decltype(open->second.missionsData){} : open->second.missionsData;
    for (size_t i = 0; i < way.Missions().size(); ++i) {
      const std::string& name = way.Missions()[i]->name;
      auto found = won.find(name);
      int stars = found == won.end() ? 0 : found->second.stars;
      rows.push_back({Log::Fill("{0}: ({1}) {2}", {way.Id(), std::to_string(++running), name}),
                      [stars] { return stars ? std::to_string(stars) + " stars" : ""; },
                      {}});
      for (const char* difficulty : {"NORMAL", "HARD", "EPIC"})
        rows.back().buttons.push_back(
            {difficulty, [=] {
               // Turned into what "Won missions" expects: the path from 0, the mission from 1. The
               // third mission of the second path on HARD sends "1", "3" and "HARD".
               Cheats::Must("Won missions", {std::to_string(path), std::to_string(i + 1), difficulty});
             }});
    }
  }
  return rows;
}

// Which opponents the league finds; kept within its own bounds.
CHEAT("League rating", "NUMBER") {
  ThePlayer::Game();
  int rating = words.Number("number", -100, 100);
  // The manager may be absent, and is tested before the rating is handed to it.
  if (!MultiplayerManager::Instance) throw Cheats::Fault{"there is no league"};
  MultiplayerManager::Instance->SetElo(rating);
}
}  // namespace

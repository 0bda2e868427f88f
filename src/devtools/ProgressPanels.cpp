// The season pass, the achievements, and what the city is busy with.
#include "core/tasks/AbstractEntity.h"
#include "data/live_ops/SeasonPassData.h"
#include "data/storage/SaveGameManager.h"
#include "devtools/RecordForm.h"
#include "devtools/ThePlayer.h"
#include "engine/base/log.h"
#include "rules/achievements/AchievementsManager.h"
#include "rules/season/SeasonPassManager.h"

namespace {
// Stops the Complete season button after 200 stages, even if the total progress never reaches 1.
constexpr int MOST_STAGES = 200;

// Throws a fault the page can show, instead of following an instance that is not there. The season
// page calls this before it builds a row.
SeasonPassManager& TheSeason() {
  if (!SeasonPassManager::IsInitialized()) throw Cheats::Fault{"there is no season for this player yet"};
  return *SeasonPassManager::Instance;
}
SeasonPassData& SeasonRecord() { return ThePlayer::Game().m_seasonPassData; }

// Rounds to the nearest whole percent: 0.256 gives "26%".
std::string Percent(float share) { return std::to_string(int(std::lround(share * 100))) + "%"; }

// The difficulty counts from zero inside the mission and from one on the page.
std::string About(const SeasonPassMission& mission) {
  return Log::Fill("{0} of {1}, difficulty {2}, {3} points",
                   {std::to_string(mission.GetCurrentQuantity()), std::to_string(mission.GetTargetQuantity()),
                    std::to_string(mission.GetCurrentDifficulty() + 1), std::to_string(mission.GetScore())});
}

// In any difficulty that it has, into any of the open places.
Panel MissionChoice(int slot) {
  // Slots count from zero, so slot 0 is titled "Place 1".
  return {"Place " + std::to_string(slot + 1), [slot] {
            std::vector<Panel::Row> rows;
            for (auto& mission : SeasonPassMission::GetAll()) {
              Panel::Row row{mission->m_uniqueId};
              // A difficulty that is not enabled gets no button, but the others keep their
              // numbers: with only 0 and 2 enabled, the buttons read 1 and 3.
              for (int difficulty = 0; difficulty < mission->GetDifficultyCount(); ++difficulty)
                if (mission->IsDifficultyEnabled(difficulty))
                  row.buttons.push_back({std::to_string(difficulty + 1), [slot, difficulty, &mission = *mission] {
                                           // The button holds a reference to the mission itself,
                                           // not to the loop variable, so the mission has to
                                           // outlive the page.
                                           SeasonPassMissionSystem::AssignMissionToSlot(SeasonRecord(), slot, mission,
                                                                                        difficulty);
                                           Panel::Back();
                                         }});
              rows.push_back(row);
            }
            return rows;
          }};
}

std::vector<Panel::Row> StageRows() {
  std::vector<Panel::Row> rows;
  const SeasonPassDefinitionSO* season = SeasonPassManager::GetCurrentDefinition();
  // Without a current definition the loop never starts and the page stays empty. Unlike places and
  // difficulties, stages are shown by their index, from 0. The text is worked out when the row is
  // asked for its value, so it follows the score.
  for (int stage = 0; season && stage < season->GetStageCount(); ++stage)
    rows.push_back({"Stage " + std::to_string(stage), [stage] {
                      auto taken = [stage](bool premium) { return SeasonPassManager::IsRewardClaimed(premium, stage); };
                      return std::to_string(SeasonPassManager::GetStageScore(stage)) + " points, " +
                             Percent(SeasonPassManager::GetStageProgress(stage)) +
                             (taken(false) ? ", present taken" : "") + (taken(true) ? ", that of the pass too" : "");
                    }});
  return rows;
}

PANEL("Season pass") {
  // The buttons below keep this reference, so the manager must last as long as the page.
  SeasonPassManager& season = TheSeason();
  std::vector<Panel::Row> rows{
      {"Points",
       [] {
         return std::to_string(SeasonPassManager::GetTotalScore()) + ", " +
                Percent(SeasonPassManager::GetTotalProgress());
       }},
      {"Ends",
       [] {
         return SeasonPassManager::GetEndDateUtc().Format("yyyy-MM-dd HH:mm") +
                (SeasonPassManager::HasEnded() ? ", over" : "");
       }},
      {"Bought",
       [] { return std::string(SeasonPassManager::IsCurrentSeasonPurchased() ? "yes" : "no"); },
       {{"Switch",
         [] { SeasonPassManager::SetCurrentSeasonAsPurchased(!SeasonPassManager::IsCurrentSeasonPurchased()); }}}},
      {"",
       {},
       {{"Complete stage", [&season] { season.CompleteStage(SeasonPassManager::GetCurrentStageIndex()); }},
        {"Complete season",
         [&season] {
           // Progress is asked for before each stage, so a season that is already full completes
           // nothing and the loop ends as soon as the total reaches 1.
           for (int stage = 0; SeasonPassManager::GetTotalProgress() < 1 && stage < MOST_STAGES; ++stage)
             season.CompleteStage(stage);
         }},
        {"Next season", [&season] { season.GoToNextSeason(true); }},
        {"Begins now", [] { SeasonRecord().m_creationDate = CurrentGame::ServerTime(); }},
        {"Stages",
         [] {
           Panel::Open({"Stages", StageRows});
         }},
        {"Record",
         [] { Panel::Open(RecordForm::Page("Season", Place::Of<SeasonPassData>([] { return &SeasonRecord(); }))); }}}}};
  // Counts along with the active missions, empty places included, because the buttons pass it on
  // as the place to act on.
  int slot = 0;
  for (const SeasonPassMission* mission : SeasonPassManager::GetActiveMissions()) {
    Panel::Row row{mission ? mission->GetLocalizedText() : "Nothing"};
    if (mission) {
      row.value = [mission] { return About(*mission); };
      row.buttons = {
          {"Fulfil",
           [mission] { SeasonPassManager::TryAddScoreToMission(mission->m_uniqueId, mission->GetTargetQuantity()); }},
          {"Complete",
           [&season, mission, slot] {
             // The score is added before the mission is completed. The amount is the whole target,
             // not what is left: a mission at 3 of 10 is given 10.
             SeasonPassManager::TryAddScoreToMission(mission->m_uniqueId, mission->GetTargetQuantity());
             if (!season.CompleteMission(slot)) throw Cheats::Fault{"the season is over or complete"};
           }},
          {"Skip", [&season, slot] {
             season.Missions().AssignNewRandomMissionToSlot(SeasonRecord(), slot, ThePlayer::User().GetLevel());
           }}};
    }
    // Stands outside the check above, so an empty place can be given a mission as well.
    row.buttons.push_back({"Other", [slot] { Panel::Open(MissionChoice(slot)); }});
    rows.push_back(row);
    // Must run for an empty place too: if place 0 holds nothing, the mission after it still has to
    // act on slot 1.
    ++slot;
  }
  return rows;
}

// A level is reached by its number, or taken back when it was reached already.
PANEL("Achievements") {
  std::vector<Panel::Row> rows;
  for (const AchievementMission* mission : AchievementsManager::GetListByCategory(GlobalDifficulty::ADVANCED)) {
    Panel::Row row{mission->GetTitle(), [mission] {
                     return std::to_string(int(mission->GetAccumulatedQuantity())) + ", " +
                            std::to_string(mission->GetCurrentDifficulty() + 1) + ". level";
                   }};
    // Levels count from zero here and from one on the buttons.
    for (int level = 0; level < mission->GetMaxDifficulty(); ++level)
      row.buttons.push_back({std::to_string(level + 1), [mission, level] {
                               bool isReached = mission->IsCompleted(level);
                               // The new total is the target of this level, or that of the level
                               // below when this one was reached. With targets 10, 50 and 100,
                               // pressing 2 sets 50 at first and 10 once level 2 is reached;
                               // pressing a reached level 1 sets 0.
                               float total = !isReached ? mission->targetQuantities[size_t(level)]
                                             : level    ? mission->targetQuantities[size_t(level - 1)]
                                                        : 0;
                               if (!AchievementsManager::SetValue(mission->achievementUniqueId, total))
                                 throw Cheats::Fault{"it does not count now: a reward waits, or it is complete"};
                             }});
    rows.push_back(row);
  }
  return rows;
}

PANEL("Work under way") {
  std::vector<Panel::Row> rows;
  for (auto& [id, task] : ThePlayer::Game().taskSaveGame.activeTasks) {
    // A task without a target object is shown by the id of its target.
    std::string what = task->target ? task->target->object->name : task->targetId;
    // Cuts the mark that the engine adds to the names of instances: "House(Clone)" becomes
    // "House". When the mark is absent, find gives npos and the whole name stays.
    what = what.substr(0, what.find("(Clone)"));
    // Both functions take their own copy of the task handle, since the loop's binding is gone by
    // the time they run.
    rows.push_back(
        {EnumName(task->type) + "  " + what,
         [task = task] { return task->GetAutoFormatedDate(); },
         {{"Finish", [task = task] { task->ChangeStatus(Veltrin::TaskManaging::Status::QUICK_COMPLETED, true); }}}});
  }
  if (rows.empty()) rows.push_back({"Nobody works"});
  return rows;
}
}  // namespace

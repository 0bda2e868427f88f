// The season pass and the achievements: how far the player is, and how far he could be.
#include "data/live_ops/SeasonPassData.h"
#include "devtools/RecordForm.h"
#include "devtools/ThePlayer.h"
#include "engine/base/log.h"
#include "rules/achievements/AchievementsManager.h"
#include "rules/season/SeasonPassManager.h"

namespace {
// Before the manager is initialized the Fault comes instead of a use of its instance. Static calls
// on SeasonPassManager do not pass through here, so the windows call it before they build their
// rows.
SeasonPassManager& TheSeason() {
  if (!SeasonPassManager::IsInitialized()) throw Cheats::Fault{"Seasons unavailable for this user yet"};
  return *SeasonPassManager::Instance;
}
SeasonPassData& SeasonRecord() { return ThePlayer::Game().m_seasonPassData; }
// Rounded to the nearest whole number, so 0.375 gives 38 and 0.996 already gives 100. A share
// above 1 is not cut off.
std::string Percent(float share) { return std::to_string(int(std::lround(share * 100))); }

// Builds the row of one stage. The functions in the row hold copies and not the template itself,
// which is a temporary that is gone once the row is made.
struct SeasonPassStageDeveloperTemplate {
  int stageIndex;
  int requiredScore;

  // Value and progress are functions and give the state at the moment they are called. Label and
  // colour are settled here: a stage that is completed afterwards turns green only when the rows
  // are built again.
  Panel::Row Initialize() const {
    auto isClaimed = [stage = stageIndex](bool premium) { return SeasonPassManager::IsRewardClaimed(premium, stage); };
    return {.label = Log::Fill("Stage: {0}", {std::to_string(stageIndex)}),
            .value =
                [=, own = *this] {
                  return std::string(isClaimed(false) ? "regular reward claimed  " : "") +
                         (isClaimed(true) ? "premium reward claimed  " : "") +
                         Log::Fill("Score: {0} / {1}",
                                   {std::to_string(SeasonPassManager::GetStageScore(own.stageIndex)),
                                    std::to_string(own.requiredScore)});
                },
            .name = "m_stageScoreLabel",
            .progress = [stage = stageIndex] { return SeasonPassManager::GetStageProgress(stage); },
            .fill = SeasonPassManager::GetStageProgress(stageIndex) >= 1 ? "green" : "cinnabar"};
  }
};

// One mission: those that are open can be done or passed over, the others can be put into one of the places.
struct SeasonPassMissionDeveloperInfo {
  // A reference, also in each copy that the buttons keep, so the mission has to outlive the rows.
  const SeasonPassMission& m_seasonPassMission;
  int m_activeSlotIndex;  // -1: it is not open

  // The slot is handed on as it is. It can't be -1 from the buttons: Initialize gives those for
  // difficulties to open missions only, and the others bring the slot of their place.
  void AssignMissionToSlot(int slotIndex, int difficulty) const {
    if (!SeasonPassMissionSystem::AssignMissionToSlot(SeasonRecord(), slotIndex, m_seasonPassMission, difficulty))
      throw Cheats::Fault{"the mission has no such difficulty"};
  }
  void DifficultyChanged(int difficultyIndex) const { AssignMissionToSlot(m_activeSlotIndex, difficultyIndex); }
  void AssignInOnOnClickEvent(int slotIndex) const {
    int difficulty = 0;
    // The first enabled difficulty is taken. If only the third of three is enabled, this stops at
    // 2; if none is, it stops at 3, one past the last, and a refusal by the system becomes the
    // Fault in AssignMissionToSlot.
    while (difficulty < m_seasonPassMission.GetDifficultyCount() &&
           !m_seasonPassMission.IsDifficultyEnabled(difficulty))
      ++difficulty;
    AssignMissionToSlot(slotIndex, difficulty);
  }
  void CompleteButtonOnOnClickEvent() const { TheSeason().CompleteMission(m_activeSlotIndex, true); }
  void SkipButtonOnOnClickEvent() const {
    TheSeason().Missions().AssignNewRandomMissionToSlot(SeasonRecord(), m_activeSlotIndex,
                                                        ThePlayer::Game().GetHqLevel());
  }

  std::string GetMissionInfo() const {
    const SeasonPassMission& mission = m_seasonPassMission;
    // At least 1, as it is divided by below. A mission with 3 of 8 shows 38%, and one with a
    // target of 0 shows 1 as its target.
    int target = std::max(1, mission.GetTargetQuantity());
    return Log::Fill("Diff: {0}/{1} Qty:[{2}/{3}] {4}% SkipCost: {5} Score: +{6}",
                     {std::to_string(mission.GetCurrentDifficulty() + 1), std::to_string(mission.GetDifficultyCount()),
                      std::to_string(mission.GetCurrentQuantity()), std::to_string(target),
                      Percent(float(mission.GetCurrentQuantity()) / float(target)),
                      std::to_string(mission.GetSkipCost()), std::to_string(mission.GetScore())});
  }
  // The slot index decides on the buttons: an open mission gets Complete, Skip and its
  // difficulties, another gets the places instead.
  Panel::Row Initialize() const {
    Panel::Row row{.label = m_seasonPassMission.m_uniqueId + " \n" + m_seasonPassMission.GetLocalizedText(),
                   .name = "m_text"};
    row.value = [own = *this] { return own.GetMissionInfo(); };
    if (m_activeSlotIndex >= 0)
      row.buttons = {{"Complete", [own = *this] { own.CompleteButtonOnOnClickEvent(); }, "m_completeButton"},
                     {"Skip", [own = *this] { own.SkipButtonOnOnClickEvent(); }, "m_skipButton"}};
    else
      for (int slot = 0; slot < SeasonPassMissionSystem::ACTIVE_MISSIONS; ++slot) {
        std::string place = std::to_string(slot + 1);
        row.buttons.push_back(
            {"Place " + place, [own = *this, slot] { own.AssignInOnOnClickEvent(slot); }, "m_assignIn" + place});
      }
    // The slot is tested in the loop's condition, so a mission that is not open gets none of
    // these. A disabled difficulty is left out but the others keep their numbers: with the second
    // of three disabled the buttons are 1 and 3.
    for (int difficulty = 0; m_activeSlotIndex >= 0 && difficulty < m_seasonPassMission.GetDifficultyCount();
         ++difficulty)
      if (m_seasonPassMission.IsDifficultyEnabled(difficulty)) {
        std::string number = std::to_string(difficulty + 1);
        row.buttons.push_back({number, [own = *this, difficulty] { own.DifficultyChanged(difficulty); },
                               "m_difficulty" + number, difficulty == m_seasonPassMission.GetCurrentDifficulty()});
      }
    return row;
  }
  // Compares addresses, so it has to be the very object that the manager holds and not a copy. An
  // empty place is a null pointer there: it matches nothing but is counted, which keeps the later
  // slots right.
  static int SlotOf(const SeasonPassMission& mission) {
    int slot = 0;
    for (const SeasonPassMission* open : SeasonPassManager::GetActiveMissions()) {
      if (open == &mission) return slot;
      ++slot;
    }
    return -1;
  }
};

struct SeasonPassDeveloperAllMissionsWindow {
  static std::vector<Panel::Row> Open() {
    // Called only for its check: the window can't be filled before the seasons are there.
    TheSeason();
    std::vector<Panel::Row> rows;
    for (auto& mission : SeasonPassMission::GetAll())
      rows.push_back(
          SeasonPassMissionDeveloperInfo{*mission, SeasonPassMissionDeveloperInfo::SlotOf(*mission)}.Initialize());
    return rows;
  }
};

struct SeasonPassDeveloperPanel {
  static void CompleteStageOnOnClickEvent() { TheSeason().CompleteStage(SeasonPassManager::GetCurrentStageIndex()); }
  static void CompleteSeasonButtonOnOnClickEvent() {
    TheSeason().ReachAllStages();
    ThePlayer::Save();
  }
  static void NextSeasonButtonOnOnClickEvent() { TheSeason().GoToNextSeason(true); }
  static void PurchasedToggle(bool purchased) { SeasonPassManager::SetCurrentSeasonAsPurchased(purchased); }
  static void ResetDateButtonOnOnClickEvent() { SeasonRecord().m_creationDate = CurrentGame::ServerTime(); }
  static void OpenAllMissionsButtonOnOnClickEvent() {
    Panel::Open({"All missions", SeasonPassDeveloperAllMissionsWindow::Open});
  }
  static std::string DateLabel() {
    DateTime end = SeasonPassManager::GetEndDateUtc();
    std::string text = end.Format("yyyy-MM-dd HH:mm");
    if (SeasonPassManager::HasEnded()) return Log::Fill("End Date: {0} HasEnded: YES", {text});
    // Split by division and remainder: 93784 seconds are 1d 2h 3m 4s. An ended season has returned
    // above, so no time left is worked out for it.
    int64_t left = int64_t((end - CurrentGame::ServerTime()).TotalSeconds());
    return Log::Fill("End Date: {0} Time Left: {1}d {2}h {3}m {4}s",
                     {text, std::to_string(left / 86400), std::to_string(left / 3600 % 24),
                      std::to_string(left / 60 % 60), std::to_string(left % 60)});
  }
  // The definition is used without a test, so Refresh makes sure that there is one before it calls
  // this.
  static Panel::Row Score() {
    return {.label = EnumName(SeasonPassManager::GetCurrentDefinition()->m_seasonPassId),
            .value =
                [] {
                  return Log::Fill("Score: {0} Progress: {1}%", {std::to_string(SeasonPassManager::GetTotalScore()),
                                                                 Percent(SeasonPassManager::GetTotalProgress())});
                },
            .name = "m_totalScoreLabel",
            .progress = SeasonPassManager::GetTotalProgress};
  }

  static std::vector<Panel::Row> Refresh() {
    TheSeason();
    const SeasonPassDefinitionSO* season = SeasonPassManager::GetCurrentDefinition();
    if (!season) throw Cheats::Fault{"Seasons unavailable for this user yet"};
    std::vector<Panel::Row> rows{Score()};
    int current = SeasonPassManager::GetCurrentStageIndex();
    rows.push_back(
        {.label = Log::Fill("Stage: {0} Progress: {1}%",
                            {std::to_string(current), Percent(SeasonPassManager::GetStageProgress(current))}),
         .buttons = {{"Complete stage", CompleteStageOnOnClickEvent, "m_completeStage"},
                     {"Complete season", CompleteSeasonButtonOnOnClickEvent, "m_completeSeasonButton"},
                     {"Next season", NextSeasonButtonOnOnClickEvent, "m_nextSeasonButton"}},
         .name = "m_currentStageLabel"});
    rows.push_back({.label = "",
                    .value = DateLabel,
                    .buttons = {{"Reset date", ResetDateButtonOnOnClickEvent, "m_resetDateButton"}},
                    .name = "m_dateLabel"});
    rows.push_back(
        Panel::Switch("Purchased", "m_purchasedToggle", SeasonPassManager::IsCurrentSeasonPurchased, PurchasedToggle));
    int slot = 0;
    // An empty place is a null pointer in this list. The slot is counted on for it too: with the
    // second place empty, the mission in the third still gets 2, the slot that its buttons need.
    for (const SeasonPassMission* mission : SeasonPassManager::GetActiveMissions()) {
      rows.push_back(mission ? SeasonPassMissionDeveloperInfo{*mission, slot}.Initialize() : Panel::Row{"No mission"});
      ++slot;
    }
    rows.push_back({"All missions",
                    {},
                    {{"Open", OpenAllMissionsButtonOnOnClickEvent, "m_openAllMissionsButton"},
                     {"Season's record", [] {
                        Panel::Open(
                            RecordForm::Page("Season", Place::Of<SeasonPassData>([] { return &SeasonRecord(); })));
                      }}}});
    for (int stage = 0; stage < season->GetStageCount(); ++stage)
      rows.push_back(SeasonPassStageDeveloperTemplate{stage, season->GetStage(stage)->m_score}.Initialize());
    return rows;
  }
};
const Panel::Entry seasonPass{"Season pass", SeasonPassDeveloperPanel::Refresh};

// A star for each level: pressed, it is reached, or taken back when it was reached already.
struct AchievementsDeveloperTemplate {
  const AchievementMission& m_achievement;

  // A star sets the whole quantity to a level's target rather than adding to it. Pressing level 2
  // when it is completed goes back to the target of level 1; when it is not, forward to that of
  // level 2. Taking back level 0 gives -1, for which the quantity is 0.
  void OnClikStar(int index) const {
    int reached = m_achievement.IsCompleted(index) ? index - 1 : index;
    float total = reached < 0 ? 0 : m_achievement.GetTargetQuantity(reached);
    if (!AchievementsManager::SetValue(m_achievement.achievementUniqueId, total))
      throw Cheats::Fault{"it does not count now"};
  }
  // Stars are drawn from the state at building time; only the quantity is a function. Its fraction
  // is cut off, so 12.7 shows as 12.
  Panel::Row Initialize() const {
    Panel::Row row{.label = m_achievement.GetTitle() + "\n" + m_achievement.GetDescription(),
                   .value = [own = *this] { return std::to_string(int(own.m_achievement.GetAccumulatedQuantity())); },
                   .name = "achievementDesc"};
    for (int level = 0; level < m_achievement.GetMaxDifficulty(); ++level)
      row.buttons.push_back({m_achievement.IsCompleted(level) ? "★" : "☆",
                             [own = *this, level] { own.OnClikStar(level); }, "starsOn" + std::to_string(level + 1)});
    return row;
  }
};

struct AchievementsDeveloperPanel {
  static std::vector<Panel::Row> Open() {
    ThePlayer::Game();
    std::vector<Panel::Row> rows;
    for (const AchievementMission* achievement : AchievementsManager::GetListByCategory(GlobalDifficulty::BASIC))
      rows.push_back(AchievementsDeveloperTemplate{*achievement}.Initialize());
    return rows;
  }
};
const Panel::Entry achievements{"Achievements", AchievementsDeveloperPanel::Open};
}  // namespace

/*
 * Compares two version texts and, when the new one is greater, walks a fixed table of repairs over
 * the loaded save. UpdateVersion decides whether anything runs at all, then each step is held
 * against the old version by itself, so a very old save passes through many steps and a recent one
 * through few. The steps share the same game and user data and change it in place, so a later step
 * works on what the earlier ones left behind. The table order therefore matters as much as the
 * version limits.
 */
#include "data/migrations/DoNewVersionOperations.h"

#include "data/migrations/VersionText.h"
#include "data/storage/LocalSaveGame.h"
#include "data/storage/SaveGameManager.h"
#include "engine/base/log.h"

using Do = DoNewVersionOperations;

bool Do::TestUpdateVersion = false;

// Both repair objects get the same references as this one, so no step works on a copy. Game, user
// and rules must outlive this object.
Do::DoNewVersionOperations(GameData& game, UserInfo& user, MigrationRules& rules)
    : game_(game), user_(user), rules_(rules), gladiators_(game, rules), city_(game, user, rules) {}

// Runs for saves older than its version; without one, for all that are older than the build.
struct Do::Step {
  // Compared strictly: a save of exactly this version skips the step. An empty text means no
  // limit.
  const char* olderThan;
  void (*run)(Do&);
};

// In the order in which they came to be, which is not that of the versions. Achievements count by themselves what was
// done before them: see AchievementsManager::Initialize.
const std::vector<Do::Step>& Do::Steps() {
  // Being static, it can be named inside the other lambdas without a capture. They may not
  // capture, since Step keeps a plain function pointer.
  static constexpr auto resetLoot = [](Do& d) { d.game_.ResetLootTablesCounters(); };
  // New steps need a place after those whose results they use. UniteResistances, for instance,
  // comes before FixUnlocksAndSkills, which would otherwise count each old resistance against the
  // passive places. RecoverTasks comes before the steps that cancel or remove tasks.
  static const std::vector<Step> steps{
      {"v.1.3", [](Do& d) { d.gladiators_.UniteResistances(); }},
      {"v.1.7",
       [](Do& d) {
         Log::Info("OLD VERSION LOWER THAN 1.7, RESETTING LOOT TABLES");
         resetLoot(d);
         d.gladiators_.FixSkinConfigsBecauseOfBandages();
         d.city_.UpdateCityLevelByCurrentBuildingXP();
         d.game_.SetFightersName();
       }},
      {"", [](Do& d) { d.gladiators_.FixUnlocksAndSkills(); }},
      {"v.1.6",
       [](Do& d) {
         Log::Info("OLD VERSION LOWER THAN 1.6");
         d.RecoverTasks();
         d.ClearRandomMatches();
       }},
      {"v.1.8",
       [](Do& d) {
         Log::Info("RESET LOOT TABLES");
         resetLoot(d);
         d.gladiators_.MoveExperienceToNewCurve();
         d.gladiators_.NameCityTemplates();
       }},
      {"",
       [](Do& d) {
         d.city_.FixBonuses();
         d.user_.OverrideLevel(d.rules_.GetCityLevel(d.user_.xp));
       }},
      {"v.1.9.0_2", [](Do& d) { d.ResetChallenges(); }},
      {"v.2.0.2", [](Do& d) { d.city_.UpdateCityLevelByCurrentBuildingXP(); }},
      {"v.2.1.0", [](Do& d) { d.city_.ChangeFameAfterClansUpdate(); }},
      {"v.2.2.0", [](Do& d) { d.gladiators_.RemoveTrainingLostTasks(); }},
      {"v.2.2.1_0", [](Do& d) { d.gladiators_.TrainEverybody(); }},
      {"v.2.2.4_0", [](Do& d) { d.ResetTimers(); }},
      {"v.2.3.0_0", [](Do& d) { d.game_.taskSaveGame.ClearCompletedTasks(); }},
      {"v.2.4.0_3", resetLoot},
      {"v.2.6.0_0", [](Do& d) { d.gladiators_.GenerateFixedSkills(); }},
      {"v.2.5.1_0",
       [](Do& d) {
         resetLoot(d);
         d.gladiators_.ReplaceLooks();
       }},
      {"v.2.7.0_0",
       [](Do& d) {
         resetLoot(d);
         d.gladiators_.FixHairBearColors();
       }},
      {"v.2.9.0_2", [](Do& d) { d.gladiators_.ReplaceTaunt(); }},
      {"v.2.9.1",
       [](Do& d) {
         d.city_.DeleteOldSculptures();
         d.gladiators_.ReplaceOfferedTaunt();
       }},
      {"v.3.0.0", resetLoot},
      {"v.3.3.0", resetLoot},
      {"v.3.4.2", [](Do& d) { d.game_.LimitPendingRewards(); }},
      {"v.3.4.22",
       [](Do& d) {
         Log::Info("-----------------New version, reset user info-----------------");
         d.city_.UpdateCityLevelByCurrentBuildingXP();
         if (SaveGameManager::Instance) SaveGameManager::Instance->ForceLocalSave();
       }},
  };
  return steps;
}

bool Do::UpdateVersion(const std::string& newVersion, const std::string& oldVersion) {
  // The developers' switch opens only this gate. The limit of each step still holds below, so with
  // equal versions the steps without a limit run and those the save has outgrown do not.
  if (!TestUpdateVersion && !VersionText::IsVersionGreater(newVersion, oldVersion)) {
    Log::Info("No need to do any version change");
    return false;
  }
  Log::Info("------- DOING NEW VERSION OPERATIONS ------- New: {0} Old: {1}", newVersion, oldVersion);
  // Only the exact text "0" stops here. An empty old version counts as 0 in the comparison, so it
  // goes on and meets every step.
  if (oldVersion == "0") return false;  // a new player
  for (const Step& step : Steps()) {
    // For a save of "v.2.5.0", the step "v.2.4.0_3" is passed over, while "v.2.6.0_0" and then
    // "v.2.5.1_0" run.
    if (*step.olderThan && !VersionText::IsVersionGreater(step.olderThan, oldVersion)) continue;
    // Each step has its own try, so a failure ends that step alone. What it changed before
    // throwing stays changed.
    try {
      step.run(*this);
    } catch (const std::exception& fault) {  // the later ones may still help
      Log::Error("[ERROR] Error doing {0} operations {1}", step.olderThan, fault.what());
    }
  }
  return true;
}

void Do::ClearRandomMatches() {
  auto* campaign = game_.progress.GetCampaignProgress(GameData::CAMPAIGN_KEY);
  if (!campaign) return;
  Log::Info("CLEAR RANDOM MATCHES");
  campaign->randonMatchs.clear();
}

void Do::ResetChallenges() {
  Log::Info("RESETTING CHALLENGES");
  ClearRandomMatches();
  if (auto* campaign = game_.progress.GetCampaignProgress(GameData::CAMPAIGN_KEY))
    campaign->generateRandomMatchsDate = {};
}

// Tasks were once a file of their own.
void Do::RecoverTasks() {
  // Tasks already in the save win over the old file, because the assignment below replaces the
  // whole task record, completed tasks included.
  if (!game_.taskSaveGame.activeTasks.empty()) return;
  auto tasks = LocalSaveGame<OnlineTaskManagerData>::Read("TaskManager", ConversionMode::None);
  if (!tasks) return;
  Log::Info("RECOVER TASKS");
  game_.taskSaveGame = *tasks;
}

// Production tasks stay in the list and only change their status. With the chest times cleared,
// TimeToOpenChest gives 0 for each chest. Unlike ResetChallenges, this leaves the random matches
// themselves in place.
void Do::ResetTimers() {
  for (auto& [id, task] : game_.taskSaveGame.activeTasks)
    if (task->type == TaskTypes::PRODUCTION) task->status = Veltrin::TaskManaging::Status::CANCELLED;
  Log::Info("[v.2.2.4_0] Producction timers reset");
  game_.merchantChestOpeningTime.clear();
  Log::Info("[v.2.2.4_0] Merchant open chests timers reset");
  if (auto* campaign = game_.progress.GetCampaignProgress(GameData::CAMPAIGN_KEY))
    campaign->generateRandomMatchsDate = campaign->lastPicked = {};
  Log::Info("[v.2.2.4_0] Map challenge generation date and Free Chest date reset");
}

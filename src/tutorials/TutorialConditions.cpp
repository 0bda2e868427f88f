/*
 * Answers conditions written as short texts, such as "built X 2 and not online", from the saved
 * game and the running managers. A text is split at " or " first and each way at " and ", so "and"
 * binds tighter and there are no brackets. ReadCondition turns each part into a question of the
 * QUESTIONS table, what is asked of it, and whether "not" stood before it. Knows only checks that
 * the first words exist, while Holds puts the questions. No answer is kept here: each call reads
 * the text and the state anew.
 */
#include "tutorials/TutorialConditions.h"

#include "core/tasks/TaskManager.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/resources/QevResourcesManager.h"
#include "engine/base/plain_text.h"
#include "engine/base/type.h"
#include "engine/world/world.h"
#include "online/QevOnlineManager.h"
#include "rules/city/CityManager.h"
#include "rules/city/QuickFinish.h"
#include "rules/city/buildings/TrainingBuilding.h"
#include "rules/gladiators/FighterSettings.h"
#include "rules/gladiators/FighterSurroundings.h"
#include "rules/league/LeagueEvent.h"
#include "rules/league/MultiplayerEventsController.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/definitions/MultiplayerEvent.h"
#include "rules/matches/factory/MatchResults.h"
#include "rules/season/SeasonPassManager.h"
#include "tutorials/FirstCombatIntro.h"
#include "tutorials/Tutorial.h"
#include "tutorials/TutorialHelper.h"
#include "tutorials/TutorialSubjects.h"
#include "tutorials/TutorialTarget.h"
#include "windows/fight/placing/MultiplayerEventConfigState.h"
#include "windows/gladiators/hiring/StatueOffer.h"

namespace {
using TutorialSubjects::StandingBuilding;
using Veltrin::TaskManaging::Status;
using Veltrin::TaskManaging::TaskManager;

// What follows the first word: a name, a number, or both.
struct Asked {
  // Both keep these values when the text leaves them out: "gladiators" alone asks for at least
  // one. A question can't tell a missing number from a written 1, which is why "wounded" takes 1
  // as a whole, not as one hundredth.
  std::string name;
  int number = 1;
};

// Doesn't check that there is a game. Holds does so before it puts any question, so the questions
// must be reached through it.
GameData& Player() { return *CurrentGame::gameData; }

// Without the resource manager nothing can be paid for, whatever the price.
bool Affords(const QevResourcesCollection::List& price) {
  return QevResourcesManager::Instance && QevResourcesManager::Instance->HasEnoughResources(price);
}
template <class Test>
bool Anybody(Test test) {
  return std::ranges::any_of(Player().fighters, [&](auto& gladiator) { return test(*gladiator); });
}
bool Is(const FighterData& gladiator, TaskTypes task) { return Player().GetFighterCurrentTask(gladiator) == task; }
// One that already stands rules it out, even if the city may hold several of the kind. A name
// without a template is not allowed either.
bool MayBuild(const std::string& kind) {
  const Building* building = CityConstruction::FindTemplate(kind);
  return building && !StandingBuilding(kind) && building->GetMaxBuildings() > 0;
}
// Or has it already, so that a lesson which was broken off goes on.
bool CanPayFor(const std::string& kind) {
  const Building* building = CityConstruction::FindTemplate(kind);
  // The costs at level 0 are those of building it in the first place. A standing one counts
  // whatever the player holds now.
  return StandingBuilding(kind) || (building && Affords(building->GetLevelCosts(0)));
}
// What is done to it, or there to a gladiator, would end for nothing; see QuickFinish.
bool EndsFree(const std::string& kind) {
  const Building* building = StandingBuilding(kind);
  const TaskManager* tasks = TaskManager::Instance;
  if (!building || !tasks) return false;
  auto endsFree = [](auto& task) {
    return task->status == Status::PROGRESS && QuickFinish::IsFree(float(task->lengthInSeconds));
  };
  // Two lists are needed: the tasks of the building itself, such as its upgrade, and those which
  // have it as their source. One free task in either is enough, but it must be in progress.
  auto own = tasks->GetActiveTasks(building), there = tasks->GetActiveTasksFromSource(building);
  return std::any_of(own.begin(), own.end(), endsFree) || std::any_of(there.begin(), there.end(), endsFree);
}
// Others than that one keep the builders busy; what only waits for a touch does not.
bool BuildersAreFreeFor(const std::string& kind) {
  // Stays null if that kind doesn't stand yet; then an upgrade in progress on any building at all
  // keeps the builders busy.
  const Building* own = StandingBuilding(kind);
  for (Building* building : World::Get().FindAll<Building>())
    for (auto& task : building->GetActiveTask(TaskTypes::UPGRADE))
      if (building != own && task->status == Status::PROGRESS) return false;
  return true;
}
// Goes by the name of the resource: any that contains HERO counts, as long as some of it is left.
bool HoldsHeroToken() {
  for (auto& [name, quantity] : Player().resources)
    if (quantity > 0 && name.find("HERO") != std::string::npos) return true;
  return false;
}
bool HasChallenge(const std::string& difficulty) {
  auto* campaign = Player().progress.GetCampaignProgress(ProgressRecords::CAMPAIGN_KEY);
  // A word that is no difficulty gives no value, and the answer is false. With "not" before it the
  // same misspelling holds, and Knows doesn't notice it.
  auto asked = EnumValue<MatchDifficulties>(difficulty);
  return campaign && asked && campaign->GetRandomMatchsCount(*asked) > 0;
}
// Needs a last result, so whoever calls this has to test LastMatchResult first, as "lost" and
// "wonFight" do.
bool HasWonLast() { return MatchResults::LastMatchResult->IsWinner(CurrentGame::UserId()); }
// One that no longer counts.
bool HasOldDefence() {
  auto* league = MultiplayerEventsController::Instance.Get();
  // Looks for the league event itself, by its address, among the outdated ones. Without the
  // controller nothing counts as outdated.
  return league && std::ranges::count(league->GetOutdadedEvents(), &LeagueEvent::Get()) > 0;
}

// The highest level of that kind, 0 while it is first built; none without one. It is asked on the map as well, where
// no city stands.
std::optional<int> LevelOf(const std::string& kind) {
  std::optional<int> highest;
  // Saved levels 0 and 3 give 3. A single one at level 0 gives 0 and not none, so "placed" holds
  // for it while "built" doesn't before level 1.
  for (auto& [id, building] : Player().buildings)
    if (building->originalPrefab == kind) highest = std::max(highest.value_or(0), building->level);
  if (!highest && StandingBuilding(kind)) highest = 0;  // one that stands in every city
  return highest;
}

int MissionsWon() {
  int won = 0;
  // Each mission adds one at most, however many stars it brought: results of 1, 0 and 3 stars make
  // 2 won. Without a campaign it stays 0.
  if (auto* campaign = Player().progress.GetCampaignProgress(ProgressRecords::CAMPAIGN_KEY))
    for (auto& [path, progress] : campaign->pathProgress)
      for (auto& [mission, result] : progress.missionsData) won += result.stars > 0;
  return won;
}

int Statues() {
  int count = 0;
  // Adds up quantities, not entries: an entry with 0 left doesn't make the player an owner.
  for (auto& [id, quantity] : Player().statuesOwned) count += quantity;
  return count;
}

using Question = bool (*)(const Asked&);
// The key is the first word of a condition after any "not". A new word needs no more than an entry
// here, since Knows and Holds both look it up in this table. The lambdas must capture nothing, or
// they wouldn't convert to the plain function pointer of Question.
const std::map<std::string_view, Question> QUESTIONS = {
    {"gladiators", [](const Asked& a) { return int(Player().fighters.size()) >= a.number; }},
    {"recruit", [](const Asked&) { return Player().ThereIsAPendingFighterToHire(); }},  // who has left his statue
    {"statue", [](const Asked&) { return Statues() > 0; }},
    {"affordsStatue",  // or owns one
     [](const Asked&) {
       return std::ranges::any_of(StatueOffer::GetStatues(), [](const StatueSO* statue) {
         const StatueOffer offer = StatueOffer::Of(*statue);
         return offer.owned > 0 ||
                QevResourcesManager::Instance->HasEnoughResource(ResourceTypes::HARD_COIN, offer.price);
       });
     }},
    {"bed",
     [](const Asked&) { return CityManager::Instance && CityManager::Instance->gladiators.CanHireFighter().empty(); }},
    {"hurt",  // whatever he is doing
     [](const Asked&) { return Anybody([](auto& fighter) { return fighter.normalizedHealth < 1; }); }},
    {"wounded",  // and idle, with less than so many hundredths
     [](const Asked& a) { return TutorialSubjects::Wounded(a.number > 1 ? float(a.number) / 100 : 1) != nullptr; }},
    {"fit",  // so many could fight now, and would not be carried out
     [](const Asked& a) {
       // For "fit 3", idle gladiators with health 0.9, 0.6 and 0.5 count as two, so it doesn't
       // hold. The limit of 0.6 itself is still fit.
       return a.number <= std::ranges::count_if(Player().fighters, [](auto& fighter) {
                return fighter->normalizedHealth >= 0.6f && Is(*fighter, TaskTypes::NONE);
              });
     }},
    {"ready", [](const Asked&) { return TutorialSubjects::ReadyForLevelUp() != nullptr; }},
    {"trainable",  // somebody in that yard
     [](const Asked& a) {
       // Asks the template, so the yard needn't stand yet. The cast gives null for an unknown name
       // and for a building that trains nobody, and both answer false.
       auto* yard = dynamic_cast<const TrainingBuilding*>(CityConstruction::FindTemplate(a.name));
       return yard && Anybody([yard](auto& fighter) {
                return fighter.type == yard->type && fighter.training < FighterSettings::Get().maxTraining;
              });
     }},
    {"fading", [](const Asked&) { return TutorialSubjects::LosingTraining() != nullptr; }},
    {"wearable", [](const Asked&) { return TutorialSubjects::FirstToWear().who != nullptr; }},
    {"placed", [](const Asked& a) { return LevelOf(a.name).has_value(); }},
    {"built", [](const Asked& a) { return LevelOf(a.name).value_or(0) >= a.number; }},
    {"grown",  // before any other, in this visit
     [](const Asked& a) { return Tutorial::Instance && Tutorial::Instance->FirstGrown() == a.name; }},
    {"stands",  // any whose kind begins so
     [](const Asked& a) {
       // One that is still being built for the first time has level 0 and is passed over. Without
       // a name each kind matches, so "stands" alone asks for any finished building.
       return std::ranges::any_of(Player().buildings, [&](auto& entry) {
         return entry.second->level > 0 && entry.second->originalPrefab.starts_with(a.name);
       });
     }},
    {"allowed", [](const Asked& a) { return MayBuild(a.name); }},
    {"grows",  // that one could, now
     [](const Asked& a) {
       // False where no such building stands, so "not grows X" holds there too. Join it with
       // "placed X" if the building must exist.
       const Building* building = StandingBuilding(a.name);
       return building && building->CheckIfCanUpgrade();
     }},
    {"upgrading",  // or it waits for a touch
     [](const Asked& a) {
       const Building* building = StandingBuilding(a.name);
       return building && building->IsUpgradeActive();
     }},
    {"affordsStep",  // its next level
     [](const Asked& a) {
       // The costs are indexed by the level the building has now: at level 2, GetLevelCosts(2) is
       // the price of reaching level 3.
       const Building* building = StandingBuilding(a.name);
       return building && Affords(building->GetLevelCosts(building->GetLevel()));
     }},
    {"buildersFree", [](const Asked& a) { return BuildersAreFreeFor(a.name); }},
    {"endsFree", [](const Asked& a) { return EndsFree(a.name); }},
    {"affords", [](const Asked& a) { return CanPayFor(a.name); }},
    {"helped",  // by that lesson, with what it gives once
     [](const Asked& a) {
       // Finding the lesson proves nothing, since Tutorial::Init gives those that are new to the
       // saved game an entry before they are played. The flag decides, and Tutorial sets it when
       // the lesson ends.
       auto lesson = Player().tutorialStages.find(a.name);
       return lesson != Player().tutorialStages.end() && lesson->second.hasAddedResources;
     }},
    {"weapons", [](const Asked& a) { return int(Player().armory.GetAllItems().size()) >= a.number; }},
    {"supplies",  // so many, and one that helps somebody now
     [](const Asked& a) {
       return int(Player().inventoryConsumable.GetAllItems().size()) >= a.number &&
              TutorialSubjects::WhomSuppliesHelp() != nullptr;
     }},
    {"tint", [](const Asked&) { return !Player().inventoryOfTints.empty(); }},
    {"heroToken", [](const Asked&) { return HoldsHeroToken(); }},
    {"challenge", [](const Asked& a) { return HasChallenge(a.name); }},
    // The last fight since the program began.
    {"lost",
     [](const Asked&) {
       // A fight that was given up is not "lost". The result is tested for null first because
       // HasWonLast reads it unchecked.
       return MatchResults::LastMatchResult && !MatchResults::LastMatchResult->surrender && !HasWonLast();
     }},
    {"wonFight", [](const Asked&) { return MatchResults::LastMatchResult && HasWonLast(); }},
    {"duelled",  // in the league
     [](const Asked&) {
       // Compares addresses: the match must be the league event itself, not one that resembles it.
       return MatchResults::LastMatchResult &&
              MatchResults::LastMatchResult->matchSnapshot->match == &LeagueEvent::Get();
     }},
    {"heard",  // what the trainer says
     [](const Asked&) { return !TutorialHelper::Instance().IsSpeaking(); }},
    {"fielded",  // of the player's, in the arena
     [](const Asked& a) {
       return CombatManager::Instance && int(CombatManager::Instance->GetFighters(true).size()) >= a.number;
     }},
    {"defendersStand", [](const Asked&) { return HudStates::MultiplayerEventConfigState::IsTeamWhole(); }},
    {"placesDefence",
     [](const Asked&) {
       return CombatManager::Instance && CombatManager::Instance->Arena.MatchSnapshot &&
              CombatManager::Instance->Arena.MatchSnapshot->type == MatchTypes::MULTIPLAYER_EVENT_CONFIG;
     }},
    {"defence",
     [](const Asked&) {
       // Can't hold together with "defenceOutdated", but both can be false: when no defence is
       // saved and none is outdated.
       return Player().SearchMultiplayerEvent(LeagueEvent::Get().GetName()) != nullptr && !HasOldDefence();
     }},
    {"defenceOutdated", [](const Asked&) { return HasOldDefence(); }},
    {"attacked",
     [](const Asked&) {
       return MultiplayerEventsController::Instance && MultiplayerEventsController::Instance->ThereAreNewMatchResults();
     }},
    {"online", [](const Asked&) { return QevOnlineManager::IsOnline(); }},
    {"seasonOpen", [](const Asked&) { return !SeasonPassManager::WhyClosed(); }},
    {"trial",  // a group of players that tries something out
     [](const Asked& a) {
       auto feature = EnumValue<CampaignTypes>(a.name);
       return feature && FighterSurroundings::IsAbFeatureActive(*feature);
     }},
    {"headquarters", [](const Asked& a) { return Player().GetHqLevel() >= a.number; }},
    {"won", [](const Asked& a) { return MissionsWon() >= a.number; }},
    {"done", [](const Asked& a) { return Player().IsTutorialCompleted(a.name); }},
    {"sees", [](const Asked& a) { return TutorialTarget::Find(a.name, "") || TutorialTarget::IsFoldedAway(a.name); }},
    // Of the first fight: what it waits for, and how it stands.
    {"taught",
     [](const Asked& a) { return FirstCombatIntro::Instance && FirstCombatIntro::Instance->IsTeaching(a.name); }},
    {"orders",
     [](const Asked& a) { return FirstCombatIntro::Instance && FirstCombatIntro::Instance->Orders() >= a.number; }},
    {"enemies",
     [](const Asked& a) { return FirstCombatIntro::Instance && FirstCombatIntro::Instance->Enemies() >= a.number; }},
    {"calm", [](const Asked&) { return FirstCombatIntro::Instance && FirstCombatIntro::Instance->IsCalm(); }},
    {"used",  // a skill, in this fight
     [](const Asked& a) {
       if (!CombatManager::Instance) return false;
       auto& uses = CombatManager::Instance->Stats.activeSkillsUses;
       // An entry for the skill is enough, its count isn't looked at. Outside a fight there is no
       // manager, and the answer is false.
       return std::any_of(uses.begin(), uses.end(), [&](auto& use) { return use.first->name == a.name; });
     }},
    {"full",  // no more of it has room
     [](const Asked& a) {
       auto type = EnumValue<ResourceTypes>(a.name);
       const QevResourcesManager* resources = QevResourcesManager::Instance;
       // At least the capacity, not exactly it, so a stock above its limit is full as well.
       return type && resources && resources->GetResource(*type) >= resources->GetMaxCapacity(*type);
     }},
    {"holds",
     [](const Asked& a) {
       auto type = EnumValue<ResourceTypes>(a.name);
       return type && QevResourcesManager::Instance && QevResourcesManager::Instance->GetResource(*type) >= a.number;
     }},
};

// One part of a condition, ready to be asked. The question stays null if the text is empty or its
// word unknown, which Knows reports and Holds takes for false.
struct Read {
  bool isWanted = true;
  Question question = nullptr;
  Asked asked;
};
// "not built X 3" gives isWanted false, the question of "built", the name X and the number 3.
Read ReadCondition(std::string_view condition) {
  auto words = SplitWords(condition);
  Read read;
  if (!words.empty() && words[0] == "not") {
    read.isWanted = false;
    // Brings the word of the question to the front, where the lookup expects it. Only one "not" is
    // taken off; a second would be looked up as a question and not be found.
    words.erase(words.begin());
  }
  // Nothing is left of an empty text or a lone "not", and words[0] below would read past the end.
  if (words.empty()) return read;
  if (auto known = QUESTIONS.find(words[0]); known != QUESTIONS.end()) read.question = known->second;
  // Name and number may come in either order. Of two names the later one stays, so a name can't
  // contain a space.
  for (size_t i = 1; i < words.size(); ++i)
    if (!ReadNumber(words[i], read.asked.number)) read.asked.name = words[i];
  return read;
}

// Whether all of them do that which are joined by "and".
template <class Test>
bool Each(std::string_view conditions, Test test) {
  // The spaces belong to the separator, so a name with "and" inside it stays whole. The first part
  // that fails ends the search, and the parts after it aren't asked.
  return std::ranges::all_of(SplitAt(conditions, " and "), [&](auto part) { return test(ReadCondition(part)); });
}
}  // namespace

// Every way has to be known here, though one is enough for Holds: otherwise a misspelled way would
// go unnoticed beside a good one. It needs no game, but looks at neither names nor numbers.
bool TutorialConditions::Knows(std::string_view condition) {
  return std::ranges::all_of(SplitAt(condition, " or "), [](auto way) {
    return Each(way, [](const Read& read) { return read.question != nullptr; });
  });
}

bool TutorialConditions::Holds(std::string_view condition) {
  // Offline, "not online" compares false with false and holds. The question is tested apart from
  // that comparison, so that "not" before an unknown word doesn't make it true.
  auto holds = [](const Read& read) { return read.question && read.question(read.asked) == read.isWanted; };
  return CurrentGame::gameData &&
         std::ranges::any_of(SplitAt(condition, " or "), [&](auto way) { return Each(way, holds); });
}

// An empty list holds, so a lesson that names no conditions is due as long as it is neither done
// nor freed. Each entry may have its own "or", which allows what a single text can't group: one of
// two things, and a third in any case.
bool TutorialConditions::AllHold(const std::vector<std::string>& conditions) {
  return std::all_of(conditions.begin(), conditions.end(), [](auto& c) { return Holds(c); });
}

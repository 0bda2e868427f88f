/*
 * Fights a whole match in an arena without a player, either a new one or one from a record.
 * Prepare or ReadRecord supplies what a constructor needs; the constructor opens the arena scene,
 * and Run then drives the world in fixed steps until the results show or time runs out. The
 * questions about winner, turns and seconds make sense only after Run. With a diary, clock ticks,
 * random draws and the fighters' life are written down in the order in which they happen.
 */
#include "rules/matches/ArenaFight.h"

#include <filesystem>

#include "engine/base/log.h"
#include "engine/base/plain_text.h"
#include "engine/base/random.h"
#include "engine/files/files.h"
#include "engine/files/json.h"
#include "engine/world/world.h"
#include "rules/fight/CombatRandom.h"
#include "rules/fight/ReplayClock.h"
#include "rules/fight/TurnsManager.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/gladiators/FighterSettings.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/MatchBook.h"
#include "rules/matches/ReplayManager.h"
#include "rules/matches/definitions/CampaignMatch.h"
#include "rules/matches/factory/MatchsFactory.h"

namespace {
// Each frame advances the world by the same time, however long it takes to compute.
constexpr double STEP = 1.0 / 60;
constexpr double LONGEST_INTRO = 30;
constexpr vec3 PLACES[] = {{-11.587f, 0, 0}, {-11.587f, 0, 6.69f}, {-11.587f, 0, -6.69f}, {-17.381f, 0, 3.345f}};
constexpr float EDGE = 60;  // nobody stands farther from the middle of an arena

// Throws where a side could not be put into an arena.
void CheckSide(const MatchPlayerInfo* side) {
  // ALL is one of the enum's names but no class of a fighter, and a number read from a file may
  // match no name at all.
  auto isClass = [](FighterTypes type) {
    return type != FighterTypes::ALL &&
           std::ranges::count(TypeOf<FighterTypes>().names, int64_t(type), &std::pair<std::string, int64_t>::second);
  };
  if (!side || side->rounds.empty()) throw std::runtime_error("a side has no fighters");
  for (const RoundSnapshot& round : side->rounds) {
    for (const std::string& id : round.fightersIds)
      if (auto fighter = side->GetFighter(id); fighter && !isClass(fighter->type))
        throw std::runtime_error("nobody knows the class of " + fighter->name);
    // Written as a negation so that a length that is not a number is refused too; a plain >= would
    // let it pass.
    for (vec3 place : round.positions)
      if (!(glm::length(place) < EDGE)) throw std::runtime_error("somebody stands outside the arena");
  }
}
}  // namespace

// Trains a generated fighter step by step until the wanted power or the limit of training is
// reached, so the result may stay weaker than asked. Power is refreshed after each step, because
// the loop compares the stored value.
std::shared_ptr<FighterData> ArenaFight::MakeGladiator(FighterTypes type, int power, int metaLevel) {
  auto fighter = FighterManager::Instance().bots.GenerateAIFighterData(
      type, metaLevel, {.value = metaLevel, .isMetaLevel = true}, nullptr, false);
  if (!fighter) return nullptr;
  FighterManager::RefreshPower(*fighter);
  while (fighter->power < power && fighter->training < FighterSettings::Get().maxTraining) {
    ++fighter->training;
    FighterManager::RefreshPower(*fighter);
  }
  return fighter;
}

// Classes beyond the four places are dropped, and a fighter that can't be made leaves its place
// empty. All places lie at negative x, so looking along +x faces the middle.
void ArenaFight::PlaceTeam(MatchSnapshot& match, const std::vector<FighterTypes>& classes, int power, int metaLevel) {
  for (size_t i = 0; i < std::min(classes.size(), std::size(PLACES)); ++i)
    if (auto fighter = MakeGladiator(classes[i], power, metaLevel))
      match.AddFighter(*fighter, PLACES[i], LookAlong({1, 0, 0}), 1, 0, true);
}

ArenaFight::Snapshot ArenaFight::Prepare(const CampaignMatch& mission, MatchDifficulties difficulty, uint32_t seed) {
  Snapshot match = MatchsFactory::GenerateMatchSnapshot(mission, difficulty, true);
  match->randomSeed = int(seed);
  match->playerInfo->id = "player";
  match->isPaid = true;
  // Seeded before the classes are drawn below, so that the same seed leaves the same ones.
  Random::General().Seed(seed);
  auto most = mission.GetFighterClassRestriction(FighterTypes::ALL, true);
  size_t size = size_t(std::clamp(most->quantity, 1, 3));
  // A limit of 5 becomes 3, and 2 while totalMissionIndex is below 4; a limit of 1 or 2 stays as
  // it is.
  if (most->quantity >= 3 && mission.totalMissionIndex < 4) size = 2;  // as many as a new player has
  std::vector<FighterTypes> classes = {FighterTypes::SWORD_SHIELD, FighterTypes::DUAL_WEAPON, FighterTypes::SPEAR,
                                       FighterTypes::TWO_HANDED};
  std::erase_if(classes,
                [&](FighterTypes type) { return mission.GetFighterClassRestriction(type, true)->quantity == 0; });
  while (classes.size() > size) classes.erase(classes.begin() + Random::General().Range(0, int(classes.size())));
  int power = size_t(difficulty) < mission.recommendedPower.size() ? mission.recommendedPower[size_t(difficulty)]
                                                                   : match->totalPower;
  // The power is meant for the whole team: 900 for three gives each fighter 300 to reach.
  PlaceTeam(*match, classes, power / int(size), match->lootMetaLevel);
  return match;
}

ArenaFight::ArenaFight(Snapshot match, std::vector<std::string>* diary) : match_(std::move(match)), diary_(diary) {
  OpenArena();
}
// match_ has to be initialised before record_, whose initialiser moves the record away.
ArenaFight::ArenaFight(std::shared_ptr<MatchResult> record, std::vector<std::string>* diary)
    : match_(record->matchSnapshot), record_(std::move(record)), diary_(diary) {
  OpenArena();
}

// Both listeners hold a pointer to this fight and would outlive it otherwise.
ArenaFight::~ArenaFight() {
  ReplayClock::listener = nullptr;
  CombatRandom::listener = nullptr;
}

void ArenaFight::OpenArena() {
  FighterManager::Instance();
  const Object* scene = Assets::Template("scenes/" + match_->scene);
  if (!scene) throw std::runtime_error("there is no arena \"" + match_->scene + "\"");
  // Set only while the scene is being created, so that code which runs during that time can tell.
  isOpeningArena_ = true;
  World::Get().Instantiate(*scene);
  isOpeningArena_ = false;
  combat_ = World::Get().Find<CombatManager>();
  if (!combat_) throw std::runtime_error("nobody directs fights in the arena \"" + match_->scene + "\"");
}

// Needs a diary, as the listeners write to it without asking; Run calls this only when there is
// one.
void ArenaFight::Listen() {
  ReplayClock::listener = [this](int tick, std::string_view why) {
    diary_->push_back("tick " + std::to_string(tick) + " " + std::string(why));
  };
  CombatRandom::listener = [this](const std::string& stream, int drawn, std::string_view why) {
    diary_->push_back("draw " + stream + " " + std::to_string(drawn) + " " + std::string(why));
  };
  TurnsManager::OnTurnStepStarts.Add(this, [this](ITurnTarget*) { WriteState(); });
}

// One line holds the player's fighters first, each as sign, point and life: a player's fighter at
// P with 120 and an enemy at Q with 95 give "state +P=120 -Q=95".
void ArenaFight::WriteState() {
  std::string line = "state";
  for (bool isPlayer : {true, false})
    for (AbstractFighter* f : combat_->GetFighters(isPlayer, nullptr, true, false))
      line += Log::Fill(" {0}{1}={2}", {isPlayer ? "+" : "-", f->GetPoint().ToString(),
                                        Log::ToText(f->MyLifeModule->GetCurrentLife())});
  diary_->push_back(line);
}

// True only if the results were reached. False means that the arena never became ready or that the
// fight outlasted LONGEST; in the first case the diary gets no closing lines.
bool ArenaFight::Run() {
  World& world = World::Get();
  ReplayClock::Reset();
  if (diary_) Listen();
  combat_->autoMode = AUTO_MODE::FULL_AUTO;
  if (record_)
    combat_->InitializeForReplay(record_);
  else
    combat_->Initialize(match_);
  // The limit counts the world's time and not the time on the wall: 30 seconds are about 1800
  // steps.
  double opened = world.stage.time;
  while (!combat_->IsIn(combat_->idleState) && world.stage.time < opened + LONGEST_INTRO) world.Frame(STEP);
  if (!combat_->IsIn(combat_->idleState)) return false;
  if (record_)
    combat_->StartReplay();
  else
    combat_->StartCombat();
  // Seconds counts from here, so the intro doesn't use up the time of the fight.
  startedAt_ = world.stage.time;
  while (!combat_->IsIn(combat_->showingResultsState) && Seconds() < LONGEST) {
    world.Frame(STEP);
    // Idle before any result means that the fight waits for the player's side. Reserves come in
    // first, because a side that is still empty after that surrenders; without an answer the loop
    // would run until LONGEST.
    if (!combat_->IsIn(combat_->idleState)) continue;
    SendReserve();
    combat_->GetFighters(true).empty() ? combat_->Surrender() : combat_->StartCombat();
  }
  bool ended = combat_->IsIn(combat_->showingResultsState);
  if (diary_) {
    WriteState();
    diary_->push_back(!ended ? "nobody wins" : HasWon() ? "the player's side wins" : "the enemy side wins");
  }
  return ended;
}

// Fills the player's side up to the size of its first round, which therefore has to exist.
// Reserves are taken from the back, and each call tries each place once, passing over cells that
// are missing or taken.
void ArenaFight::SendReserve() {
  size_t most = match_->playerInfo->rounds[0].fightersIds.size();
  for (vec3 place : PLACES) {
    if (reserve.empty() || combat_->GetFighters(true).size() >= most) return;
    QevGridCell* cell = combat_->Arena.Grid->GetCell(place);
    if (!cell || !cell->IsAccessible(nullptr)) continue;
    combat_->AddPlayerFighterManually(*reserve.back(), place, LookAlong({1, 0, 0}), true, nullptr, false);
    // Looks the newcomer up by his id, so it has to come after he was added and before he leaves
    // the reserve.
    combat_->Arena.OnFighterAdded.Raise(*combat_->GetFighter(reserve.back()->id, false), true);  // for his skills
    reserve.pop_back();
  }
}

std::shared_ptr<MatchResult> ArenaFight::ReadRecord(const std::string& file) {
  // This text stands when the file can't be read, since the parser that would replace it isn't
  // called then.
  std::string error = "it can't be read";
  auto text = Files::Read(std::filesystem::absolute(file));
  auto record = std::make_shared<MatchResult>();
  if (!text || !FromJson(*text, *record, &error)) throw std::runtime_error(file + " is no record: " + error);
  if (!record->matchSnapshot || !record->replayInfo)
    throw std::runtime_error(file + " holds a result without a record");
  AfterReading(TypeOf<MatchResult>(), record.get());
  try {
    // Run relies on sides with rounds and known classes, so a bad record is refused here; the
    // fault is thrown again with the file's name in front.
    CheckSide(record->matchSnapshot->playerInfo.get());
    CheckSide(record->matchSnapshot->enemyInfo.get());
  } catch (const std::runtime_error& fault) {
    throw std::runtime_error(file + " can't be fought: " + fault.what());
  }
  return record;
}

// A fight without a record has nothing to differ from and answers true.
bool ArenaFight::WentAsRecorded() const { return !record_ || !combat_->Get<MatchBook>()->Replay->IsInvalid(); }

bool ArenaFight::HasWon() const { return combat_->showingResultsState.HasWon(); }
int ArenaFight::Turns() const { return combat_->Arena.TurnsManager->TurnCounter; }
double ArenaFight::Seconds() const { return World::Get().stage.time - startedAt_; }

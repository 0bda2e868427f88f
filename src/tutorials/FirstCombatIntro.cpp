#include "tutorials/FirstCombatIntro.h"

#include "engine/files/assets.h"
#include "flow/SceneOperations.h"
#include "rules/fight/SoftOrderSystem.h"
#include "rules/fight/TurnsManager.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/matches/definitions/BaseMatch.h"
#include "tutorials/IntroEndsLogo.h"

DESCRIBE(FirstCombatIntro) { type.Base<Component>(); }

namespace {
constexpr const char* FIRST_COMBATS = "FirstCombatMission";  // how their definitions begin
constexpr double LONGEST_OPENING = 20;                       // seconds
constexpr float LONGEST_FIGHT = 180;                         // seconds; then the city opens anyway
constexpr float CHEERS = 1.8f;                               // seconds of the crowd before the game's name
constexpr int GOOD_BLOW = 3, WIDE_MISS = -3;                 // successes
constexpr vec3 PLACE{-3.862f, 0, 2.23f};
}  // namespace

void FirstCombatIntro::BeginIfNeeded() {
  CombatManager* combat = CombatManager::Instance;
  if (!combat || Instance || combat->IsReplayAvailable() || !combat->Match) return;
  if (combat->Match->name.starts_with(FIRST_COMBATS)) World::Get().Create("First fight").Add<FirstCombatIntro>();
}

void FirstCombatIntro::OnCreate() {
  Instance = this;
  combat_ = CombatManager::Instance;
  SoftOrderSystem::NewOrderRegistered.Add(this, [this](AbstractFighter& who, const OrderPtr&) { HandleOnOrder(who); });
  combat_->Arena.OnLastDeathState.Add(this, [this](bool, bool, bool) { StartRoutine(End()); });
  StartRoutine(Play());
}

int FirstCombatIntro::Enemies() const {
  int count = 0;
  if (combat_)
    for (AbstractFighter* enemy : combat_->GetFighters(false)) count += !enemy->IsDead();
  return count;
}

Routine FirstCombatIntro::Play() {
  Wait ready = Until([this] { return !combat_ || combat_->IsIn(combat_->idleState); }, LONGEST_OPENING);
  co_await ready;
  if (!combat_ || !combat_->IsIn(combat_->idleState)) {
    GoHome();
    co_return;
  }
  combat_->Arena.TurnsManager->autoStepsIncrease = false;
  combat_->Arena.TurnsManager->automaticRecoverFromError = false;  // waiting is no error here
  BringGladiator();
  combat_->StartCombat();
  standing_ = Enemies();
}

void FirstCombatIntro::BringGladiator() {
  auto gladiator = FighterManager::Instance().bots.GenerateAIFighterData(FighterTypes::SWORD_SHIELD, 0, {.value = 200},
                                                                         nullptr, false);
  if (!gladiator) return GoHome();
  combat_->AddPlayerFighterManually(*gladiator, PLACE, LookAlong({1, 0, 0}), true, nullptr, false);
  for (AbstractFighter* fighter : combat_->GetFighters()) {
    int successes = fighter->IsPlayer() ? GOOD_BLOW : WIDE_MISS;
    fighter->OnSuccesesCalculated.Add(this, [successes](int, AbstractFighter&) { return successes; });
  }
}

void FirstCombatIntro::HandleOnOrder(AbstractFighter& fighter) {
  if (!combat_ || !combat_->IsInCombat() || combat_->Arena.TurnsManager->autoStepsIncrease) return;
  ++orders_;
  combat_->Arena.TurnsManager->autoStepsIncrease = true;
  combat_->Arena.TurnsManager->StartNextStep(&fighter);
}

// After each enemy that falls, the fight waits for the next order.
void FirstCombatIntro::OnFrame() {
  bool isHisTurn = combat_ && combat_->IsInCombat() && !combat_->Arena.TurnsManager->autoStepsIncrease;
  if (!isHisTurn) seconds_ += Step();  // he may think as long as he likes
  if (seconds_ > LONGEST_FIGHT) GoHome();
  if (!combat_ || !combat_->IsInCombat()) return;
  int standing = Enemies();
  if (standing < standing_ && standing > 0) combat_->Arena.TurnsManager->autoStepsIncrease = false;
  standing_ = standing;
}

Routine FirstCombatIntro::End() {
  co_await Seconds(CHEERS);
  if (combat_) combat_->StopRoutines();  // there are no results of this fight
  IntroEndsLogo& logo = IntroEndsLogo::Make();
  logo.Open();
  logo.OnTouched.Add(this, [this] { GoHome(); });
}

void FirstCombatIntro::GoHome() {
  if (std::exchange(isLeaving_, true)) return;
  if (combat_)
    combat_->Exit(EXIT_REASON::MATCH_ENDED);
  else
    SceneOperations::GoToCityScene();
}

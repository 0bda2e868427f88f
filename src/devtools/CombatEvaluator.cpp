// The same fight again and again at ten times the speed: how often a team wins it.
#include "data/matches/MatchSnapshot.h"
#include "devtools/DeveloperMenu.h"
#include "devtools/Panel.h"
#include "devtools/TheFight.h"
#include "engine/base/log.h"
#include "engine/world/scenes.h"
#include "engine/world/world.h"
#include "flow/SceneOperations.h"
#include "rules/fight/QevGrid.h"
#include "rules/gladiators/FighterManager.h"

// Outlives the arenas that it fights in, and ends with its last fight or when somebody leaves for elsewhere.
class CombatEvaluator : public Component {
 public:
  static constexpr const char* NAME = "CombatEvaluatorInstance";
  static constexpr float TIME_SCALE = 10, SECONDS_BEFORE = 3;
  struct FighterInput {
    std::shared_ptr<FighterData> fighter;
    vec3 position{0};
    quat lookDirection{1, 0, 0, 0};
  };
  int numberOfMatches = 10;
  std::vector<FighterInput> playerPresets;
  DESCRIBED_CLASS(CombatEvaluator)

 protected:
  void OnFrame() override;

 private:
  void Initialize(CombatManager& combat);
  void DelayedCombatStart();
  void Count(bool hasWon);
  Ref<CombatManager> combatManager_;
  bool isCounted_ = false;  // the fight that runs
  int begunRounds_ = 0;     // of it
  int playerWins_ = 0, enemyWins_ = 0;
};
DESCRIBE(CombatEvaluator) { type.Base<Component>(); }

void CombatEvaluator::OnFrame() {
  if (SceneOperations::IsTransitionAcitve()) return;
  CombatManager* combat = CombatManager::Instance;
  if (!combat) return object->Destroy();
  if (combat != combatManager_) {
    if (combat->Arena.Initialized) Initialize(*combat);
    return;
  }
  if (isCounted_) {
    auto next = DeveloperMenu::FightAsItBegan();
    if (!next) return object->Destroy();  // somebody looks at a replay
    SceneOperations::GoToCombatScene(next);
    return;
  }
  if (combat->IsRoundRetry) return Count(false);  // his other gladiators are not asked
  if (combat->IsIn(combat->idleState) && begunRounds_ == combat->Arena.RoundIndex) {
    ++begunRounds_;
    After(SECONDS_BEFORE, [this] { DelayedCombatStart(); });
  }
  bool isPaused = combat->CombatTimeController->GetCurrentState() == CombatTimeControllerStates::PAUSE;
  if (combat->IsInCombat() && !isPaused) combat->CombatTimeController->SetTimeScale(TIME_SCALE, true);
  if (combat->IsIn(combat->showingResultsState)) Count(combat->showingResultsState.HasWon());
}

void CombatEvaluator::Initialize(CombatManager& combat) {
  combatManager_ = combat;
  isCounted_ = false;
  begunRounds_ = 0;
  for (const FighterInput& input : playerPresets)
    combat.AddPlayerFighterManually(*input.fighter, input.position, input.lookDirection, true, nullptr, false);
}

void CombatEvaluator::DelayedCombatStart() {
  if (combatManager_ && !combatManager_->IsInCombat()) combatManager_->StartCombat();
}

void CombatEvaluator::Count(bool hasWon) {
  isCounted_ = true;
  ++(hasWon ? playerWins_ : enemyWins_);
  Log::Info(hasWon ? "Player win" : "Enemy win");
  int fought = playerWins_ + enemyWins_;
  if (fought <= numberOfMatches) return;  // one more than that
  std::string result = "Player win percentaje: " + std::to_string(playerWins_ * 100 / fought);
  Log::Info(result);
  Panel::Tell(result);
  combatManager_->CombatTimeController->SetTimeScale(1, true);
  object->Destroy();
}

namespace {
constexpr float FROM_MIDDLE = 5, BETWEEN = 3;

// Those who stand in the arena, or others of a class and a power each: "Evaluate" 10 SPEAR 300 DUAL_WEAPON 250
CHEAT("Evaluate", "[TIMES] [CLASS POWER]...") {
  CombatManager& fight = TheFight::Running();
  if (World::Get().FindByName(CombatEvaluator::NAME)) throw Cheats::Fault{"it is being done"};
  int times = words.Number("times", 0, 1000, 10);
  std::vector<CombatEvaluator::FighterInput> team;
  while (words.Any()) {
    auto type = words.Of<FighterTypes>("class");
    int power = words.Number("power", 1, 100'000);
    int level = fight.Arena.MatchSnapshot->lootMetaLevel;
    // In the middle, then to its left and right in turns.
    float aside = BETWEEN * float((team.size() + 1) / 2) * (team.size() % 2 ? 1.0f : -1.0f);
    team.push_back({FighterManager::Instance().bots.GenerateAIFighterData(type, level, {power}, nullptr, false),
                    {-FROM_MIDDLE, 0, aside},
                    LookAlong({1, 0, 0})});
  }
  if (team.empty())
    for (AbstractFighter* own : fight.GetFighters(true))
      team.push_back({own->Data->CreateCopy(), own->object->Position(), own->object->Rotation()});
  if (team.empty()) throw Cheats::Fault{"no gladiator stands in the arena"};
  Cheats::Must("Fight again");
  Object& place = World::Get().Create(CombatEvaluator::NAME);
  Scenes::Keep(place);
  auto& evaluator = place.Add<CombatEvaluator>();
  evaluator.numberOfMatches = times;
  evaluator.playerPresets = std::move(team);
}
}  // namespace

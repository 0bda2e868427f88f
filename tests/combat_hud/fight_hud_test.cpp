/*
 * Sets up the arena of the first campaign match with the fight's HUD and drives it frame by frame,
 * to see which widgets belong to an enemy at each stage. Before the combat starts the enemy has
 * its name, from the start its life bar, and after deadly damage neither a bar nor a marker. The
 * fixture only builds the scene; the test itself initializes the combat, because it has to look at
 * the HUD between the idle state and StartCombat.
 */
#include "combat_hud/fight/FighterWidgets.h"
#include "combat_hud/fight/QevLabelManager.h"
#include "combat_hud/fight/SkillCombatInfo.h"
#include "core/texts/LocalizationManager.h"
#include "engine/render/camera.h"
#include "engine/ui/ui.h"
#include "matches/ArenaFight.h"
#include "matches/CombatManager.h"
#include "matches/definitions/CampaignMatch.h"
#include "ui/floats/FloatingLabelManager.h"

namespace {
// The first mission's arena with its fight, and the HUD of a running fight over it.
class FightHudTest : public testing::Test {
 public:
  FightHudTest() {
    LocalizationManager::getInstance().LoadLanguageV2("EN");
    match = ArenaFight::Prepare(*CampaignMatch::All().front(), MatchDifficulties::NORMAL, 3);
    World::Get().Instantiate(*Assets::Template("scenes/" + match->scene));
    // The manager comes with the scene, so it can be looked for only after the scene is
    // instantiated.
    combat = World::Get().Find<CombatManager>();
    Canvas& canvas = Canvas::Make("Hud", 10);
    hud = &World::Get().Instantiate(*Assets::Template("layouts/FightHud"), canvas.object);
  }
  void Run(float seconds) {
    // Counts in the stage's time, not in frames, and ends with the first frame that reaches the
    // goal.
    for (double end = world.stage.time + seconds; world.stage.time < end;) world.Frame(1 / 60.0);
  }
  void Start() {
    combat->Initialize(match);
    while (!combat->IsIn(combat->idleState) && world.stage.time < 30) world.Frame(1 / 60.0);
    ASSERT_TRUE(combat->IsIn(combat->idleState));
    combat->StartCombat();
    Run(0.1f);
  }
  AbstractFighter& First(bool isPlayer) { return *combat->GetFighters(isPlayer).front(); }

  World world;
  ArenaFight::Snapshot match;
  CombatManager* combat = nullptr;
  Object* hud = nullptr;
};

TEST_F(FightHudTest, NamesGiveWayToLifeBarsWhenTheFightStarts) {
  combat->Initialize(match);
  while (!combat->IsIn(combat->idleState) && world.stage.time < 30) world.Frame(1 / 60.0);
  AbstractFighter& enemy = First(false);
  // The argument is a null pointer that only carries the widget's type; it is never followed.
  auto shown = [&](auto* kind) {
    for (auto* widget : World::Get().FindAll<std::remove_pointer_t<decltype(kind)>>())
      if (widget->Fighter == &enemy) return true;
    return false;
  };
  EXPECT_TRUE(shown((FighterNameInfo*)nullptr));
  EXPECT_FALSE(shown((LifeBar*)nullptr));
  combat->StartCombat();
  // No frame runs since StartCombat, so the widgets must change places within that call.
  EXPECT_FALSE(shown((FighterNameInfo*)nullptr));
  EXPECT_TRUE(shown((LifeBar*)nullptr));
  // Meant to be far more than the enemy's life; the frames that follow let the HUD take note of
  // the death.
  enemy.MyLifeModule->DoDamage(1e6f);
  Run(0.1f);
  EXPECT_FALSE(shown((LifeBar*)nullptr));
  EXPECT_EQ(FighterWidgets::Instance()->GetFighterMarker(&enemy, false), nullptr);
}
}  // namespace

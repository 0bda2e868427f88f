/*
 * Runs fights with their HUD and steers them as a finger does, by taps, drags and slow presses on
 * the screen. HudFight sets up the match, its arena and the HUD; Begin leads to the idle state,
 * where names are shown, and Start goes on into the fight with its life bars and skills. Each
 * input lets some frames pass, so the HUD has answered before it is checked. Where a situation is
 * needed, tests set life, skill points or places directly. The last tests record a fight and let
 * ArenaFight run it again.
 */
#include <set>

#include "core/texts/LocalizationManager.h"
#include "engine/base/random.h"
#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/render/figure_view.h"
#include "engine/render/model_view.h"
#include "engine/ui/display.h"
#include "engine/ui/fight.h"
#include "engine/ui/ui.h"
#include "rules/fight/CombatInput.h"
#include "rules/fight/SoftOrderSystem.h"
#include "rules/fight/TargetBanner.h"
#include "rules/fight/TurnsManager.h"
#include "rules/fight/skills/ActionController.h"
#include "rules/matches/ArenaFight.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/MatchBook.h"
#include "rules/matches/ReplayManager.h"
#include "rules/matches/definitions/CampaignMatch.h"
#include "windows/common/floats/FloatingLabelManager.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/common/tooltips/QevTooltip.h"
#include "windows/common/tooltips/QevTooltipButton.h"
#include "windows/fight/playing/ActionWorldIcon.h"
#include "windows/fight/playing/FightHud.h"
#include "windows/fight/playing/FightSteering.h"
#include "windows/fight/playing/FighterSkillsInfo.h"
#include "windows/fight/playing/FighterWidgets.h"
#include "windows/fight/playing/QevLabelManager.h"
#include "windows/fight/playing/SkillCombatInfo.h"
#include "windows/fight/playing/TurnOrder.h"

namespace {
// The arena of a mission with its fight, and the HUD of a running fight over it.
struct HudFight {
  // The mission is an index into CampaignMatch::All(). Tests on the fixture use the fifth index
  // and need its gladiators to have skills for themselves and against enemies.
  explicit HudFight(size_t mission = 5) {
    LocalizationManager::getInstance().LoadLanguageV2("EN");
    Ui::Get().SetScreen(1280, 720);
    match = ArenaFight::Prepare(*CampaignMatch::All()[mission], MatchDifficulties::NORMAL, 3);
    World::Get().Instantiate(*Assets::Template("scenes/" + match->scene));
    combat = World::Get().Find<CombatManager>();
    combat->autoMode = AUTO_MODE::FULL_AUTO;
    // A HUD is made only if the scene hasn't brought one, so that no widget appears twice.
    if (!FighterWidgets::Instance()) {
      Canvas& canvas = Canvas::Make("Hud", 10);
      World::Get().Instantiate(*Assets::Template("layouts/FightHud"), canvas.object);
    }
  }
  // Counts on the screen's clock, not the stage's, because the stage can run in slow motion while
  // an order is drawn. Whole frames are run, so the end may be passed by a part of one.
  void Pass(double seconds) {
    for (double end = world.screen.time + seconds; world.screen.time < end;) world.Frame(1 / 60.0);
  }
  void Begin() {
    // Thirty seconds of the stage are the limit; a fight that isn't idle by then fails at the
    // assertion below.
    combat->Initialize(match);
    while (!combat->IsIn(combat->idleState) && world.stage.time < 30) world.Frame(1 / 60.0);
    ASSERT_TRUE(combat->IsIn(combat->idleState));
  }
  void Start() {
    Begin();
    combat->StartCombat();
    Pass(0.1);
  }
  AbstractFighter& Fighter(bool isPlayer, size_t index = 0) { return *combat->GetFighters(isPlayer).at(index); }
  // The place on the screen holds for the present picture only, since fighters and camera move, so
  // it is asked for anew before each input. At 1.5 above his position it is the body, at 2.6 the
  // head.
  static vec2 On(const AbstractFighter& fighter, float height = 1.5f) {
    return vec2(CameraView::Main()->WorldToPixel(fighter.object->Position() + vec3(0, height, 0)));
  }
  static vec2 OnHead(const AbstractFighter& fighter) { return On(fighter, 2.6f); }
  // Takes the first button that fits, whoever it belongs to; button.Fighter tells whose it is.
  // Without one it throws, and the test ends there instead of going on with nothing.
  SkillCombatInfo& SkillFor(SkillTarget target) {
    for (auto* button : world.FindAll<SkillCombatInfo>())
      if (button->Skill && button->Skill->skillTarget == target) return *button;
    throw std::runtime_error("nobody has such a skill");
  }
  static vec2 On(SkillCombatInfo& button) { return button.Get<Rect>()->OnCanvas().Middle(); }
  // Long enough for the stage to see it in slow motion.
  void Press(vec2 at) { Input::Get().Press(at), Pass(0.1); }
  void Move(vec2 to) { Input::Get().Move(to), Pass(0.1); }
  void Release(vec2 at) { Input::Get().Release(at), Pass(0.1); }
  // Its explanation opens meanwhile.
  void PressSlowly(SkillCombatInfo& button) {
    // The finger rests for 0.6 seconds in all, 0.1 in Press and 0.5 after it, by which time the
    // explanation has to be open. Letting go doesn't close it.
    Press(On(button));
    Pass(0.5);
    EXPECT_TRUE(QevTooltip::Opened());
    Release(On(button));
  }
  // Stops halfway, so that the finger travels over the screen instead of leaping. The four steps
  // take 0.4 seconds together.
  void Drag(vec2 from, vec2 to) {
    Press(from);
    Move(glm::mix(from, to, 0.5f));
    Move(to);
    Release(to);
  }
  template <class T>
  bool Shows(const AbstractFighter& who) {
    // FindAll yields inactive widgets too, so a false answer means that the widget is gone and not
    // merely hidden.
    auto all = world.FindAll<T>();
    return std::any_of(all.begin(), all.end(), [&](T* widget) { return widget->Fighter == &who; });
  }

  // Built before the constructor's body runs, which already works through World::Get().
  World world;
  ArenaFight::Snapshot match;
  // Found in the scene and belongs to it; it ends with the world.
  CombatManager* combat = nullptr;
};
class FightHudTest : public testing::Test, public HudFight {};

TEST_F(FightHudTest, NamesGiveWayToLifeBarsWhichEndWithTheirFighter) {
  Begin();
  AbstractFighter& enemy = Fighter(false);
  EXPECT_TRUE(Shows<FighterNameInfo>(enemy));
  EXPECT_FALSE(Shows<LifeBar>(enemy));
  combat->StartCombat();
  EXPECT_FALSE(Shows<FighterNameInfo>(enemy));
  EXPECT_TRUE(Shows<LifeBar>(enemy));
  // Such a blow fells him outright, and his marker has to go together with his life bar.
  enemy.MyLifeModule->DoDamage(1e6f);
  Pass(0.1);
  EXPECT_FALSE(Shows<LifeBar>(enemy));
  EXPECT_EQ(FighterWidgets::Instance()->GetFighterMarker(&enemy, false), nullptr);
}

// Who is to be placed, or to be fought, can be told by his head.
class NamesTest : public testing::TestWithParam<size_t> {};
TEST_P(NamesTest, CoverNobodysHeadWhileGladiatorsArePlaced) {
  HudFight t(GetParam());
  t.Begin();
  t.Pass(1);
  auto names = t.world.FindAll<FighterNameInfo>();
  ASSERT_FALSE(names.empty());
  for (auto* name : names)
    for (auto* other : names) {
      Area body = other->Get<FighterFloatingWidget>()->Body();
      // The upper 40 percent of the body stand for the head, and a name may cover 15 percent of
      // that: with a body of 50 by 100 it is 0.15 * 50 * 40 = 300. Each name is also held against
      // its own fighter.
      Area covered = name->Get<Rect>()->OnCanvas().Cut({body.x, body.y, body.w, body.h * 0.4f});
      // Areas that don't meet give a negative width or height. Both are raised to 0, because two
      // negative sides would multiply to an overlap that isn't there.
      EXPECT_LT(std::max(covered.w, 0.0f) * std::max(covered.h, 0.0f), 0.15f * body.w * body.h * 0.4f)
          << name->Fighter->GetFighterName() << " over " << other->Fighter->GetFighterName();
    }
}
INSTANTIATE_TEST_SUITE_P(Missions, NamesTest, testing::Values(2, 4, 5, 9, 12, 17, 25));

// Whoever fights can be told by his head, and stands clear of the foot with the skills, and of a hint above it.
class SightTest : public testing::TestWithParam<int> {};
TEST_P(SightTest, NobodyIsHiddenWhileTheyFight) {
  // Summed over all four missions, because heads may be covered now and then and only the share is
  // limited.
  int seen = 0, covered = 0;
  for (size_t mission : {2, 3, 6, 21}) {
    HudFight t(mission);
    if (mission == 2)  // where gladiators have skills already
      t.match = ArenaFight::Prepare(*CampaignMatch::All()[mission], MatchDifficulties::EPIC, 3);
    Ui::Get().SetScreen(GetParam(), 720);
    t.Start();
    // Looks at the fight every half second, 80 times at most, which is 40 seconds, or until it
    // ends.
    for (int i = 0; i < 80 && t.combat->IsIn(t.combat->combatState); ++i) {
      t.Pass(0.5);
      const Notice& hint = *t.world.Find<FightHud>()->hint;
      // The foot begins at the hint while one is visible, else 152 above the lower edge. On a
      // canvas 720 high this is 568, and with the 16 allowed below a body may reach down to 584.
      const float foot = hint.IsVisible() ? hint.OnCanvas().y : Ui::Get().Screen().size.y - 152;
      auto bars = t.world.FindAll<LifeBar>();
      // A hidden bar covers nobody, and its fighter isn't looked at either.
      std::erase_if(bars, [](LifeBar* bar) { return !bar->object->IsActive(); });
      for (auto* bar : bars) {
        auto* widget = bar->Get<FighterFloatingWidget>();
        EXPECT_LT(widget->Body().Bottom(), foot + 16) << "mission " << mission << ", " << i;
        Area head = widget->Head();
        ++seen;
        // Adds 1 at most for each head, if some bar, his own included, hides more than a quarter
        // of it.
        covered += std::any_of(bars.begin(), bars.end(), [&](LifeBar* other) {
          Area common = other->Get<Rect>()->OnCanvas().Cut(head);
          return std::max(common.w, 0.0f) * std::max(common.h, 0.0f) > head.w * head.h / 4;
        });
      }
    }
  }
  // The share means something only with enough heads. It is a whole division: with 600 seen, 600 /
  // 400 allows a single covered one.
  EXPECT_GT(seen, 500);
  EXPECT_LE(covered, seen / 400);
}
INSTANTIATE_TEST_SUITE_P(Widths, SightTest, testing::Values(960, 1280, 1680));

TEST_F(FightHudTest, WhoeverBreaksInWithASkillTakesNobodysTurn) {
  Start();
  Pass(1);
  TurnsManager& turns = *combat->Arena.TurnsManager;
  // Tells whose portrait in the row is marked as acting, or null if none is.
  auto acting = [&]() -> AbstractFighter* {
    for (TurnPortrait* one : world.FindAll<TurnPortrait>())
      if (one->object->IsActive() && one->Get<Portrait>()->acting) return one->Fighter.Get();
    return nullptr;
  };
  AbstractFighter* before = acting();
  ASSERT_TRUE(before);
  // Taken from the other side, so he can't be the one whose turn it is.
  AbstractFighter& skilled = Fighter(!before->IsPlayer(), 0);
  // A fall while the interruption lasts forces the row to be drawn again, and the mark must still
  // be on the one who had the turn before.
  turns.InterruptCurrentStep(&skilled, "skill");
  ASSERT_TRUE(turns.Interrupted);
  Fighter(!before->IsPlayer(), 1).MyLifeModule->DoDamage(1e6f);  // the row is drawn anew
  EXPECT_EQ(acting(), before);
}

TEST_F(FightHudTest, ADragFromAGladiatorToAnEnemyIsAnOrder) {
  Start();
  SoftOrderSystem& orders = *combat->Arena.SoftOrderSystem;
  AbstractFighter &mine = Fighter(true), &enemy = Fighter(false, 1);
  Press(On(mine));
  Move(On(mine) + vec2(40, 0));  // not yet a drag
  EXPECT_FALSE(CombatInput::draggingOrder);
  Move(On(enemy));
  EXPECT_TRUE(CombatInput::draggingOrder);
  // The tactic view lasts as long as the drag does: it comes when the finger has gone far enough
  // and ends with the release.
  EXPECT_EQ(combat->CombatTimeController->GetCurrentState(), CombatTimeControllerStates::TACTIC_VIEW);
  Release(On(enemy));
  ASSERT_TRUE(orders.HasOrder(mine));
  EXPECT_EQ(orders.GetOrder(mine)->Enemy, &enemy);
  EXPECT_EQ(combat->CombatTimeController->GetCurrentState(), CombatTimeControllerStates::NORMAL);
  EXPECT_EQ(orders.TapOrders, 0);  // the release was not a tap as well
  Pass(0.6);
  // A drag that ends on no one takes the order back.
  Drag(On(mine), On(mine) + vec2(0, -150));  // to nobody
  EXPECT_FALSE(orders.HasOrder(mine));
}

TEST_F(FightHudTest, WhoeverComesWithinReachShinesWhileAnOrderIsDrawn) {
  Start();
  AbstractFighter &mine = Fighter(true), &enemy = Fighter(false, 1);
  auto shines = [&] { return enemy.object->GetInChildren<FigureView>()->tint.g > 0; };
  // The reach is made tiny first and then huge while the finger rests on the enemy, so the shine
  // has to follow by itself, without another move.
  auto reachesTimes = [&](float factor) { mine.MyStats->ModifyStat(StatType::MOVEMENT_POINTS, factor, false, false); };
  reachesTimes(0.01f);
  Press(On(mine));
  Move(On(enemy));
  EXPECT_FALSE(shines());
  reachesTimes(1000);
  Pass(0.1);
  EXPECT_TRUE(shines());
  Release(On(enemy));
  EXPECT_FALSE(shines());
}

TEST_F(FightHudTest, ACorrectionCountsAtOnceAndEachTapSendsOne) {
  Start();
  SoftOrderSystem& orders = *combat->Arena.SoftOrderSystem;
  AbstractFighter &mine = Fighter(true), &wrong = Fighter(false, 0), &right = Fighter(false, 1);
  Drag(On(mine), On(wrong));
  // Follows the first drag without a pause and has to replace its order rather than be dropped or
  // added.
  Drag(On(mine), On(right));
  ASSERT_TRUE(orders.HasOrder(mine));
  EXPECT_EQ(orders.GetOrder(mine)->Enemy, &right);

  auto tap = [&](AbstractFighter& enemy) {
    Press(On(enemy));
    Release(On(enemy));
    // Counts all orders against this enemy. The first tap leads to 1 and not 2, because the
    // correction has already taken the order of the first drag from him.
    return std::ranges::count_if(orders.GetAllOrders(), [&](auto& order) { return order->Enemy == &enemy; });
  };
  EXPECT_EQ(tap(wrong), 1);
  EXPECT_EQ(tap(wrong), 2);
}

TEST_F(FightHudTest, HandToHandATapStillTakesAnOrderBackAndSendsNobodyElse) {
  Start();
  SoftOrderSystem& orders = *combat->Arena.SoftOrderSystem;
  AbstractFighter &mine = Fighter(true), &enemy = Fighter(false);
  Drag(On(mine), On(enemy));
  ASSERT_TRUE(orders.HasOrder(mine));
  auto tap = [&](AbstractFighter& who) {
    Press(On(who));
    // Both are freed from their places first, or they could be drawn back there and the enemy
    // wouldn't stay behind him.
    for (AbstractFighter* one : {&mine, &enemy}) one->ToggleSnapToDesiredPosition(false);
    // Moved between press and release, so that both stand near the finger when it is lifted. The
    // tap still has to mean the one it began on.
    enemy.object->SetPosition(mine.object->Position() + vec3(0, 0, 1.8f));  // behind him, as the player sees it
    Release(On(who));
  };
  tap(mine);
  EXPECT_TRUE(orders.GetAllOrders().empty());
  tap(enemy);
  EXPECT_EQ(orders.GetAllOrders().size(), 1u);
}

TEST_F(FightHudTest, ASkillIsUsedByTapsOrByOneDragAndLetGoOverTheFoot) {
  Start();
  SkillCombatInfo& button = SkillFor(SkillTarget::MYSELF);
  // Without points the drag must end in a refusal and not in a use. The 50 points added below take
  // this obstacle away.
  combat->skillPointsManagerPlayer->ResetSkillPoints();
  Drag(On(button), On(*button.Fighter));
  Pass(0.5);
  EXPECT_FALSE(QevTooltip::Opened());
  EXPECT_TRUE(ErrorMessageManager::Instance().IsShowing()) << "it is too dear";
  combat->skillPointsManagerPlayer->AddSkillPoints(50, false);
  SkillsManager& skills = *combat->Arena.SkillsManager;
  auto uses = [&] { return skills.GetSkillUses(*button.Fighter, *button.Skill); };
  // The comma runs Press first and only then asks for the place of the release, so a tap on
  // someone who moves lets go where he is by then. A tap on the button chooses the skill without
  // using it.
  Release((Press(On(button)), On(button)));
  EXPECT_TRUE(button.IsSelected());
  EXPECT_FALSE(ErrorMessageManager::Instance().IsShowing()) << "that was before";
  EXPECT_EQ(uses(), 0);
  Release((Press(On(button)), On(button)));
  EXPECT_FALSE(button.IsSelected());

  // Each slow press turns the choice round, just as a tap does, and after the third the skill is
  // chosen.
  for (bool isSelected : {true, false, true}) {
    PressSlowly(button);
    EXPECT_EQ(button.IsSelected(), isSelected);
  }
  // A tap on an empty place closes the explanation and uses nothing, but the skill stays chosen.
  // Otherwise the next tap on the button would choose it instead of letting it go.
  Release((Press({640, 130}), vec2(640, 130)));  // at nobody
  EXPECT_FALSE(QevTooltip::Opened());
  EXPECT_EQ(uses(), 0);
  Release((Press(On(button)), On(button)));
  EXPECT_FALSE(button.IsSelected());

  Press(On(button));
  Move(On(button) + vec2(0, -40));
  Move({640, 400});
  EXPECT_TRUE(button.IsSelected());
  Pass(0.5);
  EXPECT_FALSE(QevTooltip::Opened()) << "over the arena, where he aims";
  // At 700 of 720 the finger is back over the foot, and letting go there calls the skill off.
  Move({640, 700});
  Release({640, 700});
  EXPECT_FALSE(button.IsSelected());
  EXPECT_EQ(uses(), 0);

  // Cost and points are read before the use, so that the difference can be compared afterwards.
  int cost = skills.GetSkillFinalCost(*button.Fighter, *button.Skill);
  int points = combat->skillPointsManagerPlayer->SkillPoints;
  // Waits some ten seconds at most until he is free to act; a skill dragged too early wouldn't
  // count as used at once.
  for (int i = 0; i < 600 && !button.Fighter->IsReadyToExecuteSkill(); ++i) Pass(1 / 60.0);
  Drag(On(button), On(*button.Fighter));
  EXPECT_EQ(uses(), 1);
  EXPECT_FALSE(button.IsSelected());
  EXPECT_EQ(combat->skillPointsManagerPlayer->SkillPoints, points - cost);

  Pass(3);
  Release((Press(On(button)), On(button)));
  // A wrong target is refused, but the skill stays chosen, so the tap on himself that follows
  // brings the uses from 1 to 2 and takes the refusal away.
  Release((Press(On(Fighter(false))), On(Fighter(false))));
  EXPECT_TRUE(ErrorMessageManager::Instance().IsShowing()) << "it is for himself";
  Release((Press(On(*button.Fighter)), On(*button.Fighter)));
  EXPECT_EQ(uses(), 2);
  EXPECT_FALSE(ErrorMessageManager::Instance().IsShowing()) << "now it is used";

  for (int i = 0; i < 600 && button.Fighter->IsExecutingASkill(); ++i) Pass(1 / 60.0);
  // A message that has nothing to do with skills. One applied straight through the manager must
  // leave it standing, unlike one that the player has aimed himself.
  ErrorMessageManager::Instance().ShowSuccess("Thank you for your purchase");
  ASSERT_TRUE(skills.ApplyActiveSkill(*button.Skill, *button.Fighter, button.Fighter, {}, true, false));
  EXPECT_TRUE(ErrorMessageManager::Instance().IsShowing()) << "the computer has tried nothing before";
}

TEST_F(FightHudTest, ASlowFingerUsesASkillThoughItsExplanationIsOpen) {
  Start();
  combat->skillPointsManagerPlayer->AddSkillPoints(50, false);
  SkillCombatInfo& button = SkillFor(SkillTarget::MYSELF);
  for (int i = 0; i < 600 && !button.Fighter->IsReadyToExecuteSkill(); ++i) Pass(1 / 60.0);
  PressSlowly(button);
  // The sand three units away from him, at the height of his feet. For a skill on himself a tap
  // this near counts, while one far off at nobody does not.
  vec2 beside(CameraView::Main()->WorldToPixel(button.Fighter->object->Position() + vec3(0, 0, -3)));
  Release((Press(beside), beside));
  EXPECT_EQ(combat->Arena.SkillsManager->GetSkillUses(*button.Fighter, *button.Skill), 1);
}

TEST_F(FightHudTest, ASkillMeansWhoeverIsUnderTheFingerAndItsTapIsNoOrder) {
  Start();
  combat->skillPointsManagerPlayer->AddSkillPoints(50, false);
  SkillsManager& skills = *combat->Arena.SkillsManager;
  SkillCombatInfo& blow = SkillFor(SkillTarget::ENEMY);
  // Whose head the finger is on, it also is on the sand at the feet of the one behind him.
  vec3 away = CameraView::Main()->object->Forward();
  // The view's direction is laid flat on the ground, so that the two stand one behind the other as
  // the camera sees them: the first 3.5 from the user, the second 7.
  away = glm::normalize(vec3(away.x, 0, away.z)) * 3.5f;
  AbstractFighter &meant = Fighter(false, 0), &behind = Fighter(false, 1);
  float steps = 1;
  for (AbstractFighter* enemy : {&meant, &behind}) {
    vec3 place = blow.Fighter->object->Position() + away * steps++;
    enemy->object->SetPosition(place);
    // Snapping to the same place holds him there during the frames that follow.
    enemy->ToggleSnapToDesiredPosition(true, place);
  }
  Release((Press(On(blow)), On(blow)));
  Press(OnHead(meant));
  EXPECT_EQ(skills.SelectedSkillTarget, &meant);
  // Going back to the button calls the blow off, so that the next skill starts with nothing
  // chosen.
  Move(On(blow));
  Release(On(blow));

  SkillCombatInfo& rest = SkillFor(SkillTarget::MYSELF);
  for (int i = 0; i < 600 && !rest.Fighter->IsReadyToExecuteSkill(); ++i) Pass(1 / 60.0);
  Release((Press(On(rest)), On(rest)));
  // First the head of an enemy, then his own. The uses are still 0 before the second tap, so the
  // first one has used nothing, and neither tap may count as an order.
  for (AbstractFighter* who : {&behind, rest.Fighter.Get()}) {
    EXPECT_EQ(skills.GetSkillUses(*rest.Fighter, *rest.Skill), 0);
    Release((Press(OnHead(*who)), OnHead(*who)));
  }
  EXPECT_EQ(skills.GetSkillUses(*rest.Fighter, *rest.Skill), 1);
  EXPECT_EQ(combat->Arena.SoftOrderSystem->TapOrders, 0);
}

TEST_F(FightHudTest, ASkillThatStrikesAllAroundSaysWhenNobodyIsThere) {
  Start();
  combat->skillPointsManagerPlayer->AddSkillPoints(50, false);
  SkillCombatInfo& button = SkillFor(SkillTarget::MYSELF);
  // Puts a skill that strikes all around on the button in place of the gladiator's own.
  button.Skill = Assets::Load<ActiveSkillSO>("Skills/Active/AreaAttackSkill");
  // Sets the enemy so far aside, chooses the skill, copies the hint and lets the skill go again.
  // The copy comes before the second tap because the hint belongs to the choice, and each call has
  // to begin with nothing chosen.
  auto says = [&](AbstractFighter& enemy, float away) {
    vec3 place = button.Fighter->object->Position() + vec3(away, 0, 0);
    enemy.object->SetPosition(place);
    enemy.ToggleSnapToDesiredPosition(true, place);
    Release((Press(On(button)), On(button)));
    std::string words = world.Find<FightHud>()->hint->text.Get();
    Release((Press(On(button)), On(button)));
    return words;
  };
  // All enemies are sent out of reach first; a single one left near would keep the hint from
  // saying that nobody is there.
  for (auto* enemy : combat->GetFighters(false)) says(*enemy, 8);
  EXPECT_NE(says(Fighter(false), 8).find("nobody is within reach"), std::string::npos);
  EXPECT_EQ(says(Fighter(false), 1.5f).find("nobody is within reach"), std::string::npos);
}

TEST_F(FightHudTest, ASkillStaysChosenWhileAFriendFalls) {
  Start();
  combat->skillPointsManagerPlayer->AddSkillPoints(50, false);
  SkillCombatInfo& button = SkillFor(SkillTarget::ENEMY);
  auto mine = combat->GetFighters(true);
  // The friend has to have skills as well, so that he has a card of his own in the HUD when he
  // falls.
  auto isOther = [&](AbstractFighter* f) { return f != button.Fighter && !f->activeSkills.empty(); };
  auto other = std::find_if(mine.begin(), mine.end(), isOther);
  ASSERT_NE(other, mine.end());
  Release((Press(On(button)), On(button)));
  (*other)->MyLifeModule->SetLife(0);
  Pass(0.5);
  EXPECT_TRUE(button.IsSelected());
}

// As a hero's second wind does.
TEST_F(FightHudTest, WhatActsByItselfTakesNoAimAway) {
  Start();
  combat->skillPointsManagerPlayer->AddSkillPoints(50, false);
  SkillCombatInfo& button = SkillFor(SkillTarget::ENEMY);
  Release((Press(On(button)), On(button)));
  AbstractFighter& mine = Fighter(true);
  auto& wind = *Assets::Load<ActiveSkillSO>("Skills/Active/HealOverTimeSkill");
  // Half of his life is taken, so that the healing has something to heal.
  mine.MyLifeModule->SetLifeProgress(0.5f);
  ASSERT_TRUE(combat->Arena.SkillsManager->ApplyActiveSkill(wind, mine, &mine, mine.object->Position(), false, true));
  Pass(0.1);
  EXPECT_TRUE(button.IsSelected());
  EXPECT_TRUE(world.Find<FightSteering>()->IsAiming());

  // The same skill that is being aimed is now reported as applied, by raising the event by hand.
  // This has to end the aim, while the other skill above left it alone.
  auto* same = ActionController::CreateNewActionController(button.Skill->GetAcion(0), 0, Fighter(true, 1),
                                                           &Fighter(false), vec3(0), {.skill = button.Skill});
  combat->Arena.SkillsManager->OnSkillApplied.Raise(*button.Skill, *same, false, false, false);
  EXPECT_FALSE(world.Find<FightSteering>()->IsAiming()) << "whoever of his has used this one";
}

TEST_F(FightHudTest, ASkillOfTheLastMomentLeavesNoIconBehind) {
  Start();
  SkillCombatInfo& button = SkillFor(SkillTarget::MYSELF);
  AbstractFighter& user = *button.Fighter;
  auto* action = ActionController::CreateNewActionController(button.Skill->GetAcion(0), 0, user, &user,
                                                             user.object->Position(), {.skill = button.Skill});
  ASSERT_TRUE(action);
  FighterWidgets& widgets = *FighterWidgets::Instance();
  // The icon and the note of a running skill are made by hand, as if it had begun just before the
  // last enemy fell. The icon must go with the fight, the note must stay.
  world.Instantiate(*widgets.actionWorldIcon, widgets.object).Initialize(*button.Skill, *action);
  widgets.CreateSkillUiFeedback(*button.Skill, &user, &user, 3, true, false);
  for (AbstractFighter* enemy : combat->GetFighters(false)) enemy->MyLifeModule->SetLife(0);
  Pass(2);
  EXPECT_TRUE(world.FindAll<ActionWorldIcon>().empty());
  EXPECT_EQ(world.FindAll<SkillUiFeedback>().size(), 1u) << "what goes on is told until the results";
}

TEST_F(FightHudTest, NoSkillOfTheFallenCanBeChosenWhileItFlashes) {
  Start();
  combat->skillPointsManagerPlayer->AddSkillPoints(50, false);
  SkillCombatInfo& button = SkillFor(SkillTarget::ENEMY);
  button.Fighter->MyLifeModule->SetLife(0);
  // Only a moment passes, so that the tap reaches the button while it is still there.
  Pass(0.1);
  Release((Press(On(button)), On(button)));
  EXPECT_FALSE(button.IsSelected()) << "a life bar would stay over him to the end";
}

TEST_F(FightHudTest, NothingIsAnnouncedOverTheDead) {
  Start();
  SkillCombatInfo& button = SkillFor(SkillTarget::MYSELF);
  AbstractFighter& user = *button.Fighter;
  auto* action = ActionController::CreateNewActionController(button.Skill->GetAcion(0), 0, user, &user,
                                                             user.object->Position(), {.skill = button.Skill});
  FighterWidgets& widgets = *FighterWidgets::Instance();
  world.Instantiate(*widgets.actionWorldIcon, widgets.object).Initialize(*button.Skill, *action);
  Pass(0.1);
  // The icon must have been there, or its absence after the fall would prove nothing.
  ASSERT_EQ(world.FindAll<ActionWorldIcon>().size(), 1u);
  user.MyLifeModule->SetLife(0);
  Pass(0.1);
  EXPECT_TRUE(world.FindAll<ActionWorldIcon>().empty());
}

TEST_F(FightHudTest, WhySomethingCannotBeDoneStandsInPlaceOfTheHint) {
  Start();
  combat->skillPointsManagerPlayer->AddSkillPoints(50, false);
  SkillCombatInfo& blow = SkillFor(SkillTarget::ENEMY);
  // Yields the visible notice of this kind or null; hidden ones are passed over.
  auto notice = [&](NoticeKind kind) {
    auto all = world.FindAll<Notice>();
    auto found = std::find_if(all.begin(), all.end(), [&](Notice* n) { return n->kind == kind && n->IsVisible(); });
    return found == all.end() ? nullptr : *found;
  };
  Release((Press(On(blow)), On(blow)));
  Notice* hint = notice(NoticeKind::Hint);
  ASSERT_TRUE(hint);
  // Measured now, because the refusal hides the hint and takes over its place.
  float height = hint->OnCanvas().Middle().y;
  Release((Press(On(*blow.Fighter)), On(*blow.Fighter)));
  Notice* refusal = notice(NoticeKind::Toast);
  ASSERT_TRUE(refusal);
  EXPECT_NEAR(refusal->OnCanvas().Middle().y, height, 5) << "clear of those who fight";
  EXPECT_FALSE(hint->IsVisible());
}

// One blow and the label it has to give, in words and in colour.
struct DamageCase {
  float damage;
  AttackTypes attack;
  bool critical;
  DamageTypes type;
  const char* says;
  // Points to a member and not to a colour, so the table can be written before the manager is at
  // hand. The comparison below reads it with teller.*c.colour.
  Colour QevLabelManager::*colour;
};
TEST_F(FightHudTest, LabelsTellBlowsApart) {
  using A = AttackTypes;
  using D = DamageTypes;
  using M = QevLabelManager;
  // The rows also settle which word wins when several would fit. A critical blow from behind says
  // "From behind" but keeps the critical colour, one from behind with fire doesn't say "Burning",
  // and a critical one without damage says only "No damage". A damage of -57.5 reads -58.
  const DamageCase cases[] = {
      {-57.5f, A::NORMAL, false, D::NONE, "-58", &M::defaultColor},
      {-12, A::BACK, false, D::NONE, "-12 From behind", &M::backColor},
      {-30, A::NORMAL, true, D::NONE, "-30 Critical!", &M::criticColor},
      {-30, A::BACK, true, D::NONE, "-30 From behind", &M::criticColor},
      {0, A::NORMAL, true, D::NONE, "No damage", &M::absorbedColor},
      {0, A::BLOCK, false, D::NONE, "Blocked", &M::blockColor},
      {0, A::DODGE, false, D::NONE, "Dodged", &M::blockColor},
      {-9, A::DAMAGE_CONDITION, false, D::FIRE, "-9 Burning", &M::defaultColor},
      {-9, A::BACK, false, D::FIRE, "-9 From behind", &M::backColor},
  };
  Start();
  auto& teller = *world.Find<QevLabelManager>();
  for (const DamageCase& c : cases) {
    teller.ShowDamageLabel(*Fighter(false).object, c.damage, c.attack, c.critical, c.type);
    auto& label = *FloatingLabelManager::Instance()->Shown().back()->Get<DamageText>();
    EXPECT_EQ(label.Says(), c.says);
    EXPECT_EQ(label.colour, teller.*c.colour) << c.says;
    // Ended at once, so that the labels of the cases don't pile up over the same fighter.
    FloatingLabelManager::Instance()->Shown().back()->ForceFinish();
  }
}

TEST_F(FightHudTest, SkillsLeaveTheirIconsForTheNextLabelOfTheirKind) {
  Start();
  auto& teller = *world.Find<QevLabelManager>();
  Object& target = *Fighter(false).object;
  auto icons = [] { return FloatingLabelManager::Instance()->Shown().back()->Get<DamageText>()->icons; };
  // The charge comes twice, yet only two icons are kept, in the order in which they first came. A
  // life label leaves them waiting, the first damage label takes them, and the second finds none.
  for (const char* icon : {"charge", "bleed", "charge"})
    teller.SetNextImageForLabel(target, icon, CombatFeedback::NextImage::DAMAGE);
  teller.ShowLifeLabel(target, 20);
  EXPECT_TRUE(icons().empty());
  teller.ShowDamageLabel(target, -5, AttackTypes::NORMAL, false, DamageTypes::NONE);
  EXPECT_EQ(icons(), (std::vector<std::string>{"charge", "bleed"}));
  teller.ShowDamageLabel(target, -5, AttackTypes::NORMAL, false, DamageTypes::NONE);
  EXPECT_TRUE(icons().empty());
}

TEST_F(FightHudTest, LabelsNeverCoverEachOther) {
  Start();
  auto& labels = *FloatingLabelManager::Instance();
  for (int i = 0; i < 6; ++i) {
    // Six rounds make twelve labels, six over each fighter, a tenth of a second apart, so that new
    // ones come while the earlier are still on their way.
    for (bool isPlayer : {true, false})
      labels.ShowLabel("-1" + std::to_string(i), Colour(), *Fighter(isPlayer).object, 5, false, {});
    Pass(0.1);
  }
  Pass(1);
  std::vector<Area> places;
  for (auto& label : labels.Shown()) places.push_back(label->Get<Rect>()->OnCanvas());
  for (size_t i = 0; i < places.size(); ++i)
    for (size_t k = 0; k < i; ++k) {
      Area common = places[i].Cut(places[k]);
      // Less than 3 in the narrower direction is let pass: areas that share 40 by 2 are fine, and
      // those apart have a negative side.
      EXPECT_LT(std::min(common.w, common.h), 3) << i << " and " << k;
    }
}

TEST_F(FightHudTest, ANumberStandsOnWhomItBelongsToBelowHisLife) {
  Start();
  for (auto* bar : world.FindAll<LifeBar>()) {
    auto& label = FloatingLabelManager::Instance()->ShowLabel("-100", Colour(), *bar->Fighter->object, 5, false, {});
    Pass(0.5);
    Area place = label.Get<Rect>()->OnCanvas(), body = bar->Get<FighterFloatingWidget>()->Body();
    EXPECT_NEAR(place.Middle().x, body.Middle().x, 10);
    // Between the lower edge of his bar and his feet, so that it hides neither his life nor is
    // taken for someone else's.
    EXPECT_GT(place.y, bar->Get<Rect>()->OnCanvas().Bottom());
    EXPECT_LT(place.Bottom(), body.Bottom());
    // Taken away before the next fighter's label comes, so that it doesn't push that one aside.
    label.ForceFinish();
  }
}

TEST(BarPlaces, TheHudCoversNoLifeBarOfWhomItLeavesInSight) {
  // The HUD reaches down to 10 + 90 = 100, while both bars wish to stand from 71 to 89, behind it.
  // They overlap as well, from 657 to 663 across, so they have to leave the HUD without landing on
  // each other.
  Area hud{400, 10, 480, 90}, head{600, 95, 40, 40};
  std::vector<BarPlace> bars{{Area::Around({620, 80}, 86, 18), head},
                             {Area::Around({700, 80}, 86, 18), head.Moved(80, 0)}};
  const std::vector<BarPlace> before = bars;
  // The shift is kept in the bars from one call to the next, so repeated calls must settle and not
  // push them on and on.
  for (int i = 0; i < 3; ++i) PlaceBars(bars, {hud}, 1);
  std::vector<Area> places;
  for (size_t i = 0; i < bars.size(); ++i) {
    // Only the shift may change. The wish is given by the caller, and the place on the screen is
    // the sum of both.
    EXPECT_EQ(bars[i].wish, before[i].wish);
    places.push_back(bars[i].wish.Moved(bars[i].shift.x, bars[i].shift.y));
    EXPECT_GE(places[i].y, hud.Bottom());
  }
  Area common = places[0].Cut(places[1]);
  EXPECT_LE(std::min(common.w, common.h), 0);
}

TEST(BarPlaces, WhoeverStepsInAndOutOfTheWayMakesNoLifeBarJump) {
  const Area head{600, 100, 40, 40}, wish = Area::Around({620, 90}, 86, 18);
  // The second bar wishes to be 300 further down, so only the head of its fighter is in the way of
  // the first.
  std::vector<BarPlace> bars{{wish, head}, {wish.Moved(0, 300), Area{600, 85, 40, 40}}};
  auto pass = [&](float seconds) { return PlaceBars(bars, {}, seconds), bars[0].shift; };
  const vec2 aside = pass(0.1f);
  EXPECT_NE(aside, vec2(0));
  bars[1].head = bars[1].head.Moved(0, 300);
  // The way is free again, but the bar still waits aside after half a second. After one more
  // second it is back at its wish, so a short step in and out doesn't make it jump twice.
  EXPECT_EQ(pass(0.5f), aside);
  EXPECT_EQ(pass(1), vec2(0));
}

TEST_F(FightHudTest, OnlyGladiatorsWithSkillsHaveACard) {
  Begin();
  // Cleared before the fight starts, so that he has no skills when the cards are made. The count
  // below holds as long as all the others of this mission have some.
  Fighter(true, 0).activeSkills.clear();
  size_t others = combat->GetFighters(true).size() - 1;
  combat->StartCombat();
  Pass(0.1);
  std::vector<AbstractFighter*> shown;
  for (auto* card : world.FindAll<FighterSkillsInfo>()) shown.push_back(card->skills[0].Fighter);
  EXPECT_EQ(shown.size(), others);
  EXPECT_EQ(std::count(shown.begin(), shown.end(), &Fighter(true, 0)), 0);
}

TEST_F(FightHudTest, WhateverAFightSoundsLikeCanBeHeard) {
  std::set<std::string> sounds;
  auto keep = [&](const std::string& name) { sounds.insert(name); };
  // Listens before the fight begins, so that its first sounds are collected too.
  CombatFeedback::PlaySound.Add(combat, keep);
  CombatFeedback::SoundAt.Add(combat, [keep](const std::string& name, vec3) { keep(name); });
  Start();
  combat->skillPointsManagerPlayer->AddSkillPoints(50, false);
  SkillCombatInfo& button = SkillFor(SkillTarget::ENEMY);
  Drag(On(button), {640, 130});  // at nobody
  EXPECT_TRUE(sounds.contains("refused"));
  // Forty seconds of fighting gather the names. Empty ones are left out below, since they stand
  // for no file.
  Pass(40);
  for (const std::string& name : sounds)
    if (!name.empty()) EXPECT_TRUE(Assets::Exists("sounds/" + name)) << name;
}

TEST_F(FightHudTest, AnEnemyTellsOfItselfInEveryRound) {
  combat->IsRoundRetry = true;  // later rounds know the names
  Begin();
  AbstractFighter& enemy = Fighter(false);
  for (const char* time : {"first", "second"}) {
    enemy.OnClickedUp.Raise(enemy);
    Pass(0.1);
    ASSERT_TRUE(QevTooltip::Opened()) << "for the " << time << " time";
    EXPECT_FALSE(Shows<FighterNameInfo>(enemy));
    LifeBar* life = FighterWidgets::Instance()->GetFighterMarker(&enemy, false)->GetLifeBar();
    EXPECT_GT(life->Get<FighterTooltipButton>()->power, 0);
    // Hidden again, or the second round would find the tooltip of the first still open.
    QevTooltip::Opened()->Hide(false);
    Pass(0.1);
  }
}

TEST_F(FightHudTest, AFactorCostsNoWholePointOnAGladiatorsCard) {
  Begin();
  AbstractFighter& enemy = Fighter(false);
  auto& attack = *enemy.MyStats->GetStat(StatType::ATTACK);
  // Cleared first, so that the base of 100 and the single factor alone make the value.
  attack.Clean();
  attack.BaseValue = 100;
  // As a float 1.18 is a little less than 1.18, so 100 times it can end just under 118. Cutting
  // off the fraction would then show 117.
  attack.AddMultiplicativeModifier(1.18f);
  enemy.OnClickedUp.Raise(enemy);
  Pass(0.1);
  EXPECT_TRUE(ScreenReader::Find("118")) << "as on his page\n" << ScreenReader::Describe();
}

TEST_F(FightHudTest, ABannerHasTheColourOfItsSideAndShowsItsAreaForAMoment) {
  Start();
  for (bool isPlayer : {true, false}) {
    // Each side's banner has its own place on the grid.
    vec3 place = QevGrid::GetPosition({isPlayer ? 0 : 1, 3});
    auto& banner = *world.Instantiate(*Assets::Template("Weapons/Banner"), place, quat(1, 0, 0, 0)).Get<TargetBanner>();
    banner.Initialize(0, isPlayer);
    EXPECT_EQ(banner.object->GetInChildren<ModelView>()->swaps, isPlayer ? "team:azure" : "team:crimson");
    FighterWorldMarker* marker = FighterWidgets::Instance()->GetFighterMarker(&banner.Fighter(), false);
    ASSERT_TRUE(marker);
    EXPECT_GT(marker->GetAreaScale(), 1);
    Pass(1.5);
    // The marker goes by itself after a moment, though the banner is still in the world.
    EXPECT_FALSE(FighterWidgets::Instance()->GetFighterMarker(&banner.Fighter(), false));
  }
}

// What the player does by hand in a fight happens again, at the same moments, when it is watched.
class FightReplayTest : public testing::TestWithParam<int> {};
TEST_P(FightReplayTest, RepeatsOrdersAndSkillsExactly) {
  std::shared_ptr<MatchResult> record;
  std::map<std::string, float> lives;
  // Sorted by the fighter's id, since the two fights have different objects for the same
  // gladiator.
  auto livesOf = [](CombatManager& combat) {
    std::map<std::string, float> all;
    for (bool isPlayer : {true, false})
      for (AbstractFighter* f : combat.GetFighters(isPlayer, nullptr, true, false))
        all[f->GetFighterId()] = f->MyLifeModule->GetCurrentLife();
    return all;
  };
  int orders = 0, uses = 0;
  {
    HudFight t;
    // Set before the start, so that the record holds the fight from its first moment.
    t.combat->Get<MatchBook>()->recordsAlways = true;
    t.Start();
    // The test's parameter, 1 to 8, is the seed, so each case makes the same choices whenever it
    // runs.
    Random chance{uint32_t(GetParam())};
    while (!t.combat->IsIn(t.combat->showingResultsState) && t.world.stage.time < 600) {
      t.Pass(0.7);
      auto mine = t.combat->GetFighters(true), theirs = t.combat->GetFighters(false);
      // A side can be empty once its last fighter has fallen, and picking from it would reach past
      // its end.
      if (!t.combat->IsInCombat() || mine.empty() || theirs.empty()) continue;
      AbstractFighter& who = *mine[size_t(chance.Range(0, int(mine.size())))];
      AbstractFighter& whom = *theirs[size_t(chance.Range(0, int(theirs.size())))];
      // Of the numbers 0 to 4, 0 drags to the empty sand, 1 sends him against an enemy and 2 uses
      // the first skill available. With 3 and 4 the fight goes on untouched for this round.
      int what = chance.Range(0, 5);
      if (what == 0) t.Drag(t.On(who), t.On(who) + vec2(0, 150));
      if (what == 1) t.Drag(t.On(who), t.On(whom));
      for (auto* button : what == 2 ? t.world.FindAll<SkillCombatInfo>() : std::vector<SkillCombatInfo*>())
        if (button->Skill && button->IsAvailable()) {
          bool isOwn = button->Skill->skillTarget == SkillTarget::MYSELF;
          t.Drag(t.On(*button), t.On(isOwn ? *button->Fighter : whom));
          // Still chosen means that the skill wasn't used. It is let go, or the next drag would
          // aim it instead of giving an order.
          if (button->IsSelected()) button->SetAsUnselected(false);
          break;
        }
    }
    ASSERT_TRUE(t.combat->MatchResults);
    // The shared pointer carries the record out of this block, at whose end the first fight and
    // its world are gone.
    record = t.combat->MatchResults;
    lives = livesOf(*t.combat);
    for (auto& [tick, actions] : record->replayInfo->replayActionsDictionary)
      for (auto& action : actions) ++(action.actionType == ActionTypes::SKILL ? uses : orders);
  }
  // A record without both orders and skills would repeat itself too easily to prove anything.
  EXPECT_GT(orders, 0);
  EXPECT_GT(uses, 0);
  World world;
  ArenaFight again(record);
  ASSERT_TRUE(again.Run());
  EXPECT_FALSE(again.Combat().Get<ReplayManager>()->IsInvalid());
  // The lives must be equal to the last bit, not merely near. A single step that went differently
  // would show here.
  EXPECT_EQ(livesOf(again.Combat()), lives);
}
INSTANTIATE_TEST_SUITE_P(Hands, FightReplayTest, testing::Range(1, 9));

// Buttons act between two steps of the stage.
TEST_P(FightReplayTest, RepeatsWhoUsedTheSkillsFromStepToStep) {
  std::shared_ptr<MatchResult> record;
  {
    HudFight t;
    t.combat->Get<MatchBook>()->recordsAlways = true;
    t.Start();
    Random chance{uint32_t(GetParam())};
    while (!t.combat->IsIn(t.combat->showingResultsState) && t.world.stage.time < 600) {
      // Waits of uneven length let the switches fall at ever different moments between the steps.
      t.Pass(chance.Range(0.1f, 0.5f));
      if (t.combat->IsInCombat()) t.combat->SwitchAutoMode();
    }
    record = t.combat->MatchResults;
  }
  World world;
  ArenaFight again(record);
  ASSERT_TRUE(again.Run());
  // Here only the replay's own verdict counts; the lives at the end aren't compared.
  EXPECT_FALSE(again.Combat().Get<ReplayManager>()->IsInvalid());
}
}  // namespace

/*
 * Checks the gifts offered before a later round: their price, their effect on the placed fighter,
 * their written values and the screen where they are chosen. Most tests call the manager directly
 * and compare values before and after. The last one goes through the screen and has to take the
 * free gift before the fight can begin.
 */
#include "core/texts/LocalizationManager.h"
#include "data/resources/QevResourcesManager.h"
#include "engine/ui/check.h"
#include "rules/fight/skills/SkillPointsManager.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/power_ups/CombatPowerUpManager.h"
#include "support/in_arena.h"
#include "windows/common/tooltips/QevTooltip.h"
#include "windows/fight/NewCombatHud.h"

namespace {
class PowerUpsTest : public InArena {
 protected:
  // The arena is ready by now, as the base is built first. Round index 1 makes this a later round,
  // in which GoToFight leads to the gifts.
  PowerUpsTest() {
    Place("Nero", {-2, 0});
    Combat().Arena.RoundIndex = 1;
  }
  CombatPowerUpManager& Manager() { return *Combat().Get<CombatPowerUpManager>(); }
  LifeModule& Life() { return *Combat().GetFighters(true)[0]->MyLifeModule; }
  static PowerUpDefinition& Of(const char* name) {
    return *Assets::Load<PowerUpDefinition>("PowerUps/" + std::string(name));
  }
};

TEST_F(PowerUpsTest, TheFirstOfEachRoundIsFree) {
  EXPECT_TRUE(Manager().IsPowerUpFree(1));
  Manager().ApplyPowerUp(1, Of("Tactics"));
  // The price belongs to the round given as first argument. Taking the free gift puts round 1 at
  // 15, while round 2 has no price yet, so its optional is empty.
  EXPECT_EQ(Manager().GetPowerUpPrice(1)->quantity, 15);
  EXPECT_FALSE(Manager().GetPowerUpPrice(2).has_value());
}

TEST_F(PowerUpsTest, EachDoesWhatItSays) {
  // Healing is refused with an error while everybody is at full life, so he has to be hurt before
  // it can be applied.
  Life().SetLife(Life().GetMaxLifeClamped());
  EXPECT_EQ(Manager().CanApplyPowerUp(Of("Healing")), CombatPowerUpManager::ALL_FIGHTERS_MAX_HEALTH_ERROR);
  Life().SetLife(Life().GetMaxLife() * 0.25f);
  EXPECT_EQ(Manager().CanApplyPowerUp(Of("Healing")), "");
  Manager().ApplyPowerUp(1, Of("Healing"));
  // The gift adds 30% of the full life, not of what is left: 0.25 becomes 0.55, not 0.325.
  EXPECT_NEAR(Life().GetPercentage(), 0.55f, 0.001f);

  int points = Combat().skillPointsManagerPlayer->SkillPoints;
  Manager().ApplyPowerUp(1, Of("Tactics"));
  EXPECT_EQ(Combat().skillPointsManagerPlayer->SkillPoints, points + 6);

  AbstractFighter& fighter = *Combat().GetFighters(true)[0];
  // These four multiply: an attack of 50 would become 60. Each value is read just before its own
  // gift, and a difference of one point is allowed.
  for (auto& [name, stat, factor] : {std::tuple("Attack", StatType::ATTACK, 1.2f),
                                     {"Damage", StatType::DAMAGE, 1.15f},
                                     {"Defence", StatType::DEFENSE, 1.2f},
                                     {"Armour", StatType::ARMOR, 1.2f}}) {
    float before = fighter.GetStatValue(stat);
    Manager().ApplyPowerUp(1, Of(name));
    EXPECT_NEAR(fighter.GetStatValue(stat), before * factor, 1) << name;
  }
  // Movement is added instead of multiplied, so exactly one point more is expected.
  float steps = fighter.GetStatValue(StatType::MOVEMENT_POINTS);
  Manager().ApplyPowerUp(1, Of("Movement"));
  EXPECT_EQ(fighter.GetStatValue(StatType::MOVEMENT_POINTS), steps + 1);
}

TEST_F(PowerUpsTest, TheirValuesAreWrittenByTheirKind) {
  for (auto& [name, text] : {std::pair("Healing", "30%"), {"Tactics", "+6"}, {"Damage", "+15%"}, {"Movement", "+1"}})
    EXPECT_EQ(Of(name).GetFormattedValue(), text);
}

TEST_F(PowerUpsTest, ThePlayerTakesOneAndThenFights) {
  GoToFight();
  EXPECT_EQ(Do("see \"The first gift is free\""), "");
  EXPECT_NE(Do("press \"Fight\""), "") << "before something was taken";
  // English comes last, because the steps below look for English texts.
  for (const char* language : {"DE", "AR", "EN"}) {
    LocalizationManager::getInstance().LoadLanguageV2(language);
    Pass(0.2f);
    for (auto& fault : CheckLayout(*NewCombatHud::Instance->Get<Rect>()->GetCanvas()))
      ADD_FAILURE() << language << ": " << fault;
  }
  EXPECT_EQ(Do("press tooltip"), "");
  EXPECT_TRUE(QevTooltip::Opened());
  EXPECT_EQ(Do("press freeButton"), "");
  EXPECT_EQ(Do("see \"Another gift costs amethysts\""), "");
  // Exactly the price of one gift, so the coins pay for the second and the other resources for the
  // third.
  QevResourcesManager::Instance->SetResource(ResourceTypes::HARD_COIN, 15);
  for (const char* step : {"press buyHardButton", "press resourcesButton", "gone \"Another gift costs amethysts\""})
    EXPECT_EQ(Do(step), "") << "nobody is hurt, so the third was the last";
  EXPECT_EQ(Do("press \"Fight\""), "");
  Pass(0.5f);
  EXPECT_TRUE(Combat().IsInCombat());
}
}  // namespace

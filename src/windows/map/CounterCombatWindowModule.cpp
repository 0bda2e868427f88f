/*
 * Tells the player how many rounds a match has and how many gladiators of each class may enter.
 * The match's mode decides whether rounds are shown, and its restrictions give the limits. The
 * classes are sorted before they are shown, the allowed ones in front, and each row then draws its
 * own limit as a number, a check or a cross.
 */
#include "windows/map/CounterCombatWindowModule.h"

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "rules/gladiators/classes/FighterClasses.h"
#include "windows/common/displays/FighterQuantityCounter.h"
#include "windows/common/tooltips/QevTooltipButton.h"

DESCRIBE(ClassLimit) {
  type.Base<Component>();
  FIELDS(icon, mark, quantityText);
}
DESCRIBE(CounterCombatWindowModule) {
  type.Base<Component>();
  FIELDS(fighterCounterForAll, roundsText, roundsNumberGameObject, fighterCounters);
}

void ClassLimit::Show(FighterTypes type, int quantity, bool isCounted) {
  object->GetInChildren<GeneralTitleAndDescriptionTooltipButton>(true)->titleKey = EnumName(type);
  icon->icon = FighterClasses::GetClassSprite(type);
  icon->tint = quantity == 0 ? FighterQuantityCounter::FORBIDDEN : Colour();
  // A number needs both a limit above 0 and the caller's wish; otherwise the mark takes its place,
  // a cross for 0 and a check for the rest.
  bool showsNumber = isCounted && quantity > 0;
  mark->object->SetActive(!showsNumber);
  mark->icon = quantity == 0 ? "close" : "check";
  quantityText->object->SetActive(showsNumber);
  quantityText->text = "x" + std::to_string(quantity);
}

void CounterCombatWindowModule::Initialize(const BaseMatch& match) {
  bool isCounted = match.mode == MatchMode::ROUNDS || match.mode == MatchMode::ROUNDS_SURVIVAL;
  // Without a round count this stays null and 0 is passed on; the endless mode needs none, as it
  // shows a sign instead.
  auto* rounds = isCounted ? match.GetCombatModeSO<RoundsCombatMode>() : nullptr;
  ConfigureRounds(match.mode, rounds ? rounds->GetRoundsCount() : 0);
  ConfigureCounters(match);
}

void CounterCombatWindowModule::ConfigureRounds(MatchMode mode, int rounds) {
  bool isEndless = mode == MatchMode::ROUNDS_HORDE;
  bool hasRounds = isEndless || mode == MatchMode::ROUNDS || mode == MatchMode::ROUNDS_SURVIVAL;
  roundsNumberGameObject->SetActive(hasRounds);
  roundsText->text = isEndless
                         ? Words("∞")
                         : Words::Key(rounds == 1 ? "MISSION_ONE_ROUND" : "MISSION_ROUNDS", {std::to_string(rounds)});
  if (hasRounds) object->GetInChildren<MissionTitleAndDescriptionTooltupButton>(true)->Initialize(mode);
}

void CounterCombatWindowModule::ConfigureCounters(const BaseMatch& match) {
  int most = match.GetFighterClassRestriction(FighterTypes::ALL, true)->quantity;
  fighterCounterForAll->text =
      Words::Key(most == 1 ? "MISSION_ONE_GLADIATOR" : "MISSION_GLADIATORS", {std::to_string(most)});
  std::vector<FighterTypes> classes{FighterTypes::SWORD_SHIELD, FighterTypes::DUAL_WEAPON, FighterTypes::SPEAR,
                                    FighterTypes::TWO_HANDED, FighterTypes::HERO};
  auto limitOf = [&](FighterTypes type) {
    // A class can't bring more than the whole team: with 3 in all and 5 for the class, the limit
    // is 3.
    return std::min(most, match.GetFighterClassRestriction(type, true)->quantity);
  };
  // Barred classes go to the back in their old order, and only the allowed part is reversed. With
  // SWORD_SHIELD and SPEAR barred, the rows are HERO, TWO_HANDED, DUAL_WEAPON, SWORD_SHIELD,
  // SPEAR.
  auto barred = std::stable_partition(classes.begin(), classes.end(), [&](auto type) { return limitOf(type) > 0; });
  std::reverse(classes.begin(), barred);
  // Numbers appear only if some class is barred; if none is, each row shows a check, even where a
  // class has a lower limit than the team.
  const bool isAnyBarred = barred != classes.end();
  fighterCounters.Show(classes,
                       [&](ClassLimit& row, FighterTypes type) { row.Show(type, limitOf(type), isAnyBarred); });
}

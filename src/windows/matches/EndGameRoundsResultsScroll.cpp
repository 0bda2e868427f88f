/*
 * Builds the list of gladiators shown after a match of several rounds. The scroll asks the match
 * result for figures merged over all rounds, adds a row for a fighter found in the snapshot, and
 * chains the rows' fades into one timeline, which it hands back for the caller to play. A row
 * fills in all its texts at once when it is initialized; the timeline it returns merely fades it
 * in.
 */
#include "windows/matches/EndGameRoundsResultsScroll.h"

#include "core/texts/GladiatorName.h"
#include "data/player/CurrentGame.h"
#include "engine/base/figures.h"
#include "engine/ui/motion.h"
#include "rules/gladiators/classes/FighterClasses.h"
#include "rules/gladiators/levels/FighterLevels.h"

DESCRIBE(EndGameFighterInfoForRounds) {
  type.Base<Component>();
  FIELDS(fighterName, xpLabel, healthLabel, thumbnail, classIcon, changes);
}
DESCRIBE(EndGameRoundsResultsScroll) {
  type.Base<Component>();
  FIELDS(fighterInfos);
}

Timeline EndGameFighterInfoForRounds::Initialize(const FighterResult& result,
                                                 const std::shared_ptr<FighterData>& fighter) {
  fighterName->text = ReadableName(*fighter);
  FighterThumbnailsDrawerHelper::DrawThumbnail(*thumbnail, fighter, object->name + fighter->id);
  if (classIcon) classIcon->icon = FighterClasses::GetClassSprite(fighter->type);
  changes->SetActive(!fighter->isHeroTestFigther);  // a lent hero takes none of it home
  SetXP(result, *fighter);
  SetHealth(result);
  Timeline line(*this);
  line.Append(Motion::Fade(*Get<Rect>(), 0, 0.25f).From().Delay(0.1f).Easing(Ease::InCubic));
  return line;
}

void EndGameFighterInfoForRounds::SetXP(const FighterResult& result, FighterData& fighter) {
  // The order of the cases matters. A fighter at its highest level reads _MAX whatever it gained.
  // The gain is written when the progress in the result is not below the fighter's own, so 0.4
  // against 0.3 shows the xp, while 0.2 against 0.3 goes on to the test for a clamped level.
  float before = FighterLevels::GetExpProgress(fighter);
  if (fighter.IsMaxLevelReached())
    xpLabel->text = Words::Key("_MAX");
  else if (before <= 1 && result.currentLevelProgress >= before)
    xpLabel->text = "+" + Grouped(result.xp);
  else if (result.xpGainReason == XpGainReason::LevelClamped)
    xpLabel->text = Words::Key("_MAX");
}

void EndGameFighterInfoForRounds::SetHealth(const FighterResult& result) {
  float change = result.healthProgressDiff;
  // Exactly zero means no change, so the health itself is shown in the plain tone; otherwise the
  // signed difference takes its place.
  healthLabel->text = change == 0 ? ReadableHealth(result.normalizedHealth) : SignedPercent(change);
  healthLabel->tone = change == 0 ? Tone::Plain : change < 0 ? Tone::Loss : Tone::Gain;
}

Timeline EndGameRoundsResultsScroll::GetRoundFightersSequence(const MatchResult& matchResult) {
  Timeline line(*this);
  object->SetActive(true);
  fighterInfos.Clear();
  const std::string& player = matchResult.matchSnapshot->playerInfo->id;
  auto merged = matchResult.GetMergeRoundsFighterResults(player);
  const auto& last = matchResult.GetRoundResult(int(matchResult.roundResults.size()) - 1).ResultsOf(player);
  // Ids come from the last round but figures from the merge, so a row tells of the whole match. If
  // A and B fought and B alone was in the last round, B comes first, and the second loop adds A
  // without repeating B.
  for (auto& [id, ignored] : last) GenerateFighterInfoForRound(line, matchResult, merged[id]);
  for (auto& [id, result] : merged)
    if (!last.contains(id)) GenerateFighterInfoForRound(line, matchResult, result);
  return line;
}

void EndGameRoundsResultsScroll::GenerateFighterInfoForRound(Timeline& line, const MatchResult& matchResult,
                                                             const FighterResult& result) {
  // Looked up before a row is added, so an unknown id leaves no empty row.
  auto fighter = matchResult.matchSnapshot->playerInfo->GetFighter(result.fighterId);
  if (fighter) line.Append(fighterInfos.Add().Initialize(result, fighter));
}

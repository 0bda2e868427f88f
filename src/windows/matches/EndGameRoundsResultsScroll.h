#pragma once
#include "data/matches/MatchResult.h"
#include "engine/ui/rows.h"
#include "engine/ui/text.h"
#include "engine/world/tween.h"
#include "windows/common/thumbnails/Thumbnail.h"

// One gladiator in the list after a match of several rounds.
class EndGameFighterInfoForRounds : public Component {
 public:
  Timeline Initialize(const FighterResult& result, const std::shared_ptr<FighterData>& fighter);
  DESCRIBED_CLASS(EndGameFighterInfoForRounds)

 private:
  void SetXP(const FighterResult& result, FighterData& fighter);
  void SetHealth(const FighterResult& result);
  Ref<Text> fighterName, xpLabel, healthLabel;
  Ref<Thumbnail> thumbnail;
  Ref<Image> classIcon;
  Ref<Object> changes;
};

// Everybody who fought in any round: those of the last one first.
class EndGameRoundsResultsScroll : public Component {
 public:
  Timeline GetRoundFightersSequence(const MatchResult& matchResult);
  DESCRIBED_CLASS(EndGameRoundsResultsScroll)

 private:
  void GenerateFighterInfoForRound(Timeline& line, const MatchResult& matchResult, const FighterResult& result);
  RowList<EndGameFighterInfoForRounds> fighterInfos;
};

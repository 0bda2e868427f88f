#pragma once
#include "engine/ui/rows.h"
#include "rules/matches/definitions/BaseMatch.h"

class Image;
class Text;

// Whether gladiators of a class may fight: as many as there is room for, only some, or none.
class ClassLimit : public Component {
 public:
  void Show(FighterTypes type, int quantity, bool isCounted);
  DESCRIBED_CLASS(ClassLimit)

 private:
  Ref<Image> icon, mark;
  Ref<Text> quantityText;
};

// With whom a match may be fought, and in how many rounds.
class CounterCombatWindowModule : public Component {
 public:
  void Initialize(const BaseMatch& match);
  void ConfigureRounds(MatchMode mode, int rounds);
  void ConfigureCounters(const BaseMatch& match);
  DESCRIBED_CLASS(CounterCombatWindowModule)

 private:
  Ref<Text> fighterCounterForAll, roundsText;
  Ref<Object> roundsNumberGameObject;
  RowList<ClassLimit> fighterCounters;
};

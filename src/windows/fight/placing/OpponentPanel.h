#pragma once
#include "engine/ui/rows.h"
#include "engine/ui/text.h"
#include "windows/common/VeltrinButton.h"
#include "windows/common/prices/QevResourceIconPair.h"

struct MatchSnapshot;

// The player who is about to be attacked, and what a victory brings.
class OpponentPanel : public Component {
 public:
  Ref<VeltrinButton> nextButton;
  DESCRIBED_CLASS(OpponentPanel)
  void Show(const MatchSnapshot& match);

 private:
  Ref<Text> enemyNameLabel, enemyFame, enemyCityLevel, enemyClanName;
  Ref<Object> clanInfoParent;
  RowList<QevResourceIconPair> victoryRewards;
};

#pragma once
#include "data/player/MultiplayerRecords.h"
#include "engine/ui/rows.h"
#include "engine/ui/text.h"
#include "windows/common/QevWindow.h"
#include "windows/common/prices/QevResourceIconPair.h"
#include "windows/matches/MultiplayerResultEnemyInfo.h"

// One gladiator who was left alone in a fight.
class LeftGladiator : public Component {
 public:
  Ref<MultiplayerResultEnemyInfo> gladiator;
  Ref<Text> gladiatorName;
  DESCRIBED_CLASS(LeftGladiator)
};

// What it cost to close the game in the middle of a match. It takes the price and shows it. Or that the match was won.
class OnGoingMatchWarningWindow : public QevWindow {
 public:
  DESCRIBED_CLASS(OnGoingMatchWarningWindow)
  using QevWindow::Open;
  void Open(const MultiplayerRecords::LifeByFighter& fighterIds, int famePenalty);
  void TellOfWin();
  void Close(bool withAnimation) override;
  void ResetData();

 protected:
  void OnCreate() override;

 private:
  RowList<LeftGladiator> gladiators;
  RowList<QevResourceIconPair> price;
  Ref<Object> famePenalty, lifePenalty, pricePaid;
  Ref<Text> whatHappened, fameText;
  Ref<VeltrinButton> okButton;
};

// Opens it when the player comes home, or back to the map of a war, and nothing else is open.
class LeftMatchAtHome : public Component {
 public:
  DESCRIBED_CLASS(LeftMatchAtHome)

 protected:
  void OnStart() override { StartRoutine(Check()); }

 private:
  Routine Check();
};

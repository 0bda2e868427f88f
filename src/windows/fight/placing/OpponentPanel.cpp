#include "windows/fight/placing/OpponentPanel.h"

#include "data/matches/MatchSnapshot.h"
#include "rules/matches/MatchRewards.h"

DESCRIBE(OpponentPanel) {
  type.Base<Component>();
  FIELDS(nextButton, enemyNameLabel, enemyFame, enemyCityLevel, enemyClanName, clanInfoParent, victoryRewards);
}

void OpponentPanel::Show(const MatchSnapshot& match) {
  if (const MatchPlayerInfo* enemy = match.enemyInfo.get()) {
    enemyNameLabel->text = enemy->name;
    clanInfoParent->SetActive(enemy->HasClan());
    enemyClanName->text = enemy->clanName;
    enemyFame->text = std::to_string(enemy->fame);
    enemyCityLevel->text = Words::Key("CITY_LEVEL", {std::to_string(enemy->cityLevel + 1)});
  }
  victoryRewards.Show(MatchRewards::LoadAllFixedRewards(match)->GetAllRewards(),
                      [](QevResourceIconPair& pair, const RewardsRegistry::Line& line) { pair.SetReward(*line); });
}

#pragma once
#include "engine/ui/rows.h"
#include "engine/ui/text.h"
#include "windows/clans/UIClanOverview.h"

// The best clans, and the player's own among its neighbours.
class UIClanLeaderboard : public Component {
 public:
  static constexpr int BEST = 3, PAGE_SIZE = 1;  // neighbours to each side
  DESCRIBED_CLASS(UIClanLeaderboard)

 protected:
  void OnEnable() override;

 private:
  void SetupRows(const std::vector<ClanInfoData>& clans);
  Ref<Text> leaderboardEmpty;  // why there are none
  Ref<Object> ellipsis;
  RowList<UIClanOverview> best, neighbours;
};

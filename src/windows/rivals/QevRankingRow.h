#pragma once
#include "data/pvp_events/Leaderboards.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "windows/common/displays/DivisionLogo.h"
#include "windows/common/lists/UIScrollerItem.h"

// One player in a ranking. A touch opens what can be done with him.
class QevRankingRow : public UIScrollerItem {
 public:
  DESCRIBED_CLASS(QevRankingRow)
  void Initialize(const ShardRowData& player, const std::string& scoreIcon);
  void OnIndexChanged(int index) override;
  void OpenOptions();

 private:
  std::string userID;
  Ref<Text> rankPosTxt, playerNameTxt, lvlTxt, fameTxt, scoreTxt;
  Ref<DivisionLogo> divisionImage;
  Ref<Image> flagImage, scoreImage;
};

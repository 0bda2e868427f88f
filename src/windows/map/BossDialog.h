#pragma once
#include "rules/map/MapBossInfo.h"

class Text;
class Sign;

// What a boss of the map says, beside him, until the next touch.
class BossDialog : public Component {
 public:
  DESCRIBED_CLASS(BossDialog)
  static void ShowDialog(MapBossInfo& boss, Object& layer);

 protected:
  void OnFrame() override;

 private:
  Ref<MapBossInfo> boss_;
  Ref<Text> text;
  Ref<Sign> speaker;
};

#pragma once
#include "engine/ui/words.h"
#include "engine/world/component.h"

class CampaignMatch;
class Text;
struct MapPlan;

// What the player's road asks of him next, in two lines: a mission, or how far the caravan must go.
struct WayOn {
  Words name, number;
  static std::optional<WayOn> Of(const MapPlan& plan);
  static Words TitleOf(const CampaignMatch& mission);  // both in one
};

// The same in one line, on the city's way to the map.
class WayOnAtHome : public Component {
 public:
  DESCRIBED_CLASS(WayOnAtHome)

 protected:
  void OnStart() override;
  void OnFrame() override;

 private:
  void Show();
  static Words Find();
  Ref<Text> nextStep;
  uint32_t language_ = 0;
};

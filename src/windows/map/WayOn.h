#pragma once
#include "engine/ui/words.h"
#include "engine/world/component.h"

class CampaignMatch;
class Text;
struct MapPlan;

// What the player's road asks of him next, in two lines: a mission, or how far the caravan must go. At the road's end
// it is the last mission.
struct WayOn {
  Words name, number;
  static WayOn Of(const MapPlan& plan);
  static Words TitleOf(const CampaignMatch& mission);  // both in one
};

// The same on the city's way to the map. Where the caravan must go farther, it names what the player can do first, or
// what he waits for.
class WayOnAtHome : public Component {
 public:
  DESCRIBED_CLASS(WayOnAtHome)
  static Words Find();

 protected:
  void OnEnable() override;
  void OnFrame() override;

 private:
  void Show();
  Ref<Text> nextStep;
  uint32_t language_ = 0;
};

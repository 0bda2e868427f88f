#pragma once
#include "rules/city/Building.h"

// The arch at the end of a road. It belongs to every city, and leads to the season.
class SeasonPass : public Building {
 public:
  static Event<SeasonPass&, bool> OnNotification;  // something waits for the player now, or no longer
  DESCRIBED_CLASS(SeasonPass)

 protected:
  void OnStart() override;

 private:
  bool m_isOpen = false;
};

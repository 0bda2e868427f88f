#pragma once
#include "rules/city/Building.h"

// The arch at the end of a road. It belongs to every city, and a tap on it leads to the season.
class SeasonPass : public Building {
 public:
  static Event<> OnTapped;
  static Event<SeasonPass&, bool> OnNotification;  // something waits for the player now, or no longer
  DESCRIBED_CLASS(SeasonPass)

  bool TakesDrag(const PointerEvent&) override { return false; }
  void OnPointerClick(const PointerEvent& e) override;

 protected:
  void OnStart() override;

 private:
  bool m_isOpen = false;
};

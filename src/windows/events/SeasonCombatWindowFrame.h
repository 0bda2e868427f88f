#pragma once
#include "windows/events/carnival/SeasonEventMerchantWindowWeapons.h"

class Text;
struct SerializableLiveEvent;

// Of an event that has other fights every day: how many are won today, and what its carnival is known for.
class SeasonCombatWindowFrame : public Component {
 public:
  DESCRIBED_CLASS(SeasonCombatWindowFrame)
  void Initialize(const SerializableLiveEvent& event);

 private:
  Ref<Text> combatsCounter, eventDescription, itemsName;
  Ref<CarnivalWeapons> weapons;
  Ref<Object> ofCarnival;
};

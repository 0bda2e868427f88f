#pragma once
#include "data/items/OrbCollection.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

// A number of orbs of one kind. As a price it turns red when the player holds fewer.
class QevOrbIconPair : public Component {
 public:
  bool checkEnoughOrbs = false;
  DESCRIBED_CLASS(QevOrbIconPair)
  void Set(const OrbCollection& orb);
  void Set(OrbColor colour, OrbSize size, int quantity) { Set({colour, size, quantity}); }
  void Grey(bool on) { icon->grey = on; }

 private:
  Ref<Image> icon;
  Ref<Text> label;
};

#pragma once
#include "data/enums/ResourceTypes.h"
#include "engine/files/assets.h"
#include "engine/sound/clip.h"
#include "engine/ui/token.h"
#include "engine/world/tween.h"

// Stands beside a counter of one resource. Its owner tells it each new amount; gains give it a punch, and losses are
// counted down.
class QevResourcesBar : public Component {
 public:
  ResourceTypes type = ResourceTypes::GOLD;
  AssetRef<SoundClip> increaseStep{std::string("sounds/counter-step")};
  DESCRIBED_CLASS(QevResourcesBar)

  virtual void ManualUpdate(int quantity, bool instantaneous);
  virtual float GetProgress() const;  // of its capacity
  int CurrentQuantity() const { return currentQuantity; }

 private:
  void ShowQuantity(int quantity);
  int currentQuantity = 0;
  Tween tweener;
};

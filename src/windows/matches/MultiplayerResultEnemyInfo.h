#pragma once
#include "engine/ui/display.h"
#include "windows/common/thumbnails/Thumbnail.h"

// A gladiator in the report of a match: face and class, or an empty place.
class MultiplayerResultEnemyInfo : public Component {
 public:
  std::shared_ptr<FighterData> Fighter;
  DESCRIBED_CLASS(MultiplayerResultEnemyInfo)

  // The detail tells pictures of the same gladiator apart.
  virtual void Initialize(std::shared_ptr<FighterData> fighter, const std::string& asyncIdDetail = "");
  void Toggle(bool on);

 private:
  Ref<Image> classIcon, lockedState;
  Ref<Thumbnail> thumbnail;
};

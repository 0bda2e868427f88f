#pragma once
#include "engine/files/assets.h"
#include "engine/sound/clip.h"
#include "engine/world/component.h"

// Beside a window of the carnival: while that is open, its tune plays instead of the city's.
class CarnivalMusic : public Component {
 public:
  AssetRef<SoundClip> piece{std::string("sounds/music/carnival")}, after{std::string("sounds/music/city")};
  DESCRIBED_CLASS(CarnivalMusic)

 protected:
  void OnStart() override;
};

#pragma once
#include "engine/files/assets.h"
#include "engine/sound/clip.h"
#include "engine/world/component.h"

// Beside a window of the carnival: from then on its tune plays instead of the city's, until all windows are closed.
// Questions and chests that come between would make it begin anew each time.
class CarnivalMusic : public Component {
 public:
  AssetRef<SoundClip> piece{std::string("sounds/music/carnival")}, after{std::string("sounds/music/city")};
  DESCRIBED_CLASS(CarnivalMusic)

 protected:
  void OnStart() override;

 private:
  static Routine EndWithAllWindows(AssetRef<SoundClip> after);
};

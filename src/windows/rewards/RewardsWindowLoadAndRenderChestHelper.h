#pragma once
#include "engine/ui/image.h"
#include "windows/rewards/ChestController.h"

// The chest that a window shows: loaded by its path and put before the window's
// own camera.
class RewardsWindowLoadAndRenderChestHelper : public Component {
 public:
  static constexpr const char* RENDER_TO_TEXTURE_CONFIG = "REWARDS_WINDOW";
  std::string defaultChest = "Chests/Wood";  // where a bundle names none, or one that is missing
  DESCRIBED_CLASS(RewardsWindowLoadAndRenderChestHelper)

  ChestController& Initialize(const std::string& chestPath);
  ChestController* LoadChest(const std::string& chestPath) const;  // none where there is no such chest
  void Close();
  Image& ChestImage() const { return *renderTextureImageForChest; }

 private:
  Ref<Image> renderTextureImageForChest;
};

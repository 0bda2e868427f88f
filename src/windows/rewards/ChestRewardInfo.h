#pragma once
#include "engine/sound/clip.h"
#include "engine/ui/token.h"
#include "rules/rewards/RewardsRegistry.h"
#include "windows/common/displays/Lights.h"
#include "windows/common/thumbnails/Thumbnail.h"

// The card of one reward line: face down until whoever shows it turns it over.
// What it says depends on the kind of reward, see RewardInfoKinds.h.
class ChestRewardInfo : public Component {
 public:
  // How cards of one rarity make their entrance.
  struct FxsOptionsForRarities {
    Rarity rarity = Rarity::NONE;
    int particles = 0;                 // sparks when it has been turned
    int specialParticles = 0;          // while it trembles
    bool appearAnimation = false;      // turns over instead of fading in
    bool animationBeforeOpen = false;  // trembles before
    bool HasParticleFx() const { return particles > 0; }
    DESCRIBED(FxsOptionsForRarities)
  };
  using Line = RewardsRegistry::Line;
  Line Reward;
  DESCRIBED_CLASS(ChestRewardInfo)
  ChestRewardInfo();

  virtual void Initialize(Line reward, bool showThumbnailOnInitialize, bool checkForErrors);
  virtual void SetThumbnail();
  virtual void RewardError(const std::string& error);
  void HideElements(bool hide);
  void SpecialAnimation();
  float GetSpecialAnimationLength() const;
  void AppearEndsFxs(bool playRaritySound, bool playRewardSound, bool playParticles);
  void Refresh();
  void RemoveCoroutine() { thumbnail->DestroyThumbnail(); }  // whatever picture is being taken
  bool HasAppearAnimation() const { return selectedFxsOptions.appearAnimation; }
  bool IsSpecial() const { return selectedFxsOptions.animationBeforeOpen; }
  bool HasRoom() const { return hasRoom; }
  RewardCard& Card() const { return *Get<RewardCard>(); }

 protected:
  virtual std::string Amount() const;
  Ref<Thumbnail> thumbnail;

 private:
  FxsOptionsForRarities SearchFxsOptions(Rarity rarity) const;
  void PrepareAndPlayParticles(int particles);
  Ref<SparkBurst> sparks;
  AssetRef<SoundClip> appearSound{std::string("sounds/coins")};
  AssetRef<SoundClip> specialAppearSound{std::string("sounds/skill-power")};
  std::vector<FxsOptionsForRarities> fxsForRarities;
  FxsOptionsForRarities selectedFxsOptions;
  bool initialized = false, hasRoom = true;
};

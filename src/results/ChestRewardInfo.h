#pragma once
#include "engine/sound/clip.h"
#include "engine/ui/token.h"
#include "results/Lights.h"
#include "rewards/RewardsRegistry.h"
#include "ui/thumbnails/Thumbnail.h"

// The card of one reward line: face down until whoever shows it turns it over.
// What it says depends on the kind of reward, see RewardInfoKinds.h.
class ChestRewardInfo : public Component {
 public:
  // How cards of one rarity make their entrance.
  struct FxsOptionsForRarities {
    Rarity rarity = Rarity::NONE;
    Colour particles{1, 1, 1, 0};  // of the sparks when it is turned; none by default
    AssetRef<SoundClip> sound;
    bool appearAnimation = false;      // turns over instead of fading in
    bool animationBeforeOpen = false;  // trembles before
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
  bool HasAppearAnimation() const { return selectedFxsOptions.appearAnimation; }
  bool IsSpecial() const { return selectedFxsOptions.animationBeforeOpen; }
  RewardCard& Card() const { return *Get<RewardCard>(); }

 protected:
  virtual std::string Amount() const;
  Ref<Thumbnail> thumbnail;

 private:
  FxsOptionsForRarities SearchFxsOptions(Rarity rarity) const;
  Ref<SparkBurst> sparks;
  AssetRef<SoundClip> appearSound{std::string("sounds/coins")};
  AssetRef<SoundClip> specialAppearSound{std::string("sounds/skill-power")};
  std::vector<FxsOptionsForRarities> fxsForRarities;
  FxsOptionsForRarities selectedFxsOptions;
  bool initialized = false;
};

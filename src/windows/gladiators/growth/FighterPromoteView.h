#pragma once
#include "engine/ui/rows.h"
#include "windows/common/VeltrinButton.h"
#include "windows/gladiators/growth/GrowthStep.h"
#include "windows/gladiators/growth/PromoteRows.h"

class Bar;
class FighterWindow;
class QevBuyHardButton;
class QevMultiResourceButton;

// The next step of a gladiator, what it brings and what it costs; and the feast when one was taken, which goes on to
// the skill that the new level offers.
class FighterPromoteView : public Component {
 public:
  using Gladiator = std::shared_ptr<FighterData>;
  AssetRef<SoundClip> levelUpClip{std::string("sounds/level-up")}, levelUpParticlesClip{std::string("sounds/orb")};
  DESCRIBED_CLASS(FighterPromoteView)

  void Setup(FighterWindow& window) { parent = window; }
  void Open(const Gladiator& shown, bool celebrates, bool isNew);
  void ReOpen();
  void Close();

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  void ShowStep();
  void ShowOffer();
  void ShowPackages(const GrowthOffer& offer);
  void OnRendered(Object& model);
  void PromoteAnimation(Object& model);
  void OnCelebrated();
  bool OpenSkillSelectionWindow();
  void ReopenForNextStep();
  void Pay();
  void TakeFinishedLevel();
  void HandleLeveledUp(const Gladiator& grown);

  Ref<FighterWindow> parent;
  Ref<Image> fighterImg;
  Ref<Rect> levelUpDarkBackground;
  Ref<Text> fighterNameTxt, fighterDescriptionTxt, levelUptext, currentLevelTxt, nextLevelTxt, power1, power2, rank,
      NextRangeText, levelingUpRemainingTime;
  Ref<Text> currentLevelText;
  Ref<Object> unlocksParent, heroPackageBar;
  RowList<PromoteStatRow> rowList;
  RowList<PromoteUnlockInfo> unlocksList;
  RowList<Bar> packages;
  Ref<Bar> RangeSlider;
  Ref<QevMultiResourceButton> multiResourcesButtonInstance;
  Ref<QevBuyHardButton> buyHardButton;
  Ref<VeltrinButton> continueButton;

  Gladiator fighter;
  bool levelUpAnimation = false, newFighter = false;
  bool isCelebrating_ = false;
  bool feastIsDue_ = false;  // once, however often the page comes back from below another window
};

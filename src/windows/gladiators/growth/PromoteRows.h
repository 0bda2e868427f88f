#pragma once
#include "engine/files/assets.h"
#include "engine/sound/clip.h"
#include "engine/world/component.h"
#include "engine/world/tween.h"
#include "windows/gladiators/growth/GrowthStep.h"

class Image;
class SkillScriptableObject;
class Text;

// A stat before and after a step up.
class PromoteStatRow : public Component {
 public:
  AssetRef<SoundClip> clip{std::string("sounds/button")};
  DESCRIBED_CLASS(PromoteStatRow)
  void Initialize(const GrowthStep::Stat& stat, bool isCounted, bool showBg);
  Timeline RowAnimation();  // the new value jumps into place

 private:
  Ref<Image> statImg;
  Ref<Object> backgroundImg;
  Ref<Text> statNameTxt, currentValueTxt, nextValueTxt;
};

// Something that a level brings.
class PromoteUnlockInfo : public Component {
 public:
  DESCRIBED_CLASS(PromoteUnlockInfo)
  void Initialize(const FighterData& fighter, const FighterUnlockTables::UnlockEntry& entry);

  // Those of a skill, once it is known.
  static std::string GetIcon(const FighterData& fighter, UnlockTypes type);
  static std::string NameKey(const FighterData& fighter, UnlockTypes type);
  static const SkillScriptableObject* KnownSkill(const FighterData& fighter, UnlockTypes type);  // or none

 private:
  Ref<Image> unlockImage;
  Ref<Object> newText;
  Ref<Text> levelText;
};

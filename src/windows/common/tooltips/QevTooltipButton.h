#pragma once
#include "data/enums/ChainedType.h"
#include "data/enums/MatchDifficulties.h"
#include "data/enums/MatchMode.h"
#include "data/enums/ResourceTypes.h"
#include "data/enums/StatType.h"
#include "engine/base/ordered_map.h"
#include "engine/sound/clip.h"
#include "windows/common/tooltips/QevTooltip.h"

struct FighterData;
class FighterStats;
class HeroFigtherSO;
class SkillScriptableObject;

// Beside a control that has a tooltip.
class ToolTipAnchor : public Component {
 public:
  std::string tooltip;  // its name
  TOOLTIP_POSITION tooltipAnchor = TOOLTIP_POSITION::BottomCenter;
  vec2 offset{0};
  DESCRIBED_CLASS(ToolTipAnchor)
  QevTooltip* ShowToolTip();  // none when there is nothing to tell
};

// Opens it when the button is held for a moment: for none where a press does nothing else and begins no scrolling.
class QevTooltipButton : public ToolTipAnchor {
 public:
  AssetRef<SoundClip> tooltipSound;
  bool tooltipEnabled = true;
  float secondsToEnable = 0.15f;
  DESCRIBED_CLASS(QevTooltipButton)
  void Dismiss();  // the finger wants something else

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  void OnPressButton(Object& source, bool isPressed);
  void OnCancelled(Object&) { waiting_.Stop(); }
  RoutineHandle waiting_;
};

// What tooltips tell.

class GeneralTitleAndDescriptionTooltipButton : public QevTooltipButton {
 public:
  std::string titleKey, descriptionKey;
  std::string tokenSprite;  // before the title
  DESCRIBED_CLASS(GeneralTitleAndDescriptionTooltipButton)
  GeneralTitleAndDescriptionTooltipButton() { tooltip = "GeneralDescriptionTooltip"; }
};

// The token in which a hero is paid.
class HeroesTokensTooltipButton : public GeneralTitleAndDescriptionTooltipButton {
 public:
  const HeroFigtherSO* hero = nullptr;
  DESCRIBED_CLASS(HeroesTokensTooltipButton)
  HeroesTokensTooltipButton();
  void Initialize(const HeroFigtherSO& shown);
};

// How a match is fought.
class MissionTitleAndDescriptionTooltupButton : public GeneralTitleAndDescriptionTooltipButton {
 public:
  DESCRIBED_CLASS(MissionTitleAndDescriptionTooltupButton)
  void Initialize(MatchMode mode);
  void Initialize(ChainedType type, const std::string& title, const std::string& info);
};

class ResourceTooltipButton : public QevTooltipButton {
 public:
  ResourceTypes type = ResourceTypes::GOLD;
  DESCRIBED_CLASS(ResourceTooltipButton)
  ResourceTooltipButton() { tooltip = "ResourceTooltip"; }
};

// What a resource is for: in the words of the control, which may name it, or in those that the resource has itself.
// With a title it tells of something else that is given like one.
class SpecialResourceTooltipButton : public QevTooltipButton {
 public:
  ResourceTypes resourceType{};
  std::string descriptionKey, titleKey;
  DESCRIBED_CLASS(SpecialResourceTooltipButton)
  SpecialResourceTooltipButton() { tooltip = "SpecialResouerceTooltip"; }
};

class SkillTooltipButton : public QevTooltipButton {
 public:
  AssetRef<SkillScriptableObject> skill;
  int skillLvl = 0;
  bool isSkill = true;  // or a trait of a weapon
  DESCRIBED_CLASS(SkillTooltipButton)
  SkillTooltipButton() { tooltip = "SkillTooltip"; }
  void Initialize(SkillScriptableObject* shown, int level);  // also the icon and the level of the control
};

// The first two active skills of a gladiator.
class TwoSkillTooltipButton : public QevTooltipButton {
 public:
  std::shared_ptr<FighterData> fighterData;
  DESCRIBED_CLASS(TwoSkillTooltipButton)
  TwoSkillTooltipButton() { tooltip = "TwoSkillTooltip"; }
};

class FighterTooltipButton : public QevTooltipButton {
 public:
  std::shared_ptr<FighterData> fighterData;
  int power = 0;
  OrderedMap<StatType, float> fighterStatBonus;  // shares that its city adds
  std::shared_ptr<FighterStats> fighterStats;
  DESCRIBED_CLASS(FighterTooltipButton)
  FighterTooltipButton() { tooltip = "FighterTooltip"; }

 protected:
  void OnEnable() override;  // over a fighter's head there is no button: the fighter is tapped
};

// What a building is and what it is for.
class BuildingTooltipButton : public QevTooltipButton {
 public:
  std::string nameKey, descriptionKey;
  DESCRIBED_CLASS(BuildingTooltipButton)
  BuildingTooltipButton() { tooltip = "UnlockTooltip"; }
  template <class Building>
  void Initialize(const Building& building) {
    nameKey = building.nameKey;
    descriptionKey = building.descriptionKey;
  }
};

// Rows that a tooltip explains, wherever in them it is asked for.
struct HasTooltipKey {
  std::string tooltipKey;
  virtual ~HasTooltipKey() = default;
};

// How many challenges of one difficulty bring one of the next.
class ChallengeTooltipButton : public QevTooltipButton {
 public:
  MatchDifficulties baseDifficulty = MatchDifficulties::NORMAL;
  int quantity = 0;
  DESCRIBED_CLASS(ChallengeTooltipButton)
  ChallengeTooltipButton() { tooltip = "ChallengeProgressBarTooltip"; }
};

class ItemTooltipButton : public QevTooltipButton {
 public:
  DESCRIBED_CLASS(ItemTooltipButton)
  ItemTooltipButton() { tooltip = "ItemTooltip"; }
};

// Shows the tooltip that it names.
class SubscriptionTooltip : public QevTooltipButton {
 public:
  DESCRIBED_CLASS(SubscriptionTooltip)
};

/*
 * Declares the component that opens a tooltip for its control, and the kinds that carry what the
 * tooltip tells. Each kind names its layout in its constructor and keeps its data in public
 * fields. The matching tooltip finds the kind on the control and reads those fields while filling
 * itself, so they must be set before it opens.
 */
#pragma once
#include "data/enums/ResourceTypes.h"
#include "engine/sound/clip.h"
#include "ui/tooltips/QevTooltip.h"

struct FighterData;
class FighterStats;
class SkillScriptableObject;

// Beside a control: its tooltip opens when it is held for a moment, or when it is asked for.
class QevTooltipButton : public Component {
 public:
  std::string tooltip;  // its layout
  TOOLTIP_POSITION tooltipAnchor = TOOLTIP_POSITION::BottomCenter;
  vec2 offset{0};
  AssetRef<SoundClip> tooltipSound;
  // Holds back presses only; a direct call of ShowToolTip does not ask it.
  bool tooltipEnabled = true;
  float secondsToEnable = 0.15f;
  DESCRIBED_CLASS(QevTooltipButton)
  QevTooltip* ShowToolTip();

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  void OnPressButton(Object& source, bool isPressed);
  // The delay of the latest press; at most one runs at a time.
  RoutineHandle waiting_;
};

// What tooltips tell.

class GeneralTitleAndDescriptionTooltipButton : public QevTooltipButton {
 public:
  // An empty key hides its line.
  std::string titleKey, descriptionKey;
  DESCRIBED_CLASS(GeneralTitleAndDescriptionTooltipButton)
  GeneralTitleAndDescriptionTooltipButton() { tooltip = "GeneralDescriptionTooltip"; }
};

class SpecialResourceTooltipButton : public QevTooltipButton {
 public:
  ResourceTypes resourceType{};
  // Its text receives the resource's translated name as an argument.
  std::string descriptionKey;
  DESCRIBED_CLASS(SpecialResourceTooltipButton)
  SpecialResourceTooltipButton() { tooltip = "SpecialResouerceTooltip"; }
};

class SkillTooltipButton : public QevTooltipButton {
 public:
  AssetRef<SkillScriptableObject> skill;
  // Counts from 0; Initialize writes one more on the control.
  int skillLvl = 0;
  DESCRIBED_CLASS(SkillTooltipButton)
  SkillTooltipButton() { tooltip = "SkillTooltip"; }
  void Initialize(SkillScriptableObject* shown, int level);  // also the icon and the level of the control
};

class FighterTooltipButton : public QevTooltipButton {
 public:
  // Without it the tooltip is not filled.
  std::shared_ptr<FighterData> fighterData;
  int power = 0;
  // May be null, and then no stats are listed.
  std::shared_ptr<FighterStats> fighterStats;
  DESCRIBED_CLASS(FighterTooltipButton)
  FighterTooltipButton() { tooltip = "FighterTooltip"; }
};

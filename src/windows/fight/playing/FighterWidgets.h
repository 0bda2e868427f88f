#pragma once
#include "rules/fight/skills/SkillScriptableObject.h"
#include "windows/fight/playing/ActionWorldIcon.h"
#include "windows/fight/playing/FighterNameInfo.h"
#include "windows/fight/playing/LifeBar.h"
#include "windows/fight/playing/NamePlaces.h"
#include "windows/fight/playing/SkillLineController.h"
#include "windows/fight/playing/SkillsUiFeedbackGroup.h"

class TargetBanner;

// What every fighter carries through a match: rings on the sand, a life bar, before the first round its name, and the
// skills and conditions that act on it. A layer of its own below the HUD, which follows the director by itself.
class FighterWidgets : public Component {
 public:
  static FighterWidgets* Instance() { return instance_; }
  static constexpr float ROW = 34;  // of what acts on a fighter

  LifeBar* lifeBar = nullptr;  // these three are copied for each fighter
  FighterNameInfo* fighterNameInfo = nullptr;
  SkillsUiFeedbackGroup* skillsUiFeedbackGroup = nullptr;
  Ref<ActionWorldIcon> actionWorldIcon;
  std::string floorParts;  // a template with a ring and a line
  DESCRIBED_CLASS(FighterWidgets)

  FighterWorldMarker* GetFighterMarker(AbstractFighter* who, bool createIfDontExist);
  FighterWorldMarker& CreateOrInitializeMarker(AbstractFighter& fighter, bool create, bool toggleLife);
  void RemoveMarker(AbstractFighter* who);
  FighterWorldMarker& CreateFreeMarker(const std::string& name);  // for a finger
  SkillLineController& CreateLine();
  std::vector<FighterWorldMarker*> GetMarkers() const;
  // As it rests: brighter while it is the fighter's turn, and no skill is aimed.
  void ResetMarker(AbstractFighter& fighter);
  bool somebodyAims = false;

  void ToggleNames(bool toggle, bool player = true, bool enemy = true);  // in place of what is over them
  bool ShowsWhatActsOn(const AbstractFighter& fighter) const;            // over his life
  vec2 LifeGaveWay(const AbstractFighter& fighter) const;                // to those of others
  void ToggleMarkers(bool on);  // rings, life bars and what acts on them, for intros

  SkillLineController* CreateLineFeedback(const SkillScriptableObject& skill, AbstractFighter* target,
                                          AbstractFighter* executer, bool positive);
  SkillLineController* CreateLineFeedback(FighterWorldMarker* target, AbstractFighter* executer, Colour color,
                                          bool positive);
  SkillUiFeedback* CreateSkillUiFeedback(const SkillScriptableObject& skill, AbstractFighter* target,
                                         AbstractFighter* executer, float value, bool positive, bool isPercentage);
  SkillUiFeedback* CreateDamageConditionUiFeedback(ConditionController& condition, float value, bool positive);
  void RemoveUiSkillsFeedbackGroup(AbstractFighter& fighter);

 protected:
  void OnCreate() override;
  void OnDestroy() override;
  void OnLateFrame() override;

 private:
  struct Carried {
    Ref<AbstractFighter> fighter;
    Ref<FighterWorldMarker> marker;
    Ref<FighterNameInfo> name;
    Ref<SkillsUiFeedbackGroup> feedback;
    NamePlace::Side nameSide = NamePlace::Above;
    vec2 barShift{0};
    float barWaited = 0;
    bool ShowsName() const;  // where his life and what acts on him would stand
  };
  static bool IsFirstPlacement();
  Carried& Of(AbstractFighter& fighter);
  void BannerPlanted(TargetBanner& banner, int level);
  void SetNamesApart();
  void SetBarsApart();
  void SetupFightersUIWhenCombatStarts();
  void SetupFightersUIWhenCombatEnds();
  void ListenCombatStateChanges(FSM::FSMState* before, FSM::FSMState* now);
  void ListenToSkills();
  void HandleOnFighterAdded(AbstractFighter& fighter, bool isPlayer);
  void HandleOnFighterRemoved(AbstractFighter& fighter, bool isPlayer);
  void HandleFighterKilled(Object* who);
  void HandleOnSkillApplied(SkillScriptableObject& skill, ActionController& action, bool duplicated, bool interrupted,
                            bool immediate);
  void HandleOnPassiveSkillApplied(PassiveSkillSO& skill, ActionController& action, AbstractFighter& executer,
                                   AbstractFighter& target, bool positive, const std::string& readableEffect);
  void Fighter_OnConditionAdded(ConditionController& condition, int quantity);
  void FighterClicked(AbstractFighter& fighter);
  void TurnsManager_OnTurnStepStarts(ITurnTarget* target);
  void TurnsManager_OnTurnStepEnds(ITurnTarget* target);
  void CreateFighterNameInfoCopy(AbstractFighter& target);
  void RemoveName(Carried& carried);
  SkillsUiFeedbackGroup* GetFeedbackGroup(AbstractFighter& fighter);
  SkillUiFeedback* GetFeedback(AbstractFighter& fighter, const std::string& id, const std::string& icon);
  Object& CreateOnFloor(const char* part);

  static inline Ref<FighterWidgets> instance_;
  std::vector<Carried> fighters_;
  Ref<AbstractFighter> acting_;  // whose step it is
  Ref<Object> floor_;
};

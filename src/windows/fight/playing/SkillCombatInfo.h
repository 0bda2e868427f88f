#pragma once
#include "engine/input/pointer.h"
#include "rules/fight/AbstractFighter.h"
#include "rules/fight/skills/SkillsManager.h"

class ConditionController;
class SkillButton;
class VeltrinButton;

// The button of one gladiator's skill in a fight: what it costs just now, whether it can be used, and the start of
// aiming it. One is chosen at a time: with a press, or by dragging from it to the target; back to the foot lets it go.
class SkillCombatInfo : public Component, public PointerHandler {
 public:
  std::string skillAvailableSound = "button";
  DESCRIBED_CLASS(SkillCombatInfo)
  // The button, its skill, chosen or let go.
  static Event<SkillCombatInfo&, ActiveSkillSO&, bool> OnSkillStatusChanged;

  void Initialize(ActiveSkillSO& skill, AbstractFighter& fighter);
  void Initialize(AbstractFighter& fighter);  // a place without a skill
  void SetAsSelected();
  void SetAsUnselected(bool silently);
  void Toggle(bool on);
  void RefreshSkillPoints(int newQuantity);
  void UpdateSkillCosts();
  void FighterKilled(bool disable);
  void StopAll();  // the fight is over for this button
  bool IsSelected() const { return selected_; }
  bool IsAvailable() const { return toggled_; }
  std::string GetId() const;
  ActiveSkillSO* Skill = nullptr;
  Ref<AbstractFighter> Fighter;

  bool TakesDrag(const PointerEvent&) override { return Skill; }
  void OnDragBegin(const PointerEvent&) override;
  void OnDragEnd(const PointerEvent& e) override;

 private:
  void Listen();
  void HandleOnClickEvent(Object&);
  void TellWhyNot() const;
  void HandleOnPointsModified(int now, int before, bool silently) { RefreshSkillPoints(now); }
  void HandleOnSkillApplied(SkillScriptableObject& skill, ActionController& action, bool, bool, bool);
  void HandleOnSkillCancelled(SkillScriptableObject& skill, ActionController& action);
  void HandleOnKill(Object*) { FighterKilled(true); }
  void HandleOnSkillStatusChanged(SkillCombatInfo& other, ActiveSkillSO& skill, bool selected);
  void HandleOnConditionAdded(ConditionController& condition, int quantity);
  void HandleOnConditionRemoved(ConditionController& condition, int quantity);
  void AutoModeModified(bool on);
  void LastDeath(bool, bool, bool);
  bool IsUseOfThis(SkillScriptableObject& skill, const ActionController& action) const;
  bool* FlagOf(const ConditionController& condition);
  int Points() const;
  void SetColor();
  SkillButton& Button() const;

  bool toggled_ = true;       // can be used
  bool disabled_ = false;     // its gladiator has fallen
  bool initialized_ = false;  // from now on it is heard
  bool selected_ = false;
  bool conditionStunActive_ = false;
  bool conditionConfusionActive_ = false;
  bool isFlashing_ = false;
};

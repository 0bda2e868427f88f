#pragma once
#include "engine/base/event.h"
#include "engine/world/component.h"

class ActionController;
class SkillScriptableObject;

// The icon of a skill over the head of whoever uses it, until it is done.
class ActionWorldIcon : public Component {
 public:
  float yOffset = 1.9f;    // above the head
  float timeToRemove = 0;  // seconds; 0: with its action
  DESCRIBED_CLASS(ActionWorldIcon)
  void Initialize(const SkillScriptableObject& skill, ActionController& action);
  void SetIcon(const std::string& sprite);
  void FadeAway();

 protected:
  void OnLateFrame() override;

 private:
  void HandleOnSkillFinishes(ActionController&) { FadeAway(); }
};

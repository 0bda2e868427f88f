#pragma once
#include "core/FSM.h"
#include "windows/common/VeltrinButton.h"
#include "windows/fight/playing/FighterSkillsInfo.h"
#include "windows/fight/playing/TurnOrder.h"

class FightSteering;
class Notice;

// The running fight on the screen: whose turn it is, what each gladiator can do, and what that costs. It brings the
// widgets over the fighters and the steering with it, also while it is still hidden.
class FightHud : public Component, public PressesAtOnce {
 public:
  std::vector<std::string> layers;  // layouts below and above it: what fighters carry, what happens to them
  Rect* foot = nullptr;             // there as long as somebody has a skill
  Rect* skillPointsParent = nullptr;
  Text* skillPoints = nullptr;
  Notice* hint = nullptr;
  RowList<FighterSkillsInfo> fighters;
  TurnOrder* turnOrder = nullptr;
  static inline bool somebodyExplains = false;  // his words stand in place of the hints
  void LetSkillGo();                            // the one that is being aimed
  DESCRIBED_CLASS(FightHud)

 protected:
  void OnCreate() override;
  void OnFrame() override;
  void OnDestroy() override;

 private:
  void ListenCombatStateChanges(FSM::FSMState* before, FSM::FSMState* now);
  void CreateSkillCombatInfoCopies();
  void HandleOnPointsModified(int now, int before, bool silently);
  Words WhatToDo() const;
  Words FirstSteps() const;
  std::vector<Ref<Object>> layers_;
  Ref<Object> stage_;
  Ref<FightSteering> steering_;
  float aboveFoot_ = 0;  // where the hint hangs, unless there is no foot
};

#pragma once
#include <set>

#include "engine/anim/animator.h"

// A state machine over clips, from a file:
//
//   <controller like="controllers/fighter" guard="clips/guard_sword">
//     <triggers names="hit die"/>
//     <clip name="Strike" file="clips/strike_sword"/>
//     <state name="IdleNormal" clip="Guard" tag="IdleAnimationStateTag" speedBy="pace"/>
//     <transition from="*" to="Strike" when="doSkill animationSelectionSkill=0" blend=".1"/>
//     <transition from="@action" to="IdleNormal" exit=".95"/>
//   </controller>
//
// Conditions hold together: a name is a flag or a trigger that is set, !name one that is not; numbers compare with
// = < >. Transitions are tried in their order, those from anywhere first; a file that is like another tries its own
// before the other's.
class Controller {
 public:
  struct State {
    std::string name, clip, tag, speedBy, group;
    float speed = 1;
  };
  struct Condition {
    std::string parameter;
    char compare = '+';  // + set, - not set, = < >
    float value = 0;
  };
  struct Transition {
    std::string from, to, name;  // from "*": from anywhere but the state itself; from "@group": from its states
    std::vector<Condition> conditions;
    float blend = 0.15f;   // seconds
    float exit = -1;       // share of the clip that must have passed
    bool repeats = false;  // may enter the state again while in it
  };
  std::vector<State> states;
  std::vector<Transition> transitions;
  std::map<std::string, std::string, std::less<>> clips;  // name to file
  std::set<std::string, std::less<>> triggers;
  std::string guard;

  const State* Find(std::string_view name) const;
  static const Controller* Load(std::string_view path);

 private:
  friend class ControllerReader;
};

#pragma once
#include "engine/anim/clip.h"

class XmlElement;

// A state machine over clips, from a file of assets/controllers/:
//
//   <controller like="controllers/fighter" guard="clips/guard_sword">
//     <triggers names="hit die"/>  <number name="pace" value="1"/>
//     <clip name="Strike" file="clips/strike_sword"/>
//     <state name="IdleNormal" clip="Guard" tag="IdleAnimationStateTag" speedBy="pace"/>
//     <transition from="*" to="Strike" when="doSkill animationSelectionSkill=0" blend=".1"/>
//     <transition from="@action" to="IdleNormal" exit=".95"/>
//   </controller>
//
// It begins in its first state. Conditions hold together: a name is a flag or a trigger that is set, !name one that is
// not; numbers compare with = < >. Transitions are tried in their order, those from anywhere first; one of these takes
// the place of whatever other triggers were to begin in that moment. A file that is like another tries its own before
// the other's. guard is the clip whose first pose others go back to. A clip's file may stand for a controller that
// plays only this clip.
class Controller {
 public:
  struct Parameter {
    std::string name;
    float value = 0;  // at first
    bool isTrigger = false;
    bool isAsked = false;  // by a condition
  };
  struct Condition {
    int parameter;
    char compare;  // + set, - not set, = < >
    float value;
  };
  struct Transition {
    std::string from, to;  // from "*": from anywhere but the state itself; from "@group": from its states
    int target = 0;
    std::vector<Condition> conditions;
    float blend = 0.15f;   // seconds
    float exit = -1;       // share of the clip that must have passed
    bool repeats = false;  // may enter the state again while in it
  };
  struct State {
    std::string name, clip, tag, group;
    float speed = 1;
    int speedBy = -1;         // a parameter
    std::vector<int> ways;    // transitions that may leave it, in the order in which they are tried
    size_t fromAnywhere = 0;  // so many of them, the first
  };
  std::vector<Parameter> parameters;
  std::vector<State> states;
  std::vector<Transition> transitions;
  std::map<std::string, std::string, std::less<>> clips;  // name to file
  std::string guard;

  const State* Find(std::string_view state) const;
  int FindParameter(std::string_view name) const;  // -1: none
  static const Controller* Load(std::string_view path);

 private:
  void Read(const XmlElement& root, const std::string& path);
  void ReadState(const XmlElement& e);
  Transition ReadTransition(const XmlElement& e);
  Condition ReadCondition(const std::string& word, const XmlElement& e);
  void FindWays(const XmlElement& root);
  int NeedParameter(const std::string& name);
};

#pragma once
#include "engine/standard.h"

// One line of a script, as a person would say it.
struct ScriptStep {
  enum class Kind {
    Press,
    Drag,
    Hold,
    Release,
    Wheel,
    Type,
    See,
    Gone,
    Until,
    Wait,
    Follow,
    Clock,
    Offline,
    Online,
    Server,
    Pause,
    Resume,
    Kill,
    Restart,
    Picture,
    Film,
    Shapes,
    Cheat
  };
  Kind kind;
  std::string what;    // a place, a text, a name or turns of the wheel
  std::string to;      // where a drag ends
  double seconds = 0;  // of Wait and Clock; the limit of Until and Follow; the length of a Film; how late the Server is
  std::vector<std::string> words;  // that follow a cheat's name, or say how a picture is taken
  std::string line;                // as it was written

  // None for blank lines and remarks (#). A line that is no step is explained in the fault.
  static std::optional<ScriptStep> Read(std::string_view line, std::string& fault);
};

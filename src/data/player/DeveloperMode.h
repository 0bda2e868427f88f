#pragma once
#include "engine/standard.h"

// What developers may do to a running game. The room that knows how is in their builds alone, and plugs in here;
// elsewhere nobody does.
struct DeveloperMode {
  // Does what has that name. Empty when it went well, otherwise what was wrong.
  using Cheat = std::function<std::string(const std::string& name, const std::vector<std::string>& words)>;
  static Cheat& DoCheat() {
    static Cheat cheat;
    return cheat;
  }
  static bool IsOn() { return bool(DoCheat()); }  // in developers' builds
  // Ends the program, and asks nobody. Whoever runs it plugs in.
  static std::function<void()>& EndProgram() {
    static std::function<void()> end;
    return end;
  }
  // Where a restart leads that names no scene; none: the usual way.
  static std::string& HomeScene() {
    static std::string scene;
    return scene;
  }
  // Whoever has come from there does not wait as long as players do.
  static bool DeveloperMenuEnabled() { return !HomeScene().empty(); }
};

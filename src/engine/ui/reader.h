#pragma once
#include "engine/ui/rect.h"

// The screen as a person sees it, for scripts and tests.
struct Seen {
  std::string words;    // that can be read on it, with those of its parts
  std::string name;     // of its object
  std::string kind;     // "Button", "Text"; "Thing" for what reacts in the scene
  Area area;            // in canvas units
  bool reacts = false;  // to a press
  bool enabled = true;
  bool covered = false;  // a press on its middle would go elsewhere
  Ref<Object> object;
};

namespace ScreenReader {
// From the uppermost canvas down, each from top to bottom; then the scene.
std::vector<Seen> Read();
// By its words or its name: whole before a part, what can be pressed before what can only be read.
std::optional<Seen> Find(std::string_view wordsOrName);
// Where that control or thing is seen at this moment; none while it can't be.
std::optional<Area> Where(const Object& thing);
// One line each, for a person who asks what was on the screen.
std::string Describe();
}  // namespace ScreenReader

#pragma once
#include "engine/base/colour.h"

class Object;

// What a tooltip says; what is empty is not there.
struct TooltipWords {
  struct Fact {
    std::string icon, text, more;  // more: below the text
    std::string value;             // at the end
  };
  std::string title, descr;
  std::string icon;  // before the title
  std::optional<Colour> titleColour;
  std::vector<Fact> facts;
};

// The tooltips that consist of words, by name: what each makes of the control that was held.
struct TooltipContent {
  std::function<std::optional<TooltipWords>(Object& target)> tell;  // none: then nothing opens
  bool counts = false;                                              // is told anew while it is open
  bool closesAtOnce = false;                                        // without moving out of sight
  static const TooltipContent* Find(std::string_view name);
};

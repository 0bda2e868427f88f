#pragma once
#include "engine/standard.h"

// What a surface is like: its colour in full sun, how much it mirrors, how much it shines by itself.
struct Finish {
  vec3 colour{1, 0, 1};
  float shine = 0;
  float glow = 0;
};

// A colour as models write it: "roof", one step darker "roof-1", two steps lighter "roof+2".
struct ColourName {
  std::string name;
  int step = 0;
  static ColourName Parse(std::string_view text);
  bool operator==(const ColourName&) const = default;
};

// The few colours of the world, from assets/models/palette.xml. "#c5382c" is a colour too: that of somebody's hair.
class Palette {
 public:
  static const Palette& Get();
  bool Has(std::string_view name) const;
  Finish Find(const ColourName& colour) const;
  Finish Find(std::string_view text) const { return Find(ColourName::Parse(text)); }
  // The colour that this one follows wherever it isn't changed itself: a tunic is of the team's. None: its own.
  const ColourName* Followed(std::string_view name) const;

 private:
  static Palette Load();
  std::map<std::string, Finish, std::less<>> shades_;
  std::map<std::string, ColourName, std::less<>> followed_;
};

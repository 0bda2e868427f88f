#pragma once
#include "rules/city/statues/SculptorStatue.h"

// What windows say of a statue's bonus.
struct StatueWords {
  std::string bonus;               // "+7% bonus"; before it is drawn, from where to where
  std::string property;            // what it improves
  std::string icon;                // of a gladiator's stat
  std::vector<std::string> helps;  // buildings that it must stand beside; none: the whole city

  void AddHelped(const std::string& name);
  std::string ListHelped() const;  // a line each
  static StatueWords Of(const SculptorStatue& statue, const BonusData* drawn);
  static std::string Strength(float bonus);  // "+1.2%"
  static std::string RangeOf(const SculptorStatue& statue);
  static std::string ShortOf(const SculptorStatue& statue);  // one that stands, or waits for its place: "Damage +7%"
};

#pragma once
#include "Road.h"

// What goes wrong on a road.
struct Trouble {
  std::vector<Mishap> mishaps;
  bool isDeadly = false;  // a moment after the first of them the game is killed
  // He looks at something else, so long after the road's beginning and for so long. Seconds.
  struct Away {
    double at, lasts;
  };
  std::optional<Away> away;
  double serverDelay = 0;  // seconds
};

// How it went on a road that was walked to its end, in a folder of its own.
struct Walk {
  std::vector<std::string> answers;  // the operations that were asked for, in their order
  std::vector<std::string> has;      // in the end, a line each
  std::vector<std::string> faults;
  DateTime now;        // on his clock
  double seconds = 0;  // until he arrived
  bool hasDied = false, hasArrived = false;
  DESCRIBED(Walk)

  static Walk Along(const Road& road, const Trouble& trouble, const std::string& city, const std::string& folder);
};

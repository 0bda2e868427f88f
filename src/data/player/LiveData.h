#pragma once
#include "engine/base/date.h"

// What the server says of the player for this run. Never saved.
struct LiveData {
  int fameOverride = -1;
  int prestigeOverride = -1;
  bool seasonsAutomated = false;
  bool quarantine = false;
  int localizationVersion = -1;
  DateTime seasonEnd;
  int seasonIndex = -1;
  TimeSpan timeAway;  // since the login before this one
  DateTime authenticateUTC;
  bool serverTimeSet = false;
  bool summerSkinEnabled = false;
  bool christmasSkinEnabled = false;
  bool halloweenSkinEnabled = false;

  DateTime GetSeasonExpirationDate() const { return seasonEnd; }
  bool IsSeasonActive() const;
  std::string ToString() const;
};

#pragma once
#include "services/Reply.h"

// What the platform's games service shows of whoever is signed in there (SignInKind::Games).
class GamesService {
 public:
  virtual ~GamesService() = default;
  virtual void ReportProgress(std::string achievement, double percent, Reply<bool> done) = 0;
  virtual void ShowAchievements() = 0;
};

#pragma once
#include "engine/base/date.h"
#include "engine/files/database.h"

// One whole number for each player and name, and the rankings by it. Some begin anew with each season
// (assets/backend/Seasons.csv); the others have the season 0 for ever.
class Statistics {
 public:
  Statistics(Database& data, DateTime now) : data_(data), now_(now) {}
  int64_t Get(const std::string& player, const std::string& name) const;
  void Set(const std::string& player, const std::string& name, int64_t value);
  void Add(const std::string& player, const std::string& name, int64_t value);
  void Forget(const std::string& player);

  struct Season {
    int64_t number = 0;
    DateTime start, end;  // unset where there are none
  };
  static Season SeasonOf(const std::string& name, DateTime time);

 private:
  Database& data_;
  DateTime now_;
};

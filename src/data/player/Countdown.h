#pragma once
#include "data/player/CurrentGame.h"
#include "data/tasks/Task.h"

// The time that is left, to the second; 0 is when it is over.
namespace Countdown {
inline double Left(DateTime end) { return std::max(0.0, std::ceil((end - CurrentGame::ServerTime()).TotalSeconds())); }

// 2d 03h 04m 05s
inline std::string Until(DateTime end) { return Veltrin::TaskManaging::Task::GetSpecialFormatedTime(float(Left(end))); }

// 2d 3h 4m 5s, and 0m 5s
inline std::string Plain(DateTime end) {
  TimeSpan left = TimeSpan::Seconds(Left(end));
  std::string text = std::to_string(left.Minutes()) + "m " + std::to_string(left.Seconds()) + "s";
  if (left.TotalHours() >= 1) text = std::to_string(left.Hours()) + "h " + text;
  return left.Days() > 0 ? std::to_string(left.Days()) + "d " + text : text;
}
}  // namespace Countdown

#pragma once
#include "engine/base/date.h"

class TarskExtensionMethods {
 public:
  enum class TIME_FORMAT { ToMilliseconds, ToSeconds };
  // 05:07 or 05:07:42; hours are dropped.
  static std::string FormatFloatToTime(float time, TIME_FORMAT timeFormat);
  // Keeps each angle within that many degrees of 0.
  static quat ClampAxisRotation(quat rotation, vec3 clampVector);
  // Midnight of the next such day after today; Sunday is 0.
  static DateTime NextDayOfWeek(int dayOfWeek, DateTime now);
};

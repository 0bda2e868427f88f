/*
 * Helpers without state: a time as text, a rotation held within limits, and the date of a coming
 * weekday.
 */
#include "core/utils/TarskExtensionMethods.h"

#include <limits>

#include "engine/base/log.h"
#include "engine/world/object.h"

std::string TarskExtensionMethods::FormatFloatToTime(float time, TIME_FORMAT timeFormat) {
  if (time == std::numeric_limits<float>::max()) {
    Log::Error("[ERROR] Format overflow");
    return "[ERROR] Format Owerflow";
  }
  auto two = [](int number) { return (number < 10 ? "0" : "") + std::to_string(number); };
  TimeSpan span = TimeSpan::Seconds(time);
  std::string text = two(span.Minutes()) + ":" + two(span.Seconds());
  if (timeFormat == TIME_FORMAT::ToSeconds) return text;
  int milliseconds = int(span.ticks / (TimeSpan::PER_SECOND / 1000) % 1000);
  return (text + ":" + two(milliseconds)).substr(0, 8);
}

quat TarskExtensionMethods::ClampAxisRotation(quat rotation, vec3 clampVector) {
  vec3 angles = ToEuler(rotation);
  for (int i = 0; i < 3; ++i) {
    // Brings the angle between -180 and 180 first: 350 becomes -10 and passes a limit of 30
    // instead of being cut to it.
    float angle = std::remainder(angles[i], 360.0f);
    angles[i] = std::clamp(angle, -std::abs(clampVector[i]), std::abs(clampVector[i]));
  }
  return FromEuler(angles);
}

DateTime TarskExtensionMethods::NextDayOfWeek(int dayOfWeek, DateTime now) {
  // Adding 6 keeps the dividend from going negative. From a Wednesday (3), Sunday is 4 days off,
  // and Wednesday itself 7, not 0.
  return now.Date().AddDays((dayOfWeek - now.DayOfWeek() + 6) % 7 + 1);
}

#pragma once
#include "engine/base/type.h"

// A span of time in ticks of 100 ns.
struct TimeSpan {
  int64_t ticks = 0;
  static constexpr int64_t PER_SECOND = 10'000'000;
  static TimeSpan Seconds(double s);  // to the nearest millisecond
  static TimeSpan Minutes(double m) { return Seconds(m * 60); }
  static TimeSpan Hours(double h) { return Seconds(h * 3600); }
  static TimeSpan Days(double d) { return Seconds(d * 86400); }
  double TotalSeconds() const { return double(ticks) / PER_SECOND; }
  double TotalMinutes() const { return TotalSeconds() / 60; }
  double TotalHours() const { return TotalSeconds() / 3600; }
  double TotalDays() const { return TotalSeconds() / 86400; }
  int Days() const { return int(ticks / (86400 * PER_SECOND)); }
  int Hours() const { return int(ticks / (3600 * PER_SECOND) % 24); }
  int Minutes() const { return int(ticks / (60 * PER_SECOND) % 60); }
  int Seconds() const { return int(ticks / PER_SECOND % 60); }
  std::string ToString() const;  // 1.02:03:04.5000000
  auto operator<=>(const TimeSpan&) const = default;
  TimeSpan operator+(TimeSpan o) const { return {ticks + o.ticks}; }
  TimeSpan operator-(TimeSpan o) const { return {ticks - o.ticks}; }
  TimeSpan operator-() const { return {-ticks}; }
};

enum class DateKind : uint8_t { Unspecified, Utc, Local };

// A moment in ticks of 100 ns since the year 1. The default means "never set". The kind takes no part in comparisons;
// only a text that names no zone gives an unspecified one, which counts as local.
struct DateTime {
  int64_t ticks = 0;
  DateKind kind = DateKind::Unspecified;

  DateTime() = default;
  explicit DateTime(int64_t ticks, DateKind kind = DateKind::Utc) : ticks(ticks), kind(kind) {}
  DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0, DateKind kind = DateKind::Utc);
  bool IsSet() const { return ticks != 0; }

  int Year() const;
  int Month() const;
  int Day() const;
  int DayOfYear() const;
  int DayOfWeek() const;  // Sunday is 0
  int Hour() const { return int(ticks / (3600 * TimeSpan::PER_SECOND) % 24); }
  int Minute() const { return int(ticks / (60 * TimeSpan::PER_SECOND) % 60); }
  int Second() const { return int(ticks / TimeSpan::PER_SECOND % 60); }
  DateTime Date() const;  // midnight of that day

  DateTime AddSeconds(double s) const { return *this + TimeSpan::Seconds(s); }
  DateTime AddDays(double d) const { return *this + TimeSpan::Days(d); }
  DateTime AddMonths(int months) const;
  DateTime operator+(TimeSpan s) const;  // stays within the years 1 to 9999
  DateTime operator-(TimeSpan s) const { return *this + -s; }
  TimeSpan operator-(DateTime o) const { return {ticks - o.ticks}; }
  bool operator==(const DateTime& o) const { return ticks == o.ticks; }
  auto operator<=>(const DateTime& o) const { return ticks <=> o.ticks; }

  int64_t ToUnix() const;
  static DateTime FromUnix(int64_t seconds);
  DateTime ToLocal() const;
  DateTime ToUtc() const;

  // Patterns of d, dd, M, MM, yyyy, H, HH, h, m, mm, ss, tt; other letters stand for themselves.
  std::string Format(std::string_view pattern) const;
  static std::optional<DateTime> Parse(std::string_view text, std::string_view pattern);
  std::string ToIso() const;  // 2026-12-22T23:54:43.1234567Z, with the mark of its kind
  static std::optional<DateTime> FromIso(std::string_view text);
};

namespace type_detail {
template <>
struct TextForm<DateTime> {
  static constexpr const char* Name = "date";
  static std::string To(const DateTime& d) { return d.ToIso(); }
  static bool From(DateTime& d, std::string_view text);
};
template <>
struct TextForm<TimeSpan> {
  static constexpr const char* Name = "span";
  static std::string To(const TimeSpan& s) { return s.ToString(); }
  static bool From(TimeSpan& s, std::string_view text);
};
}  // namespace type_detail

// The device's own clock. Tests set it, move it, and let simulated time drive it.
namespace DeviceClock {
DateTime UtcNow();
DateTime Now();  // in the local zone
void Set(DateTime utc);
void Advance(TimeSpan by);  // backwards too
void FollowSystem();
bool FollowsSystem();
}  // namespace DeviceClock

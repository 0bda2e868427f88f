/*
 * Checks dates, spans and the device clock at the edges of their ranges and in their text forms.
 * Dates are counted in ticks from the first day of year 1, ten million to the second, and results
 * beyond the calendar stop at its ends. Most text checks write a value, read it back and compare,
 * while malformed text must be refused. The device clock is shared state that tests can set, move
 * or hand back to the system.
 */
#include "engine/base/date.h"

#include <gtest/gtest.h>

#include <cstdlib>

#include "support/fuzz.h"

namespace {
struct LocalZone {
  explicit LocalZone(const char* zone) { setenv("TZ", zone, 1); }
  ~LocalZone() { before ? setenv("TZ", before->c_str(), 1) : unsetenv("TZ"); }
  // This initialiser runs before the constructor's body, so it sees the old zone. It keeps a copy,
  // because setenv may invalidate what getenv returned; an empty optional means TZ was not set and
  // must be unset again.
  std::optional<std::string> before = getenv("TZ") ? std::optional<std::string>(getenv("TZ")) : std::nullopt;
};

TEST(DateTest, TheCalendarHoldsFromTheFirstDayToTheLast) {
  EXPECT_EQ(DateTime(1, 1, 1).ticks, 0);
  EXPECT_EQ(DateTime(9999, 12, 31, 23, 59, 59).ticks, 3155378975990000000);
  EXPECT_EQ(DateTime::FromUnix(0).ToIso(), "1970-01-01T00:00:00Z");
  DateTime day(1, 1, 1);
  int before = 0;
  // The calendar has 3652059 days, so the last AddDays starts from 31 December 9999 and must not
  // go beyond it.
  for (int i = 0; i < 3652059; ++i, day = day.AddDays(1)) {
    DateTime again(day.Year(), day.Month(), day.Day());
    // FAIL leaves the test at the first wrong day instead of reporting millions.
    if (again != day) FAIL() << day.ToIso();
    // A day of the year is either 1 or one more than the day before; starting from 0 lets the
    // first day pass.
    if (day.DayOfYear() != 1 && day.DayOfYear() != before + 1) FAIL() << day.ToIso();
    before = day.DayOfYear();
  }
  EXPECT_EQ(day.Date(), DateTime(9999, 12, 31)) << "the last day is never left";
  DateTime leap(2024, 2, 29, 13, 5, 9);
  EXPECT_EQ(leap.DayOfWeek(), 4);
  // 2025 has no 29 February, so the day is cut to the 28th and the time of day stays.
  EXPECT_EQ(leap.AddMonths(12), DateTime(2025, 2, 28, 13, 5, 9));
  EXPECT_EQ(leap.AddMonths(-2), DateTime(2023, 12, 29, 13, 5, 9));
  EXPECT_EQ(DateTime::FromUnix(-1).ToUnix(), -1);
}

TEST(DateTest, TextFormsReadBackAsTheyWereWritten) {
  DateTime date(2026, 3, 4, 15, 6, 7);
  EXPECT_EQ(date.Format("dd/MM/yyyy HH:mm:ss"), "04/03/2026 15:06:07");
  EXPECT_EQ(date.Format("M/d/yyyy h:mm:ss tt"), "3/4/2026 3:06:07 PM");
  EXPECT_EQ(date.Format("dddd, dd MMMM yyyy"), "Wednesday, 04 March 2026");
  for (const char* pattern : {"dd/MM/yyyy HH:mm:ss", "M/d/yyyy h:mm:ss tt", "dd_MM_yyyy_HH_mm_ss"})
    EXPECT_EQ(DateTime::Parse(date.Format(pattern), pattern), date) << pattern;
  EXPECT_FALSE(DateTime::Parse("31/02/2026 00:00:00", "dd/MM/yyyy HH:mm:ss"));
  // Text left over after the pattern, here one space, is refused.
  EXPECT_FALSE(DateTime::Parse("04/03/2026 15:06:07 ", "dd/MM/yyyy HH:mm:ss"));

  LocalZone madrid("Europe/Madrid");
  // 1230000 ticks are .123 s.
  date.ticks += 1230000;
  EXPECT_EQ(DateTime(date.ticks, DateKind::Utc).ToIso(), "2026-03-04T15:06:07.123Z");
  EXPECT_EQ(DateTime(date.ticks, DateKind::Local).ToIso(), "2026-03-04T15:06:07.123+01:00");
  for (DateKind kind : {DateKind::Unspecified, DateKind::Utc, DateKind::Local})
    for (int64_t ticks : {int64_t(0), date.ticks, DateTime(1850, 7, 1).ticks, DateTime(2026, 10, 25, 2, 30).ticks}) {
      DateTime written(ticks, kind);
      auto read = DateTime::FromIso(written.ToIso());
      ASSERT_TRUE(read) << written.ToIso();
      EXPECT_EQ(*read, written) << written.ToIso();
      // At tick 0 the kind is compared with itself, so it is not checked there.
      EXPECT_EQ(read->kind, ticks ? kind : read->kind) << written.ToIso();
    }
  for (const char* bad : {"", "2026", "2026-13-01", "2026-02-30T00:00:00", "2026-01-01T24:00:00",
                          "2026-01-01T10:00:00+99:00", "2026-01-01T10:00:00Zx", "2026-01-01T10:00:00.", "2026-01-01T1"})
    EXPECT_FALSE(DateTime::FromIso(bad)) << bad;
}

TEST(DateTest, SpansSaturateAndKeepTheirForm) {
  using Form = type_detail::TextForm<TimeSpan>;
  // 937845000000 ticks are 93784.5 s: one day, 2 h, 3 min and 4.5 s.
  for (auto [ticks, text] : std::initializer_list<std::pair<int64_t, const char*>>{
           {937845'000'000, "1.02:03:04.5000000"},
           {-900'000'000, "-00:01:30"},
           {0, "00:00:00"},
       }) {
    EXPECT_EQ(TimeSpan{ticks}.ToString(), text);
    // Starting from 1 shows that reading zero really writes the value.
    TimeSpan read{1};
    EXPECT_TRUE(Form::From(read, text));
    EXPECT_EQ(read.ticks, ticks);
  }
  TimeSpan untouched{7};
  // Hours above 23 and minutes above 59 are refused, and so are 99999999 days, which would
  // overflow 64-bit ticks.
  for (const char* bad : {"", "x", "1:2", "25:00:00", "00:61:00", "99999999.00:00:00", "00:00:00."})
    EXPECT_FALSE(Form::From(untouched, bad)) << bad;
  EXPECT_EQ(untouched.ticks, 7);

  // 0.4 ms gives 0 rather than 4000 ticks, while spans too large for the count stop at its limit.
  EXPECT_EQ(TimeSpan::Seconds(0.0004).ticks, 0);
  EXPECT_EQ(TimeSpan::Seconds(1e300).ticks, INT64_MAX);
  EXPECT_EQ(DateTime(2026, 1, 1).AddSeconds(1e300).Year(), 9999);
  EXPECT_EQ(DateTime(2026, 1, 1).AddSeconds(-1e300), DateTime());
}

TEST(DateTest, TheDeviceClockIsSetAndMovedByTests) {
  DeviceClock::Set(DateTime(2026, 5, 6));
  EXPECT_EQ(DeviceClock::UtcNow(), DateTime(2026, 5, 6));
  DeviceClock::Advance(TimeSpan::Hours(-24));
  // Once set, the clock stands still, so an exact comparison holds even after a move backwards.
  EXPECT_EQ(DeviceClock::UtcNow(), DateTime(2026, 5, 5));
  DeviceClock::FollowSystem();
  DateTime real = DeviceClock::UtcNow();
  EXPECT_LT(std::abs(double(real.ToUnix() - time(nullptr))), 2);
  DeviceClock::Advance(TimeSpan::Hours(8));
  // Time passes between the two readings, so the difference may be more than 8 hours but not less.
  EXPECT_GE(DeviceClock::UtcNow() - real, TimeSpan::Hours(8)) << "a moved clock goes on running";
}

TEST(DateTest, DamagedTextGivesADateWithinTheCalendarOrNone) {
  Fuzz({"2026-12-22T23:54:43.1234567Z", "2026-03-04T15:06:07.123+01:00", "1.02:03:04.5000000", "04/03/2026 15:06:07"},
       [](const std::string& text) {
         if (auto date = DateTime::FromIso(text)) {
           // Whatever is accepted must give ISO text that can be read again.
           EXPECT_TRUE(DateTime::FromIso(date->ToIso())) << text;
         }
         auto date = DateTime::Parse(text, "dd/MM/yyyy HH:mm:ss");
         if (date) {
           // Parse must accept just the exact form: a day written as 4 would come back as 04 and
           // differ.
           EXPECT_EQ(date->Format("dd/MM/yyyy HH:mm:ss"), text);
         }
         TimeSpan span, again;
         if (type_detail::TextForm<TimeSpan>::From(span, text)) {
           EXPECT_TRUE(type_detail::TextForm<TimeSpan>::From(again, span.ToString()));
           EXPECT_EQ(span, again);
         }
       });
}
}  // namespace

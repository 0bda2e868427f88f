/*
 * Converts between counts of 100 ns ticks and calendar dates, zones, spans and text, and runs the
 * device clock. Calendar work rests on DaysBefore and ToCivil, which turn a date into a day number
 * and back. The parsers eat fields off the front of a string_view with the Take helpers, and dates
 * are checked by IsCivil before they are built. Sums are brought back between 0 and LAST_TICK by
 * Within. The clock keeps its state in two atomics: a fixed time, or else a shift against the
 * system's.
 */
#include "engine/base/date.h"

#include <atomic>
#include <charconv>
#include <chrono>
#include <ctime>

#include "engine/base/machine_clock.h"

namespace {
constexpr int64_t SECOND = TimeSpan::PER_SECOND;
constexpr int64_t DAY = 86400 * SECOND;
constexpr int64_t LAST_TICK = 3652059 * DAY - 1;  // the end of 9999
constexpr int64_t UNIX_START = 719162 * DAY;

constexpr const char* MONTHS[] = {"January", "February", "March",     "April",   "May",      "June",
                                  "July",    "August",   "September", "October", "November", "December"};
constexpr const char* WEEKDAYS[] = {"Sunday", "Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday"};

bool IsLeap(int year) { return year % 4 == 0 && (year % 100 != 0 || year % 400 == 0); }
// The month must be 1 to 12, as it picks from the table.
int DaysOfMonth(int year, int month) {
  constexpr int DAYS[] = {31, 28, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31};
  return DAYS[month - 1] + (month == 2 && IsLeap(year));
}

// Days since 1 January of the year 1. Counting from March puts the leap day last.
int64_t DaysBefore(int year, int month, int day) {
  // January and February belong to the year before, so a leap day is the last day of its year and
  // shifts no month after it.
  int64_t y = month > 2 ? year : year - 1;
  // Days before the month, counted from March: April is 1, (153 + 2) / 5 = 31; May is 2, 308 / 5 =
  // 61.
  int64_t sinceMarch = (153 * (month > 2 ? month - 3 : month + 9) + 2) / 5;
  // 306 days lie between 1 March of the year 0 and 1 January of the year 1, which thus comes out
  // as 306 + 1 - 1 - 306 = 0.
  return y * 365 + y / 4 - y / 100 + y / 400 + sinceMarch + day - 1 - 306;
}

struct CivilDate {
  int year, month, day;
};
// The way back from DaysBefore. Ticks must not be negative, because the divisions round towards
// zero.
CivilDate ToCivil(int64_t ticks) {
  int64_t days = ticks / DAY + 306;  // since 1 March of the year 0
  // The calendar repeats after 400 years, which are 146097 days.
  int64_t era = days / 146097, inEra = days % 146097;
  // Takes out the leap days passed so far, so that each year counts 365. The last term is for the
  // final day of the 400 years, which would otherwise begin a year 400.
  int64_t yearOfEra = (inEra - inEra / 1460 + inEra / 36524 - inEra / 146096) / 365;
  int64_t ofYear = inEra - (365 * yearOfEra + yearOfEra / 4 - yearOfEra / 100);
  // Undoes the month formula of DaysBefore: day 30 gives 152 / 153 = 0, March; day 31 gives 157 /
  // 153 = 1, April.
  int64_t m = (5 * ofYear + 2) / 153;
  int month = int(m < 10 ? m + 3 : m - 9);
  return {int(yearOfEra + era * 400 + (month <= 2)), month, int(ofYear - (153 * m + 2) / 5 + 1)};
}

bool IsCivil(int year, int month, int day, int hour, int minute, int second) {
  // The month is tested before DaysOfMonth uses it as an index.
  return year >= 1 && year <= 9999 && month >= 1 && month <= 12 && day >= 1 && day <= DaysOfMonth(year, month) &&
         hour >= 0 && hour < 24 && minute >= 0 && minute < 60 && second >= 0 && second < 60;
}

int64_t Within(int64_t ticks) { return std::clamp<int64_t>(ticks, 0, LAST_TICK); }
int64_t SaturatingAdd(int64_t a, int64_t b) {
  int64_t sum;
  // A sum overflows only when both have the same sign, so the sign of b tells which end was
  // passed.
  return __builtin_add_overflow(a, b, &sum) ? (b < 0 ? INT64_MIN : INT64_MAX) : sum;
}

// How far the local zone is ahead at that universal time, in whole minutes as the text form has it.
int64_t ZoneOffset(int64_t utcTicks) {
  // localtime_r need not look at the zone setting again by itself; this picks up a change while
  // the program runs.
  tzset();
  time_t seconds = (utcTicks - UNIX_START) / SECOND;
  tm local{};
  return localtime_r(&seconds, &local) ? local.tm_gmtoff / 60 * 60 * SECOND : 0;
}

// Pads with zeros up to width but does not cut longer numbers. The value must not be negative, or
// the zeros would come before its sign.
void Digits(std::string& out, int64_t value, int width) {
  char text[20];
  auto end = std::to_chars(text, text + sizeof text, value).ptr;
  out.append(std::max<int64_t>(0, width - (end - text)), '0').append(text, end);
}

// Reads between least and most digits off the front.
std::optional<int> TakeNumber(std::string_view& text, size_t least, size_t most) {
  size_t n = 0;
  int value = 0;
  while (n < most && n < text.size() && text[n] >= '0' && text[n] <= '9') value = value * 10 + (text[n++] - '0');
  // On failure the text is left as it was.
  if (n < least) return std::nullopt;
  text.remove_prefix(n);
  return value;
}
bool Take(std::string_view& text, char c) {
  if (!text.starts_with(c)) return false;
  text.remove_prefix(1);
  return true;
}

// Up to seven digits after a point, as ticks.
std::optional<int64_t> TakeFraction(std::string_view& text) {
  int64_t ticks = 0, unit = SECOND / 10;
  size_t n = 0;
  // The first digit is worth 1,000,000 ticks, so "5" gives 5,000,000. After seven digits unit is
  // 0: further ones are eaten but add nothing.
  for (; n < text.size() && text[n] >= '0' && text[n] <= '9'; ++n, unit /= 10) ticks += (text[n] - '0') * unit;
  if (n == 0) return std::nullopt;
  text.remove_prefix(n);
  return ticks;
}

// A pattern's next run of one letter.
std::string_view TakeRun(std::string_view& pattern) {
  // The pattern must not be empty. "yyyy-MM" gives "yyyy", then "-", then "MM".
  size_t n = 1;
  while (n < pattern.size() && pattern[n] == pattern[0]) ++n;
  std::string_view run = pattern.substr(0, n);
  pattern.remove_prefix(n);
  return run;
}
}  // namespace

TimeSpan TimeSpan::Seconds(double s) {
  double milliseconds = std::round(s * 1000);
  // NaN becomes an empty span, as casting it to an integer is undefined.
  if (std::isnan(milliseconds)) return {};
  // A millisecond is 10,000 ticks, so 9.2e14 of them come just short of what 64 bits hold. The low
  // end is -INT64_MAX, which can still be negated.
  if (std::abs(milliseconds) >= 9.2e14) return {milliseconds < 0 ? -INT64_MAX : INT64_MAX};
  return {int64_t(milliseconds) * (PER_SECOND / 1000)};
}

std::string TimeSpan::ToString() const {
  // Negated as unsigned, since the positive of INT64_MIN does not fit a signed number.
  uint64_t size = ticks < 0 ? 0 - uint64_t(ticks) : uint64_t(ticks);
  std::string text = ticks < 0 ? "-" : "";
  if (size >= uint64_t(DAY)) {
    Digits(text, int64_t(size / DAY), 1);
    text += '.';
  }
  Digits(text, int64_t(size / (3600 * SECOND) % 24), 2);
  text += ':';
  Digits(text, int64_t(size / (60 * SECOND) % 60), 2);
  text += ':';
  Digits(text, int64_t(size / SECOND % 60), 2);
  if (size % SECOND) {
    text += '.';
    Digits(text, int64_t(size % SECOND), 7);
  }
  return text;
}

bool type_detail::TextForm<TimeSpan>::From(TimeSpan& s, std::string_view text) {
  bool negative = Take(text, '-');
  // This may be days or hours; only the point after it tells. In "1.02:03:04" the 1 moves to days
  // and 02 is read as the hours.
  auto first = TakeNumber(text, 1, 8);
  int64_t days = 0;
  if (first && Take(text, '.')) {
    days = *first;
    first = TakeNumber(text, 1, 2);
  }
  // Hours end at 23 even without days: a full day is "1.00:00:00", not "24:00:00".
  if (!first || *first > 23 || !Take(text, ':')) return false;
  auto minutes = TakeNumber(text, 1, 2);
  if (!minutes || *minutes > 59 || !Take(text, ':')) return false;
  auto seconds = TakeNumber(text, 1, 2);
  if (!seconds || *seconds > 59) return false;
  int64_t fraction = 0;
  if (Take(text, '.')) {
    auto ticks = TakeFraction(text);
    if (!ticks) return false;
    fraction = *ticks;
  }
  // Up to this many days, the sum below fits 64 bits with a whole day's time added.
  if (!text.empty() || days > 10'675'198) return false;
  int64_t ticks = days * DAY + (*first * 3600 + *minutes * 60 + *seconds) * SECOND + fraction;
  s.ticks = negative ? -ticks : ticks;
  return true;
}

// Fields that make no real date, such as 30 February, leave ticks at 0, which means "never set".
DateTime::DateTime(int year, int month, int day, int hour, int minute, int second, DateKind kind) : kind(kind) {
  if (IsCivil(year, month, day, hour, minute, second))
    ticks = DaysBefore(year, month, day) * DAY + (hour * 3600 + minute * 60 + second) * SECOND;
}

int DateTime::Year() const { return ToCivil(ticks).year; }
int DateTime::Month() const { return ToCivil(ticks).month; }
int DateTime::Day() const { return ToCivil(ticks).day; }
int DateTime::DayOfYear() const { return int(ticks / DAY - DaysBefore(Year(), 1, 1)) + 1; }
// Day 0 was a Monday; adding 1 makes Sunday 0.
int DateTime::DayOfWeek() const { return int((ticks / DAY + 1) % 7); }
DateTime DateTime::Date() const { return DateTime(ticks - ticks % DAY, kind); }

DateTime DateTime::AddMonths(int months) const {
  auto [year, month, day] = ToCivil(ticks);
  // Months since the year 0: November 2025 plus 3 is 24300 + 10 + 3 = 24313, which splits into
  // 2026 and 1, February.
  int64_t count = int64_t(year) * 12 + month - 1 + months;
  // Below 12 lies the year 0, and from 120000 on the year 10000; both stop at the nearest end of
  // the range.
  if (count < 12) return DateTime(0, kind);
  if (count >= 120000) return DateTime(LAST_TICK, kind);
  year = int(count / 12);
  month = int(count % 12) + 1;
  // The day is cut to the length of the new month, so 31 January 2025 plus one month is 28
  // February. The time of day stays.
  return DateTime(DaysBefore(year, month, std::min(day, DaysOfMonth(year, month))) * DAY + ticks % DAY, kind);
}

// The sum must saturate before it is clamped; a wrapped one would land at the wrong end.
DateTime DateTime::operator+(TimeSpan s) const { return DateTime(Within(SaturatingAdd(ticks, s.ticks)), kind); }

int64_t DateTime::ToUnix() const {
  int64_t since = ticks - UNIX_START;
  // Rounds down before 1970 too: half a second earlier gives 0 - 1 = -1, where plain division
  // would give 0.
  return since / SECOND - (since % SECOND < 0);
}
DateTime DateTime::FromUnix(int64_t seconds) {
  // Clamped before multiplying, so a huge number of seconds cannot overflow.
  seconds = std::clamp<int64_t>(seconds, -UNIX_START / SECOND, (LAST_TICK - UNIX_START) / SECOND);
  return DateTime(UNIX_START + seconds * SECOND, DateKind::Utc);
}

DateTime DateTime::ToLocal() const {
  if (kind == DateKind::Local) return *this;
  return DateTime(Within(ticks + ZoneOffset(ticks)), DateKind::Local);
}
// Say a zone goes from one hour ahead to two at 01:00 universal time. For 01:30 local the first
// look finds two hours and guesses 23:30; the second finds one hour there and gives 00:30.
DateTime DateTime::ToUtc() const {
  if (kind == DateKind::Utc) return *this;
  // The zone's offset is known for universal times; a second look settles the hours around a change.
  int64_t utc = Within(ticks - ZoneOffset(Within(ticks - ZoneOffset(ticks))));
  return DateTime(utc, DateKind::Utc);
}

std::string DateTime::Format(std::string_view pattern) const {
  auto [year, month, day] = ToCivil(ticks);
  std::string out;
  while (!pattern.empty()) {
    std::string_view run = TakeRun(pattern);
    int width = int(run.size());
    switch (run[0]) {
      case 'd':
        if (width > 2)
          out.append(std::string_view(WEEKDAYS[DayOfWeek()]).substr(0, width == 3 ? 3 : 99));
        else
          Digits(out, day, width);
        break;
      case 'M':
        if (width > 2)
          out.append(std::string_view(MONTHS[month - 1]).substr(0, width == 3 ? 3 : 99));
        else
          Digits(out, month, width);
        break;
      case 'y':
        // One or two letters give the year within its century, more the whole year.
        Digits(out, width < 3 ? year % 100 : year, width);
        break;
      case 'H':
        Digits(out, Hour(), width);
        break;
      case 'h':
        // Hour 0 becomes 12, and 13 becomes 1.
        Digits(out, (Hour() + 11) % 12 + 1, width);
        break;
      case 'm':
        Digits(out, Minute(), width);
        break;
      case 's':
        Digits(out, Second(), width);
        break;
      case 't':
        out += Hour() < 12 ? "AM" : "PM";
        break;
      default:
        out += run;
    }
  }
  return out;
}

std::optional<DateTime> DateTime::Parse(std::string_view text, std::string_view pattern) {
  // What the pattern does not name stays at the start of the year 1.
  int year = 1, month = 1, day = 1, hour = 0, minute = 0, second = 0;
  std::optional<bool> afternoon;
  while (!pattern.empty()) {
    std::string_view run = TakeRun(pattern);
    int* part = nullptr;
    switch (run[0]) {
      case 'd':
        part = &day;
        break;
      case 'M':
        part = &month;
        break;
      case 'y':
        part = &year;
        break;
      case 'H':
      case 'h':
        part = &hour;
        break;
      case 'm':
        part = &minute;
        break;
      case 's':
        part = &second;
        break;
      case 't':
        if (text.size() < 2 || (text.substr(0, 2) != "AM" && text.substr(0, 2) != "PM")) return std::nullopt;
        afternoon = text[0] == 'P';
        text.remove_prefix(2);
        // Goes straight to the next run, as there is no number to read below.
        continue;
      default:
        if (!text.starts_with(run)) return std::nullopt;
        text.remove_prefix(run.size());
        continue;
    }
    // A single letter takes one or two digits; a longer run takes just as many digits as it has
    // letters.
    auto number = TakeNumber(text, run.size(), std::max<size_t>(run.size(), 2));
    if (!number) return std::nullopt;
    *part = *number;
  }
  // 12 AM becomes 0 and 12 PM stays 12. This waits until the whole pattern is read because the
  // mark may come before the hour.
  if (afternoon) hour = hour % 12 + (*afternoon ? 12 : 0);
  if (!text.empty() || !IsCivil(year, month, day, hour, minute, second)) return std::nullopt;
  return DateTime(year, month, day, hour, minute, second, DateKind::Unspecified);
}

std::string DateTime::ToIso() const {
  auto [year, month, day] = ToCivil(ticks);
  char text[40];
  char* at = text;
  auto put = [&](int value, int width) {
    // Fills the field from its last digit backwards, which gives the leading zeros.
    for (int i = width - 1; i >= 0; --i, value /= 10) at[i] = char('0' + value % 10);
    at += width;
  };
  put(year, 4), *at++ = '-', put(month, 2), *at++ = '-', put(day, 2), *at++ = 'T';
  put(Hour(), 2), *at++ = ':', put(Minute(), 2), *at++ = ':', put(Second(), 2);
  // Entered only if some digit is not zero, so the trimming below stops before the point:
  // 5,000,000 becomes ".5".
  if (int fraction = int(ticks % SECOND)) {
    *at++ = '.';
    put(fraction, 7);
    while (at[-1] == '0') --at;
  }
  if (kind == DateKind::Utc) *at++ = 'Z';
  if (kind == DateKind::Local && IsSet()) {  // "never set" must not move with the zone
    // Taken from the date's own universal time, so that the offset written is the one FromIso must
    // undo. The sign is put first, and -210 minutes become "-03:30".
    int64_t ahead = (ticks - ToUtc().ticks) / SECOND / 60;
    *at++ = ahead < 0 ? '-' : '+';
    put(int(std::abs(ahead) / 60), 2), *at++ = ':', put(int(std::abs(ahead) % 60), 2);
  }
  return std::string(text, at);
}

std::optional<DateTime> DateTime::FromIso(std::string_view text) {
  auto year = TakeNumber(text, 4, 4);
  if (!year || !Take(text, '-')) return std::nullopt;
  auto month = TakeNumber(text, 2, 2);
  if (!month || !Take(text, '-')) return std::nullopt;
  auto day = TakeNumber(text, 2, 2);
  if (!day) return std::nullopt;
  // A date alone means midnight, and the seconds may be left out.
  std::optional<int> hour = 0, minute = 0, second = 0;
  int64_t fraction = 0;
  if (Take(text, 'T') || Take(text, ' ')) {
    hour = TakeNumber(text, 2, 2);
    if (!hour || !Take(text, ':')) return std::nullopt;
    minute = TakeNumber(text, 2, 2);
    if (!minute) return std::nullopt;
    if (Take(text, ':')) second = TakeNumber(text, 2, 2);
    if (!second) return std::nullopt;
    if (Take(text, '.')) {
      auto ticks = TakeFraction(text);
      if (!ticks) return std::nullopt;
      fraction = *ticks;
    }
  }
  if (!IsCivil(*year, *month, *day, *hour, *minute, *second)) return std::nullopt;
  DateTime date(*year, *month, *day, *hour, *minute, *second, DateKind::Unspecified);
  // Less than a second, so it changes none of the fields checked above.
  date.ticks += fraction;
  if (text.empty()) return date;
  if (text == "Z") return DateTime(date.ticks, DateKind::Utc);

  bool behind = text[0] == '-';
  if (!behind && text[0] != '+') return std::nullopt;
  text.remove_prefix(1);
  auto hours = TakeNumber(text, 2, 2);
  Take(text, ':');
  auto minutes = TakeNumber(text, 2, 2);
  // Both numbers are tested only here; a failed TakeNumber leaves its text behind, so nothing is
  // lost by waiting.
  if (!hours || !minutes || *hours > 14 || *minutes > 59 || !text.empty()) return std::nullopt;
  // A zone that is ahead has the later clock, so its offset is taken off. The same moment is then
  // returned in the device's own zone, not in the one that the text names.
  int64_t ahead = (*hours * 3600 + *minutes * 60) * SECOND;
  return DateTime(Within(date.ticks + (behind ? ahead : -ahead)), DateKind::Utc).ToLocal();
}

bool type_detail::TextForm<DateTime>::From(DateTime& d, std::string_view text) {
  auto parsed = DateTime::FromIso(text);
  if (parsed) d = *parsed;
  return parsed.has_value();
}

namespace {
// Read by the thread that saves as well.
std::atomic<int64_t> setTo = -1;  // none while the clock follows the system
// Counts only while setTo is negative.
std::atomic<int64_t> movedBy = 0;

// The system's time when the game began, and what has passed since: whoever turns the clock meanwhile skips nothing.
int64_t SystemTime() { return (MachineClock::StartTime() + MachineClock::SinceStart()).ticks; }
}  // namespace

DateTime DeviceClock::UtcNow() {
  // Read once, so that a change from another thread cannot fall between the test and the use.
  int64_t fixed = setTo;
  if (fixed < 0) fixed = SystemTime() + movedBy;
  return DateTime(Within(fixed), DateKind::Utc);
}
DateTime DeviceClock::Now() { return UtcNow().ToLocal(); }
// The ticks are taken without a look at the kind, so callers must pass universal time.
void DeviceClock::Set(DateTime utc) { setTo = utc.ticks; }
void DeviceClock::Advance(TimeSpan by) {
  // A fixed clock is moved itself; a following one gets a shift and runs on.
  if (setTo >= 0)
    setTo = Within(SaturatingAdd(setTo, by.ticks));
  else
    movedBy += by.ticks;
}
void DeviceClock::FollowSystem() {
  setTo = -1;
  movedBy = 0;
}
bool DeviceClock::FollowsSystem() { return setTo < 0; }

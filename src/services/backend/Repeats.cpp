/*
 * Treats lists of entries as JSON text and looks into each entry only for its pace or its end
 * date. WithRepeats goes down through objects until it meets lists, then puts moved copies in the
 * place of each repeating entry; WithoutEnded drops entries from a single list. Both return their
 * input as it is when the key they look for does not occur in it.
 */
#include "services/backend/Repeats.h"

#include "engine/files/json.h"

namespace {
constexpr const char* DAY = "yyyy-MM-dd";
constexpr size_t LENGTH = 10;
constexpr double DAYS_AROUND = 183;

std::optional<DateTime> FirstDateIn(std::string_view entry) {
  std::optional<DateTime> date;
  for (size_t at = 0; at + LENGTH <= entry.size() && !date; ++at) date = DateTime::Parse(entry.substr(at, LENGTH), DAY);
  return date;
}

struct Pace {
  int everyDays = 0, everyMonths = 0;
  DESCRIBED(Pace)
  double Days() const { return everyDays + everyMonths * 365.2425 / 12; }
  // The same entry so many times later, or earlier. What comes on a day of the year waits for the end of a weekend: it
  // would end the event that is on then.
  std::string Move(std::string entry, int times) const {
    auto moved = [&](DateTime date) { return date.AddDays(everyDays * times).AddMonths(everyMonths * times); };
    int weekday = moved(FirstDateIn(entry).value_or(DateTime())).DayOfWeek();
    // Saturday waits two days and Sunday one, so both become Monday. The wait comes from the first
    // date but is added to all of them, so that start and end shift together.
    int waits = everyMonths == 0 ? 0 : weekday == 6 ? 2 : weekday == 0 ? 1 : 0;
    for (size_t at = 0; at + LENGTH <= entry.size(); ++at)
      if (auto date = DateTime::Parse(std::string_view(entry).substr(at, LENGTH), DAY))
        entry.replace(at, LENGTH, moved(*date).AddDays(waits).Format(DAY));
    return entry;
  }
};
DESCRIBE(Pace) { FIELDS(everyDays, everyMonths); }

struct Ending {
  std::string endDate;
  DESCRIBED(Ending)
  bool IsOver(DateTime now) const {
    auto end = DateTime::FromIso(endDate);
    return end && end->AddDays(1) < now;
  }
};
DESCRIBE(Ending) { FIELDS(endDate); }
}  // namespace

std::string WithRepeats(const std::string& json, DateTime now) {
  if (json.find("\"every") == std::string::npos) return json;
  if (std::map<std::string, AnyJson> members; FromJson(json, members)) {
    for (auto& [name, value] : members) value.text = WithRepeats(value.text, now);
    return ToJson(members);
  }
  std::vector<AnyJson> once, all;
  if (!FromJson(json, once)) return json;
  for (const AnyJson& entry : once) {
    Pace pace;
    auto date = entry.To(pace) && pace.Days() > 0 ? FirstDateIn(entry.text) : std::nullopt;
    // With "everyDays": 14 this is 183 / 14, rounded up to 14. If the entry's date lies 70 days
    // back, nearest is 5 and the copies run from -9 to 19. Without a pace or a date both are 0,
    // and the entry goes through once, unmoved.
    int around = date ? int(std::ceil(DAYS_AROUND / pace.Days())) : 0;
    int nearest = date ? int(std::lround((now - *date).TotalDays() / pace.Days())) : 0;
    for (int times = nearest - around; times <= nearest + around; ++times)
      all.push_back({pace.Move(entry.text, times)});
  }
  return ToJson(all);
}

std::string WithoutEnded(const std::string& json, DateTime now) {
  std::vector<AnyJson> entries;
  if (json.find("\"endDate\"") == std::string::npos || !FromJson(json, entries)) return json;
  std::erase_if(entries, [&](const AnyJson& entry) {
    Ending ending;
    return entry.To(ending) && ending.IsOver(now);
  });
  return ToJson(entries);
}

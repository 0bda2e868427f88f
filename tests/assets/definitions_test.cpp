/*
 * Loads the JSON files under the assets that declare a type and walks each loaded object through
 * its own type description, expecting the assets, texts and icons it names to exist.
 * CheckReferences recurses by kind of value; at a record it also hands each text field to
 * CheckNames, which judges by the ending of the field's name. The place reported grows by a field
 * name at each record, so a failure leads to the spot. A second test spreads the campaign calendar
 * over twenty years and looks at the weekday on which its feasts begin.
 */
#include <gtest/gtest.h>

#include "core/texts/LocalizationManager.h"
#include "data/shop/Campaign.h"
#include "engine/base/log.h"
#include "engine/files/assets.h"
#include "engine/files/json.h"
#include "services/backend/Repeats.h"

// The game's own content: a slip in any definition shows here, by its file.
namespace {
// Texts and icons are named in fields called after them.
void CheckNames(const std::string& field, const std::string& value, const std::string& where) {
  auto ends = [&](const char* with) { return field.ends_with(with); };
  // An empty field names nothing, so it passes whatever its ending.
  if (value.empty()) return;
  if (ends("Key") || ends("_key")) {
    EXPECT_TRUE(LocalizationManager::getInstance().Find(value)) << where << ": there is no text " << value;
  }
  if (ends("icon") || ends("Icon") || ends("sprite") || ends("Sprite")) {
    EXPECT_TRUE(Assets::Exists("icons/" + value)) << where << ": there is no icon " << value;
  }
}

void CheckReferences(const Type& type, void* value, const std::string& where) {
  switch (type.kind) {
    case Kind::Custom:
      if (std::string path = type.toText(value); type.name == "asset" && !path.empty()) {
        EXPECT_TRUE(Assets::Exists(path)) << where << " names " << path << ", which does not exist";
      }
      return;
    case Kind::Record:
      for (const Field& f : type.fields) {
        CheckReferences(f.type(), f.In(value), where + "." + f.name);
        // The check needs the name of the field, so it is made here, for text that lies directly
        // in a record; text in a list or a map ends in the default case below.
        if (f.type().kind == Kind::Text) CheckNames(f.name, *static_cast<std::string*>(f.In(value)), where);
      }
      return;
    case Kind::List:
    case Kind::Optional:
      for (size_t i = 0; i < type.length(value); ++i) CheckReferences(type.item(), type.at(value, i), where);
      return;
    case Kind::Map:
      type.each(value, [&](const void* key, void* item) {
        CheckReferences(type.key(), const_cast<void*>(key), where);
        CheckReferences(type.item(), item, where);
      });
      return;
    case Kind::Pointer:
      if (void* target = type.target(value)) {
        // Without make, the item type is not enough to walk the target: the object is asked for
        // its own type, and Start gives the address that belongs to it.
        if (type.make) return CheckReferences(type.item(), target, where);
        Described* held = type.item().asDescribed(target);
        CheckReferences(held->GetType(), held->Start(), where);
      }
      return;
    default:
      return;
  }
}

struct NamesAType {
  AnyJson type, tag;
  std::string like;
  DESCRIBED(NamesAType)
};
DESCRIBE(NamesAType) {
  FIELDS(type, like);
  // "$type" cannot be the name of a member, so the key is tied to tag by hand.
  type.FieldAs("$type", &NamesAType::tag);
}

TEST(DefinitionsTest, EveryDefinitionLoadsAndNamesOnlyWhatExists) {
  LocalizationManager::getInstance().LoadLanguageV2("EN");
  Log::Capture log;
  for (const std::string& path : Assets::List("", "json")) {
    NamesAType head;  // other JSON files lie there too
    FromJson(Assets::ReadText(path + ".json").value_or(""), head);
    // A file counts as a definition if "type" or "$type" holds a JSON string, whose raw text
    // begins with a quote, or if "like" is not empty. {"type": 3} is passed over.
    if (head.type.text[0] != '"' && head.tag.text[0] != '"' && head.like.empty()) continue;
    DataAsset* entry = Assets::LoadData(path, TypeOf<DataAsset>());
    EXPECT_TRUE(entry) << path;
    if (entry) CheckReferences(entry->GetType(), entry->Start(), path);
  }
  // The capture spans the whole loop, so an error logged while loading fails the test even if an
  // object came back.
  EXPECT_EQ(log.Count(LogLevel::Error), 0);
}

TEST(CalendarTest, NoFeastBeginsOnAWeekend) {
  // The weekend's event, and what was paid for its lives, would end with it.
  std::string stored = Assets::ReadText("backend/title/Campaigns.json").value();
  int feasts = 0;
  for (int year = 2027; year < 2047; ++year) {
    CampaignCollection calendar;
    ASSERT_TRUE(FromJson(WithRepeats(stored, DateTime(year, 7, 1)), calendar));
    for (const Campaign& c : calendar.m_campaigns) {
      if (c.m_type != CampaignTypes::LiveEvent || c.m_priority < 2) continue;
      ++feasts;
      int day = c.GetStartDateTimeUtc().DayOfWeek();
      // Days 0 and 6 are the weekend here; 1 to 5 pass.
      EXPECT_TRUE(day > 0 && day < 6) << c.m_id;
    }
  }
  // Five a year on average; without it, a filter that lets nothing through would pass unnoticed.
  EXPECT_GE(feasts, 100);
}
}  // namespace

#include <gtest/gtest.h>

#include "engine/base/log.h"
#include "engine/files/assets.h"
#include "engine/files/json.h"

// The game's own content: a slip in any definition shows here, by its file.
namespace {
void CheckReferences(const Type& type, void* value, const std::string& where) {
  switch (type.kind) {
    case Kind::Custom:
      if (std::string path = type.toText(value); type.name == "asset" && !path.empty()) {
        EXPECT_TRUE(Assets::Exists(path)) << where << " names " << path << ", which does not exist";
      }
      return;
    case Kind::Record:
      for (const Field& f : type.fields) CheckReferences(f.type(), f.In(value), where + "." + f.name);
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
  type.FieldAs("$type", &NamesAType::tag);
}

TEST(DefinitionsTest, EveryDefinitionLoadsAndNamesOnlyWhatExists) {
  Log::Capture log;
  for (const std::string& path : Assets::List("", "json")) {
    NamesAType head;  // other JSON files lie there too
    FromJson(Assets::ReadText(path + ".json").value_or(""), head);
    if (head.type.text[0] != '"' && head.tag.text[0] != '"' && head.like.empty()) continue;
    DataAsset* entry = Assets::LoadData(path, TypeOf<DataAsset>());
    EXPECT_TRUE(entry) << path;
    if (entry) CheckReferences(entry->GetType(), entry->Start(), path);
  }
  EXPECT_EQ(log.Count(LogLevel::Error), 0);
}
}  // namespace

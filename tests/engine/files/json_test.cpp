/*
 * Checks that described types turn into JSON and back without loss, and that faulty text is
 * refused with an exact place. The types at the top cover the kinds of member the reader and
 * writer must handle: numbers at their limits, enums, maps, pointers to derived kinds, optional
 * values and raw JSON. FullMarket fills nearly all of them with awkward values and feeds the tests
 * for round trips, partial text and damaged text. The others give small texts and compare the
 * result or the error word for word. Reading knows two sources, programs and people, which differ
 * in what they let pass.
 */
#include "engine/files/json.h"

#include <gtest/gtest.h>

#include <cstring>

#include "engine/base/colour.h"
#include "engine/base/curve.h"
#include "engine/base/date.h"
#include "support/fuzz.h"

namespace {
// BLUE counts on from RED and is 6, the number that stands in the expected texts below.
ENUM(Orb, int, GREEN, RED = 5, BLUE)

struct Gift : Described {
  int worth = 1;
  DESCRIBED_CLASS(Gift)
};
DESCRIBE(Gift) { FIELDS(worth); }
struct OrbGift : Gift {
  Orb orb = Orb::GREEN;
  // The pointer is declared for Gift but may hold an OrbGift, so the text needs a tag to tell
  // which kind to make.
  std::unique_ptr<Gift> inside;
  DESCRIBED_CLASS(OrbGift)
};
DESCRIBE(OrbGift) {
  // The base comes first, which puts worth before orb in the text.
  type.Base<Gift>();
  FIELDS(orb, inside);
}

struct Stall {
  int id = 3;
  std::string owner;
  std::vector<int> prices;
  DESCRIBED(Stall)
};
DESCRIBE(Stall) {
  // Text tagged with this name is still read as a Stall.
  type.OldName("MarketBooth");
  FIELDS(id, owner, prices);
}

struct Market {
  bool open = true;
  std::string name = "Forum";
  int8_t rank = 0;
  uint64_t seed = 0;
  float tax = 0.1f;
  double exact = 0;
  Orb orb = Orb::RED;
  DateTime since;
  vec2 place{0};
  Stall first;
  std::vector<Stall> stalls;
  std::array<int, 2> pair{};
  OrderedMap<Orb, int> orbs;
  std::map<int, std::string> names;
  OrderedMap<const Type*, int> kinds;
  std::optional<int> limit;
  std::shared_ptr<Stall> shared;
  std::unique_ptr<Gift> gift;
  std::vector<std::unique_ptr<Gift>> gifts;
  AnyJson extra;
  Curve curve;
  int lastDraw = 0;
  DESCRIBED(Market)
};
DESCRIBE(Market) {
  FIELDS(open, name, rank, seed, tax, exact, orb, since, place, first, stalls, pair, orbs, names, kinds, limit, shared,
         gift, gifts, extra, curve);
  // Kept apart from FIELDS; a text that names it is still read without an error.
  type.Transient("lastDraw", &Market::lastDraw);
}

Market FullMarket() {
  Market m;
  m.open = false;
  // Holds what needs escaping, namely quotes, a backslash, line ends and a control character, and
  // also characters of two and four bytes.
  m.name = "Forum \"Süd\"\n\t\\ \x01 \xF0\x9F\x97\xA1";
  m.rank = -128;
  // This value needs all 64 bits; passing it through a double, which has 53, would change it.
  m.seed = UINT64_MAX;
  m.tax = 1.0f / 3;
  m.exact = 0.1 + 0.2;
  m.orb = Orb::BLUE;
  m.since = DateTime(2026, 12, 22, 23, 54, 43, DateKind::Utc);
  // JSON has no number for infinity, and the sign of a negative zero is easily lost.
  m.place = {-0.0f, INFINITY};
  m.first.prices = {1, 2, 3};
  m.stalls.resize(3);
  m.stalls[1].owner = "Livia";
  m.pair = {4, 5};
  m.orbs[Orb::RED] = 1;
  m.orbs[Orb::GREEN] = 2;
  m.names[-7] = "seven";
  m.kinds[&TypeOf<OrbGift>()] = 9;
  // A limit of 0 must stay different from no limit.
  m.limit = 0;
  m.shared = std::make_shared<Stall>();
  auto nested = std::make_unique<OrbGift>();
  nested->orb = Orb::BLUE;
  nested->inside = std::make_unique<Gift>();
  m.gift = std::move(nested);
  m.gifts.push_back(std::make_unique<Gift>());
  // An empty pointer must keep its place in the list even in styles that leave out null members,
  // or the gifts after it would move up.
  m.gifts.push_back(nullptr);
  m.gifts.push_back(std::make_unique<OrbGift>());
  m.extra = {R"({"score": [1, 2.5, "x"]})"};
  m.curve = Curve::Through({{0, 1}, {3, 4}});
  return m;
}

TEST(JsonTest, EveryStyleReadsBackTheSame) {
  Market m = FullMarket();
  for (JsonStyle style : {JsonStyle{}, JsonStyle{.indented = true, .typeTags = true}, JsonStyle{.enumNames = true},
                          JsonStyle{.nulls = true, .mapsAsLists = true}}) {
    std::string text = ToJson(m, style), error;
    // Each style is read into a new Market, so nothing can be left over from the style before.
    Market read;
    EXPECT_TRUE(FromJson(text, read, &error)) << error << "\n" << text;
    EXPECT_TRUE(SameFields(m, read)) << text << "\n" << ToJson(read, style);
  }
}

TEST(JsonTest, MembersStandInOrderAndNullsAreLeftOut) {
  OrbGift gift;
  gift.orb = Orb::BLUE;
  // The empty pointer is left out, and the enum is written as its number unless names are asked
  // for.
  EXPECT_EQ(ToJson(gift), R"({"worth":1,"orb":6})");
  EXPECT_EQ(ToJson(gift, {.enumNames = true, .nulls = true}), R"({"worth":1,"orb":"BLUE","inside":null})");
  EXPECT_EQ(ToJson(gift, {.indented = true}), "{\n  \"worth\": 1,\n  \"orb\": 6\n}");
  gift.inside = std::make_unique<OrbGift>();
  // A tag appears without being asked for only where the kind differs from the declared one: an
  // OrbGift behind a pointer to Gift.
  EXPECT_EQ(ToJson(gift), R"({"worth":1,"orb":6,"inside":{"$type":"OrbGift","worth":1,"orb":0}})");

  Stall stall;
  stall.prices = {1};
  EXPECT_EQ(ToJson(stall, {.typeTags = true}),
            R"({"$type":"Stall","id":3,"owner":"","prices":{"$type":"list","$values":[1]}})");
  std::map<Orb, float> byOrb{{Orb::RED, 2}};
  // Member names in JSON are text, so enum keys are written by name even without enumNames. As a
  // list of keys the same entry gives the number 5.
  EXPECT_EQ(ToJson(byOrb), R"({"RED":2})");
  EXPECT_EQ(ToJson(byOrb, {.mapsAsLists = true}), R"({"keyData":[5],"valueData":[2]})");
  EXPECT_EQ(ToJson(vec3(1, 2.5f, 3)), R"({"x":1,"y":2.5,"z":3})");
}

TEST(JsonTest, AbsentMembersKeepTheirValueAndUnknownOnesAreIgnored) {
  // Starting from a full market shows which values the text leaves alone.
  Market m = FullMarket();
  std::string error;
  // The text opens with a byte order mark, which is skipped. A rank of 3.0 counts as a whole
  // number, and null empties a text.
  EXPECT_TRUE(
      FromJson("\xEF\xBB\xBF"
               R"( {"future": {"a": [1, {"b": "\u00e9"}], "c": null}, "rank": 3.0, "name": null, "orb": "RED",
      "stalls": [{}], "limit": null, "first": {"id": 8}, "first": {"owner": "Gaius"},
      "gift": {"worth": 7}, "extra": "any", "curve": "0 1; 2 3", "place": [1, 2], "lastDraw": 4} )",
               m, &error))
      << error;
  EXPECT_EQ(m.rank, 3);
  EXPECT_EQ(m.name, "");
  EXPECT_EQ(m.orb, Orb::RED);
  ASSERT_EQ(m.stalls.size(), 1u) << "a given list replaces the old one";
  // An item given as {} is a new Stall with its default id, not one of the old three.
  EXPECT_EQ(m.stalls[0].id, 3);
  EXPECT_FALSE(m.limit);
  // The member "first" comes twice and both parts are applied to the same object, so id and owner
  // are both set and the old prices stay.
  EXPECT_EQ(m.first.id, 8);
  EXPECT_EQ(m.first.owner, "Gaius");
  EXPECT_EQ(m.first.prices.size(), 3u);
  EXPECT_EQ(m.gift->worth, 7);
  EXPECT_EQ(m.gift->GetType().name, "OrbGift") << "without a tag the present kind is filled";
  std::string extra;
  EXPECT_TRUE(m.extra.To(extra));
  EXPECT_EQ(extra, "any");
  // The short form gives the points (0, 1) and (2, 3), so the value halfway between them is 2.
  EXPECT_EQ(m.curve.At(1), 2);
  EXPECT_EQ(m.place, vec2(1, 2));
}

TEST(JsonTest, TagsNameOnlyKindsThatFit) {
  std::unique_ptr<Gift> gift;
  // The tag decides which kind is made, so it has to be found before the members in front of it
  // are filled in. The untagged inner gift becomes a plain Gift, the declared kind.
  EXPECT_TRUE(FromJson(R"({"worth": 4, "inside": {"worth": 2}, "$type": "OrbGift"})", gift)) << "the tag may come late";
  EXPECT_EQ(static_cast<OrbGift&>(*gift).inside->worth, 2);
  Stall stall;
  EXPECT_TRUE(FromJson(R"({"$type": "MarketBooth", "id": 5})", stall)) << "an old name";
  std::string error;
  // Market is a known type but does not derive from Gift; a name that is not known at all gets a
  // different error.
  EXPECT_FALSE(FromJson(R"({"$type": "Market"})", gift, &error));
  EXPECT_EQ(error, "line 1, $type: Market is no Gift");
  EXPECT_FALSE(FromJson(R"({"$type": "Market"})", stall, &error));
  EXPECT_FALSE(FromJson(R"({"$type": "System.Process"})", gift, &error));
  EXPECT_EQ(error, "line 1, $type: System.Process is no known type");
}

TEST(JsonTest, TwoListsMakeAMap) {
  std::map<std::string, int> map;
  EXPECT_TRUE(FromJson(R"({"keyData": ["a", "b", "a"], "valueData": [1, 2, 3, 4]})", map));
  // Keys and values are paired by place: a 1, b 2, a 3. The later a wins, and the fourth value has
  // no key and is dropped.
  EXPECT_EQ(map, (std::map<std::string, int>{{"a", 3}, {"b", 2}}));
  EXPECT_TRUE(FromJson(R"({"keyData":["a","b","c"],"valueData":[1,2]})", map));
  // The key c has no value and is left out.
  EXPECT_EQ(map.size(), 2u);
  EXPECT_TRUE(FromJson(R"({"keyData":[],"valueData":[]})", map));
  EXPECT_TRUE(map.empty());
  std::map<std::string, std::vector<int>> lists;
  // Without "valueData" beside it, "keyData" is just a key like any other.
  EXPECT_TRUE(FromJson(R"({"keyData": [1], "other": [2]})", lists)) << "an ordinary map with such a key";
  EXPECT_EQ(lists.size(), 2u);
}

TEST(JsonTest, FaultsNameTheirPlace) {
  struct Case {
    const char* text;
    const char* error;
  };
  for (auto [text, expected] : std::initializer_list<Case>{
           {"", "line 1: expected {"},
           {"{\n\"stalls\": [{}, {\n\"id\": \"x\"}]}", "line 3, stalls[1].id: expected a number"},
           {R"({"rank": 128})", "line 1, rank: the number is out of range"},
           {R"({"rank": 1.5})", "line 1, rank: expected a whole number"},
           {R"({"seed": -1})", "line 1, seed: the number is out of range"},
           {R"({"seed": 18446744073709551616})", "line 1, seed: the number is out of range"},
           {R"({"tax": 1e99})", "line 1, tax: the number is out of range"},
           {R"({"orb": "YELLOW"})", "line 1, orb: \"YELLOW\" is no Orb"},
           {R"({"orbs": {"YELLOW": 1}})", "line 1, orbs.YELLOW: the name is no Orb"},
           {R"({"since": "yesterday"})", "line 1, since: \"yesterday\" is no date"},
           {R"({"pair": [1, 2, 3]})", "line 1, pair[2]: the list has too many items"},
           {R"({"open": 1})", "line 1, open: expected true or false"},
           {R"({"name": "a)", "line 1, name: a text does not end"},
           {"{\"name\": \"a\nb\"}", "line 1, name: a control character stands in a text"},
           {R"({"name": "\x"})", "line 1, name: unknown escape in a text"},
           {R"({"open": true} x)", "line 1: something stands after the end"},
           {R"({"open": true "name": ""})", "line 1: expected }"},
           {R"({"extra": [1,]})", "line 1, extra[1]: expected a number"},
       }) {
    Market m;
    std::string error;
    EXPECT_FALSE(FromJson(text, m, &error)) << text;
    EXPECT_EQ(error, expected) << text;
  }
}

TEST(JsonTest, HostileTextStaysSmall) {
  std::string error;
  Market m;
  // The brackets stand under a member that Market does not have, so skipping unknown values must
  // count the levels too.
  std::string deep = R"({"x": )" + std::string(1000000, '[');
  EXPECT_FALSE(FromJson(deep, m, &error));
  EXPECT_NE(error.find("too many levels"), std::string::npos) << error;

  std::string many = "[";
  for (int i = 0; i < 30000; ++i) many += "[],";
  // Each "[]," takes 3 bytes of text but 4096 * 8 = 32768 bytes in memory. About 90 kB of text
  // would thus ask for some 983 MB.
  std::vector<std::array<double, 4096>> lists;
  EXPECT_FALSE(FromJson(many + "[]]", lists, &error));
  EXPECT_NE(error.find("too much memory"), std::string::npos) << error;

  EXPECT_TRUE(FromJson("{\"name\": \"a\xFF\xC0\x80z\\ud800\\ud83d\\udde1\"}", m));
  EXPECT_EQ(m.name, "a\xEF\xBF\xBD\xEF\xBF\xBDz\xEF\xBF\xBD\xF0\x9F\x97\xA1") << "broken characters are replaced";
}

TEST(JsonTest, PeopleMayWriteShortFormsAndAreToldOfSlips) {
  // Returns the error text, which is empty if all went well.
  auto read = [](std::string_view text, Market& m) {
    std::string error;
    FromJson(text, TypeOf<Market>(), &m, &error, JsonSource::People);
    return error;
  };
  Market m;
  // For people a member named "//" is a note, lists and maps may be written as one text with
  // semicolons, a number may stand in quotes, and "type" serves as the tag.
  EXPECT_EQ(read(R"({"//": "a note", "pair": "3; 4", "orbs": "RED 2; GREEN 3", "place": "1 2", "rank": "7",
      "gift": {"type": "OrbGift", "orb": "RED"}})",
                 m),
            "");
  EXPECT_EQ(m.pair[1], 4);
  EXPECT_EQ(m.orbs[Orb::GREEN], 3);
  EXPECT_EQ(m.place.y, 2);
  EXPECT_EQ(m.gift->GetType().name, "OrbGift");
  // A misspelt member is an error here, while text from a program may hold unknown ones.
  EXPECT_EQ(read(R"({"first": {"prise": 1}})", m), "line 1, first.prise: Stall has no member of that name");
}

TEST(JsonTest, EveryFloatReadsBackExactly) {
  std::vector<float> floats{0.0f, -0.0f, 1e-45f, 3.4028235e38f, INFINITY, -INFINITY, 16777216.0f};
  uint32_t bits = 1;
  for (int i = 0; i < 20000; ++i) {
    // Steps through widely scattered bit patterns, wrapping at 32 bits, so that very small, very
    // large and negative numbers all occur.
    bits = bits * 1664525 + 1013904223;
    float f;
    std::memcpy(&f, &bits, 4);
    // Text keeps only that a value is NaN, not its exact bits, so NaN would fail the comparison of
    // bytes below.
    if (!std::isnan(f)) floats.push_back(f);
  }
  std::vector<float> read;
  EXPECT_TRUE(FromJson(ToJson(floats), read));
  ASSERT_EQ(read.size(), floats.size());
  // Bytes are compared because == would take -0.0 for 0.0.
  EXPECT_EQ(std::memcmp(read.data(), floats.data(), floats.size() * 4), 0);
  EXPECT_TRUE(FromJson("[\"NaN\"]", read));
  EXPECT_TRUE(std::isnan(read[0]));
}

TEST(JsonTest, SurvivesDamagedTextAndWritesWhatItRead) {
  Market m = FullMarket();
  Fuzz({ToJson(m), ToJson(m, {.indented = true, .typeTags = true}), ToJson(m, {.nulls = true, .mapsAsLists = true})},
       [](const std::string& text) {
         for (JsonSource source : {JsonSource::Program, JsonSource::People}) {
           Market read, again;
           std::string error;
           if (FromJson(text, TypeOf<Market>(), &read, &error, source)) {
             std::string written = ToJson(read);
             EXPECT_TRUE(FromJson(written, again, &error)) << error << "\n" << written;
             // What was accepted must be stable: written, read and written again, it gives the
             // same text. Damaged input itself cannot serve for the comparison, as it may be
             // written differently.
             EXPECT_EQ(ToJson(again), written);
           } else {
             EXPECT_FALSE(error.empty());
           }
         }
       });
}
}  // namespace

/*
 * Exercises the type descriptions that DESCRIBE and FIELDS build, and the generic work done
 * through them: copying, comparing, turning values into text and back, and finding classes by
 * name. Everything holds one field of each kind to be covered, and FillAll moves each of them away
 * from its default. The tests then walk the described fields instead of naming members, so a new
 * kind of field has to be added to the struct, to its FIELDS and to FillAll.
 */
#include "engine/base/type.h"

#include <gtest/gtest.h>

#include <thread>

#include "engine/base/colour.h"
#include "engine/base/curve.h"
#include "engine/base/date.h"
#include "engine/world/component.h"

namespace {
// STEEL follows IRON = 4 and so is 5, LIKE_BRONZE shares the value 1 with BRONZE, and MIXED is 4 |
// 8 = 12.
ENUM(Metal, uint8_t, NONE, BRONZE, IRON = 1 << 2, STEEL, LIKE_BRONZE = BRONZE, MIXED = IRON | 8)

struct Prize : Described {
  int worth = 0;
  DESCRIBED_CLASS(Prize)
};
DESCRIBE(Prize) { FIELDS(worth); }
struct Crown : Prize {
  std::string gem;
  DESCRIBED_CLASS(Crown)
};
DESCRIBE(Crown) {
  type.Base<Prize>();
  FIELDS(gem);
}

struct Coin {
  Metal metal = Metal::BRONZE;
  int count = 1;
  DESCRIBED(Coin)
};
DESCRIBE(Coin) { FIELDS(metal, count); }

// A named class derived from a map, which has to be handled as the map it is.
struct PurseByOwner : OrderedMap<std::string, Coin> {
  static constexpr const char* TypeName = "PurseByOwner";
};

struct Bystander : Component {
  DESCRIBED_CLASS(Bystander)
};
DESCRIBE(Bystander) { type.Base<Component>(); }

// One field of every kind, and the combinations that can be copied wrongly.
struct Everything {
  bool flag = false;
  int8_t small = 0;
  uint64_t large = 0;
  double exact = 0;
  std::string text;
  Metal metal = Metal::NONE;
  vec3 place{0};
  Coin coin;
  std::array<int, 3> three{};
  std::vector<Coin> coins;
  // Owned objects of a base class two lists deep: a copy has to make new objects of their real
  // class.
  std::vector<std::vector<std::unique_ptr<Prize>>> prizes;
  std::map<Metal, float> shares;
  PurseByOwner purses;
  OrderedMap<const Type*, int> byClass;
  std::optional<Coin> spare;
  std::shared_ptr<Coin> shared;
  std::unique_ptr<Prize> prize;
  DateTime date;
  Colour colour;
  Curve curve;
  Component* link = nullptr;
  DESCRIBED(Everything)
};
DESCRIBE(Everything) {
  FIELDS(flag, small, large, exact, text, metal, place, coin, three, coins, prizes, shares, purses, byClass, spare,
         shared, prize, date, colour, curve, link);
}

// Returns a Crown as a Prize, so a copy that went by the declared type would lose the gem.
std::unique_ptr<Prize> MakeCrown(std::string gem) {
  auto crown = std::make_unique<Crown>();
  crown->worth = 50;
  crown->gem = std::move(gem);
  return crown;
}

// Each field must end up different from its default, otherwise the first loop of
// EveryKindIsCopiedAndCompared fails for it.
void FillAll(Everything& e, Component& linked) {
  e.flag = true;
  e.small = -8;
  e.large = UINT64_MAX;
  e.exact = 0.1;
  e.text = "laurel";
  e.metal = Metal::STEEL;
  e.place = {1, 2, 3};
  e.coin.count = 4;
  e.three = {7, 8, 9};
  e.coins.resize(2);
  e.prizes.resize(2);
  e.prizes[1].push_back(MakeCrown("opal"));
  // An empty pointer inside a list has to survive copying and comparing too.
  e.prizes[1].push_back(nullptr);
  e.shares[Metal::IRON] = 0.5f;
  e.purses["Brutus"].count = 3;
  e.byClass[&TypeOf<Crown>()] = 2;
  e.spare.emplace().count = 6;
  e.shared = std::make_shared<Coin>();
  e.prize = MakeCrown("ruby");
  e.date = DateTime(2026, 1, 2);
  e.colour = Colour::Hex(0x102030);
  e.curve = Curve::Through({{0, 1}, {1, 2}});
  e.link = &linked;
}

TEST(TypeTest, EveryKindIsCopiedAndCompared) {
  Bystander linked;
  Everything original, copy;
  FillAll(original, linked);
  const Type& type = TypeOf<Everything>();
  // Without this check a field that FillAll forgets would pass the comparison below even if it
  // were never copied.
  for (const Field& f : type.fields)
    EXPECT_FALSE(EqualFields(f.type(), f.In(&original), f.In(&copy))) << f.name << " differs before it is copied";
  CopyFields(type, &copy, &original);
  for (const Field& f : type.fields) EXPECT_TRUE(EqualFields(f.type(), f.In(&original), f.In(&copy))) << f.name;

  EXPECT_NE(copy.prize, original.prize) << "what is owned is copied as well";
  EXPECT_NE(copy.shared, original.shared);
  // A plain pointer is a link and not owned, so both sides lead to the same component.
  EXPECT_EQ(copy.link, original.link);
  // The cast holds only because the copy is a Crown again. Changing its gem must leave the
  // original's "opal" alone, which makes the two differ.
  static_cast<Crown&>(*copy.prizes[1][0]).gem = "glass";
  EXPECT_FALSE(SameFields(copy, original));
  CopyFields(type, &copy, &original);
  EXPECT_EQ(copy.prizes[1].size(), 2u) << "copying replaces what was there";
  // Copying onto itself must not empty the lists before they are read.
  CopyFields(type, &copy, &copy);
  EXPECT_TRUE(SameFields(copy, original));
  // The temporary lives until the end of this statement, long enough to be copied from.
  CopyFields(type, &original, std::make_unique<Everything>().get());
  EXPECT_TRUE(SameFields(original, Everything())) << "emptiness is copied too";
}

TEST(TypeTest, EnumerationsKnowTheirNamesAndValues) {
  // A value without a name is written as its number, as 77 is here.
  for (auto [value, name] : std::initializer_list<std::pair<Metal, const char*>>{{Metal::NONE, "NONE"},
                                                                                 {Metal::IRON, "IRON"},
                                                                                 {Metal::STEEL, "STEEL"},
                                                                                 {Metal::MIXED, "MIXED"},
                                                                                 {Metal(77), "77"}})
    EXPECT_EQ(EnumName(value), name);
  // Two names may stand for one value when read.
  EXPECT_EQ(EnumValue<Metal>("LIKE_BRONZE"), Metal::BRONZE);
  EXPECT_FALSE(EnumValue<Metal>("iron"));
}

TEST(TypeTest, KindsAreFoundByTheirName) {
  EXPECT_EQ(Type::Find("Crown"), &TypeOf<Crown>());
  EXPECT_EQ(Type::Find("Laurel"), nullptr);
  // The list includes the class asked for, not just those derived from it.
  EXPECT_EQ(Type::KindsOf(TypeOf<Prize>()), (std::vector<const Type*>{&TypeOf<Crown>(), &TypeOf<Prize>()}));
}

TEST(TypeTest, ValuesReadBackFromTheirText) {
  Bystander linked;
  Everything original, copy;
  FillAll(original, linked);
  // The fields of copy still have their defaults here, so equality afterwards can only come from
  // the text.
  for (const char* name :
       {"flag", "small", "large", "exact", "text", "metal", "place", "three", "shares", "byClass", "date", "colour"}) {
    const Field& f = *TypeOf<Everything>().FindField(name);
    std::string text = ValueToText(f.type(), f.In(&original));
    EXPECT_TRUE(ValueFromText(f.type(), f.In(&copy), text)) << name << ": " << text;
    EXPECT_TRUE(EqualFields(f.type(), f.In(&original), f.In(&copy))) << name << ": " << text;
  }
  std::map<std::string, int> costs;
  // The last word of each entry is its value and all before it the key, so keys may contain
  // spaces: "Wood Reward 160" gives "Wood Reward" and 160.
  EXPECT_TRUE(ValueFromText(costs, "Wood Reward 160; Gold Reward 20"));
  EXPECT_EQ(costs, (std::map<std::string, int>{{"Wood Reward", 160}, {"Gold Reward", 20}}));
  Curve curve;
  // The text lists pairs of time and value; 5 lies midway between 1 at 0 and 3 at 10, which makes
  // 2.
  EXPECT_TRUE(ValueFromText(curve, "0 1; 10 3"));
  EXPECT_EQ(curve.At(5), 2);
}

TEST(TypeTest, TextThatDoesNotFitIsRefused) {
  auto refuses = [](auto value, const char* text) { EXPECT_FALSE(ValueFromText(value, text)) << text; };
  // An int8_t reaches from -128 to 127, so 128 and -129 are each one step too far. Numbers must
  // also use up the whole text, which rules out "12x" and "1 2".
  for (const char* text : {"", "x", "12x", "1.5", "128", "-129", "1 2", "0x10", "99999999999999999999"})
    refuses(int8_t(), text);
  refuses(uint64_t(), "-1");
  refuses(0.0f, "1,5");
  refuses(0.0f, "1e99");
  refuses(false, "maybe");
  refuses(Metal(), "GOLD");
  // Metal is stored in a uint8_t, where a careless 256 would wrap round to 0 and pass as NONE.
  refuses(Metal(), "256");
  refuses(vec3(), "1 2");
  refuses(vec3(), "1 2 3 4");
  refuses(std::array<int, 2>(), "1; 2; 3");
  refuses(std::map<std::string, int>(), "GOLD");
  // A record has no such short text, even if the words would fit its fields in order.
  refuses(Coin(), "BRONZE 3");
}

TEST(TypeTest, SeveralThreadsMayAskForATypeFirst) {
  // Local to this test, so that nothing can have asked for its type before the threads do.
  struct Fresh {
    // The field refers to the type being described, which is therefore asked for again while it is
    // still unfinished.
    std::vector<Fresh> inner;
    int number = 0;
    static const Type& StaticType() { return type_detail::BuildRecord<Fresh>("Fresh"); }
    static void Describe(TypeBuilder<Fresh>& type) {
      // Keeps the first description open long enough for the other threads to arrive in the middle
      // of it.
      std::this_thread::sleep_for(std::chrono::milliseconds(5));
      FIELDS(inner, number);
    }
  };
  std::atomic<int> complete = 0;
  std::vector<std::jthread> threads;
  // A thread that was handed a half-built type would count fewer than two fields and add nothing.
  for (int i = 0; i < 4; ++i) threads.emplace_back([&] { complete += Fresh::StaticType().fields.size() == 2; });
  // Destroying the threads joins them, so the count is final when it is read.
  threads.clear();
  EXPECT_EQ(complete, 4);
}
}  // namespace

/*
 * Writes a fighter as a byte of flags followed by fields whose presence and width depend on them,
 * and reads him back. SerializeGladiator and DeserializeGladiator walk the record in the same
 * order and leave name, skin, unlocks, skills and worn items to paired helpers; the list functions
 * put a count before the records. Nothing marks where a record ends, so a change on one side alone
 * shifts all that follows. An unknown unlock or slot is logged, while an unknown class throws.
 */
#include "data/serialization/ByteCodes.h"
#include "data/serialization/CompactSave.h"
#include "engine/base/log.h"
#include "engine/base/random.h"

// The gladiators, the recruits and whoever is being hired.

namespace {
// The first byte of a record. EXPERIENCE, TRAINED, HERO and SEED announce extra fields, the SMALL
// ones say that a number takes one byte and not four, and HEALED says that the health is left out
// because it is full.
enum Flags {
  EXPERIENCE = 128,
  SMALL_EXPERIENCE = 64,
  SMALL_POWER = 32,
  HEALED = 16,
  AI = 8,
  TRAINED = 4,
  HERO = 2,
  SEED = 1
};
// One value in two places: as the first byte of a name it announces a full text, as the second it
// says that the name has no blank.
constexpr int WHOLE_NAME = 255, ONE_WORD = 255;

// 3 and 5 give 53. Once in a byte, each half has only four bits, so values above 15 do not come
// back whole.
int Nibbles(int high, int low) { return high * 16 + (low & 15); }

// The choice has to agree with the SMALL flags, because the reader goes by those: a negative power
// takes four bytes.
void SmallOrInt(ByteWriter& out, int value) { value >= 0 && value < 256 ? out.Byte(value) : out.Int(value); }

void SerializeGladiatorName(ByteWriter& out, const std::string& name) {
  size_t blank = name.find(' ');
  uint8_t first = ByteCodes::GetByteCodeForName(name.substr(0, blank));
  uint8_t second =
      blank == std::string::npos ? ONE_WORD : ByteCodes::GetByteCodeForName(std::string_view(name).substr(blank + 1));
  // Both halves need a code, otherwise the name goes out whole. A second half without a code would
  // look just like ONE_WORD and be lost on reading.
  if (first == 255 || (blank != std::string::npos && second == 255)) {
    out.Byte(WHOLE_NAME);
    return out.Text(name);
  }
  out.Byte(first);
  out.Byte(second);
}

std::string DeserializeGladiatorName(ByteReader& in) {
  uint8_t first = in.Byte();
  if (first == WHOLE_NAME) return in.Text();
  uint8_t second = in.Byte();
  std::string name = ByteCodes::GetNameForByteCode(first);
  return second == ONE_WORD ? name : name + " " + ByteCodes::GetNameForByteCode(second);
}

// The colours in the order of the stream.
constexpr vec4 SavableSkinConfig::*SKIN_COLOURS[]{
    &SavableSkinConfig::colorMask1,   &SavableSkinConfig::colorMask2,   &SavableSkinConfig::colorMask3,
    &SavableSkinConfig::colorMask4,   &SavableSkinConfig::colorMask5,   &SavableSkinConfig::colorDetail,
    &SavableSkinConfig::colorBandage, &SavableSkinConfig::hairColor1,   &SavableSkinConfig::hairColor2,
    &SavableSkinConfig::beardColor1,  &SavableSkinConfig::beardColor2,  &SavableSkinConfig::helmetColor1,
    &SavableSkinConfig::helmetColor2, &SavableSkinConfig::helmetColor3, &SavableSkinConfig::helmetColor4};

void SerializeHairOrBeard(ByteWriter& out, const std::string& name) {
  bool isNamed = name.starts_with("items/");  // all others have numbers
  uint8_t folder = isNamed ? 255 : ByteCodes::GetPathCodeForHairOrBeard(name);
  uint8_t number = isNamed ? 255 : ByteCodes::GetByteCodeForHairOrBeard(name);
  if (folder == 255 || number == 255) {
    out.Byte(255);
    return out.Text(name);
  }
  // A single byte without a folder; the reader turns it into an empty name and looks for nothing
  // more.
  if (number == 0) return out.Byte(0);
  out.Byte(folder);
  out.Byte(number);
}

std::string DeserializeHairOrBeard(ByteReader& in, bool isBeard) {
  uint8_t code = in.Byte();
  if (code == 0) return "";
  if (code == 255) return in.Text();
  uint8_t number = in.Byte();
  std::string folder = ByteCodes::GetPathForHairOrBeard(code);
  if (folder.empty()) return "";
  // 254 stands for a name instead of a number, and so does 253, but only for beards. Other numbers
  // are appended: 12 gives "/Beard12" or "/Hair12" after the folder.
  if (number == 254) return folder + "/Eyebrows";
  if (number == 253 && isBeard) return folder + "/Eyesbrows2";
  return folder + (isBeard ? "/Beard" : "/Hair") + std::to_string(number);
}

constexpr float MOST_HUE = 60, MOST_SATURATION = 5, MOST_LIGHT = 5;
// Scales to -127 to 127 and cuts off what lies beyond the limit: a hue of 30 is stored as 63 and
// read as about 29.8.
int8_t Share(float value, float most) { return int8_t(std::clamp(value / most, -1.0f, 1.0f) * 127); }

// The stream has no opacity: black stands for a colour that is not set, and what is nearly black is a shade lighter.
constexpr float SHADE = 1.5f / 254;
void SerializeSkinColour(ByteWriter& out, vec4 colour) {
  if (colour.a <= 0) return out.Colour(vec4{});
  // One and a half steps are truncated to 1 by ByteWriter::Colour, with room for rounding; a
  // single step might fall to 0 and be read as not set.
  out.Colour(std::max({colour.r, colour.g, colour.b}) < SHADE ? vec4(SHADE, SHADE, SHADE, 1) : colour);
}
vec4 DeserializeSkinColour(ByteReader& in) {
  vec4 colour = in.Colour();
  // Exact comparison is enough, because the writer keeps at least one part of a set colour above
  // zero.
  return vec3(colour) == vec3(0) ? vec4{} : colour;
}

void SerializeSkin(ByteWriter& out, const SavableSkinConfig& skin) {
  for (auto colour : SKIN_COLOURS) SerializeSkinColour(out, skin.*colour);
  out.Byte(skin.detailIndex);
  // Covers the range from 1 to 1.4 in 255 steps: 1.2 is stored as 127 and read as about 1.199.
  out.Byte(int(std::clamp((skin.smoothnessModifier - 1) / 0.4f, 0.0f, 1.0f) * 255));
  out.Coded(skin.tattooName, &ByteCodes::GetByteCodeForTattoo);
  SerializeHairOrBeard(out, skin.beardName);
  SerializeHairOrBeard(out, skin.hairName);
  out.Byte(Share(skin.skinHSLConfig.skinHue, MOST_HUE));
  out.Byte(Share(skin.skinHSLConfig.skinSaturation, MOST_SATURATION));
  out.Byte(Share(skin.skinHSLConfig.skinLight, MOST_LIGHT));
}

// None for whoever has never been seen: his look is drawn when he is, from the seed that he keeps.
std::optional<SavableSkinConfig> DeserializeSkin(ByteReader& in) {
  SavableSkinConfig skin;
  for (auto colour : SKIN_COLOURS) skin.*colour = DeserializeSkinColour(in);
  skin.detailIndex = in.Byte();
  skin.smoothnessModifier = in.Byte() / 255.0f * 0.4f + 1;
  skin.tattooName = in.Coded(&ByteCodes::GetTattooForByteCode);
  skin.beardName = DeserializeHairOrBeard(in, true);
  skin.hairName = DeserializeHairOrBeard(in, false);
  skin.skinHSLConfig.skinHue = in.SByte() / 127.0f * MOST_HUE;
  skin.skinHSLConfig.skinSaturation = in.SByte() / 127.0f * MOST_SATURATION;
  skin.skinHSLConfig.skinLight = in.SByte() / 127.0f * MOST_LIGHT;
  // Detail, smoothness and the hue values do not count here: without a set colour, hair, beard or
  // tattoo there is no skin.
  bool isMade = std::ranges::any_of(SKIN_COLOURS, [&](auto colour) { return (skin.*colour).a > 0; }) ||
                !(skin.hairName + skin.beardName + skin.tattooName).empty();
  return isMade ? std::optional(skin) : std::nullopt;
}

void SerializeUnlocks(ByteWriter& out, const FighterData& fighter) {
  // Sorted by type, so that equal unlocks give equal bytes whatever the order of the fighter's own
  // container.
  std::map<UnlockTypes, int> ascending(fighter.unlocks.begin(), fighter.unlocks.end());
  out.Count(ascending.size());
  for (auto [type, level] : ascending) {
    out.Byte(int(type));
    out.Byte(level);
  }
}

void DeserializeUnlocks(ByteReader& in, FighterData& fighter) {
  for (int left = in.Byte(); left > 0; --left) {
    int type = in.Byte(), level = in.Byte();
    // The level has been read by now, so passing over an unknown type keeps the stream in step.
    if (type < int(TypeOf<UnlockTypes>().names.size()))
      fighter.unlocks[UnlockTypes(type)] = level;
    else
      Log::Error("Unlock type index: {0} not understood!", type);
  }
}

void SerializeSkills(ByteWriter& out, const FighterData::Skills& skills) {
  size_t left = out.Count(skills.size());
  for (auto& [skill, level] : skills) {
    if (left-- == 0) return;
    out.Coded(skill, &ByteCodes::GetByteCodeForSkill);
    out.Byte(level);
  }
}

void DeserializeSkills(ByteReader& in, FighterData::Skills& skills) {
  for (int left = in.Byte(); left > 0; --left) {
    std::string skill = in.Coded(&ByteCodes::GetSkillForByteCode);
    int level = in.Byte();
    // A code without a text is dropped, and of two entries for one skill the first counts.
    if (!skill.empty() && !skills.contains(skill)) skills[skill] = level;
  }
}

void SerializeWornItems(ByteWriter& out, const FighterData& fighter) {
  // GetAllItems has to count the same filled slots that the loop walks, as the reader expects
  // exactly this many items.
  size_t left = out.Count(fighter.GetAllItems().size());
  for (auto& slot : fighter.inventory.standardInventory) {
    if (!slot->itemData) continue;
    if (left-- == 0) return;
    out.Byte(int(slot->type));
    CompactSave::SerializeEquipmentItem(out, *slot->itemData);
  }
}

void DeserializeWornItems(ByteReader& in, FighterData& fighter) {
  for (int left = in.Byte(); left > 0; --left) {
    int slot = in.Byte();
    auto item = CompactSave::DeserializeEquipmentItem(in);
    // The number is tested first, so that only a known slot is cast and tried. The item has been
    // read already, so a failure here does not disturb the next one.
    if (slot < int(TypeOf<SlotType>().names.size()) && fighter.AddItem(item, SlotType(slot))) continue;
    Log::Error("Failed to equip item! Adding it to a hidden generic slot so we can recover it later");
    fighter.inventory.standardInventory.push_back(
        std::make_shared<ItemSlot<EquipableItemData>>(SlotType::Generic, item));
  }
}
}  // namespace

void CompactSave::SerializeGladiator(ByteWriter& out, const FighterData& f) {
  // Told by packages and ascension, not by the class. The flag HERO changes the meaning of a later
  // byte, while FighterTypes::HERO decides whether a skin is written.
  bool isHero = f.heroNumberOfPackagesPayed >= 1 || f.heroAscensionLevel > 0;
  int xp = f.totalExperience;
  out.Byte((xp > 0 ? EXPERIENCE : 0) | (xp < 256 ? SMALL_EXPERIENCE : 0) |
           (f.power >= 0 && f.power < 256 ? SMALL_POWER : 0) | (f.normalizedHealth >= 1 ? HEALED : 0) |
           (f.isAI ? AI : 0) | (f.training > 0 ? TRAINED : 0) | (isHero ? HERO : 0) |
           (f.skillGenerationSeed != 0 ? SEED : 0));
  SerializeGladiatorName(out, f.name);
  if (xp > 0) SmallOrInt(out, xp);
  SmallOrInt(out, f.power);
  // The reader takes only the rarity from this byte; metaLvl has just four bits here and follows
  // below in a byte of its own.
  out.Byte(Nibbles(f.lvlData.metaLvl, int(f.rarity)));
  for (const std::string* prefab : {&f.visualPrefab, &f.combatPrefab, &f.cityPrefab})
    out.Coded(*prefab, &ByteCodes::GetByteCodeForGladiatorPrefab);
  if (f.normalizedHealth < 1) out.Float(f.normalizedHealth);
  out.Byte(Nibbles(int(f.type), f.initialRank));
  out.Byte(Nibbles(f.lvlData.lvl, f.lvlData.rank));
  out.Byte(f.lvlData.metaLvl);
  SerializeWornItems(out, f);
  // Whoever has no skin gets a default one in the stream, since the class alone tells the reader
  // whether to expect it.
  if (f.type != FighterTypes::HERO) SerializeSkin(out, f.savableSkinConfig.value_or(SavableSkinConfig()));
  SerializeUnlocks(out, f);
  SerializeSkills(out, f.passiveSkills);
  SerializeSkills(out, f.activeSkills);
  // This and the conditions below repeat those of TRAINED, HERO and SEED in the first byte; they
  // have to change together.
  if (f.training > 0) {
    out.Byte(f.training);
    out.Date(f.trainingLostDate);
  }
  // One byte with two uses: a hero's revealed skills are not stored, and for the others the number
  // of packages is not.
  out.Byte(isHero ? f.heroNumberOfPackagesPayed : f.skillRevealIndex);
  if (isHero) out.Byte(f.heroAscensionLevel);
  if (f.skillGenerationSeed != 0) out.UShort(f.skillGenerationSeed);
}

std::shared_ptr<FighterData> CompactSave::DeserializeGladiator(ByteReader& in) {
  int flags = in.Byte();
  auto fighter = std::make_shared<FighterData>();
  FighterData& f = *fighter;
  f.name = DeserializeGladiatorName(in);
  f.InitializeInventory();
  // SMALL_EXPERIENCE is set for 0 as well, but without EXPERIENCE there is no byte to read.
  if (flags & EXPERIENCE) f.totalExperience = flags & SMALL_EXPERIENCE ? in.Byte() : in.Int();
  f.power = flags & SMALL_POWER ? in.Byte() : in.Int();
  // The high half is ignored, and a number past Rarity::NONE is lowered to it.
  f.rarity = Rarity(std::min(in.Byte() & 15, int(Rarity::NONE)));
  for (std::string* prefab : {&f.visualPrefab, &f.combatPrefab, &f.cityPrefab})
    *prefab = in.Coded(&ByteCodes::GetGladiatorPrefab);
  f.normalizedHealth = flags & HEALED ? 1 : std::clamp(in.Float(), 0.0f, 1.0f);
  int type = in.Byte(), level = in.Byte();
  // Refused instead of replaced, because the class decides whether a skin follows and a wrong
  // guess would misread the rest.
  if (type / 16 > int(FighterTypes::HERO)) throw std::runtime_error("a gladiator has no known class");
  f.type = FighterTypes(type / 16);
  f.initialRank = type & 15;
  f.lvlData.lvl = level / 16;
  f.lvlData.rank = level & 15;
  f.lvlData.metaLvl = in.Byte();
  f.isAI = flags & AI;
  DeserializeWornItems(in, f);
  if (f.type != FighterTypes::HERO) f.savableSkinConfig = DeserializeSkin(in);
  DeserializeUnlocks(in, f);
  DeserializeSkills(in, f.passiveSkills);
  DeserializeSkills(in, f.activeSkills);
  if (flags & TRAINED) {
    f.training = in.Byte();
    f.trainingLostDate = in.Date();
  }
  (flags & HERO ? f.heroNumberOfPackagesPayed : f.skillRevealIndex) = in.Byte();
  if (flags & HERO) f.heroAscensionLevel = in.Byte();
  f.someSkillHasBeenRevealed = f.skillRevealIndex > 0;  // the first that is for sale has the number 1
  // Whoever was stored without a seed draws a new one, from 1 upwards because 0 means that there
  // is none.
  f.skillGenerationSeed = flags & SEED ? in.UShort() : Random::General().Range(1, 9999);
  return fighter;
}

namespace {
void SerializeGladiatorList(ByteWriter& out, const RosterRecords::Fighters& fighters) {
  size_t count = out.Count(fighters.size());
  for (size_t i = 0; i < count; ++i) CompactSave::SerializeGladiator(out, *fighters[i]);
}

RosterRecords::Fighters DeserializeGladiatorList(ByteReader& in) {
  // Makes as many empty places as the count says; the loop fills them in the order of the stream.
  RosterRecords::Fighters fighters(in.Byte());
  for (auto& fighter : fighters) fighter = CompactSave::DeserializeGladiator(in);
  return fighters;
}
constexpr int NOBODY = 255, SOMEBODY = 1;
}  // namespace

void CompactSave::SerializeGladiators(ByteWriter& out, const GameData& game) {
  SerializeGladiatorList(out, game.fighters);
  SerializeGladiatorList(out, game.fightersToHire);
  out.Byte(game.pendingFighterToHire ? SOMEBODY : NOBODY);
  if (game.pendingFighterToHire) SerializeGladiator(out, *game.pendingFighterToHire);
}

void CompactSave::DeserializeGladiators(ByteReader& in, GameData& game) {
  game.fighters = DeserializeGladiatorList(in);
  game.fightersToHire = DeserializeGladiatorList(in);
  // A byte other than SOMEBODY means nobody, and no record is read after it.
  game.pendingFighterToHire = in.Byte() == SOMEBODY ? DeserializeGladiator(in) : nullptr;
}

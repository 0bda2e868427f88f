/*
 * Invents colours that go together and writes looks out as text. CreateRandomSkinConfig derives
 * the clothes from one base colour by turning its hue, and the hair from another. The swap methods
 * then turn the stored colours into pieces like " cloth:#7a3b2e", which are simply joined. Build
 * and face come from a number instead of the shared generator, so they stay the same while the
 * lists do.
 */
#include "rules/gladiators/models/SkinManager.h"

#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/render/palette.h"

DESCRIBE(SkinManager) {
  type.Base<DataAsset>();
  FIELDS(skinTones, baseColorsForRandom, baseColorForRandomHair, colorPalleteTatoo, mask2AngleOffset, mask3AngleOffset,
         mask4AngleOffset, builds, noses, jaws, signs);
}
DESCRIBE(SkinConfigScriptableObject) {
  type.Base<DataAsset>();
  FIELDS(skinConfig);
}
DESCRIBE(SkinConfigsPackSO::Skins) { FIELDS(visualPrefabId, availableSkins); }
DESCRIBE(SkinConfigsPackSO) {
  type.Base<DataAsset>();
  FIELDS(skinsForVisualFighters);
}

namespace {
constexpr float HUE_SPREAD = 0.1f;  // of an offset
Random& Chance() { return Random::General(); }

Colour Turned(Colour colour, float hue, float saturation, float value) {
  vec3 hsv = colour.ToHsv();
  // Hue is a circle and wraps: 0.9 + 0.3 gives 0.2. Saturation and value stop at their ends
  // instead.
  return Colour::FromHsv(hsv.x + hue - std::floor(hsv.x + hue), std::clamp(hsv.y + saturation, 0.0f, 1.0f),
                         std::clamp(hsv.z + value, 0.0f, 1.0f));
}
Colour WithValue(Colour colour, float value) {
  vec3 hsv = colour.ToHsv();
  return Colour::FromHsv(hsv.x, hsv.y, value);
}
Colour AnyGrey() { return Colour::FromHsv(0, 0, Chance().Range(0.1f, 0.8f)); }

std::string Swap(const char* name, vec4 colour) {
  // Alpha 0 marks a colour that isn't set; it yields no text, and the model keeps its own.
  if (colour.a == 0) return "";
  auto byte = [](float share) { return int(std::clamp(share, 0.0f, 1.0f) * 255 + 0.5f); };
  char text[40];
  // The leading space lets pieces be joined without a separator. A colour of (1, 0.5, 0) becomes
  // "#ff8000". The buffer has room for names of up to 30 characters.
  std::snprintf(text, sizeof text, " %s:#%02x%02x%02x", name, byte(colour.r), byte(colour.g), byte(colour.b));
  return text;
}
Colour Plain(vec3 rgb) { return {rgb.r, rgb.g, rgb.b}; }
// Single locks take their colour over that of the hair.
std::string HairSwaps(vec4 hair, vec4 locks) {
  // Locks are mixed half and half with the hair only when both are set; one alone is used as it
  // is.
  if (hair.a > 0 && locks.a > 0) locks = glm::mix(hair, locks, 0.5f);
  return Swap("hair", hair) + Swap("locks", locks);
}
}  // namespace

// Hue is added in degrees, the other two are factors on the palette's skin. A negative saturation
// turns the hue half a circle and then counts by its size: -0.5 gives the opposite hue at half the
// strength.
Colour SkinManager::SkinColour(const SkinHSLConfig& tone) {
  vec3 hsv = Plain(Palette::Get().Find("skin").colour).ToHsv();
  float hue = hsv.x + tone.skinHue / 360 + (tone.skinSaturation < 0 ? 0.5f : 0);
  return Colour::FromHsv(hue - std::floor(hue), std::clamp(hsv.y * std::abs(tone.skinSaturation), 0.0f, 1.0f),
                         std::clamp(hsv.z * tone.skinLight, 0.0f, 1.0f));
}

const SkinManager& SkinManager::Instance() {
  // Stands in when the asset can't be loaded, so callers get empty lists and default offsets
  // instead of null.
  static const SkinManager none;
  const SkinManager* skins = Assets::Load<SkinManager>("Fighters/Skins");
  return skins ? *skins : none;
}

Colour SkinManager::ColorHSLOffset(Colour color, float offset) {
  // The spread adds up to a tenth: an offset of 60 turns the hue by 60 to 66 degrees.
  float turn = (offset + Chance().Range(0.0f, 1.0f) * offset * HUE_SPREAD) / 360;
  bool forwards = Chance().Range(1, 100) < 51;
  // Since the hue wraps, adding 1 - turn is the same as going back by turn: 5/6 forwards is 60
  // degrees backwards.
  return Turned(color, forwards ? turn : 1 - turn, 0, 0);
}

void SkinManager::CreateRandomSkinConfig(SavableSkinConfig& config) const {
  // All three lists are needed for the picks below. If one is empty, the config stays as it came
  // and nothing is drawn.
  if (baseColorsForRandom.empty() || baseColorForRandomHair.empty() || colorPalleteTatoo.empty()) return;
  Colour base = Chance().Pick(baseColorsForRandom);
  Colour third = Turned(ColorHSLOffset(base, mask3AngleOffset), 0, 0, Chance().Range(-0.15f, 0.15f));
  Colour second = Turned(ColorHSLOffset(base, mask2AngleOffset), 0, Chance().Range(-0.1f, 0.1f), 0);
  // Offset from the second colour, not from the base, so the second must be made first. These
  // draws may run under a gladiator's seed, where their order is part of the result.
  Colour fourth = Turned(ColorHSLOffset(second, mask4AngleOffset), 0, 0, Chance().Range(-0.15f, 0.15f));
  config.colorMask1 = base.Vec();
  config.colorMask2 = second.Vec();
  config.colorMask3 = third.Vec();
  config.colorMask4 = fourth.Vec();
  config.colorMask5 = AnyGrey().Vec();
  config.colorDetail = Chance().Pick(colorPalleteTatoo).Vec();
  config.colorBandage = AnyGrey().Vec();
  Colour hair = Chance().Pick(baseColorForRandomHair);
  config.hairColor1 = config.beardColor1 = hair.Vec();
  // A neighbouring hue, 17 to 18.7 degrees away on either side, with a brightness of its own.
  config.hairColor2 = config.beardColor2 = WithValue(ColorHSLOffset(hair, 17), Chance().Range(0.2f, 1.0f)).Vec();
  config.helmetColor1 = config.colorMask1;
  config.helmetColor2 = config.colorMask3;
  config.helmetColor3 = WithValue(second, Chance().Range(0.2f, 1.0f)).Vec();
}

std::string SkinManager::SwapsOf(const SavableSkinConfig& config) {
  return Swap("skin", SkinColour(config.skinHSLConfig).Vec()) + HairSwaps(config.hairColor1, config.hairColor2) +
         Swap("cloth", config.colorMask1) + Swap("tunic", config.colorMask1) + Swap("sash", config.colorMask2) +
         Swap("trim", config.colorMask3) + Swap("mantle", config.colorMask4) + Swap("boots", config.colorMask5) +
         Swap("wraps", config.colorBandage) + Swap("tattoo", config.colorDetail);
}

std::string SkinManager::OutsideFights(const SavableSkinConfig& config) { return Swap("team", config.colorMask1); }

std::string SkinManager::HelmetSwapsOf(const SavableSkinConfig& config) {
  std::string swaps;
  // The three metals get the same colour, so it doesn't matter which of them a helmet is made of.
  for (const char* metal : {"steel", "iron", "bronze"}) swaps += Swap(metal, config.helmetColor1);
  return swaps + Swap("gold", config.helmetColor2) + Swap("leather", config.helmetColor3) +
         Swap("linen", config.helmetColor4);
}

std::string SkinManager::BeardSwapsOf(const SavableSkinConfig& config) {
  return HairSwaps(config.beardColor1, config.beardColor2);
}

std::vector<std::string> SkinManager::TattoosOf(const SavableSkinConfig& config) {
  if (!config.detailIndex) return {};
  std::string place = "_" + std::to_string(config.detailIndex), own = "marks/" + config.tattooName + place;
  // With detailIndex 3 and a tattooName "x" this gives "marks/x_3" if that model exists, otherwise
  // "marks/strokes_3". The check needs the "models/" prefix; the returned name goes without it.
  return {!config.tattooName.empty() && Assets::Exists("models/" + own) ? own : "marks/strokes" + place};
}

vec3 SkinManager::BuildOf(int number) const {
  // Numbers beyond the list start over: 7 with three builds takes index 1. No builds means
  // unchanged proportions.
  return builds.empty() ? vec3(1) : builds[size_t(number) % builds.size()];
}

std::vector<std::string> SkinManager::FaceOf(int number, bool isFemale) const {
  std::vector<std::string> face;
  // A generator of its own, so the face neither depends on the shared draws nor disturbs them.
  Random own{uint32_t(number)};
  for (auto* features : {&noses, &jaws, &signs}) {
    size_t drawn = features->empty() ? 0 : size_t(own.Range(0, int(features->size())));
    // Empty names in the lists are allowed and mean a plain feature. A woman's jaw is drawn too
    // and then dropped, so her sign is the one that the same number gives a man.
    if (drawn < features->size() && !(*features)[drawn].empty() && !(isFemale && features == &jaws))
      face.push_back((*features)[drawn]);
  }
  return face;
}

std::optional<SavableSkinConfig> SkinConfigsPackSO::PickRandomSkinConfigForFighter(const std::string& body) const {
  for (const Skins& skins : skinsForVisualFighters) {
    if (skins.visualPrefabId != body) continue;
    // The first entry for a body settles it if it has no skins; later entries for that body aren't
    // tried.
    if (skins.availableSkins.empty()) break;
    if (auto* picked = Random::General().Pick(skins.availableSkins).Get()) return picked->skinConfig;
  }
  // Reached for an unknown body, an empty list or a pick that didn't resolve. Callers must cope
  // with no result.
  Log::Error("[ERROR] No available skins found for the visual fighter: {0}", body);
  return std::nullopt;
}

/*
 * Repairs how gladiators look: the names of their models and the colours saved for their skin. The
 * names are searched for parts of text, so a digit matches anywhere in a name, also inside a
 * longer number. Colours are changed only for a fighter with a saved skin configuration.
 * ReplaceLooks drops that configuration, so a fighter it changed is passed over by
 * FixHairBearColors when that runs later.
 */
#include "data/migrations/GladiatorRepairs.h"
#include "engine/base/log.h"

namespace {
bool Has(const std::string& name, const char* part) { return name.find(part) != std::string::npos; }
}  // namespace

void GladiatorRepairs::NameCityTemplates() {
  for (auto& fighter : game_.fighters) {
    if (!Has(fighter->visualPrefab, "1")) continue;
    if (fighter->type == FighterTypes::SWORD_SHIELD) fighter->cityPrefab = "Normal_1_SS_City";
    if (fighter->type == FighterTypes::SPEAR) fighter->cityPrefab = "Varnel_1_SP_City";
    if (fighter->type != FighterTypes::TWO_HANDED) continue;
    // A two-handed fighter whose model has neither word keeps the city model he had.
    if (Has(fighter->visualPrefab, "Brute")) fighter->cityPrefab = "Brute_1_TH_City";
    if (Has(fighter->visualPrefab, "Dumb")) fighter->cityPrefab = "Dumb_1_TH_City";
  }
}

void GladiatorRepairs::ReplaceLooks() {
  for (auto& fighter : game_.fighters) {
    // The whole name must match here, unlike in the other methods.
    if (fighter->visualPrefab != "TwoHanded_Female_Visual_0") continue;
    fighter->visualPrefab = "Brute_Visual_1";
    fighter->cityPrefab = "Brute_1_TH_City";
    fighter->combatPrefab = "Brute_0_TH_Combat";
    fighter->savableSkinConfig.reset();
  }
}

void GladiatorRepairs::FixSkinConfigsBecauseOfBandages() {
  for (auto& fighter : game_.fighters)
    if (auto& skin = fighter->savableSkinConfig) skin->colorBandage = skin->colorMask5;
}

namespace {
// Models of hair and beard whose second colour must be the first.
struct HairFix {
  const char* look;
  // An empty list matches nothing, so its colour is left alone.
  std::vector<const char*> hair;
  std::vector<const char*> beard;
};

bool HasAny(const std::string& name, const std::vector<const char*>& parts) {
  bool has = std::any_of(parts.begin(), parts.end(), [&](const char* part) { return Has(name, part); });
  if (has) Log::Info("Fixed {0}", name);
  return has;
}
}  // namespace

void GladiatorRepairs::FixHairBearColors() {
  static const std::vector<HairFix> fixes{
      {"Dumb", {"3", "4", "5", "6"}, {"3", "4", "5"}},
      {"Girl", {"1", "6", "7", "8", "11"}, {}},
      {"Brute", {"1", "3", "4", "5", "6"}, {"1", "3", "4", "5", "6"}},
      {"Varnel", {"4", "6"}, {"1", "2", "3", "5"}},
      {"OneHandFemaleMisc", {"1", "2", "4", "5"}, {}},
      {"Normal", {"3", "6", "7"}, {}},
  };
  for (auto& fighter : game_.fighters) {
    if (!fighter->savableSkinConfig) continue;
    SavableSkinConfig& skin = *fighter->savableSkinConfig;
    for (const HairFix& fix : fixes) {
      // The second row, "Girl", is known by its position, so rows must not be put before it. A
      // hair name with both "Girl" and "Dumb" belongs to the first row alone: with an 8 in it,
      // nothing changes.
      if (!Has(skin.hairName, fix.look) || (&fix == &fixes[1] && Has(skin.hairName, "Dumb"))) continue;
      if (HasAny(skin.hairName, fix.hair)) skin.hairColor2 = skin.hairColor1;
      // The row was chosen by the hair's name, and the beard is only checked for its number.
      if (HasAny(skin.beardName, fix.beard)) skin.beardColor2 = skin.beardColor1;
    }
  }
}

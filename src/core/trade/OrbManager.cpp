/*
 * Counts orbs in the saved game's city, in a map from key to number. Add and Substract write that
 * map and then raise OnOrbsModified with the count from before and the amount moved. The checks
 * all rest on GetOrbQuantity, so a batch is judged by the same numbers that it is taken from.
 * Without a loaded game nothing changes and each count reads 0. Looks come from OrbsDefinition,
 * texts from the localization.
 */
#include "core/trade/OrbManager.h"

#include "core/texts/VeltrinLocalization.h"
#include "core/trade/OrbsDefinition.h"
#include "data/player/CityRecords.h"
#include "data/player/CurrentGame.h"
#include "engine/base/log.h"

Event<const std::string&, int, int, Object*> OrbManager::OnOrbsModified;

// Takes what stands before the first underscore: "GREEN_SMALL" gives GREEN. Without an underscore
// the whole key is tried, and an unknown name gives NONE.
OrbColor OrbManager::GetOrbColor(const std::string& key) {
  return EnumValue<OrbColor>(key.substr(0, key.find('_'))).value_or(OrbColor::NONE);
}
OrbSize OrbManager::GetOrbSize(const std::string& key) {
  // Without an underscore, find gives npos, and adding 1 wraps it to 0: the whole key is tried as
  // a size.
  return EnumValue<OrbSize>(key.substr(key.find('_') + 1)).value_or(OrbSize::NONE);
}

void OrbManager::Add(const std::string& key, int quantity, Object* source) {
  if (!CurrentGame::gameData)
    return Log::Warning(
        "[WARNING] Skipping adding orb: {0} because we haven't initialized OrbManager. We have to enter in City at "
        "first",
        key);
  if (quantity < 0) return Log::Error("[ERROR] The Quantity cannot less than 0");
  // A reference into the map, which makes an entry of 0 for a key that is new.
  int& held = CurrentGame::City().orbs[key];
  int before = held;
  // Added in 64 bits and capped, since an int would overflow: 2147483000 held and 1000 more stay
  // at 2147483647. Listeners are still told of the full 1000.
  held = int(std::min<int64_t>(int64_t(before) + quantity, INT32_MAX));
  OnOrbsModified(key, before, quantity, source);
}

bool OrbManager::Substract(const std::string& key, int quantity, Object* source) {
  // The sign is dropped, so -3 takes three just as 3 does. GetOrbDiff below needs this, as it
  // rejects negative quantities.
  quantity = std::abs(quantity);
  if (!CurrentGame::gameData || GetOrbDiff(key, quantity) < 0) return false;
  int& held = CurrentGame::City().orbs[key];
  int before = held;
  held -= quantity;
  OnOrbsModified(key, before, quantity, source);
  return true;
}

bool OrbManager::Substract(const Orbs& resources, Object* source) {
  // The whole list is checked before the first orb goes, so that a shortage further down can't
  // leave it half paid.
  if (!HasEnoughOrbs(resources)) return false;
  for (const OrbCollection& orb : resources) Substract(orb.GetKey(), orb.quantity, source);
  return true;
}

int OrbManager::GetOrbQuantity(const std::string& key) {
  if (!CurrentGame::gameData) return 0;
  // Looks with find, because the index operator would add an entry to the saved game for each key
  // merely asked about.
  auto held = CurrentGame::City().orbs.find(key);
  return held == CurrentGame::City().orbs.end() ? 0 : held->second;
}

int OrbManager::GetOrbDiff(const std::string& key, int quantity) {
  if (quantity >= 0) return GetOrbQuantity(key) - quantity;
  Log::Error("[ERROR] The Quantity cannot be less than 0");
  // The largest int counts as enough, so HasEnoughOrbs is true for a negative quantity.
  return std::numeric_limits<int>::max();
}

bool OrbManager::HasEnoughOrbs(const Orbs& orbs) {
  std::map<std::string, int> needed;
  // Adds up entries of the same key first. With 4 held, entries of 2 and 3 would each pass alone,
  // but together they need 5 and fail. An empty list is always enough.
  for (const OrbCollection& orb : orbs) needed[orb.GetKey()] += std::abs(orb.quantity);
  return std::all_of(needed.begin(), needed.end(), [](auto& orb) { return HasEnoughOrbs(orb.first, orb.second); });
}

std::string OrbManager::GetSprite(OrbColor color, OrbSize size) { return OrbsDefinition::Get().GetSprite(color, size); }
// The small orb's colour stands for all sizes.
Colour OrbManager::GetColor(OrbColor color) { return OrbsDefinition::Get().GetRgbColor(color, OrbSize::SMALL); }

std::string OrbManager::GetLocalizedColor(OrbColor color) {
  // Each colour is named after its god's statue. A colour that isn't listed is logged and gives
  // its enum name instead of a text.
  static const std::map<OrbColor, const char*> gods = {{OrbColor::GREEN, "SCULPTOR_STATUE_VULCAN"},
                                                       {OrbColor::ORANGE, "SCULPTOR_STATUE_MARS"},
                                                       {OrbColor::BLUE, "SCULPTOR_STATUE_MAIA"},
                                                       {OrbColor::PINK, "SCULPTOR_STATUE_JUNO"}};
  auto god = gods.find(color);
  if (god != gods.end()) return VeltrinLocalization::Get(god->second);
  Log::Error("[ERROR] No localization key for the color: {0}", EnumName(color));
  return EnumName(color);
}

std::string OrbManager::GetLoclaizedDescription(OrbColor color, bool shortOne) {
  // The key is put together from the colour's name, as in
  // "SCULPTOR_STATUE_GREEN_DESCRIPTION_SHORT", so renaming a colour in the enum would lose its
  // texts.
  if (color != OrbColor::NONE)
    return VeltrinLocalization::Get("SCULPTOR_STATUE_" + EnumName(color) + "_DESCRIPTION_" +
                                    (shortOne ? "SHORT" : "LONG"));
  Log::Error("[ERROR] No description localization key for the color: {0}", EnumName(color));
  return EnumName(color);
}

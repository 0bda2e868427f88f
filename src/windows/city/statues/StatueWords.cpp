/*
 * Puts a statue's bonus into localized words: its strength, what it improves, an icon, and the
 * buildings it must stand beside. Of gathers these for a drawn bonus or, without one, for the
 * range it may be drawn from. ShortOf builds its one line from the same words, so both name a
 * bonus alike.
 */
#include "windows/city/statues/StatueWords.h"

#include "core/texts/VeltrinLocalization.h"
#include "core/trade/OrbManager.h"
#include "engine/base/figures.h"
#include "rules/city/CityConstruction.h"
#include "rules/items/effects/FighterStatSO.h"

namespace {
const FighterStatSO* StatOf(const std::string& asset) { return Assets::Load<FighterStatSO>("Fighter Stats/" + asset); }
std::string NameOf(const FighterStatSO& stat) { return VeltrinLocalization::Get("STAT_" + EnumName(stat.statType)); }

std::string NamesOf(const std::vector<std::string>& assets) {
  std::vector<std::string> names;
  // Names that load no stat are left out, so the list can come out shorter than its input, or
  // empty.
  for (const std::string& asset : assets)
    if (auto* stat = StatOf(asset)) names.push_back(NameOf(*stat));
  return Listed(names);
}
}  // namespace

// Zero gets no plus: the sign is added above 0 alone.
std::string StatueWords::Strength(float bonus) { return (bonus > 0 ? "+" : "") + Percent(bonus); }
std::string StatueWords::RangeOf(const SculptorStatue& statue) {
  return VeltrinLocalization::Get("STATUE_BONUS", {Percent(statue.minEffect, 1), Percent(statue.maxEffect, 1)});
}

std::string StatueWords::ShortOf(const SculptorStatue& statue) {
  auto drawn = statue.GetShownBonusData();
  if (!drawn) return "";
  // A statue that isn't global and reaches no building is named without its strength, as nothing
  // profits from it yet.
  bool helpsNobody = !statue.bonusIsGlobal && statue.FindReached().empty();
  if (helpsNobody) return Of(statue, drawn.get()).property;
  return VeltrinLocalization::Get("STATUE_SHORT", {Of(statue, drawn.get()).property, Strength(statue.GetShownBonus())});
}

// Variants of one building bear one name.
void StatueWords::AddHelped(const std::string& name) {
  if (std::find(helps.begin(), helps.end(), name) == helps.end()) helps.push_back(name);
}

std::string StatueWords::ListHelped() const {
  std::string lines;
  for (const std::string& name : helps) lines += (lines.empty() ? "- " : "\n- ") + name;
  return lines;
}

StatueWords StatueWords::Of(const SculptorStatue& statue, const BonusData* drawn) {
  StatueWords words;
  words.property = OrbManager::GetLoclaizedDescription(statue.orbColor, true);
  auto* stats = dynamic_cast<const SculptorStatueFighterStatsTaskProperty*>(statue.statueTaskProperty.Get());
  if (drawn) {
    words.bonus = VeltrinLocalization::Get("_BONUS", {Strength(statue.GetBonusValue(*drawn))});
    // Without a stat of its own, or with one that doesn't load, the bonus keeps the description of
    // its orb colour and has no icon.
    if (auto* stat = drawn->randomProperty.empty() ? nullptr : StatOf(drawn->randomProperty)) {
      words.property = NameOf(*stat);
      words.icon = stat->sprite;
    }
  } else {
    words.bonus = RangeOf(statue);
    // The comma puts both assignments under the if: statues of other kinds keep the colour's
    // description and no icon.
    if (stats) words.property = NamesOf(stats->possibleCombatStats), words.icon = "power";
  }
  if (!statue.bonusIsGlobal)
    for (const std::string& name : statue.compatibleBuildings)
      if (auto* kind = CityConstruction::FindTemplate(name)) words.AddHelped(kind->GetLocalizedName());
  return words;
}

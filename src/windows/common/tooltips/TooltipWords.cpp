/*
 * Makes the words of a tooltip from the control that was held. Find looks a name up in a table
 * that is built once, and the entry's tell function returns title, description, icon and facts, or
 * nullopt when there is nothing to show. Entries made with By fetch a button component from the
 * object and pass it to a typed function; the rest read a parent row, the player's progress or
 * fixed keys. No words are kept between calls, so asking again gives the values of that moment.
 */
#include "windows/common/tooltips/TooltipWords.h"

#include "core/experience/ExperienceModuleGeneric.h"
#include "core/texts/VeltrinLocalization.h"
#include "data/gladiators/FighterData.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameVars.h"
#include "data/player/UserInfo.h"
#include "data/resources/QevResourcesManager.h"
#include "data/tasks/Task.h"
#include "engine/base/figures.h"
#include "engine/base/log.h"
#include "rules/city/Building.h"
#include "rules/city/CityTotals.h"
#include "rules/clans/server/ClanSeasons.h"
#include "rules/fight/skills/SkillScriptableObject.h"
#include "rules/gladiators/skills/FighterSkills.h"
#include "rules/items/consumables/BoosterManager.h"
#include "rules/items/consumables/ConsumableItemPrefab.h"
#include "rules/matches/CombatManager.h"
#include "windows/common/tooltips/QevTooltipButton.h"

namespace {
using Told = std::optional<TooltipWords>;

// An empty key gives an empty text without a lookup, and WordsTooltip hides a part whose text is
// empty.
std::string TextOf(const std::string& key) { return key.empty() ? "" : VeltrinLocalization::Get(key); }

// What the component of that kind beside the control says.
template <class Button>
TooltipContent By(Told (*tell)(const Button&)) {
  // The function pointer is copied into the lambda, so the entry stays valid in the static table.
  // Button follows from the parameter of the function given to By: Ticket and SpecialResource both
  // look for a SpecialResourceTooltipButton.
  return {[tell](Object& target) -> Told {
    if (auto* about = target.Get<Button>()) return tell(*about);
    Log::Error("[ERROR] No {0} attached to: {1}", Button::StaticType().name, target.name);
    return std::nullopt;
  }};
}

Told Description(const GeneralTitleAndDescriptionTooltipButton& about) {
  return TooltipWords{TextOf(about.titleKey), TextOf(about.descriptionKey), about.tokenSprite};
}

// A title key of the button's own settles everything: its two texts, no icon and no colour.
// Otherwise the name comes from the resource type, and icon and colour from the resources manager,
// if there is one.
Told SpecialResource(const SpecialResourceTooltipButton& about) {
  if (!about.titleKey.empty()) return TooltipWords{TextOf(about.titleKey), TextOf(about.descriptionKey)};
  std::string name = VeltrinLocalization::Get("_" + EnumName(about.resourceType));
  TooltipWords words{name};
  std::string key = about.descriptionKey;
  if (auto* icon = QevResourcesManager::Instance ? QevResourcesManager::Instance->GetResourceIcon(about.resourceType)
                                                 : nullptr) {
    words.icon = icon->sprite;
    words.titleColour = icon->color;
    // The button's own description goes before that of the icon.
    if (key.empty()) key = icon->descriptionKey;
  }
  if (!key.empty()) words.descr = VeltrinLocalization::Get(key, {name});
  return words;
}

// Its name is in no colour.
Told Ticket(const SpecialResourceTooltipButton& about) {
  Told words = SpecialResource(about);
  // SpecialResource returns words on both of its paths, so no check is needed before this access;
  // a nullopt path added there would need one here.
  words->titleColour.reset();
  return words;
}

// What the city makes of it, with all that helps, and has room for. Without a limit there is always room.
Told Resource(const ResourceTooltipButton& about) {
  const QevResourcesManager& resources = *QevResourcesManager::Instance;
  TooltipWords words{VeltrinLocalization::Get("_" + EnumName(about.type))};
  if (auto* icon = resources.GetResourceIcon(about.type)) words.icon = icon->sprite, words.titleColour = icon->color;
  int made = CityTotals::GetCityBaseProduction(about.type);
  words.facts.push_back({"clock", VeltrinLocalization::Get("RESOURCE_PER_HOUR"), "", Grouped(made)});
  // INT32_MAX stands for no limit, and then the row is left out.
  if (int most = resources.GetMaxCapacity(about.type); most < INT32_MAX)
    words.facts.push_back({"crate", VeltrinLocalization::Get("RESOURCE_MAX_CAPACITY"), "", Grouped(most)});
  return words;
}

Told Purpose(const BuildingTooltipButton& about) { return TooltipWords{"", TextOf(about.descriptionKey)}; }
Told Unlock(const BuildingTooltipButton& about) {
  return TooltipWords{TextOf(about.nameKey), TextOf(about.descriptionKey)};
}
Told Property(Object& target) {
  // The key is sought up the hierarchy. A control without such a row tells nothing, and unlike in
  // By this isn't logged.
  auto* row = target.GetInParents<HasTooltipKey>();
  if (!row) return std::nullopt;
  return TooltipWords{"", TextOf(row->tooltipKey)};
}

bool IsFighting() { return CombatManager::Instance && CombatManager::Instance->IsInCombat(); }

// Of one that is free there is nothing to say.
std::string KindOf(const SkillScriptableObject& skill, int level) {
  if (!skill.IsActive()) return VeltrinLocalization::Get("PASSIVE_SKILL_TOOLTIP");
  return skill.GetSkillPoints(level) > 0 ? VeltrinLocalization::Get("ACTIVE_SKILL_TOOLTIP") : "";
}

Told Skill(const SkillTooltipButton& about) {
  const SkillScriptableObject* skill = about.skill.Get();
  if (!skill) return std::nullopt;
  TooltipWords words{TextOf(skill->nameKey), skill->GetLocalizedDescriptionWithValues(about.skillLvl),
                     skill->spriteIcon};
  // In a fight the button shows what the next use costs.
  if (int cost = skill->GetSkillPoints(about.skillLvl); cost > 0 && !IsFighting())
    words.facts.push_back({"orb", VeltrinLocalization::Get("FIGHT_SKILL_POINTS"), "", std::to_string(cost)});
  if (int cells = skill->GetReachToTell(about.skillLvl))
    words.facts.push_back({"range", VeltrinLocalization::Get("STAT_ATTACK_RANGE"), "", std::to_string(cells)});
  std::string kind = about.isSkill ? KindOf(*skill, about.skillLvl) : VeltrinLocalization::Get("WEAPON_TRAITS_TOOLTIP");
  if (!kind.empty()) words.facts.push_back({"", "", kind});
  return words;
}

Told TwoSkills(const TwoSkillTooltipButton& about) {
  constexpr size_t MOST = 2;
  TooltipWords words;
  if (!about.fighterData) return std::nullopt;
  // The limit counts rows, not ids: if the first of three skills can't be loaded, the second and
  // third are shown.
  for (auto& [id, level] : about.fighterData->activeSkills)
    if (auto* skill = FighterSkills::LoadSkill(id, false); skill && words.facts.size() < MOST)
      words.facts.push_back({skill->spriteIcon, TextOf(skill->nameKey),
                             skill->GetLocalizedDescriptionWithValues(level) + " " + KindOf(*skill, level)});
  // A fighter without skills gets this sentence, while a button without a fighter opens nothing.
  if (words.facts.empty()) words.descr = VeltrinLocalization::Get("NO_SKILLS_YET_TOOLTIP");
  return words;
}

std::string PendingTime(BoosterType type) {
  float left = std::max(0.0f, BoosterManager::GetPendingTime(type));
  return VeltrinLocalization::Get("TIME_LEFT") + " " + Veltrin::TaskManaging::Task::LongTime(left, false);
}

Told ActiveBoosters(Object&) {
  TooltipWords words{VeltrinLocalization::Get("ACTIVE_BOOSTERS")};
  for (auto* booster : BoosterManager::GetActiveBoosters()) {
    const ConsumableBooster& kind = booster->GetBoosterItemDefinition();
    // Shares become percent: healing of 0.25 gives 25. An XP value is a factor that includes the
    // normal amount, so 1.5 less 1 gives 50.
    auto info = [&](const char* key, float share) {
      return "+" + VeltrinLocalization::Get(key, {Decimal(share * 100, 1)});
    };
    std::string text = kind.boosterType == BoosterType::HEALING ? info("ACTIVE_HEALTH_BOOSTER_INFO", kind.value)
                       : kind.boosterType == BoosterType::XP    ? info("ACTIVE_XP_BOOSTER_INFO", kind.value - 1)
                                                             : VeltrinLocalization::Get("ACTIVE_TRAINING_BOOSTER_INFO");
    words.facts.push_back({booster->consumableIcon, text, PendingTime(kind.boosterType)});
  }
  // The table marks this tooltip as counting, so WordsTooltip asks again each frame; when no
  // booster is left, nullopt makes the open box hide.
  if (words.facts.empty()) return std::nullopt;
  return words;
}

// What the city's level is good for; none where it is high enough.
std::string NextHeadquarters(int cityLevel) {
  // With 12 needed, level 10 gets the extra line and level 12 gets none. The line break is part of
  // the result because Experience appends it to the progress.
  int needed = CityTotals::GetCityLevelForNextHq();
  return needed > cityLevel ? "\n" + VeltrinLocalization::Get("CITY_LEVEL_HEADQUARTERS", {std::to_string(needed)}) : "";
}

// The level, and the way to the next one, if there is one.
Told Experience(Object&) {
  if (!CurrentGame::User()) return std::nullopt;
  const ExperienceModuleGeneric& curve = *ExperienceModuleGeneric::City();
  float xp = float(CurrentGame::User()->GetXp());
  // A 0 from GetLevel is shown as level 1. The raised number is also what GetNeededExpToLevelUp
  // and NextHeadquarters are given.
  int level = curve.GetLevel(xp, false) + 1;
  float needed = curve.GetNeededExpToLevelUp(level);
  auto up = [](float value) { return Grouped(int64_t(std::ceil(value))); };
  // A needed amount of zero or less is taken as the last level: no progress and no headquarters
  // line.
  return TooltipWords{VeltrinLocalization::Get("CITY_LEVEL", {std::to_string(level)}),
                      needed > 0 ? up(curve.GetCurrentLevelExp(xp)) + "/" + up(needed) + NextHeadquarters(level)
                                 : VeltrinLocalization::Get("MAX_LEVEL_REACHED"),
                      "xp"};
}

Told Challenges(const ChallengeTooltipButton& about) {
  static constexpr const char* KEYS[] = {"DIFFICULTY_NORMAL", "DIFFICULTY_HARD", "DIFFICULTY_EPIC"};
  static constexpr const char* ICONS[] = {"normal", "hard", "epic"};
  size_t base = size_t(about.baseDifficulty);
  // The text also names the difficulty after the base one, read at base + 1. EPIC is the last in
  // both arrays, so it can't be a base; their order must match the enum's values.
  if (about.baseDifficulty >= MatchDifficulties::EPIC) {
    Log::Error("[ERROR] Unssoported difficulty in this tooltip: {0}", EnumName(about.baseDifficulty));
    return std::nullopt;
  }
  std::string won = VeltrinLocalization::Get(KEYS[base]), next = VeltrinLocalization::Get(KEYS[base + 1]);
  std::string count = std::to_string(about.quantity);
  TooltipWords words{count, "", ICONS[base]};
  words.facts.push_back({ICONS[base + 1], VeltrinLocalization::Get("CHALLENGE_POINTS_TOOLTIP", {won, next, count})});
  return words;
}

// What the first clans of a season win, and what the league leaves a player when it ends.
Told ClanPrizes(Object&) {
  TooltipWords words{VeltrinLocalization::Get("CLAN_SEASON"), "", "trophy"};
  if (CurrentGame::gameVars)
    words.descr =
        VeltrinLocalization::Get("CLAN_LEAGUE_CLAMP_INFO", {Grouped(CurrentGame::gameVars->fameClampLeagueEvent)});
  // The place is taken from the rows so far: the first prize finds none and becomes "1.". A row
  // added before the loop would shift the numbers, and the prizes must come in order of place.
  for (const ClanSeasonPrize& prize : ClanSeasonPrize::All())
    words.facts.push_back({"hard-coin", std::to_string(words.facts.size() + 1) + ".", "", Grouped(prize.hardCoins)});
  return words;
}

// A text that is the same for every control.
TooltipContent Fixed(TooltipWords keys) {
  // Keeps keys, not texts: they are looked up each time the tooltip is told, not when the table is
  // built. Colour and facts aren't passed on.
  return {[keys](Object&) -> Told { return TooltipWords{TextOf(keys.title), TextOf(keys.descr), keys.icon}; }};
}
}  // namespace

// Null for an unknown name; the match is exact. The pointer leads into the static table, so it may
// be kept.
const TooltipContent* TooltipContent::Find(std::string_view name) {
  static const std::map<std::string, TooltipContent, std::less<>> ALL = [] {
    std::map<std::string, TooltipContent, std::less<>> all{
        {"GeneralDescriptionTooltip", By(Description)},
        {"HeroesTokensTooltip", By(Description)},
        {"SuscriptionDescriptionTooltip", By(Description)},
        {"SpecialResouerceTooltip", By(SpecialResource)},
        {"MultiplayerTicketTooltip", By(Ticket)},
        {"ResourceTooltip", By(Resource)},
        {"BuildingTooltip", By(Purpose)},
        {"UnlockTooltip", By(Unlock)},
        {"PropertyTooltip", {Property}},
        {"SkillTooltip", By(Skill)},
        {"TwoSkillTooltip", By(TwoSkills)},
        {"ActiveBoosterTooltip", {ActiveBoosters, true}},
        {"ExperienceTooltip", {Experience}},
        {"ClanPrizesTooltip", {ClanPrizes}},
        {"ChallengeProgressBarTooltip", By(Challenges)},
        {"ItemTooltip", Fixed({"ITEM_TOOLTIP_TITLE", "ITEM_TOOLTIP", "helmet"})},
        {"ForgeStoneTooltip", Fixed({"_FORGESTONE", "FORGESTONE_TOOLTIP", "forge-stone"})},
    };
    // By sets the tell function alone, so this flag is added afterwards.
    all["SuscriptionDescriptionTooltip"].closesAtOnce = true;
    return all;
  }();
  auto found = ALL.find(name);
  return found == ALL.end() ? nullptr : &found->second;
}

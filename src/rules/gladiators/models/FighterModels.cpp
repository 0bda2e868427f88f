/*
 * Builds a gladiator's object from the requested kinds, at once or through a queue.
 * InstantiateFighter makes the root, hangs the body below it, adds stats and fight data, and only
 * then lets the FighterPart components dress themselves. InstantiateAsyncFighter stores the same
 * arguments under an id, and CarryOutNext later passes them to InstantiateFighter and hands the
 * object to the callback.
 */
#include "rules/gladiators/models/FighterModels.h"

#include "engine/base/log.h"
#include "engine/world/world.h"
#include "rules/fight/AbstractFighter.h"
#include "rules/gladiators/models/FighterPart.h"
#include "rules/gladiators/stats/GladiatorStats.h"

namespace {
const Object* FindTemplate(const std::string& path) { return Assets::Exists(path) ? Assets::Template(path) : nullptr; }

// Without original stats the object gets no wrapper at all. A wrapper that the template already
// carries is reused.
void AddStats(Object& object, const FighterData& fighter, const FighterStatsSetUp::StatBonus* bonus) {
  auto stats = GladiatorStats::Original(fighter);
  if (!stats) return;
  auto& wrapper = object.GetOrAdd<FighterStatsMonobehaviourWrapper>();
  wrapper.fighterStats = stats;
  FighterStatsSetUp::InitializeFighterStats(*wrapper.fighterStats, fighter, bonus);
}
}  // namespace

Object& FighterModels::InstantiateFighter(const std::shared_ptr<FighterData>& fighter, bool showDefaultItems,
                                          const StatBonus* statBonus, const Kinds& prefabTypes) {
  World& world = World::Get();
  auto has = [&](FIGHTER_PREFABS kind) { return IsPrefabRequested(kind, prefabTypes); };
  // Combat goes before city when both are requested, and a missing combat template does not fall
  // back to the city one. Without a root the object starts out empty.
  const Object* root = has(FIGHTER_PREFABS::COMBAT) ? FindTemplate(GetCombatPrefabPath(*fighter))
                       : has(FIGHTER_PREFABS::CITY) ? FindTemplate(GetCityPrefabPath(*fighter))
                                                    : nullptr;
  Object& object = root ? world.Instantiate(*root) : world.Create("");
  object.name = fighter->visualPrefab + " " + fighter->name;
  if (has(FIGHTER_PREFABS::VISUAL)) {
    if (const Object* body = FindTemplate(GetVisualPrefabPath(*fighter)))
      world.Instantiate(*body, &object);
    else
      Log::Error("[ERROR] {0} has no body: {1}", fighter->name, GetVisualPrefabPath(*fighter));
  }
  if (has(FIGHTER_PREFABS::STATS)) AddStats(object, *fighter, statBonus);
  if (auto* inCombat = object.Get<AbstractFighter>())
    inCombat->Data = fighter;
  else if (has(FIGHTER_PREFABS::COMBAT))
    Log::Error("[ERROR] {0} cannot fight: {1}", fighter->name, GetCombatPrefabPath(*fighter));
  // Must come last: the body has to be in place for its parts to be found, and FighterFigure looks
  // for an AbstractFighter above it.
  for (FighterPart* part : object.GetAllInChildren<FighterPart>(true))
    part->InitializeFighter(fighter, showDefaultItems);
  return object;
}

void FighterModels::InstantiateAsyncFighter(const std::string& asyncId, std::shared_ptr<FighterData> fighter,
                                            bool showDefaultItems, Ready callback, StatBonus statBonus,
                                            Kinds prefabTypes, std::function<bool()> isWanted) {
  // The exchange registers the listener with the first request only; a second registration would
  // be one too many for one object a frame.
  if (!std::exchange(listening_, true)) World::Get().onAnswers.Add(&owner_, [this] { CarryOutNext(); });
  requests_.erase(asyncId);
  requests_[asyncId] = {std::move(fighter),   showDefaultItems,       std::move(callback),
                        std::move(statBonus), std::move(prefabTypes), std::move(isWanted)};
}

// Unwanted requests are skipped within the same call, so they do not use up a turn. The request is
// moved out and erased before the callback runs, so the callback may itself add or remove
// requests. It has to be set, as it is called without a check.
void FighterModels::CarryOutNext() {
  Request next;
  do {
    if (requests_.empty()) return;
    next = std::move(requests_.begin()->second);
    requests_.erase(requests_.begin());
  } while (next.isWanted && !next.isWanted());
  next.callback(InstantiateFighter(next.fighter, next.showDefaultItems, &next.statBonus, next.prefabTypes),
                next.fighter);
}

// The order of the kinds is part of the id: STATS then VISUAL differs from VISUAL then STATS, so
// ask and remove with the same order.
std::string FighterModels::GetAsyncId(const std::string& fighterId, const Kinds& prefabTypes) {
  std::string id = fighterId;
  for (FIGHTER_PREFABS kind : prefabTypes) id += "-" + EnumName(kind);
  return id;
}

bool FighterModels::IsPrefabRequested(FIGHTER_PREFABS prefab, const Kinds& prefabTypes) {
  return std::find(prefabTypes.begin(), prefabTypes.end(), prefab) != prefabTypes.end();
}

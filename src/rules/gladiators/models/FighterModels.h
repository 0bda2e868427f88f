#pragma once
#include "rules/gladiators/stats/FighterStatsSetUp.h"

class Object;

// What a gladiator's object is made of.
ENUM(FIGHTER_PREFABS, int, STATS, VISUAL, COMBAT, CITY)

// Makes the objects that fight, walk through the city, stand in a window or are only measured: one for each, with the
// stats as a component, the templates of the combat or the city at its root, and the body below it.
class FighterModels {
 public:
  using Kinds = std::vector<FIGHTER_PREFABS>;
  using Ready = std::function<void(Object&, const std::shared_ptr<FighterData>&)>;
  using StatBonus = FighterStatsSetUp::StatBonus;

  explicit FighterModels(const Mortal& owner) : owner_(owner) {}

  // What is missing, apart from the templates' own errors, is left out.
  static Object& InstantiateFighter(const std::shared_ptr<FighterData>& fighter, bool showDefaultItems,
                                    const StatBonus* statBonus, const Kinds& prefabTypes);

  // The same on a later frame, one a frame, so that many can be asked for at once. A second request under an id takes
  // the place of the first. One that is removed, or not wanted any more when its turn comes, is never made.
  void InstantiateAsyncFighter(const std::string& asyncId, std::shared_ptr<FighterData> fighter, bool showDefaultItems,
                               Ready callback, StatBonus statBonus, Kinds prefabTypes,
                               std::function<bool()> isWanted = nullptr);
  bool IsRequesting(const std::string& asyncId) const { return requests_.contains(asyncId); }
  void RemoveAsyncRequest(const std::string& asyncId) { requests_.erase(asyncId); }
  void RemoveAllAsyncRequest() { requests_.clear(); }
  static std::string GetAsyncId(const std::string& fighterId, const Kinds& prefabTypes);

  static bool IsPrefabRequested(FIGHTER_PREFABS prefab, const Kinds& prefabTypes);
  static std::string GetVisualPrefabPath(const FighterData& fighter) {
    return "Fighters/Visual/" + fighter.visualPrefab;
  }
  static std::string GetCombatPrefabPath(const FighterData& fighter) {
    return "Fighters/Combat/" + fighter.combatPrefab;
  }
  static std::string GetCityPrefabPath(const FighterData& fighter) { return "Fighters/City/" + fighter.cityPrefab; }

 private:
  struct Request {
    std::shared_ptr<FighterData> fighter;
    bool showDefaultItems = false;
    Ready callback;
    StatBonus statBonus;
    Kinds prefabTypes;
    std::function<bool()> isWanted;
  };
  void CarryOutNext();
  const Mortal& owner_;
  OrderedMap<std::string, Request> requests_;
  bool listening_ = false;
};

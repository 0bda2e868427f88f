/*
 * Opens a chest on the map by the rules of its kind: a mission's chest if missionChest is set,
 * else one with hard coins.
 */
#include "rules/map/MapChest.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"

DESCRIBE(MapChest) { type.Base<Component>(); }

bool MapChest::CanOpen() const {
  return missionChest ? MapChests::CanOpen(*CurrentGame::gameData, *path, *missionChest) : !id.empty();
}

MapChests::Bundle MapChest::Open() {
  GameData& game = *CurrentGame::gameData;
  if (missionChest) return MapChests::Claim(game, *path, *missionChest);
  // The id is emptied before the reward is given, so CanOpen is false from then on.
  MapChests::ApplyRewardForRanomMapChests(game, std::exchange(id, ""), object);
  return nullptr;
}

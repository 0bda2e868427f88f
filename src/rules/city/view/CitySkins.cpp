/*
 * Picks a seasonal skin from the live data and keeps at most one instance of it in the world,
 * replacing it only when the name changes.
 */
#include "rules/city/view/CitySkins.h"

#include "data/player/CurrentGame.h"
#include "data/player/LiveData.h"
#include "engine/files/assets.h"
#include "engine/world/world.h"

std::string CitySkins::NameFor(const LiveData& live) {
  return live.summerSkinEnabled      ? "CitySkinSand"
         : live.christmasSkinEnabled ? "CitySkinSnow"
         : live.halloweenSkinEnabled ? "CitySkinHalloween"
                                     : "";
}

void CitySkins::SetTerrainDependsOnLiveData() {
  if (CurrentGame::liveData) SetSkin(NameFor(*CurrentGame::liveData));
}

void CitySkins::SetSkin(const std::string& name) {
  if (name == name_) return;
  // Kept even if no template is found, so the same name is not looked up again.
  name_ = name;
  if (skin_) skin_->Destroy();
  skin_ = nullptr;
  if (Object* original = name.empty() ? nullptr : Assets::Template("CitySkins/" + name))
    skin_ = World::Get().Instantiate(*original);
}

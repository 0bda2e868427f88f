/*
 * Answers what the gladiators' windows ask of the city as long as no other one is put in its
 * place: who may be hired, what a step up costs, who joins and who leaves. The windows share one
 * object, made on the first Get and replaced by Use. Each method that changes the gladiators also
 * asks for the save, so its callers needn't.
 */
#include "gladiator_ui/GladiatorCity.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserLocalData.h"
#include "data/resources/QevResourcesManager.h"
#include "gladiators/FighterManager.h"
#include "gladiators/FighterSurroundings.h"
#include "gladiators/heroes/HeroFightersUnlocks.h"
#include "ui/thumbnails/ThumbnailManager.h"

namespace {
constexpr int BEDS = 3;  // of a residence of the first level
std::unique_ptr<GladiatorCity> current;
}  // namespace

GladiatorCity& GladiatorCity::Get() {
  // After Use with nothing this makes the plain city again. Use destroys the city that it
  // replaces, so a reference from an earlier Get must not be kept.
  if (!current) current = std::make_unique<GladiatorCity>();
  return *current;
}
void GladiatorCity::Use(std::unique_ptr<GladiatorCity> city) { current = std::move(city); }

int GladiatorCity::GetMaxGladiatorsAllowed() const { return BEDS; }
std::string GladiatorCity::CanHireFighter() const {
  // Heroes take no bed: three others and one hero count 3, which isn't below 3, so the key comes
  // back. Without a game the count stays 0.
  int count = 0;
  if (auto& game = CurrentGame::gameData)
    for (auto& fighter : game->fighters) count += fighter->type != FighterTypes::HERO;
  return count < GetMaxGladiatorsAllowed() ? "" : "NEED_TO_UPGRADE_GLADIATOR_RESIDENCE_ERROR";
}

GladiatorCity::Lesson GladiatorCity::GetLevelingUp(FighterData& fighter) const {
  if (fighter.type != FighterTypes::HERO) return {};
  // A hero pays only the first entry of his package.
  auto& package = HeroFightersUnlocks::Get().GetCurrentPackageCost(fighter.lvlData.metaLvl);
  return {.cost = package.empty() ? package : QevResourcesCollection::List{package.front()}};
}

bool GladiatorCity::StartLevelingUp(const Gladiator& fighter) {
  FighterManager& rules = FighterManager::Instance();
  // Asked before the step, which changes what the gladiator can do next; a promotion goes before a
  // plain level.
  bool isPromotion = FighterManager::CanPromote(*fighter);
  if (!isPromotion && !FighterManager::CanLevelUp(*fighter)) return false;
  // A negative remainder means that the price can't be paid, and the method leaves before the
  // gladiator changes.
  for (auto& left : QevResourcesManager::Instance->TrySubstract(GetLevelingUp(*fighter).cost))
    if (left.quantity < 0) return false;
  isPromotion ? rules.ForcePromoteFighter(*fighter) : rules.ForceLevelUp(*fighter);
  FighterManager::RefreshPower(*fighter);
  CurrentGame::OnSaveWanted();
  OnLeveledUp(fighter);
  return true;
}

std::string GladiatorCity::OpenInfirmary(const Gladiator&) { return VeltrinLocalization::Get("NEED_INFIRMARY_ERROR"); }
std::string GladiatorCity::OpenTraining(const Gladiator& fighter) {
  return VeltrinLocalization::Get("NEED_COMPATIBLE_TRAINING_BUILDING_ERROR",
                                  {VeltrinLocalization::Get(EnumName(fighter->type))});
}

void GladiatorCity::AddGladiator(const Gladiator& fighter) {
  GameData& game = *CurrentGame::gameData;
  // Adding the same id twice does nothing, not even a save.
  if (game.GetFighter(fighter->id)) return;
  if (FighterSurroundings::addGladiatorToCity)
    FighterSurroundings::addGladiatorToCity(fighter, true);
  else
    game.AddFighter(fighter);
  game.SetFightersName();
  FighterManager::RefreshPower(*fighter);
  FighterManager::Instance().UpdatePlayerItemsRaritiesForBotsGeneration();
  CurrentGame::OnSaveWanted();
}

void GladiatorCity::SellGladiator(const Gladiator& fighter) {
  GameData& game = *CurrentGame::gameData;
  game.RemoveFighter(fighter);
  game.RemovePendingSkills(fighter->id);
  game.SetFightersName();
  // A negative index means that no picture of his is cached.
  if (auto device = CurrentGame::userSaveGame; device && device->GetThumbnailCacheSlotIndex(*fighter) >= 0)
    ThumbnailManager::Instance().CacheSystem().FreeSlotRemoveFromDiskAndFreeMemory(
        device->GetThumbnailCacheSlotIndex(*fighter));
  FighterManager::Instance().UpdatePlayerItemsRaritiesForBotsGeneration();
  CurrentGame::OnSaveWanted();
}

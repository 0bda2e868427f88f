/*
 * Keeps the city's fairground in step with the carnival: a repeated check compares ids and
 * replaces the placed model when they differ.
 */
#include "rules/events/carnival/CarnivalGround.h"

#include "engine/world/world.h"
#include "rules/city/CityManager.h"
#include "rules/events/carnival/Carnival.h"
#include "rules/events/carnival/CarnivalConfigurator.h"

DESCRIBE(CarnivalBuilding) { type.Base<Building>(); }
DESCRIBE(SeasonEventSpin) { type.Base<CarnivalBuilding>(); }
DESCRIBE(SeasonEventMerchant) { type.Base<CarnivalBuilding>(); }
DESCRIBE(SeasonCityConfigurator) { type.Base<Component>(); }

void SeasonCityConfigurator::OnStart() {
  Every(1, [this] { CheckIfThereIsACarnival(); });
}

void SeasonCityConfigurator::CheckIfThereIsACarnival() {
  Carnival now = Carnival::Get();
  std::string id = now ? now.record->id : "";
  if (id == carnivalId_) return;
  // Remembered before the model is looked up, so a model that can't load isn't tried again at
  // every check, but only when the id changes.
  carnivalId_ = id;
  if (carnival_) {
    // Unselect before destroying, or the selection could be left with a building that is gone.
    if (CityManager::Instance) CityManager::Instance->selection.UnselectBuilding();  // it may be one of these
    carnival_->Destroy();
  }
  Object* city = now ? CarnivalConfigurator::GetCityPrefab(*now.record) : nullptr;
  carnival_ = city ? &World::Get().Instantiate(*city, object) : nullptr;
}

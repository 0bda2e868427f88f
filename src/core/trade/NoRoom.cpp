#include "core/trade/NoRoom.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/resources/QevResourcesManager.h"

Refusal NoRoomFor(ResourceTypes type) {
  const QevResourcesManager* resources = QevResourcesManager::Instance;
  const QevResourceOptions* option = resources ? resources->GetResourceOption(type) : nullptr;
  return {"RESOURCE_MAX_CAPACITY_ERROR",
          {VeltrinLocalization::Get("_" + EnumName(type)), VeltrinLocalization::Get(option ? option->storeKey : "")}};
}

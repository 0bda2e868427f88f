/*
 * Loads the levels of decorations from one common table, turns the placed ones on the grid and
 * keeps the bonus of statues in the player's records. The rotation is stored in the building's
 * record, and InitializeBuilding applies it again before it registers the bonus.
 */
#include "rules/city/buildings/DecorationBuilding.h"

#include "core/sound/SoundManager.h"
#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/storage/SaveSoon.h"
#include "engine/base/random.h"
#include "engine/render/collider.h"
#include "rules/city/CityManager.h"
#include "rules/city/CityScreen.h"
#include "rules/city/grid/GridManager.h"

DESCRIBE(DecorationTaskProperty) { type.Base<BuildingTaskProperty>(); }
DESCRIBE(DecorationBuilding) {
  type.Base<Building>();
  FIELDS(m_canRotate, m_isGodStatue, m_hasBonus, m_bonusType, m_bonusValue, m_sortOrder, m_errorSound, m_movedSound);
}

void DecorationTaskProperty::OnLoaded() {
  // The name is taken out while the base loads and put back after it, because the rows below are
  // found by it.
  std::string row = std::exchange(sheet, "");
  BuildingTaskProperty::OnLoaded();
  sheet = row;
  CsvTable table = CsvTable::Load("Buildings/Decorations");
  for (size_t i = 0; i < table.Rows(); ++i) {
    // Each row with this name adds a level, in the table's order: two rows make two levels.
    if (table.At(i, "name") != sheet) continue;
    auto& step = levels.emplace_back();
    ValueFromText(step.hqLevel, table.At(i, "hqLevel"));
    ValueFromText(step.resources, table.At(i, "resources"));
    ValueFromText(step.xpGain, table.At(i, "xpGain"));
    ValueFromText(step.time, table.At(i, "time"));
  }
  maxAllowedForHQLevel = LoadAllowances(sheet);
}

void DecorationBuilding::InitializeBuilding(std::shared_ptr<::BuildingData> record) {
  // Comes first, since the rotation and the level are read from the record after it.
  Building::InitializeBuilding(std::move(record));
  Turn(BuildingData->rotation);
  RegisterDecorationBonusIfNeeded();
}

void DecorationBuilding::Turn(int rotation) {
  constexpr float FRONT = 180, QUARTER = 90;
  // Rotation 0 faces 180 degrees, 1 faces 270.
  if (meshTransform) meshTransform->SetLocalEuler({0, float(rotation) * QUARTER + FRONT, 0});
  // Width and depth are swapped only on a change, so the same rotation given twice doesn't swap
  // them back.
  if (std::exchange(m_rotationIndex, rotation) == rotation) return;
  std::swap(xSize, ySize);
  if (auto* box = Get<BoxCollider>()) std::swap(box->size.x, box->size.z);
}

void DecorationBuilding::Rotate() {
  GridManager& grid = *GridManager::Instance;
  // Tested with the sides swapped before anything changes, so a refused turn leaves the building
  // as it was.
  if (grid.CheckIntersection(*object, {ySize, xSize})) {
    SoundManager::PlayUI(m_errorSound);
    if (CityScreen::current) CityScreen::current->ShowError(VeltrinLocalization::Get("INVALID_BUILDING_ROTATION"));
    return;
  }
  // The old cells are freed before Turn swaps the size, and the new ones are taken after it;
  // otherwise the wrong cells would be cleared.
  grid.RemoveObjectFromGrid(*object, vec2(Cells()));
  // Alternates between 0 and 1.
  Turn(1 - m_rotationIndex);
  if (BuildingData) BuildingData->rotation = m_rotationIndex;
  if (IsSelected() && CityManager::Instance) {
    CityManager::Instance->selection.AttachBuildingGrid(this);
    CityManager::Instance->selection.AttachBuildingArrows(this);
  }
  grid.PlaceObjectInGrid(*object, vec2(Cells()), 0, true);
  SaveCurrentPosition();
  SaveSoon();
  SoundManager::PlayUI(m_movedSound, Random::Looks().Range(0.9f, 1.1f));
}

void DecorationBuilding::RegisterDecorationBonusIfNeeded() {
  const auto& game = CurrentGame::gameData;
  bool isOwn = !CurrentGame::isSpectator;  // a host's statues are in his own records
  // The search by id keeps a second initialization from adding the bonus twice.
  if (!m_hasBonus || !isOwn || !game || GetLevel() < 1 || game->GetGeneralBonus(GetId())) return;
  game->AddGeneralBonus({m_bonusType, GeneralBonusReason::DECORATION_STATUE, m_bonusValue, GetId()});
}
void DecorationBuilding::RemoveBonus() {
  if (m_hasBonus && CurrentGame::gameData)
    CurrentGame::gameData->RemoveGeneralBonus(
        {m_bonusType, GeneralBonusReason::DECORATION_STATUE, m_bonusValue, GetId()});
}

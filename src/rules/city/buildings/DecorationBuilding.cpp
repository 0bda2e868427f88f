#include "rules/city/buildings/DecorationBuilding.h"

#include "core/sound/SoundManager.h"
#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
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
  std::string row = std::exchange(sheet, "");
  BuildingTaskProperty::OnLoaded();
  sheet = row;
  CsvTable table = CsvTable::Load("Buildings/Decorations");
  for (size_t i = 0; i < table.Rows(); ++i) {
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
  Building::InitializeBuilding(std::move(record));
  Rotate(BuildingData->rotation);
  RegisterDecorationBonusIfNeeded();
}

void DecorationBuilding::Rotate() {
  GridManager& grid = *GridManager::Instance;
  if (grid.CheckIntersection(*object, {ySize, xSize})) {
    SoundManager::Instance()->Play2DSound(m_errorSound, SoundMangerAudiomixers::UI);
    if (CityScreen::current) CityScreen::current->ShowError(VeltrinLocalization::Get("INVALID_BUILDING_ROTATION"));
    return;
  }
  Rotate(1 - m_rotationIndex);
  SoundManager::Instance()->Play2DSound(m_movedSound, SoundMangerAudiomixers::UI, Random::Looks().Range(0.9f, 1.1f));
}
void DecorationBuilding::Rotate(int newRotation) {
  constexpr float FRONT = 180, QUARTER = 90;
  if (newRotation == m_rotationIndex) return;
  GridManager& grid = *GridManager::Instance;
  grid.RemoveObjectFromGrid(*object, vec2(Cells()));
  m_rotationIndex = newRotation;
  if (BuildingData) BuildingData->rotation = newRotation;
  std::swap(xSize, ySize);
  if (auto* box = Get<BoxCollider>()) std::swap(box->size.x, box->size.z);
  if (meshTransform) meshTransform->SetLocalEuler({0, float(newRotation) * QUARTER + FRONT, 0});
  if (IsSelected() && CityManager::Instance) CityManager::Instance->AttachBuildingGrid(this);
  grid.PlaceObjectInGrid(*object, vec2(Cells()), 0, true);
  SaveCurrentPosition();
}

void DecorationBuilding::RegisterDecorationBonusIfNeeded() {
  const auto& game = CurrentGame::gameData;
  if (!m_hasBonus || !game || GetLevel() < 1 || game->GetGeneralBonus(GetId())) return;
  game->AddGeneralBonus({m_bonusType, GeneralBonusReason::DECORATION_STATUE, m_bonusValue, GetId()});
}
void DecorationBuilding::RemoveBonus() {
  if (m_hasBonus && CurrentGame::gameData)
    CurrentGame::gameData->RemoveGeneralBonus(
        {m_bonusType, GeneralBonusReason::DECORATION_STATUE, m_bonusValue, GetId()});
}

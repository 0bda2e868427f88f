/*
 * Works out how strong a statue's bonus is, whom it reaches and how that is shown. What was drawn
 * is kept as a step in the game's bonus data, and the value is derived from it by the limits set
 * here. RefreshBonus compares the buildings in reach with those of the last time, to register and
 * clear the bonus; PointOut does the same for glow and labels. A statue without a place yet shows
 * the bonus cached for the workshop instead of one of its own.
 */
#include "rules/city/statues/SculptorStatue.h"

#include "core/trade/OrbManager.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/storage/SaveSoon.h"
#include "engine/anim/animator.h"
#include "engine/base/log.h"
#include "engine/render/particle_view.h"
#include "engine/world/world.h"
#include "rules/city/CityManager.h"
#include "rules/city/CityScreen.h"

DESCRIBE(SculptorStatue) {
  type.Base<Building>();
  FIELDS(statueTaskProperty, orbColor, orbSize, minEffect, maxEffect, minChance, maxChance, weightsCurve, bonusType,
         bonusIsGlobal, additiveBonus, compatibleBuildings);
}

SculptorStatue::Bonus SculptorStatue::GetStatueBonusData() const {
  const auto& game = CurrentGame::ShownGame();
  return game ? game->GetStatueBonusData(GetId()) : nullptr;
}
// The last step stays below the strongest effect.
float SculptorStatue::GetEffect(int step) const {
  // From 0.1 to 0.4, step 0 gives 0.1 and step 5, the last, gives 0.35.
  return glm::mix(minEffect, maxEffect, float(step) / POSSIBLE_VALUES_COUNT);
}
float SculptorStatue::GetBonusValue(const BonusData& bonus) const { return GetEffect(bonus.randomIndex); }
float SculptorStatue::GetBonusValue() const {
  Bonus bonus = GetStatueBonusData();
  return bonus ? GetBonusValue(*bonus) : 0;
}
std::string SculptorStatue::GetStatueRandomProperty() const {
  Bonus bonus = GetStatueBonusData();
  return bonus ? bonus->randomProperty : "";
}

// One chance for each step, in the order of the steps, as the index that is drawn becomes the
// step. Dividing by 5 reads the curve at 0, 0.2 and so on up to 1, both ends included.
std::vector<float> SculptorStatue::GetChances() const {
  std::vector<float> chances;
  for (int step = 0; step < POSSIBLE_VALUES_COUNT; ++step)
    chances.push_back(glm::mix(minChance, maxChance, weightsCurve.At(float(step) / (POSSIBLE_VALUES_COUNT - 1))));
  return chances;
}
Colour SculptorStatue::GetStatueRGBColor() const { return OrbManager::GetColor(orbColor); }

OrbCollection SculptorStatue::GetClaimOrbs() const {
  // There is nothing above big, so a big statue gives a big orb as well.
  return {orbColor, orbSize == OrbSize::SMALL ? OrbSize::MEDIUM : OrbSize::BIG, 1};
}
void SculptorStatue::AddExtraOrbClaim() { OrbManager::Add(GetClaimOrbs(), object); }
void SculptorStatue::GiveBackCosts() { Offer{.orbs = {statueTaskProperty->orbCost}, .place = *object}.PayOut(); }

// Fails before anything is changed when no bonus waits in the cache. The UPGRADE action uses that
// bonus without a check of its own.
bool SculptorStatue::UpgradeBuilding() {
  if (!CurrentGame::City().GetCacheBonusData()) {
    Log::Error("bonusData is null in statue {0}", GetOriginalPrefabName());
    return false;
  }
  vec3 at = object->Position();
  BuildingData = std::make_shared<::BuildingData>(at.x, at.y, at.z, 0, GetOriginalPrefabName());
  statueTaskProperty->DoAction(TaskTypes::UPGRADE, *this);
  return true;
}

bool SculptorStatue::Helps(const Building& building) const {
  return std::find(compatibleBuildings.begin(), compatibleBuildings.end(), building.GetOriginalPrefabName()) !=
         compatibleBuildings.end();
}

// Can be called again at any time: the value, the buildings reached and the graphics are all
// worked out anew. Below level 1 a statue gives nothing and stands still.
void SculptorStatue::RefreshBonus() {
  if (GetLevel() < 1) return ToggleStatueGraphicsFX(false);
  Bonus bonus = GetStatueBonusData();
  bool isHosts = CurrentGame::isSpectator;
  // In a city that is only watched a missing bonus is no reason to take the statue down, so this
  // has to come before the deletion.
  if (!bonus && isHosts) return ToggleStatueGraphicsFX(true);
  // Without what was drawn for it a statue is worth nothing: the player gets its price back.
  if (!bonus) return CityManager::Instance->construction.DeleteBuilding(*this, true);
  // Derived again from the step, so a saved bonus follows the present limits of the effect.
  bonus->cachedValue = GetBonusValue(*bonus);
  if (bonusIsGlobal) {
    if (!isHosts) CurrentGame::City().RegisterGlobalStatueBonus(*bonus);  // a restored city knows only some of them
    return ToggleStatueGraphicsFX(true);
  }

  std::vector<Ref<Building>> reached;
  for (Building* building : FindReached()) {
    reached.emplace_back(*building);
    building->RegisterBonus(*this);
  }
  // The new list is stored while the old one is walked through. If A and B were reached before and
  // B and C are now, B and C have been registered above and A is cleared here. Buildings that no
  // longer exist are passed over.
  for (auto& building : std::exchange(adjacentBuildings, reached))
    if (building && std::find(reached.begin(), reached.end(), building) == reached.end()) building->ClearBonus(*this);
  ToggleStatueGraphicsFX(!reached.empty());
}

// The area is two squares wider and longer than the statue, one on each side: 2 by 2 looks at 4 by
// 4. A global statue has no neighbours to list, so whoever calls this gets nothing for it.
std::vector<Building*> SculptorStatue::FindReached() const {
  std::vector<Building*> reached;
  if (bonusIsGlobal) return reached;
  for (Object* neighbour :
       CityManager::Instance->selection.GridManager->GetIntersectionObjects(*object, GetIntersectionSize()))
    if (auto* building = neighbour->Get<Building>(); building && building->IsPlaced() && Helps(*building))
      reached.push_back(building);
  return reached;
}

SculptorStatue::Bonus SculptorStatue::GetShownBonusData() const {
  return IsPlaced() ? GetStatueBonusData() : CurrentGame::City().GetCacheBonusData();
}
float SculptorStatue::GetShownBonus() const {
  Bonus bonus = GetShownBonusData();
  return bonus ? GetBonusValue(*bonus) : 0;
}

// Additive bonuses are summed: 0.1 there and 0.2 from this one make 0.3. The others multiply what
// is left over: 0.9 left and 0.2 from this one make 0.72, returned as a bonus of 0.28.
float SculptorStatue::GetBonusOf(const Building& reached) const {
  float value = 0;
  reached.GetBonus(bonusType, true, additiveBonus, value);
  Bonus own = GetShownBonusData();
  const auto* known = reached.BuildingData->statuesBonuses.GetBuildingsIds(bonusType);
  // A building that already has this statue in its record has its share in the value; adding it
  // again would count it twice.
  bool isCounted = own && known && std::find(known->begin(), known->end(), own->buildingId) != known->end();
  if (own && !isCounted) value = additiveBonus ? value + GetBonusValue(*own) : value * (1 - GetBonusValue(*own));
  return additiveBonus ? value : 1 - value;
}

void SculptorStatue::TogglePointedOut(bool on) {
  isPointedOut = on;
  // Takes the glow away at once rather than with the next frame, which may not come when the
  // statue is being removed.
  if (!on) PointOut({});
}
void SculptorStatue::OnFrame() {
  PointOut(isPointedOut || IsSelected() || IsMoving() ? FindReached() : std::vector<Building*>());
}

// Called every frame, so it returns early while the same buildings are reached. Otherwise those
// that dropped out are switched off and the new ones on.
void SculptorStatue::PointOut(const std::vector<Building*>& reached) {
  constexpr float GLOW = 0.25f;
  std::vector<Ref<Building>> now(reached.begin(), reached.end());
  if (now == shining_) return;
  auto toggle = [&](const std::vector<Ref<Building>>& some, const std::vector<Ref<Building>>& others, bool on) {
    for (const Ref<Building>& building : some) {
      // Whoever is in both lists keeps its glow and labels untouched.
      if (!building || std::find(others.begin(), others.end(), building) != others.end()) continue;
      building->Highlight(Colour(0, 0, 0).Mix(GetStatueRGBColor(), on ? GLOW : 0));
      if (CityScreen::current) CityScreen::current->ToggleBonusLabels(this, building, on);
    }
  };
  toggle(shining_, now, false);
  toggle(now, shining_, true);
  shining_ = std::move(now);
}

void SculptorStatue::RemoveBonus() {
  TogglePointedOut(false);
  // Held by a pointer of its own, because the bonus is still needed while it is being taken out of
  // the city. An unplaced statue has given nothing yet and has nothing to take back.
  Bonus bonus = IsPlaced() ? GetStatueBonusData() : nullptr;
  if (!bonus) return;
  for (auto& building : std::exchange(adjacentBuildings, {}))
    if (building) building->ClearBonus(*this);
  if (bonusIsGlobal) CurrentGame::City().RemoveGlobalStatueBonus(bonus.get());
  CurrentGame::City().RemoveSculptorStatueBonus(bonus);
  // Last, so that the gladiators are refreshed when the bonus is already gone.
  if (bonusType == BonusTypes::FIGHTER_STATS) CityManager::Instance->gladiators.RefreshGladiators();
}

void SculptorStatue::ClaimStatue() {
  AddExtraOrbClaim();
  // False means that the price is not paid back: the orb takes its place.
  CityManager::Instance->construction.DeleteBuilding(*this, false);
  SaveSoon();
}

void SculptorStatue::InstantiateModel(int level) {
  Building::InstantiateModel(level);
  if (!meshTransform) return;
  auto& particles = World::Get().Create("Bonus", meshTransform).Add<ParticleView>();
  particles.playsOnEnable = false;
  particles.effect = "statue-bonus";
  // A new model starts at rest; RefreshBonus turns the effect on when the statue helps somebody.
  ToggleStatueGraphicsFX(false);
}
void SculptorStatue::ToggleStatueGraphicsFX(bool on) {
  if (!meshTransform) return;
  if (auto* animator = meshTransform->GetInChildren<Animator>()) animator->SetEnabled(on);
  auto* particles = meshTransform->GetInChildren<ParticleView>();
  // Only a change is passed on, so that a refresh doesn't start a running effect over again.
  if (!particles || particles->IsPlaying() == on) return;
  on ? particles->Play() : particles->Stop();
}

#include "windows/city/QevBuildingSelectedWindow.h"

#include "core/texts/VeltrinLocalization.h"
#include "core/trade/NoRoom.h"
#include "data/player/CurrentGame.h"
#include "data/resources/QevResourcesManager.h"
#include "engine/base/figures.h"
#include "engine/ui/surface.h"
#include "rules/city/CityManager.h"
#include "rules/city/buildings/ProductionBuilding.h"

DESCRIBE(BuildingPropertyRow) {
  type.Base<Component>();
  FIELDS(message, value, nextValue, bonus, icon, hammerImg, bar);
}
DESCRIBE(QevUnlockHqBuilding) {
  type.Base<Component>();
  FIELDS(icon, infoLabel);
}
DESCRIBE(QevBuildingSelectedWindow) {
  type.Base<QevWindow>();
  FIELDS(buildingImg, tooltip, level, nextLevel, canUpgradeError, lackingText, lostText, alsoFinished, arrow,
         lackingIcon, rowsList, unlocksHqBuildings, unlockGrp, errorGrp, notes, lacking, hardButton, upgradeButton);
}

using Veltrin::TaskManaging::Task;
using Veltrin::TaskManaging::TaskManager;

void BuildingPropertyRow::Initialize(const BuildingFact& fact, const UpgradeOffer& offer) {
  tooltipKey = fact.tooltipKey;
  message->text = Words::Key(fact.messageKey);
  icon->icon = fact.icon;
  hammerImg->object->SetActive(fact.isProduction);
  value->text = fact.value;
  value->object->SetActive(!fact.value.empty());
  nextValue->text = fact.next;
  nextValue->object->SetActive(!fact.next.empty());
  bar->value = offer.reached;
  bar->next = offer.reachedNext;
  bar->Jump();
  int percent = int(std::lrint(fact.bonus * 100));
  bonus->object->SetActive(percent > 0);
  bonus->text = VeltrinLocalization::Get("BUILDING_BONUS", {SignedPercent(percent / 100.0)});
}

void QevUnlockHqBuilding::Initialize(const UnlockedKind& unlocked) {
  icon->Show(*unlocked.kind, 1);
  infoLabel->text = unlocked.isNew ? VeltrinLocalization::Get("_NEW") : "+" + std::to_string(unlocked.more);
}

void QevBuildingSelectedWindow::Open(Building& building) {
  myBuilding = building;
  QevWindow::Open();
  tooltip->Initialize(building);
  Get<Panel>()->title = building.GetLocalizedName();
  UpgradeOffer offer = OfferUpgrade(building);
  rowsList.Show(FactsOf(building),
                [&](BuildingPropertyRow& row, const BuildingFact& fact) { row.Initialize(fact, offer); });
  BuildingThumbnail::Open(*buildingImg, building, std::max(offer.level, 1));
  bool isLast = building.IsAtMaxLevel();
  level->text = VeltrinLocalization::Get("_LEVEL") + " " + std::to_string(offer.level);
  nextLevel->text = VeltrinLocalization::Get("_LEVEL") + " " + std::to_string(offer.level + 1);
  for (Component* step : {static_cast<Component*>(arrow.Get()), static_cast<Component*>(nextLevel.Get())})
    step->object->SetActive(!isLast);
  object->GetInChildren<Foot>(true)->object->SetActive(!CurrentGame::isSpectator);
  ShowOffer(offer);
  ShowUnlocked(building, offer.allowed);
}

// What was done and bought meanwhile counts.
void QevBuildingSelectedWindow::OpenFromStack() {
  QevWindow::OpenFromStack();
  if (myBuilding) ShowOffer(OfferUpgrade(*myBuilding));
}

void QevBuildingSelectedWindow::OnEnable() {
  QevWindow::OnEnable();
  if (TaskManager* tasks = TaskManager::Instance)
    for (auto* event : {&tasks->OnTaskComplete, &tasks->OnManualTask})
      event->Add(this, &QevBuildingSelectedWindow::HandleOnTaskDone);
  Every(1, [this] {
    if (!IsOpened() || !myBuilding) return;
    // Who is no patron any longer has fewer builders, and a larger store may be on its way.
    if (CityManager::Instance->construction.FindTaskInTheWay() != inTheWay_)
      ShowOffer(OfferUpgrade(*myBuilding));
    else if (notes->IsActiveSelf())
      ShowLacking(upgradeButton->Costs);
  });
}
void QevBuildingSelectedWindow::OnDisable() {
  if (TaskManager* tasks = TaskManager::Instance)
    for (auto* event : {&tasks->OnTaskComplete, &tasks->OnManualTask})
      event->Remove(this, &QevBuildingSelectedWindow::HandleOnTaskDone);
  QevWindow::OnDisable();
}
// Builders who were in the way are part of the price no longer.
void QevBuildingSelectedWindow::HandleOnTaskDone(Task& task) {
  if (task.type == TaskTypes::UPGRADE && IsOpened() && myBuilding) ShowOffer(OfferUpgrade(*myBuilding));
}

void QevBuildingSelectedWindow::ShowOffer(const UpgradeOffer& offer) {
  bool isOffered = offer.allowed && !CurrentGame::isSpectator;
  hardButton->object->SetActive(isOffered);
  upgradeButton->object->SetActive(isOffered);
  errorGrp->SetActive(offer.refusal && !CurrentGame::isSpectator);
  canUpgradeError->text = offer.refusal.Text();
  notes->SetActive(isOffered);
  ShowInTheWay();
  if (!isOffered) return;
  upgradeButton->Initialize(
      offer.cost, offer.seconds, [this](bool) { TryToUpgrade(); }, "_UPGRADE");
  hardButton->Initialize(
      myBuilding->nameKey, [this] { return OfferNow(); }, [this] { UpgradeBuildingInmediately(); },
      "Building Window Quick Complete");
  ShowLacking(offer.cost);
}

// The amethysts end it, too.
void QevBuildingSelectedWindow::ShowInTheWay() {
  inTheWay_ = CityManager::Instance->construction.FindTaskInTheWay();
  auto* other = inTheWay_ ? dynamic_cast<Building*>(inTheWay_->target.Get()) : nullptr;
  alsoFinished->object->SetActive(other != nullptr);
  if (other) alsoFinished->text = Words::Key("ALSO_FINISHED", {other->GetLocalizedName()});
}

Offer QevBuildingSelectedWindow::OfferNow() const {
  if (!IsOpened() || !myBuilding || !CityManager::Instance) return {.refusal = {"NO_LONGER_AVAILABLE"}};
  return CityManager::Instance->construction.OfferUpgradeNow(*myBuilding);
}

// What the work costs the player besides, however he pays; and which store is too small for the price, since he would
// save up in vain, or what he is most short of.
void QevBuildingSelectedWindow::ShowLacking(const Building::Costs& costs) {
  const ProductionBuilding* works = myBuilding->GetProduction();
  // What full stores can't take is gone once the builders come.
  bool isInVain = works && QevResourcesManager::Instance->GetCapacityDiff(works->resource, 1) < 0;
  int lost = isInVain ? works->GetStoredResources() : 0;
  lostText->object->SetActive(lost > 0);
  lostText->text = VeltrinLocalization::Get("WAITING_IS_LOST", {Grouped(lost)});
  auto differences = QevResourcesManager::Instance->GetResourcesDiff(costs);
  auto least = std::ranges::min_element(differences, {}, &QevResourcesCollection::quantity);
  const bool isShort = least != differences.end() && least->quantity < 0;
  // Beside the buttons there is room for three lines, of which a store takes two.
  const int others = (lost > 0) + (inTheWay_ != nullptr);
  std::optional<ResourceTypes> tooMuch;
  if (others < 2) tooMuch = BeyondRoom(costs);
  const bool isCrowded = others + (tooMuch ? 2 : isShort) > 2;
  for (Text* other : {lostText.Get(), alsoFinished.Get()}) other->textSize = isCrowded ? 16.0f : 20.0f;
  lacking->SetActive(isShort);
  if (!isShort) return;
  lackingText->text =
      tooMuch ? NoRoomFor(*tooMuch).Text() : VeltrinLocalization::Get("IS_SHORT", {Grouped(-least->quantity)});
  lackingText->textSize = isCrowded ? 18.0f : 0.0f;
  lackingText->lines = isCrowded ? 2 : 3;
  lackingIcon->icon = ResourceFollower::IconOf(tooMuch.value_or(least->type));
  lackingIcon->object->SetActive(!isCrowded || !tooMuch);
}

void QevBuildingSelectedWindow::ShowUnlocked(const Building& building, bool isAllowed) {
  std::vector<UnlockedKind> unlocked;
  if (building.isHeadQuarter && isAllowed) unlocked = UnlockedByNextHeadquarters(building);
  unlockGrp->SetActive(!unlocked.empty());
  unlocksHqBuildings.Show(unlocked, [](QevUnlockHqBuilding& row, const UnlockedKind& kind) { row.Initialize(kind); });
}

void QevBuildingSelectedWindow::TryToUpgrade() {
  if (!myBuilding) return Close(true);
  auto* tasks = TaskManager::Instance.Get();
  CityManager::Instance->construction.TryToUpgradeBuilding(*myBuilding, upgradeButton->Costs,
                                                           tasks->GetActiveTasks(TaskTypes::UPGRADE),
                                                           [this](bool paid, int) { UpgradeBuilding(paid); });
}
void QevBuildingSelectedWindow::UpgradeBuilding(bool paid) {
  if (paid && myBuilding) myBuilding->UpgradeBuilding(myBuilding->GetLevel(), false);
  Close(true);
}
void QevBuildingSelectedWindow::UpgradeBuildingInmediately() {
  if (myBuilding) CityManager::Instance->construction.UpgradeNow(*myBuilding);
  Close(true);
}

void QevBuildingSelectedWindow::Close(bool withAnimation) {
  if (!IsOpened()) return;
  QevWindow::Close(withAnimation);
  ObjectRenderer::Instance().CloseIn(*object);
  rowsList.Clear();
  unlocksHqBuildings.Clear();
}

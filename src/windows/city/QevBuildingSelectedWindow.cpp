/*
 * Shows one building with its facts, its level and the offer to raise it. Open stores the
 * building, fills the rows and hands the offer to ShowOffer, which picks buttons, a refusal or
 * neither. TryToUpgrade pays with resources and comes back in UpgradeBuilding; the hard button
 * asks OfferNow and ends in UpgradeBuildingInmediately. Both ways close the window.
 */
#include "windows/city/QevBuildingSelectedWindow.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "engine/base/figures.h"
#include "engine/ui/surface.h"
#include "rules/city/CityManager.h"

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
  FIELDS(buildingImg, tooltip, level, nextLevel, canUpgradeError, notes, arrow, rowsList, unlocksHqBuildings, unlockGrp,
         errorGrp, hardButton, upgradeButton);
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
  // Rounded once, so that the test and the text agree: 0.126 becomes 13 and is written from 0.13,
  // while 0.004 becomes 0 and hides the label.
  int percent = int(std::lrint(fact.bonus * 100));
  bonus->object->SetActive(percent > 0);
  bonus->text = VeltrinLocalization::Get("_BONUS", {SignedPercent(percent / 100.0)});
}

void QevUnlockHqBuilding::Initialize(const UnlockedKind& unlocked) {
  icon->Show(*unlocked.kind, 1);
  infoLabel->text = unlocked.isNew ? VeltrinLocalization::Get("_NEW") : "+" + std::to_string(unlocked.more);
}

void QevBuildingSelectedWindow::Open(Building& building) {
  // Stored first: ShowOffer, ShowNotes and the buttons' callbacks read the building from here.
  myBuilding = building;
  QevWindow::Open();
  tooltip->Initialize(building);
  Get<Panel>()->title = building.GetLocalizedName();
  UpgradeOffer offer = OfferUpgrade(building);
  rowsList.Show(FactsOf(building),
                [&](BuildingPropertyRow& row, const BuildingFact& fact) { row.Initialize(fact, offer); });
  // Level 0 takes the picture of level 1.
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
  // Only the offer is worked out anew; rows, levels and unlocks stay as Open made them.
  if (myBuilding) ShowOffer(OfferUpgrade(*myBuilding));
}

void QevBuildingSelectedWindow::OnEnable() {
  QevWindow::OnEnable();
  Every(1, [this] { ShowNotes(); });  // he earns, and builders end their work
}

void QevBuildingSelectedWindow::ShowOffer(const UpgradeOffer& offer) {
  bool isOffered = offer.allowed && !CurrentGame::isSpectator;
  hardButton->object->SetActive(isOffered);
  upgradeButton->object->SetActive(isOffered);
  errorGrp->SetActive(offer.refusal && !CurrentGame::isSpectator);
  canUpgradeError->text = offer.refusal.Text();
  // Switched on before ShowNotes, which does nothing while the notes are hidden.
  notes->object->SetActive(isOffered);
  if (!isOffered) return;
  ShowNotes();
  // TryToUpgrade later reads the cost back from this button.
  upgradeButton->Initialize(
      offer.cost, offer.seconds, [this](bool) { TryToUpgrade(); }, "_UPGRADE");
  // This button gets a function instead of a price, so that OfferNow can judge the building as it
  // is when asked.
  hardButton->Initialize(
      myBuilding->nameKey, [this] { return OfferNow(); }, [this] { UpgradeBuildingInmediately(); },
      "Building Window Quick Complete");
}

Offer QevBuildingSelectedWindow::OfferNow() const {
  // May be asked when the window has closed or the building has gone; then it answers with a
  // refusal.
  if (!IsOpened() || !myBuilding || !CityManager::Instance) return {.refusal = {"NO_LONGER_AVAILABLE"}};
  return CityManager::Instance->construction.OfferUpgradeNow(*myBuilding);
}

void QevBuildingSelectedWindow::ShowNotes() {
  if (!myBuilding || !notes->object->IsActiveSelf()) return;
  std::string all;
  // The line break goes before each note but the first, so none is left at the end.
  for (const std::string& note : NotesOn(*myBuilding)) all += (all.empty() ? "" : "\n") + note;
  notes->text = all;
}

void QevBuildingSelectedWindow::ShowUnlocked(const Building& building, bool isAllowed) {
  std::vector<UnlockedKind> unlocked;
  // For other buildings, or without an allowed upgrade, the list stays empty and its group is
  // hidden.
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
  // Tested again, as the building may have gone since the click. Without payment the window just
  // closes.
  if (paid && myBuilding) myBuilding->UpgradeBuilding(myBuilding->GetLevel(), false);
  Close(true);
}
void QevBuildingSelectedWindow::UpgradeBuildingInmediately() {
  if (myBuilding) CityManager::Instance->construction.UpgradeNow(*myBuilding);
  Close(true);
}

void QevBuildingSelectedWindow::Close(bool withAnimation) {
  // A late callback may close a window that is closed already; it stops here.
  if (!IsOpened()) return;
  QevWindow::Close(withAnimation);
  ObjectRenderer::Instance().CloseIn(*object);
  rowsList.Clear();
  unlocksHqBuildings.Clear();
}

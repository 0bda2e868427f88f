/*
 * Draws one place of the roster in one of three states: a gladiator with his figures, a free bed,
 * or a locked place. Open picks the state, and ShowGladiator fills in the figures. While enabled,
 * the place listens to the task manager and draws itself again when a task of its own gladiator
 * ends or comes to wait for the player. A press goes to DoAction, which a derived class can
 * replace.
 */
#include "windows/gladiators/roster/AvailableGladiatorInfo.h"

#include "core/tasks/TaskManager.h"
#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "engine/base/figures.h"
#include "engine/ui/display.h"
#include "engine/ui/image.h"
#include "engine/ui/surface.h"
#include "engine/ui/text.h"
#include "rules/gladiators/classes/FighterClasses.h"
#include "rules/gladiators/levels/FighterLevels.h"
#include "rules/gladiators/stats/GladiatorStats.h"
#include "windows/common/VeltrinButton.h"
#include "windows/common/thumbnails/Thumbnail.h"
#include "windows/gladiators/GladiatorCity.h"
#include "windows/gladiators/fighter/FighterWindow.h"
#include "windows/gladiators/fighter/GladiatorPage.h"
#include "windows/gladiators/widgets/BetterWeaponAvailableBadge.h"

using Veltrin::TaskManaging::Task;
using Veltrin::TaskManaging::TaskManager;

DESCRIBE(AvailableGladiatorInfo) {
  type.Base<Component>();
  FIELDS(availableGrp, emptySlot, levelUpBadge, lock, gladiatorNameTxt, statusTxt, powerTxt, rankLvlTxt, emptyTxt,
         gladiatorClassImg, statusImg, gladiatorThumb, expSlider, healthSlider, weaponBadge);
}

void AvailableGladiatorInfo::OnCreate() {
  // The fighter is looked up at the press, so this one handler serves whatever the place shows
  // later.
  Get<VeltrinButton>()->OnClickEvent.Add(this, [this](Object&) {
    if (fighter) DoAction();
  });
}
// Whoever heals, trains or learns may be done while the player looks on.
void AvailableGladiatorInfo::OnEnable() {
  if (TaskManager* tasks = TaskManager::Instance)
    for (auto* event : {&tasks->OnTaskComplete, &tasks->OnManualTask})
      event->Add(this, [this](Task& task) {
        // Tasks of all targets arrive here; only those with the id of the gladiator shown matter,
        // and an empty place ignores them.
        if (fighter && task.targetId == fighter->id) ShowGladiator();
      });
}
// The handlers are lambdas and can't be named for removal, so everything of this component is
// taken off. Otherwise each enabling would add another pair.
void AvailableGladiatorInfo::OnDisable() {
  if (TaskManager* tasks = TaskManager::Instance)
    for (auto* event : {&tasks->OnTaskComplete, &tasks->OnManualTask}) event->RemoveAll(this);
}
void AvailableGladiatorInfo::DoAction() { QevWindow::Of<FighterWindow>().OpenWithOwnedFighter(fighter); }

void AvailableGladiatorInfo::Open(const Gladiator& shown, bool isAvailableSlot, int unlockAt) {
  fighter = shown;
  availableGrp->SetActive(fighter != nullptr);
  emptySlot->SetActive(!fighter);
  // Locked needs both: no gladiator and no free bed. A gladiator beyond the number of beds keeps
  // his card.
  Get<SurfaceButton>()->look = fighter || isAvailableSlot ? SurfaceLook::Card : SurfaceLook::Locked;
  Get<VeltrinButton>()->SetInteractable(fighter != nullptr);
  if (fighter) return ShowGladiator();
  lock->icon = isAvailableSlot ? "helmet" : "lock";
  lock->alpha = isAvailableSlot ? 0.35f : 1;
  // A free bed shows no invitation to a spectator. For a locked place an unlockAt of 12 is named
  // in the text, while 0 leads to the general advice to hire.
  if (isAvailableSlot)
    emptyTxt->text = CurrentGame::isSpectator ? Words() : Words::Key("FREE_BED");
  else
    emptyTxt->text =
        unlockAt > 0 ? Words::Key("UNLOCKED_AT", {std::to_string(unlockAt)}) : Words::Key("HIRE_MORE_GLADIATORS");
}

// Needs a fighter, since it reads him without asking; Open and the task handler both check first.
void AvailableGladiatorInfo::ShowGladiator() {
  auto stats = GladiatorStats::Of(*fighter);
  gladiatorNameTxt->text = GladiatorWords::GetGladiatorName(*fighter);
  rankLvlTxt->text = GladiatorWords::RankAndLevel(fighter->lvlData.metaLvl);
  powerTxt->text = Grouped(stats->GetPower(false));
  gladiatorClassImg->icon = FighterClasses::GetClassSprite(fighter->type);
  // At the highest level the bar is simply full, and no progress is asked for.
  expSlider->value = fighter->IsMaxLevelReached() ? 1 : FighterLevels::GetExpProgress(*fighter);
  healthSlider->value = fighter->normalizedHealth;
  levelUpBadge->SetActive(GladiatorCity::Get().HasEarnedLevel(*fighter));
  weaponBadge->Initialize(*fighter, *stats, SlotType::Generic);
  GladiatorStatus status = GladiatorStatus::Of(*fighter);
  statusImg->icon = status.icon;
  statusTxt->text = Words::Key(status.key);
  // The name is made from the id, so that "g7" gives "g7_AVAILABLE_FIGHTER" and two gladiators
  // don't share one.
  FighterThumbnailsDrawerHelper::DrawThumbnail(*gladiatorThumb, fighter, fighter->id + "_AVAILABLE_FIGHTER");
}

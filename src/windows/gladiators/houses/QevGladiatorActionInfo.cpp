/*
 * One row in the list of a house: a gladiator, his state there and the button to train or heal
 * him. Initialize sets what stays the same for him and ends in UpdateStatus, which has HouseWork
 * judge the case and Show turn the result into visible parts. OnFrame then moves the bar of a
 * running task, or calls UpdateStatus again when his health has changed. Show sets all the parts
 * that depend on the state, as a row can go from one state to another.
 */
#include "windows/gladiators/houses/QevGladiatorActionInfo.h"

#include "core/texts/GladiatorName.h"
#include "engine/base/figures.h"
#include "engine/ui/display.h"
#include "engine/ui/image.h"
#include "engine/ui/surface.h"
#include "engine/ui/text.h"
#include "engine/world/tween.h"
#include "rules/city/buildings/TrainingBuilding.h"
#include "rules/city/gladiators/CityFighter.h"
#include "rules/gladiators/classes/FighterClasses.h"
#include "rules/gladiators/levels/FighterLevels.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/common/prices/QevBuyHardButton.h"
#include "windows/common/prices/QevMultiResourceButton.h"
#include "windows/common/thumbnails/Thumbnail.h"
#include "windows/gladiators/fighter/FighterWindow.h"
#include "windows/gladiators/fighter/GladiatorPage.h"
#include "windows/gladiators/widgets/TrainingProgressSlider.h"

DESCRIBE(QevGladiatorActionInfo) {
  type.Base<Component>();
  FIELDS(iconGladiator, classImg, levelUpBadge, gladiatorNameTxt, gladiatorLevelTxt, power, extraPower, disabledTxt,
         doneTxt, powerGrp, runningGrp, lifeBar, workBar, actionButton, hardButton, infoButton, highlight);
}

using Veltrin::TaskManaging::Task;

void QevGladiatorActionInfo::OnCreate() {
  infoButton->OnClickEvent.Add(this, [this](Object&) {
    if (gladiator) QevWindow::Of<FighterWindow>().OpenWithOwnedFighter(gladiator->Data);
  });
}

void QevGladiatorActionInfo::Initialize(CityFighter& shown, ActionBuilding& building) {
  gladiator = shown;
  myBuilding = building;
  auto& fighter = shown.Data;
  gladiatorNameTxt->text = shown.GetGladiatorName();
  gladiatorLevelTxt->text = GladiatorWords::RankAndLevel(fighter->lvlData.metaLvl);
  classImg->icon = FighterClasses::GetClassSprite(fighter->type);
  bool trains = dynamic_cast<TrainingBuilding*>(&building);
  lifeBar->fill = trains ? "saffron" : "green";
  // A row can be set up again for somebody else. The old pulse has to end and the scale to return
  // to 1, or the new one would start from some size in between.
  Tweens::Kill(*levelUpBadge);
  levelUpBadge->SetLocalScale(vec3(1));
  if (trains) Tweens::Scale(*levelUpBadge, vec3(1.2f, 1.2f, 1), 1).Loops(-1, true);  // here he can rise
  FighterThumbnailsDrawerHelper::DrawThumbnail(*iconGladiator, fighter, fighter->id + "_ACTION_INFO");
  UpdateStatus();
}

void QevGladiatorActionInfo::UpdateStatus() {
  // Does nothing until Initialize has set both, or once one of them is gone.
  if (gladiator && myBuilding) Show(HouseWork::Of(*myBuilding, *gladiator));
}
void QevGladiatorActionInfo::Highlight() {
  // Switched off first, so that it is newly switched on even if it was still active from the last
  // time.
  highlight->SetActive(false);
  highlight->SetActive(true);
  Tweens::PunchScale(*infoButton->object, {0.12f, 0.12f, 0}, 0.4f, 1, 1);
}
void QevGladiatorActionInfo::Show(const HouseWork& work) {
  using State = HouseWork::State;
  bool trains = dynamic_cast<TrainingBuilding*>(myBuilding.Get());
  // A task that runs in another house doesn't count: the row then shows neither work bar nor hard
  // button.
  running = work.state == State::Running ? work.task : nullptr;
  // Kept for OnFrame, which compares against it to notice healing that didn't come from here.
  health_ = gladiator->GetHealthProgress();
  if (trains) {
    lifeBar->Get<TrainingProgressSlider>()->Initialize(*gladiator->Data, false);
  } else {
    lifeBar->value = health_;
    lifeBar->text = ReadableHealth(health_);
    // In an infirmary the life bar makes room while the work bar runs, and for the reason of a
    // refusal.
    lifeBar->object->SetActive(work.state == State::Ready || work.state == State::Done);
  }
  // Holds for training only. There a refusal hides badge and power; in an infirmary the badge
  // depends on experience alone, and the power is hidden anyway because HouseWork leaves it at 0.
  bool isTurnedAway = trains && work.state == State::Refused;
  levelUpBadge->SetActive(!isTurnedAway && FighterLevels::HasEnoughExperience(*gladiator->Data));
  powerGrp->SetActive(!isTurnedAway && work.power > 0);
  power->text = Grouped(work.power);
  extraPower->text = work.extraPower > 0 ? "+" + Grouped(work.extraPower) : "";
  runningGrp->SetActive(running != nullptr);
  hardButton->object->SetActive(running != nullptr);
  disabledTxt->object->SetActive(work.state == State::Refused);
  disabledTxt->text = work.refusal;
  doneTxt->object->SetActive(work.state == State::Done && !trains);
  // Done means two things here. A healed gladiator has no more business in the infirmary and looks
  // like a refused one, while a fully trained one keeps his normal card and a button.
  bool isOff = work.state == State::Refused || (work.state == State::Done && !trains);
  Get<Surface>()->look = isOff ? SurfaceLook::Locked : SurfaceLook::Card;
  iconGladiator->grey = isOff;
  actionButton->object->SetActive(work.state == State::Ready || (work.state == State::Done && trains));
  actionButton->normalColor = work.state == State::Done ? "stone" : "saffron";  // then a press only says so
  // Replaces the training action, so that a press costs nothing and starts nothing.
  if (work.state == State::Done && trains)
    actionButton->Initialize(
        {}, 0, [](bool) { ErrorMessageManager::Tell({"GLADIATOR_MAX_TRAINED"}); }, "FULLY_TRAINED");
  // Starts at 1, the full price, and is changed by the call. If it comes back as 0.9 the button
  // marks the cost as lowered; if it is still 1, it doesn't.
  float cost = 1;
  ActionBuilding::GetCostBonus(cost);
  actionButton->costIsLowered = cost < 1;
  actionButton->timeIsLowered = myBuilding->GetTimeBonusReduction(BonusTypes::HEALING_TRAINING_TIME) < 1;
  if (work.state == State::Ready)
    actionButton->Initialize(
        {work.cost}, work.seconds,
        [this, trains](bool) {
          // Gladiator and house are read at the press, so it acts on whoever the row shows then.
          myBuilding->DoAction(*gladiator,
                               trains ? ActionBuilding::TRAINING_BUILDING : ActionBuilding::INFIRMARY_BUILDING);
        },
        trains ? "TRAIN" : "HEAL");
  if (running) hardButton->Initialize(running, "", "Gladiator");
}

void QevGladiatorActionInfo::OnFrame() {
  // A potion heals, too.
  if (!running && gladiator && health_ != gladiator->GetHealthProgress()) UpdateStatus();
  // Asked after the refresh above, which may just have found a running task; its bar is then
  // filled in the same frame.
  if (!running) return;
  workBar->value = running->GetProgress();
  // The time is up but the task still waits to be completed by hand, so a message takes the place
  // of the remaining time.
  bool isDone = running->status == Veltrin::TaskManaging::Status::WAITING_MANUAL_COMPLETE;
  workBar->text =
      isDone ? Words::Key("TASK_COMPLETE") : Words(Task::GetFormatedDate(float(running->GetRemainingSeconds())));
}

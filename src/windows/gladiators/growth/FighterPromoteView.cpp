/*
 * Shows a fighter's next growth step with its price, or celebrates one already taken. Open stores
 * which of the two it is, then ShowStep writes the comparison and ShowOffer decides between price
 * button, quick completion and refusal. A timer repeats ShowOffer outside celebrations and looks
 * for a finished task, which TakeFinishedLevel completes. When a level-up of the shown fighter is
 * announced, HandleLeveledUp sends the window back here to celebrate.
 */
#include "windows/gladiators/growth/FighterPromoteView.h"

#include "core/tasks/TaskManager.h"
#include "core/texts/VeltrinLocalization.h"
#include "engine/base/figures.h"
#include "engine/ui/display.h"
#include "engine/ui/image.h"
#include "engine/ui/surface.h"
#include "engine/ui/text.h"
#include "rules/city/levels/TrainingLevelUpTraskProperty.h"
#include "rules/gladiators/classes/FighterClasses.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/common/prices/QevBuyHardButton.h"
#include "windows/common/prices/QevMultiResourceButton.h"
#include "windows/gladiators/GladiatorCity.h"
#include "windows/gladiators/fighter/FighterWindow.h"
#include "windows/gladiators/fighter/GladiatorPage.h"
#include "windows/gladiators/fighter/MoreInfoView.h"

DESCRIBE(FighterPromoteView) {
  type.Base<Component>();
  FIELDS(levelUpClip, levelUpParticlesClip, fighterImg, fighterNameTxt, fighterDescriptionTxt, levelUpDarkBackground,
         levelUptext, currentLevelTxt, nextLevelTxt, power1, power2, rank, NextRangeText, levelingUpRemainingTime,
         currentLevelText, unlocksParent, heroPackageBar, rowList, unlocksList, packages, RangeSlider,
         multiResourcesButtonInstance, buyHardButton, continueButton);
}

void FighterPromoteView::OnCreate() {
  continueButton->OnClickEvent.Add(this, [this](Object&) { parent->Close(false); });
}
void FighterPromoteView::OnEnable() {
  // Added and removed along with the page's being enabled, so a disabled page does not answer a
  // level-up.
  TrainingLevelUpTraskProperty::OnLevelUpDone.Add(this, &FighterPromoteView::HandleLeveledUp);
  Every(1, [this] {
    // The page can be enabled before its first Open, when there is no fighter yet.
    if (fighter && !isCelebrating_) ShowOffer();
    TakeFinishedLevel();
  });
}
void FighterPromoteView::OnDisable() {
  TrainingLevelUpTraskProperty::OnLevelUpDone.Remove(this, &FighterPromoteView::HandleLeveledUp);
}

void FighterPromoteView::Open(const Gladiator& shown, bool celebrates, bool isNew) {
  fighter = shown;
  levelUpAnimation = celebrates;
  newFighter = isNew;
  // Set before the page is activated and filled, because the timer, ShowStep and ShowOffer all
  // read these flags.
  isCelebrating_ = feastIsDue_ = celebrates || isNew;
  object->SetActive(true);
  Get<Panel>()->icon = FighterClasses::GetClassSprite(fighter->type);
  fighterDescriptionTxt->text = Words::Key(MoreInfoView::GetDescriptionKey(*fighter));
  // Clears what an earlier celebration may have left on the page.
  levelUpDarkBackground->alpha = 0;
  levelUptext->object->SetActive(false);
  continueButton->object->SetActive(false);
  ShowStep();
  ShowOffer();
  // In a window that is still closing it comes to that when it is back.
  if (IsActiveAndEnabled()) After(0, [this] { TakeFinishedLevel(); });
}

// A step whose time is over is the player's: the feast begins by itself.
void FighterPromoteView::TakeFinishedLevel() {
  if (!fighter || isCelebrating_ || GrowthOffer::Of(*fighter).action != GrowthOffer::Action::Celebrate) return;
  // Find can't give null here: Celebrate is offered only when this same lookup has found a task.
  GladiatorTasks::Find(*fighter, TaskTypes::LEVELING_UP)->ChangeStatus(Veltrin::TaskManaging::Status::COMPLETED, true);
}

void FighterPromoteView::ReOpen() {
  fighterNameTxt->text = GladiatorWords::GetGladiatorName(*fighter);
  // The model arrives on a later frame, when the page may be gone; the Ref is tested for that.
  auto rendered = [self = Ref(this)](Object& model) {
    if (self) self->OnRendered(model);
  };
  parent->InstantiateAndRenderFighter(fighter, *fighterImg, rendered);
}

void FighterPromoteView::Close() {
  Tweens::Kill(*this);
  object->SetActive(false);
}

void FighterPromoteView::ShowStep() {
  GrowthStep step = levelUpAnimation ? GrowthStep::Taken(*fighter) : GrowthStep::Next(*fighter);
  levelUptext->text = step.isPromotion || step.isAscension ? Words(step.to) : Words::Key("LEVEL_UP");
  currentLevelTxt->text = step.from;
  nextLevelTxt->text = step.to;
  power1->text = Grouped(step.fromPower);
  power2->text = Grouped(step.toPower);
  // Open has just set both flags together, so its rows get false. It is true only if the step is
  // shown again after the feast was used up.
  bool isCounted = levelUpAnimation && !feastIsDue_;
  rowList.Resize(int(step.stats.size()));
  for (int i = 0; i < rowList.Count(); ++i) rowList[i].Initialize(step.stats[size_t(i)], isCounted, i % 2 == 1);
  unlocksParent->SetActive(!step.unlocks.empty() && !levelUpAnimation && !newFighter);
  unlocksList.Show(step.unlocks, [this](PromoteUnlockInfo& row, auto& entry) { row.Initialize(*fighter, entry); });
  auto level = fighter->lvlData;
  // Ranks count from 0: rank 1 is shown as 2, with 3 as the next.
  rank->text = Words::Key("_RANK").Get() + " " + std::to_string(level.rank + 1);
  NextRangeText->text = Words::Key("_RANK").Get() + " " + std::to_string(level.rank + 2);
  for (Rect* part : {static_cast<Rect*>(RangeSlider.Get()), static_cast<Rect*>(NextRangeText.Get())})
    part->object->SetActive(level.rank + 1 < FighterData::MAX_RANKS_PLAYER);
  // Progress within the rank: in a rank of 10 levels, lvl 3 gives 0.3 now and 0.4 after the next
  // step.
  RangeSlider->value = float(level.lvl) / float(FighterData::LEVELS_PER_RANK);
  RangeSlider->next = float(level.lvl + 1) / float(FighterData::LEVELS_PER_RANK);
}

void FighterPromoteView::ShowPackages(const GrowthOffer& offer) {
  // Fighters without packages have a total of 0, which hides the bar. With 2 of 5 paid, the first
  // two marks are filled and the text reads 2/5.
  heroPackageBar->SetActive(offer.allPackages > 0 && !levelUpAnimation);
  packages.Resize(offer.allPackages);
  for (int i = 0; i < packages.Count(); ++i) packages[i].value = i < offer.packages;
  currentLevelText->text = std::to_string(offer.packages) + "/" + std::to_string(offer.allPackages);
}

void FighterPromoteView::ShowOffer() {
  using Action = GrowthOffer::Action;
  GrowthOffer offer = GrowthOffer::Of(*fighter);
  ShowPackages(offer);
  bool isBusy = offer.action == Action::Finish;
  bool isOver = offer.action == Action::Celebrate;
  // The price button needs something to buy and nothing against it: no running or finished task,
  // no celebration, no refusal.
  bool isForSale = offer.action != Action::Nothing && !isBusy && !isOver && !isCelebrating_ && !offer.refusal;
  levelingUpRemainingTime->text = isCelebrating_ ? ""
                                  : isBusy       ? GladiatorTasks::Describe(*fighter, TaskTypes::LEVELING_UP)
                                                 : offer.refusal.Text();
  levelingUpRemainingTime->tone = isBusy ? Tone::Second : Tone::Loss;
  multiResourcesButtonInstance->object->SetActive(isForSale);
  buyHardButton->object->SetActive(isBusy && !isCelebrating_);
  if (isForSale)
    multiResourcesButtonInstance->Initialize(offer, offer.titleKey, [self = Ref(this)] {
      if (self) self->Pay();
    });
  // Beyond this point a task exists, since Finish is offered only for a running one.
  if (!isBusy) return;
  auto task = GladiatorTasks::Find(*fighter, TaskTypes::LEVELING_UP);
  buyHardButton->Initialize(task, "", "Promote Window Quick Complete");
}

void FighterPromoteView::Pay() {
  // Holds on to the fighter, because reopening the page assigns the member anew.
  Gladiator grows = fighter;
  // The offer is worked out afresh, as it may have changed since the button was drawn.
  switch (GrowthOffer::Of(*grows).action) {
    case GrowthOffer::Action::LevelUp:
      GladiatorCity::Get().StartLevelingUp(grows);
      break;
    case GrowthOffer::Action::Package:
      HeroGrowth::BuyPackage(*grows);
      break;
    case GrowthOffer::Action::Ascend:
      if (HeroGrowth::Ascend(*grows)) parent->OpenPromoteFighter(grows, true, true);
      // Skips the refresh below: after a successful ascension the window has been asked to show
      // the page anew.
      return;
    default:
      break;
  }
  // Shows the new state at once, for instance the started task, without waiting for the timer.
  if (!isCelebrating_) ShowOffer();
}

void FighterPromoteView::HandleLeveledUp(const Gladiator& grown) {
  // Compares pointers, so only the very object on this page counts. A copy of the pointer is
  // handed on, so it stays valid even if opening replaces the one that was referred to.
  if (grown == fighter) parent->OpenPromoteFighter(Gladiator(grown), true, false);
}

/*
 * Fills and updates the main page of one gladiator. Open sets the current fighter and draws
 * everything; after that a timer, used potions and changed equipment redraw parts of it. SetStats
 * builds the stats that SetUnlocks and Refresh read, so it has to run before them whenever the
 * fighter has changed. Refresh takes the state of bars, messages and buttons from one
 * GladiatorPage, so they agree with each other. The arrows go through the parent window, which
 * opens the page again with the neighbour.
 */
#include "windows/gladiators/fighter/FighterDetailView.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "engine/base/figures.h"
#include "engine/render/figure_view.h"
#include "engine/ui/button.h"
#include "engine/ui/display.h"
#include "engine/ui/image.h"
#include "engine/ui/surface.h"
#include "engine/ui/text.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/gladiators/classes/FighterClasses.h"
#include "rules/gladiators/models/FighterFigure.h"
#include "rules/gladiators/stats/GladiatorStats.h"
#include "rules/items/consumables/ConsumableItemPrefab.h"
#include "windows/common/displays/RarityStars.h"
#include "windows/common/popups/WhyNot.h"
#include "windows/gladiators/equipment/FighterDetailConsumablesOverlay.h"
#include "windows/gladiators/equipment/FighterDetailSlot.h"
#include "windows/gladiators/fighter/FighterWindow.h"
#include "windows/gladiators/skills/SkillsRevealController.h"
#include "windows/gladiators/widgets/BetterWeaponAvailableBadge.h"
#include "windows/gladiators/widgets/StatDetail.h"
#include "windows/gladiators/widgets/TrainingProgressSlider.h"

Event<> FighterDetailView::onConsumableUsed;

DESCRIBE(FighterDetailView) {
  type.Base<Component>();
  FIELDS(weaponsSound, shieldsSound, utilsSound, fighterImg, rarityStars, helmetItem, leftItem, rightItem, utility0Item,
         utility1Item, nameTxt, powerTxt, powerChange, rankTxt, growthIcon, healTaskMsg, trainTaskMsg, cantPromoteError,
         heroTraining, mainStats, expSlider, healthSlider, consumableHealthSlider, consumableXPSlider, trainingSlider,
         consumablesTrainingSlider, skillsGrp, itemsOverlay, consumableOverlay, statsGroup, consumablesGroup,
         actionsGroup, gladiatorTraining, moreStatsBtn, evolutionBtn, healBtn, trainBtn, sellBtn, leftBtn, rightBtn,
         inputName, promoteBtn, consumablesBtn, shareFighterButton, customizationButton);
}

void FighterDetailView::OnCreate() {
  leftBtn->OnClickEvent.Add(this, [this](Object&) { Browse(-1); });
  rightBtn->OnClickEvent.Add(this, [this](Object&) { Browse(1); });
  healBtn->OnClickEvent.Add(this, &FighterDetailView::OnHealTouch);
  trainBtn->OnClickEvent.Add(this, &FighterDetailView::OnTrainTouch);
  sellBtn->OnClickEvent.Add(this, &FighterDetailView::OnSellTouch);
  promoteBtn->OnClickEvent.Add(this, &FighterDetailView::OnPromoteOrLevelUp);
  shareFighterButton->OnClickEvent.Add(this, &FighterDetailView::ShareFighterButton_OnClickEvent);
  customizationButton->OnClickEvent.Add(this, &FighterDetailView::OnCustomizationButton);
  consumablesBtn->OnClickEvent.Add(this, &FighterDetailView::OnCosumablesSelect);
  moreStatsBtn->OnClickEvent.Add(this, [this](Object&) { parent->OpenMoreInfo(currentFighter_); });
  evolutionBtn->OnClickEvent.Add(this, [this](Object&) { parent->OpenEvolution(currentFighter_, true); });
  inputName->OnClickEvent.Add(this, [this](Object&) { parent->OpenFighterWriteNameView(currentFighter_); });
}

// These events belong to the classes and not to single objects, so the page listens only while it
// is enabled. Whatever is added here has to be removed in OnDisable as well.
void FighterDetailView::OnEnable() {
  FighterDetailSlot::onSlotTouch.Add(this, &FighterDetailView::OnSlotTouch);
  FighterDetailItemSelect::onSelectItem.Add(this, &FighterDetailView::OnEquipItem);
  FighterDetailItemsOverlay::onOpenClose.Add(this, &FighterDetailView::OnOpenCloseOverlay);
  FighterDetailConsumablesOverlay::onOpenClose.Add(this, &FighterDetailView::OnConsumablesWindowClosed);
  ConsumableItemPrefab::OnConsumableUsed.Add(this, &FighterDetailView::ConsumableUsedHandler);
  Every(1, [this] {
    // Open activates the page before it sets the fighter, so the page can be enabled with nobody
    // to show.
    if (!currentFighter_) return;
    SetStats(false);  // training fades while somebody looks on
    Refresh();
  });
}
// Mirrors OnEnable; a listener forgotten here would let a hidden page go on reacting.
void FighterDetailView::OnDisable() {
  FighterDetailSlot::onSlotTouch.Remove(this, &FighterDetailView::OnSlotTouch);
  FighterDetailItemSelect::onSelectItem.Remove(this, &FighterDetailView::OnEquipItem);
  FighterDetailItemsOverlay::onOpenClose.Remove(this, &FighterDetailView::OnOpenCloseOverlay);
  FighterDetailConsumablesOverlay::onOpenClose.Remove(this, &FighterDetailView::OnConsumablesWindowClosed);
  ConsumableItemPrefab::OnConsumableUsed.Remove(this, &FighterDetailView::ConsumableUsedHandler);
}

void FighterDetailView::Open(Gladiator fighter) {
  object->SetActive(true);
  // Compares pointers: opening the same gladiator again, as after a new name, leaves the item list
  // open.
  bool isAnother = currentFighter_ != fighter;
  currentFighter_ = fighter;
  if (isAnother) itemsOverlay->Close();
  // What closed with the window did so when nobody here listened.
  ShowPotions(consumableOverlay->object->IsActiveSelf());
  // With the list closed no place may stay marked, for instance one chosen for the gladiator shown
  // before.
  if (!itemsOverlay->object->IsActiveSelf())
    for (FighterDetailSlot* place : Places()) place->Select(false);
  bool isHero = fighter->type == FighterTypes::HERO;
  Panel& panel = *Get<Panel>();
  panel.title = Words::Key(isHero ? "HERO_DETAILS" : "GLADIATOR_DETAIL");
  nameTxt->text = Words::Name(GladiatorWords::GetGladiatorName(*fighter));
  panel.icon = FighterClasses::GetClassSprite(fighter->type);
  rankTxt->text = GladiatorWords::RankAndLevel(fighter->lvlData.metaLvl);
  rarityStars->SetRarity(fighter->rarity);
  // The order matters: the power is brought up to date, then SetStats builds stats_, then
  // SetUnlocks and Refresh use it.
  FighterManager::RefreshPower(*fighter);
  // No animation, as the numbers shown before may belong to another gladiator.
  SetStats(false);
  SetUnlocks();
  skillsGrp->ConfigSkills(fighter);
  skillsGrp->Initialize(fighter);
  Refresh();
  // With nobody else of the kind, Browse would only come back to the same one.
  for (auto& arrow : {leftBtn, rightBtn}) arrow->object->SetActive(Fellows().size() > 1);
  // A hero has a training display of his own and can be neither renamed, sold nor customized from
  // here.
  gladiatorTraining->SetActive(!isHero);
  heroTraining->object->SetActive(isHero);
  inputName->object->SetActive(!isHero);
  sellBtn->object->SetActive(!isHero);
  customizationButton->object->SetActive(currentFighter_->type != FighterTypes::HERO);
  // Set both ways on each opening, so the buttons work again once the player is no longer a
  // spectator.
  for (auto& button : {customizationButton, shareFighterButton, consumablesBtn, moreStatsBtn, evolutionBtn, inputName})
    button->SetInteractable(!CurrentGame::isSpectator);
  ShowGladiator();
}

void FighterDetailView::Close() {
  itemsOverlay->Close();
  consumableOverlay->Close();
  object->SetActive(false);
}

void FighterDetailView::ShowGladiator() { parent->InstantiateAndRenderFighter(currentFighter_, *fighterImg); }

// Rebuilds the stats, shows them and keeps the numbers in shownStats_ for the next comparison. The
// power is added behind the main stats, which is why back() reads it. If 100 was shown and the
// power is now 120, an animated call floats a change of 20.
void FighterDetailView::SetStats(bool animate) {
  stats_ = GladiatorStats::Of(*currentFighter_);
  std::vector<int> now = StatDetail::ShowMain(mainStats, *stats_, FighterStatsSetUp::GetGlobalBonus(*stats_));
  now.push_back(stats_->GetPower(false));
  powerTxt->text = Grouped(now.back());
  // On the first call shownStats_ is still empty, and then there is nothing to compare with.
  if (animate && shownStats_.size() == now.size()) {
    FloatChange(*powerChange, now.back() - shownStats_.back());
    for (int i = 0; i < mainStats.Count(); ++i) mainStats[i].ShowChange(now[size_t(i)] - shownStats_[size_t(i)]);
  }
  // Kept without animation too, so that a later change counts from what is really on the page.
  shownStats_ = std::move(now);
}

std::vector<FighterDetailSlot*> FighterDetailView::Places() const {
  return {helmetItem.Get(), leftItem.Get(), rightItem.Get(), utility0Item.Get(), utility1Item.Get()};
}

// Show tells whether the place is open to this gladiator. A closed one gets no hint of something
// better, as nothing could be worn there.
void FighterDetailView::SetUnlocks() {
  for (FighterDetailSlot* place : Places()) {
    const bool isOpen = place->Show(*currentFighter_);
    if (CurrentGame::isSpectator) place->Get<VeltrinButton>()->SetInteractable(false);
    place->ShowBetter(isOpen && BetterWeaponAvailableBadge::IsAvailable(*currentFighter_, *stats_, place->slotType));
  }
}

// Runs every second as well as after changes, so each thing set here is set for both outcomes.
// stats_ must already belong to the current fighter.
void FighterDetailView::Refresh() {
  GladiatorPage page = GladiatorPage::Of(*currentFighter_, *stats_);
  healthSlider->value = consumableHealthSlider->value = page.health.value;
  healthSlider->text = page.health.text;
  // The cast cuts off and does not round: 0.758 reads as 75.
  consumableHealthSlider->text = std::to_string(int(page.health.value * 100)) + healthUnit_;
  // No model while it is still being built; the wounds then show with a later Refresh.
  auto* figure = parent->FighterGO() ? parent->FighterGO()->GetInChildren<FigureView>() : nullptr;
  if (figure) FighterFigure::ShowWounds(*figure, page.health.value);
  expSlider->value = consumableXPSlider->value = page.growth.value;
  expSlider->text = consumableXPSlider->text = page.growth.text;
  growthIcon->icon = page.isAscending ? "wing" : "xp";
  trainingSlider->Initialize(*currentFighter_, true);
  consumablesTrainingSlider->Initialize(*currentFighter_, true);
  healTaskMsg->text = page.healing;
  healTaskMsg->object->SetActive(!page.healing.empty());
  trainTaskMsg->text = page.training;
  trainTaskMsg->object->SetActive(!page.training.empty());
  // A refusal is shown only where no learning message exists. With both texts set the learning
  // wins, and the top level goes before either.
  const bool isTurnedAway = page.learning.empty() && !page.refusal.empty();
  cantPromoteError->text = page.isAtTop   ? VeltrinLocalization::Get("MAX_LEVEL_REACHED")
                           : isTurnedAway ? page.refusal
                                          : page.learning;
  cantPromoteError->tone = isTurnedAway ? Tone::Loss : Tone::Second;
  healBtn->SetInteractable(page.canHeal);
  trainBtn->SetInteractable(page.canTrain);
  sellBtn->SetInteractable(page.canSell);
  promoteBtn->object->SetActive(!page.isAtTop);
  promoteBtn->SetInteractable(page.canGrow);
  // A gladiator at the top has no promote button left to pulse.
  PulsePromotion(page.canGrow && !page.isAtTop);
  promoteBtn->Get<Button>()->label = Words::Key(page.growthKey);
  // The reasons come from the same page as the states above, so a button and its explanation
  // change together.
  WhyNot::Say(*healBtn, page.noHealing);
  WhyNot::Say(*trainBtn, page.noTraining);
  WhyNot::Say(*sellBtn, page.noSale);
  WhyNot::Say(*promoteBtn, page.noGrowth);
}

// As long as it can be pressed.
void FighterDetailView::PulsePromotion(bool on) {
  // Refresh asks every second. Without this return a running pulse would be killed and started
  // afresh each time.
  if (on == levelUpTweener.IsActive()) return;
  constexpr float SIZE = 1.1f, SECONDS = 0.8f;
  levelUpTweener.Kill();
  // A killed tween can leave the button somewhere between 1 and 1.1, so its size is put back
  // first.
  promoteBtn->object->SetLocalScale(vec3(1));
  if (on) levelUpTweener = Tweens::Scale(*promoteBtn->object, vec3(SIZE), SECONDS).Loops(-1, true);
}

// Heroes are listed with heroes and the others with the others, in the order of the shown game.
// Browse walks through this list, and Open uses its size for the arrows.
std::vector<FighterDetailView::Gladiator> FighterDetailView::Fellows() const {
  std::vector<Gladiator> fellows;
  bool isHero = currentFighter_->type == FighterTypes::HERO;
  for (auto& fighter : CurrentGame::ShownGame()->fighters)
    if ((fighter->type == FighterTypes::HERO) == isHero) fellows.push_back(fighter);
  return fellows;
}

void FighterDetailView::Browse(int step) {
  auto fellows = Fellows();
  auto shown = std::find(fellows.begin(), fellows.end(), currentFighter_);
  // The shown one may have left the list in the meantime; then there is no neighbour to go to.
  if (shown == fellows.end()) return;
  int count = int(fellows.size());
  // Read before the switch, which may close the potions.
  bool showsPotions = consumableOverlay->object->IsActiveSelf();
  // The count is added because % keeps a minus sign in C++. With 4 fellows, back from the first
  // gives (0 - 1 + 4) % 4 = 3, the last; on from the last gives (3 + 1 + 4) % 4 = 0.
  parent->OpenWithOwnedFighter(fellows[size_t((int(shown - fellows.begin()) + step + count) % count)]);
  // This call toggles, so it brings the potions back only if the switch has closed them.
  if (showsPotions) OnCosumablesSelect(*object);
}

#pragma once
#include "data/enums/ConsumableType.h"
#include "data/enums/SlotType.h"
#include "engine/files/assets.h"
#include "engine/sound/clip.h"
#include "engine/ui/rows.h"
#include "engine/world/tween.h"
#include "windows/common/VeltrinButton.h"
#include "windows/gladiators/equipment/FighterDetailItemsOverlay.h"
#include "windows/gladiators/fighter/GladiatorPage.h"

class Bar;
class Button;
class FighterDetailConsumablesOverlay;
class FighterDetailSlot;
class FighterWindow;
class RarityStars;
class SkillsRevealController;
class StatDetail;
class TrainingProgressSlider;

// The main page of a gladiator: who it is and how strong, what it wears and knows, and whatever can be done with it.
class FighterDetailView : public Component {
 public:
  using Gladiator = std::shared_ptr<FighterData>;
  static Event<> onConsumableUsed;  // on the one that is shown, and the page tells so
  DESCRIBED_CLASS(FighterDetailView)

  void Setup(FighterWindow& window) { parent = window; }
  void Open(Gladiator fighter);  // a copy: whoever is shown is opened again
  void Close();
  const Gladiator& CurrentFighter() const { return currentFighter_; }
  static bool Rename(FighterData& fighter, const std::string& name);  // and saves; false for the same name

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  void ShowGladiator();
  void SetStats(bool animate);
  void SetUnlocks();
  void Refresh();  // bars, tasks and what can be pressed
  void PulsePromotion(bool on);
  void ShowPotions(bool on);
  void Browse(int step);
  std::vector<Gladiator> Fellows() const;

  void OnSlotTouch(SlotType slot);
  void OnOpenCloseOverlay(bool isOpened, SlotType slot);
  void OnEquipItem(const GladiatorEquipment::Item& item);
  void ConsumableUsedHandler(ConsumableType type, FighterData& fighter);
  void OnConsumablesWindowClosed() { ShowPotions(false); }
  void OnCosumablesSelect(Object&);
  void OnHealTouch(Object&);
  void OnTrainTouch(Object&);
  void OnPromoteOrLevelUp(Object&);
  void OnCustomizationButton(Object&);
  void OnSellTouch(Object&);
  void ShareFighterButton_OnClickEvent(Object&);
  std::vector<FighterDetailSlot*> Places() const;

  Ref<FighterWindow> parent;
  Ref<Image> fighterImg, growthIcon;
  Ref<RarityStars> rarityStars;
  Ref<FighterDetailSlot> helmetItem, leftItem, rightItem, utility0Item, utility1Item;
  Ref<Text> nameTxt, powerTxt, powerChange, rankTxt, healTaskMsg, trainTaskMsg, cantPromoteError, heroTraining;
  RowList<StatDetail> mainStats;
  Ref<Bar> expSlider, healthSlider, consumableHealthSlider, consumableXPSlider;
  Ref<TrainingProgressSlider> trainingSlider, consumablesTrainingSlider;
  Ref<SkillsRevealController> skillsGrp;
  Ref<FighterDetailItemsOverlay> itemsOverlay;
  Ref<FighterDetailConsumablesOverlay> consumableOverlay;
  Ref<Object> statsGroup, consumablesGroup, actionsGroup, gladiatorTraining;
  Ref<VeltrinButton> moreStatsBtn, evolutionBtn, healBtn, trainBtn, sellBtn, leftBtn, rightBtn, inputName, promoteBtn,
      consumablesBtn, shareFighterButton, customizationButton;
  AssetRef<SoundClip> weaponsSound{std::string("sounds/swing")}, shieldsSound{std::string("sounds/block")},
      utilsSound{std::string("sounds/button")};

  Tween levelUpTweener;
  const char* healthUnit_ = " %";  // beside the potions; closer to the figure once one has healed
  Gladiator currentFighter_;
  std::shared_ptr<FighterStats> stats_;
  std::vector<int> shownStats_;  // with the power first
};

#pragma once
#include "engine/ui/button.h"
#include "engine/ui/rows.h"
#include "engine/ui/scroll_view.h"
#include "rules/looks/FittingRoom.h"
#include "windows/common/QevWindow.h"
#include "windows/looks/TintOfferCard.h"

class CustomizationDetailView;

// Hair, tattoo, beard, skin or armour: which of them is being changed.
class BodyPartTile : public Component {
 public:
  std::function<void()> onChoose;
  DESCRIBED_CLASS(BodyPartTile)
  void Show(BodyPartType part, bool isChosen);

 protected:
  void OnCreate() override;
};

// Where the player changes the looks of one gladiator: he tries on what he likes, sees what it costs, and takes it or
// leaves it.
class CustomizationWindow : public QevWindow, public PressesAtOnce {
 public:
  using Gladiator = std::shared_ptr<FighterData>;
  static constexpr size_t MAX_NAME_LENGTH = 22;  // of the name that is shown
  // A tutorial lets him change something for nothing.
  enum class UIMode { None = -1, ShopMode, FreeMode };
  Event<> OnTutorialStageFinished;  // a tint was chosen
  DESCRIBED_CLASS(CustomizationWindow)

  // None keeps the mode.
  void OpenWithFighter(const Gladiator& fighter, bool keepSelection, UIMode mode = UIMode::None);
  void Open() override;  // back from below another window
  void Close(bool withAnimation) override;
  void HandleBackgroundClicked(Object& source) override;
  void OnTryToClose();  // asks first while something is tried on

  static void OpenShopWindow();  // for hard coins that are missing here

  UIMode Mode() const { return mode_; }
  void SetMode(UIMode mode) { mode_ = mode; }
  BodyPartType SelectedBodyPart() const { return part_; }
  // For tutorials: the colour of the armour is to be changed, and can't be taken back meanwhile.
  void ToggleResetAndRestartButtons(bool toggle);
  void TutorialSelectSlotAndWaitForColorPress();

 protected:
  void OnCreate() override;
  void OnEnable() override;

 private:
  int FirstSlotOf(BodyPartType part) const;
  void SetSelected(BodyPartType part);
  void SetSelectedColorSlot(int index);
  void SetStyle(int step);
  void OnTintSelected(const TintReward& chosen);
  void OnApplyButton(Object&);
  void OnRenameButton(Object&);
  void OnNameWritten(const std::string& name);
  void Browse(int step);
  void AskBefore(std::function<void()> leave);  // unless nothing would be lost

  void Refresh();  // everything that follows the looks
  void ShowParts();
  void ShowSlots();
  void ShowInventory();
  void ShowCost();
  void ShowOffer();
  void RefreshOfferTimer();
  std::vector<const TintReward*> ShownTints() const;

  Ref<CustomizationDetailView> preview;
  Ref<Text> fighterName, styleName, styleCounter, offerTimer, tintName, wildcards;
  RowList<BodyPartTile> parts;
  RowList<ColorSlot> colours;
  RowList<TintSlot> inventory;
  RowList<UICustomizationItem> cost;
  RowList<TintOfferCard> offer, offerBelow;  // also below the tints, where a colour is chosen
  Ref<ScrollView> tintScroll;
  Ref<Object> underHelmet, style, offers, tints, costText, wildcardCost, applyHighlight;
  Ref<VeltrinButton> previousStyle, nextStyle, resetPart, resetSlot, reset, apply, rename, leftBtn, rightBtn, toOffers;

  std::optional<FittingRoom> room_;
  UIMode mode_ = UIMode::ShopMode;
  BodyPartType part_ = BodyPartType::Armor;
  int slot_ = -1;  // of the part; none is chosen
  bool canReset_ = true;
};

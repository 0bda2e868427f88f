#pragma once
#include "engine/ui/display.h"
#include "engine/ui/rows.h"
#include "engine/ui/tab.h"
#include "windows/city/BuildingActions.h"
#include "windows/common/QevTabWindow.h"
#include "windows/common/prices/QevMultiResourceButton.h"
#include "windows/items/forge/ForgeChoice.h"
#include "windows/items/stores/QevItemSlotBase.h"

// An item that could lie on the anvil.
class QevForgeItemBase : public QevItemSlotBase {
 public:
  static Event<const ForgeChoice::Candidate&> OnSelectedItemClick;
  DESCRIBED_CLASS(QevForgeItemBase)
  void Initialize(const ForgeChoice::Candidate& candidate, bool isMain, bool isMelted);

 protected:
  void OnCreate() override;

 private:
  ForgeChoice::Candidate candidate_;
  Ref<Text> notSelectable;
  Ref<Object> forgeError, selected;  // selected: ticked, to be melted
};

// A place on the anvil.
class QevForgeItemSlot : public Component {
 public:
  Event<QevForgeItemSlot&> OnTouched;
  DESCRIBED_CLASS(QevForgeItemSlot)
  void Initialize(const ForgeChoice::Item& shown, bool canBeFilled = true);  // none: it is empty

 protected:
  void OnCreate() override;

 private:
  ForgeChoice::Item item;
  Ref<Thumbnail> icon;
  std::string belongs_;  // the icon on it while it is empty
};

// Items become better here by others that are melted down for them.
class QevForgeWindow : public QevTabWindow, public OpensForBuilding {
 public:
  Event<> OnOpen;
  DESCRIBED_CLASS(QevForgeWindow)
  using QevTabWindow::Open;
  void Open(int tab) override;
  void OpenFor(Building& building) override;
  void Close(bool withAnimation) override;

 protected:
  void OnCreate() override;
  void OnTab(int) override { ShowList(); }

 private:
  enum List { MAIN, SECONDARY };
  void ShowList();
  void ShowAnvil();
  void ShowExperience();
  void HandleChosen(const ForgeChoice::Candidate& candidate);
  void HandleMainTouched(QevForgeItemSlot&) { Select(MAIN); }
  void HandleMeltedTouched(QevForgeItemSlot&) { Select(SECONDARY); }
  void ForgeItem();
  void ToggleForging(bool on);
  void ShowForged(const ForgeChoice::Item& main, int levelBefore);

  ForgeChoice choice_;
  AssetRef<SoundClip> forgeSound;
  Ref<QevForgeItemSlot> mainSlot;
  RowList<QevForgeItemSlot> secondarySlots;
  RowList<QevForgeItemBase> slots;
  Ref<Text> message, levels, stats, nextLevelExp;
  Ref<Image> typeOfWeapon;  // which of its stats grows
  Ref<Bar> experienceBar;
  Ref<Object> blocker;  // lies over all while an item is forged
  Ref<QevMultiResourceButton> forgeButton;
};

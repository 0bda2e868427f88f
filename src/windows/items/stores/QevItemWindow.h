#pragma once
#include "data/items/ConsumableItemData.h"
#include "data/items/EquipableItemData.h"
#include "engine/ui/button.h"
#include "engine/ui/display.h"
#include "engine/ui/image.h"
#include "engine/ui/rows.h"
#include "engine/ui/text.h"
#include "rules/items/EquipableItemPrefab.h"
#include "windows/common/QevWindow.h"
#include "windows/common/displays/RarityStars.h"
#include "windows/gladiators/skills/FighterDetailSkill.h"
#include "windows/gladiators/widgets/StatDetail.h"

// One item, large: what it is worth now and what the forge can make of it. Here the player keeps it safe from being
// sold or melted.
class QevItemWindow : public QevWindow {
 public:
  using Item = std::shared_ptr<EquipableItemData>;
  Event<Object&> OnCloseItemWindow;
  DESCRIBED_CLASS(QevItemWindow)

  using QevWindow::Open;
  void Open(const Item& shown);
  void Open(const Item& shown, int oldLevel);  // it has just been forged: its stats grow before the player's eyes
  void Open(const std::shared_ptr<ConsumableItemData>& consumable);
  void Close(bool withAnimation) override;

 protected:
  void OnCreate() override;

 private:
  void Shape(vec2 window, float belowPicture);
  void Show(const GenericItemPrefab& kind, const std::string& description);
  void ShowStats(RowList<StatDetail>& rows, const EquipableItemDefinition& kind, int level);
  void ShowGains(const EquipableItemDefinition& kind, int oldLevel);
  void ShowForge(const EquipableItemDefinition& kind);
  void ShowLock();
  void ToggleLock(Object&);

  Item item;
  Ref<Image> itemImg, fighterClassImg;
  Ref<RarityStars> rarityStars;
  Ref<Text> levelTxt, rank, descriptionTxt, forgeTxt;
  Ref<Object> generalInfoGroup, forgeInfoGroup, maxLevelGroup, m_addonsGameObject;
  Ref<Bar> expBar;
  Ref<Text> nextLevelExp;
  Ref<Button> locked;
  RowList<Bar> forgeLevels;
  RowList<StatDetail> statsList, maxStatsList;
  RowList<FighterDetailSkill> skills;
};

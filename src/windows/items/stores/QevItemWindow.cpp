/*
 * Shows one item large, with a turning model, its stats and its state in the forge, and lets the
 * player lock it. The three Open methods share Shape and Show; equipment also fills the stats,
 * forge and skill parts, while a consumable hides them. The member item holds the equipment on
 * display and is null for a consumable, which is how the lock methods know there is nothing to
 * lock. Opening with an old level first opens as usual and then marks what has grown.
 */
#include "windows/items/stores/QevItemWindow.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "data/storage/SaveSoon.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/surface.h"
#include "engine/world/world.h"
#include "rules/fight/skills/SkillScriptableObject.h"
#include "rules/gladiators/classes/FighterClasses.h"
#include "rules/items/ForgeWeaponSO.h"
#include "rules/items/QevEquipableItemManager.h"
#include "rules/items/consumables/QevConsumableItemManager.h"
#include "windows/common/thumbnails/ObjectRenderer.h"
#include "windows/common/thumbnails/Thumbnail.h"
#include "windows/items/stores/QevItemSlotBase.h"

DESCRIBE(QevItemWindow) {
  type.Base<QevWindow>();
  FIELDS(itemImg, fighterClassImg, rarityStars, levelTxt, rank, descriptionTxt, forgeTxt, generalInfoGroup,
         forgeInfoGroup, maxLevelGroup, m_addonsGameObject, forgeLevels, expBar, nextLevelExp, locked, statsList,
         maxStatsList, skills);
}

namespace {
int Shown(const SerializableFighterStatModifier& stat, int level) {
  return StatDetail::Shown(stat.GetValue(level), !stat.isAdditive);
}
// Stats without effect are left out. ShowStats and ShowGains both use this list, so index i means
// the same stat in the rows and in the gains. The pointers lead into the definition and last no
// longer than it does.
std::vector<const SerializableFighterStatModifier*> StatsOf(const EquipableItemDefinition& kind) {
  std::vector<const SerializableFighterStatModifier*> stats;
  for (auto& stat : kind.stats)
    if (stat.IsDifferentFromDefault()) stats.push_back(&stat);
  return stats;
}
}  // namespace

void QevItemWindow::OnCreate() {
  QevWindow::OnCreate();
  locked->object->Get<VeltrinButton>()->OnClickEvent.Add(this, &QevItemWindow::ToggleLock);
}

void QevItemWindow::Open(const Item& shown) {
  const EquipableItemPrefab* prefab = QevEquipableItemManager::Instance().GetItemPrefabObjectData(shown->objPath);
  // Without a definition nothing opens, and a window already open keeps its item.
  if (!prefab) return;
  QevWindow::Open();
  Shape({1100, 640}, 120);
  // ShowForge and ShowLock read this member, so it is set before they are called.
  item = shown;
  const EquipableItemDefinition& kind = prefab->equipmentInfo;
  Show(*prefab, VeltrinLocalization::Get(kind.itemDescriptionKey));
  // Scrap and wildcards are not forged themselves, so the forge parts are hidden for both. Scrap
  // still shows its general facts, a wildcard doesn't.
  bool isMaterial = kind.type == EquipableType::SCRAP || kind.isForgeWildCard;
  bool isFinished = item->level >= kind.maxForgeLevel;
  generalInfoGroup->SetActive(!kind.isForgeWildCard);
  forgeInfoGroup->SetActive(!isMaterial);
  // A finished item has its best stats already in the first list, so the second would repeat them.
  maxLevelGroup->SetActive(!isMaterial && !isFinished);
  fighterClassImg->icon = FighterClasses::GetClassSprite(kind.canBeUsedBy);
  levelTxt->text = VeltrinLocalization::Get("LVL") + " " + std::to_string(kind.GetRelativeLevel());
  rank->text = Words::Key("FIGHTER_WEAPON_RANK_INFO", {std::to_string(kind.minimumRankForEquip + 1)});
  ShowStats(statsList, kind, item->level);
  ShowStats(maxStatsList, kind, kind.maxForgeLevel);
  if (!isMaterial) ShowForge(kind);
  skills.Show(kind.m_passiveSkills, [](FighterDetailSkill& row, auto& skill) { row.Initialize(*skill, 0); });
  m_addonsGameObject->SetActive(!kind.m_passiveSkills.empty());
  locked->object->SetActive(!kind.isForgeWildCard && !CurrentGame::isSpectator);
  ShowLock();
}

void QevItemWindow::Open(const Item& shown, int oldLevel) {
  Open(shown);
  // The definition is looked up again because the plain Open gives up without one, and then there
  // are no rows to mark.
  if (auto* prefab = QevEquipableItemManager::Instance().GetItemPrefabObjectData(shown->objPath))
    ShowGains(prefab->equipmentInfo, oldLevel);
}

void QevItemWindow::Open(const std::shared_ptr<ConsumableItemData>& consumable) {
  const ConsumableItemPrefab* prefab =
      QevConsumableItemManager::Instance().GetItemPrefabObjectData(consumable->objPath);
  if (!prefab) return;
  QevWindow::Open();
  Shape({900, 440}, 0);  // there is less to tell, and nothing below the picture
  // This also keeps a lock from reaching the equipment that was shown before.
  item = nullptr;
  Show(*prefab, prefab->GetConsumableItemDefinition().GetLocalizedDescription());
  for (const Ref<Object>& group : {generalInfoGroup, forgeInfoGroup, maxLevelGroup, m_addonsGameObject})
    group->SetActive(false);
  statsList.Clear();
  locked->object->SetActive(false);
}

void QevItemWindow::Shape(vec2 window, float belowPicture) {
  constexpr float MARGINS = 30;
  Get<Panel>()->size = window;
  // With 120 below the picture its height becomes -150 and its offset -30; with 0 they are -30 and
  // 0.
  itemImg->size.y = -MARGINS - belowPicture;
  itemImg->at.y = -belowPicture / 4;
}

void QevItemWindow::Show(const GenericItemPrefab& kind, const std::string& description) {
  Get<Panel>()->title = Words::Key(kind.GetItemDefinition().itemKey);
  rarityStars->SetRarity(kind.GetRarity());
  descriptionTxt->text = description;
  descriptionTxt->object->SetActive(!description.empty());
  // The window is used again for each item, and the last one may have been scrolled down.
  object->GetInChildren<ScrollView>()->SetOffset(0);
  Object* model = ItemThumbnailsDrawerHelper::MakeModel(kind.path);
  // The texts are complete by now, so an item without a model is shown without its picture.
  if (!model) return;
  constexpr ObjectRenderer::Lens LENS{15, 1, 30};
  ObjectRenderer::Instance().OpenInstantiated(*model, "DEFAULT_3D", *itemImg, LENS);
  auto& orbit = model->Add<OrbitalObject>();
  orbit.autoRotation = true;
  orbit.SetBtn(itemImg->object->Get<DragButton>());
  orbit.ToggleRotateAroundCenter();
}

void QevItemWindow::ShowStats(RowList<StatDetail>& rows, const EquipableItemDefinition& kind, int level) {
  rows.Show(StatsOf(kind), [&](StatDetail& row, auto* stat) {
    row.Initialize(stat->statModifier->fighterStat->sprite, stat->GetStatType(), stat->GetValue(level),
                   !stat->isAdditive);
  });
}
void QevItemWindow::ShowGains(const EquipableItemDefinition& kind, int oldLevel) {
  constexpr float SECONDS = 2.5f;
  auto stats = StatsOf(kind);
  bool hasGained = false;
  for (int i = 0; i < int(stats.size()); ++i) {
    // The gain is taken between the figures as they are shown, not between the exact values, so it
    // fits what the player reads: from 12 to 15 gives 3. Rounded this way, a new level can also
    // bring a gain of 0.
    int gain = Shown(*stats[size_t(i)], item->level) - Shown(*stats[size_t(i)], oldLevel);
    statsList[i].ShowChange(gain, "", SECONDS);
    hasGained |= gain > 0;
  }
  // If no figure grew there is nothing to wait for, and the buttons stay usable.
  if (!hasGained) return;
  // Nobody presses it away unread.
  for (VeltrinButton* button : World::Get().FindAll<VeltrinButton>()) button->Rest(SECONDS);
}

void QevItemWindow::ShowForge(const EquipableItemDefinition& kind) {
  bool isFinished = item->level >= kind.maxForgeLevel;
  forgeTxt->text = isFinished
                       ? Words::Key("MAX_LEVEL_REACHED")
                       : Words::Key("FORGE_LEVEL", {std::to_string(item->level), std::to_string(kind.maxForgeLevel)});
  forgeLevels.Resize(kind.maxForgeLevel);
  for (int i = 0; i < forgeLevels.Count(); ++i) {
    // At level 3 of 5 the bars 0 to 2 are full, 3 and 4 empty.
    forgeLevels[i].value = i < item->level ? 1 : 0;
    forgeLevels[i].Jump();
  }
  // At the maximum there is no next level to measure against, so the bar is simply full and the
  // table isn't asked.
  expBar->value = isFinished ? 1 : ForgeWeaponSO::Load()->GetExpBarRatio(*item);
  expBar->text = isFinished ? Words::Key("_MAX") : Words(QevItemSlotBase::GetForgeExpText(*item));
  expBar->Jump();
  nextLevelExp->object->SetActive(!isFinished);
  nextLevelExp->text = isFinished ? "" : QevItemSlotBase::GetMissingExpText(*item);
}

void QevItemWindow::ShowLock() {
  // The label names what a press will do, while the icon shows how things stand: a locked item
  // offers to be unlocked under a closed lock.
  locked->label = Words::Key(item && item->locked ? "ITEM_UNLOCK" : "ITEM_LOCK");
  locked->icon = item && item->locked ? "lock" : "lock-open";
}
void QevItemWindow::ToggleLock(Object&) {
  if (!item) return;
  item->locked ? item->UnlockItem() : item->LockItem();
  // The lock is part of the saved game, so the change is handed on for saving at once.
  SaveSoon();
  ShowLock();
}

void QevItemWindow::Close(bool withAnimation) {
  // A second Close does nothing, so OnCloseItemWindow is raised once for each time the window was
  // open.
  if (!IsOpened()) return;
  QevWindow::Close(withAnimation);
  // Show opened the model in the renderer; here it is given back.
  ObjectRenderer::Instance().CloseIn(*object);
  OnCloseItemWindow.Raise(*object);
}

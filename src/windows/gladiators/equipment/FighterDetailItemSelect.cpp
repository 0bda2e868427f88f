#include "windows/gladiators/equipment/FighterDetailItemSelect.h"

#include "engine/base/figures.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/surface.h"
#include "engine/ui/text.h"
#include "engine/ui/token.h"
#include "rules/items/EquipableItemPrefab.h"
#include "rules/items/ItemLooks.h"
#include "windows/common/VeltrinButton.h"
#include "windows/common/lists/UIScrollRectSnap.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/common/thumbnails/Thumbnail.h"
#include "windows/items/stores/QevItemWindow.h"

Event<const GladiatorEquipment::Item&> FighterDetailItemSelect::onSelectItem;

DESCRIBE(FighterDetailItemSelect) {
  type.Base<Component>();
  FIELDS(slot, icon, isEspecial, statImg, valueTxt, arrowImg, arrowParent, equippedText, infoButton);
}

void FighterDetailItemSelect::OnCreate() {
  Get<VeltrinButton>()->OnClickEvent.Add(this, &FighterDetailItemSelect::OnTouch);
  infoButton->OnClickEvent.Add(this, [this](Object&) { QevWindow::Of<QevItemWindow>().Open(choice_.item); });
  Get<ScrollAutoHideElement>()->OnShown.Add(this, &FighterDetailItemSelect::ShowIcon);
}

void FighterDetailItemSelect::Initialize(const Choice& choice) {
  if (!choice_.item || choice_.item->objPath != choice.item->objPath) {
    icon->Remove(true);
    StartRoutine(DrawWhenPlaced());
  }
  // What was just put on is not taken off by the same finger.
  if (choice_.item == choice.item && choice_.isEquipped != choice.isEquipped) Get<VeltrinButton>()->Rest();
  choice_ = choice;
  const EquipableItemDefinition& info = choice.kind->equipmentInfo;
  slot->rarity = int(info.rarity) + 1;
  infoButton->object->Get<Button>()->fill = ItemLooks::GetFillForRarity(info.rarity);
  slot->level = std::to_string(info.GetRelativeLevel());
  icon->grey = !choice.isEquipable;
  isEspecial->SetActive(choice.isEquipable && info.HasMoreThanOneStat());
  for (Rect* part : {static_cast<Rect*>(statImg.Get()), static_cast<Rect*>(valueTxt.Get())})
    part->object->SetActive(choice.isEquipable);
  auto* main = info.GetMainStat();
  statImg->icon = main ? main->statModifier->fighterStat->sprite : "";
  float value = main ? main->GetValue(choice.item->level) : 0;
  valueTxt->text = !main ? "" : main->isAdditive ? "+" + Grouped(int(value)) : SignedPercent(value - 1);
  equippedText->object->SetActive(choice.isEquipped);
  arrowImg->object->SetActive(choice.isEquipable && choice.powerDiff != 0);
  arrowImg->icon = choice.powerDiff > 0 ? "arrow-up" : "arrow-down";
  arrowParent->tone = !choice.isEquipable || choice.powerDiff < 0 ? Tone::Loss : Tone::Gain;
  if (!choice.isEquipable)
    arrowParent->text = Words::Key("FIGHTER_WEAPON_RANK_INFO", {std::to_string(info.minimumRankForEquip + 1)});
  else
    arrowParent->text = choice.powerDiff == 0 ? "" : Signed(choice.powerDiff);
  Get<SurfaceButton>()->look = choice.isEquipped    ? SurfaceLook::Picked
                               : choice.isEquipable ? SurfaceLook::Card
                                                    : SurfaceLook::Locked;
}

// Pictures are taken of what can be seen.
Routine FighterDetailItemSelect::DrawWhenPlaced() {
  co_await EndOfFrame();
  Get<ScrollAutoHideElement>()->ForceRefresh();
}
void FighterDetailItemSelect::ShowIcon(bool isSeen) {
  if (isSeen && choice_.item) ItemThumbnailsDrawerHelper::DrawThumbnail(*icon, choice_.item->objPath);
}

void FighterDetailItemSelect::OnTouch(Object&) {
  if (choice_.isEquipable) return onSelectItem.Raise(choice_.isEquipped ? nullptr : choice_.item);
  ErrorMessageManager::Tell({"FIGHTER_WEAPON_ERROR_RANK"}, false);
}

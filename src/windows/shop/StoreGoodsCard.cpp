/*
 * Draws one good on a card and leads its sale: a press on the button opens a question, agreement
 * there runs pay, and bought is called only if good.Buy() succeeds. A good without a consumable is
 * shown as stones.
 */
#include "windows/shop/StoreGoodsCard.h"

#include "core/texts/VeltrinLocalization.h"
#include "rules/items/consumables/ConsumableItemPrefab.h"
#include "windows/common/prices/QevBuySellWindow.h"
#include "windows/common/prices/QevMultiResourceButton.h"

DESCRIBE(StoreGoodsCard) {
  type.Base<Component>();
  FIELDS(picture, stones, goodName, effect, buy);
}

void StoreGoodsCard::Show(const StoreGoods& good, std::function<void()> bought) {
  const ConsumableItemPrefab* kind = good.Consumable();
  picture->object->SetActive(kind);
  stones->SetActive(!kind);
  if (kind) ItemThumbnailsDrawerHelper::DrawThumbnail(*picture, kind->InfoPrefabPath());
  goodName->text = good.GetName();
  effect->text =
      kind ? Words(kind->GetConsumableItemDefinition().GetLocalizedDescription()) : Words::Key("FORGESTONE_TOOLTIP");
  // Both lambdas keep a reference to the good, so it must live as long as the button can be
  // pressed.
  auto pay = [&good, bought = std::move(bought)] {
    if (good.Buy()) bought();
  };
  buy->Initialize(good.GetOffer(), "BUY", [&good, pay = std::move(pay)] {
    QevBuySellWindow::Instance().Open(VeltrinLocalization::Get("ARE_YOU_SURE"), good.GetName(), good.GetOffer(), pay);
  });
}

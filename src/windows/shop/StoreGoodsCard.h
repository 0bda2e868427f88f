#pragma once
#include "engine/ui/text.h"
#include "rules/shop/StoreGoods.h"
#include "windows/common/thumbnails/Thumbnail.h"

class QevMultiResourceButton;

// One of the store's goods, with what it does.
class StoreGoodsCard : public Component {
 public:
  DESCRIBED_CLASS(StoreGoodsCard)
  void Show(const StoreGoods& good, std::function<void()> bought);

 private:
  Ref<Thumbnail> picture;
  Ref<Object> stones;
  Ref<Text> goodName, effect;
  Ref<QevMultiResourceButton> buy;
};

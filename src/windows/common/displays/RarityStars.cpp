#include "windows/common/displays/RarityStars.h"

#include "engine/ui/image.h"
#include "engine/ui/rows.h"

DESCRIBE(RarityStars) {
  type.Base<Component>();
  FIELDS(rarity);
}

void RarityStars::OnCreate() {
  if (rarity) SetRarity(*rarity);
}

void RarityStars::Show(int index, const char* icon, bool isLit) {
  constexpr float UNLIT = 0.45f;
  Image& image = *Get<Rows>()->At(index).Get<Image>();
  image.icon = icon;
  image.grey = isLit ? 0 : 1;
  image.tint = color_.Faded(isLit ? 1 : UNLIT);
}

void RarityStars::SetRarity(Rarity rarity) {
  Get<Rows>()->Resize(MOST);
  for (int i = 0; i < MOST; ++i) Show(i, "star", i <= int(rarity));
}

void RarityStars::SetRarities(Rarity least, Rarity most) {
  if (least == most) return SetRarity(least);
  int dash = int(least) + 1, all = dash + 1 + int(most) + 1;
  Get<Rows>()->Resize(all);
  for (int i = 0; i < all; ++i) Show(i, i == dash ? "minus" : "star", true);
}

void RarityStars::SetColor(Colour color) {
  color_ = color;
  for (int i = 0; i < Get<Rows>()->Count(); ++i) {
    Image& image = *Get<Rows>()->At(i).Get<Image>();
    image.tint = color.Faded(image.tint.a);
  }
}

/*
 * Lays out stars as rows of icons, where one place may hold a dash instead. Both setters go
 * through Show, which colours the row again because it may have new places.
 */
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

void RarityStars::Show(int quantity, int dash) {
  Rows& stars = *Get<Rows>();
  stars.Resize(quantity);
  for (int i = 0; i < quantity; ++i) stars.At(i).Get<Image>()->icon = i == dash ? "minus" : "star";
  SetColor(color_);
}

// The lowest value, 0, gives one star; -1 means no dash.
void RarityStars::SetRarity(Rarity rarity) { Show(int(rarity) + 1, -1); }

void RarityStars::SetRarities(Rarity least, Rarity most) {
  if (least == most) return SetRarity(least);
  // From 1 to 3: two stars, the dash at index 2, then four stars, which makes seven places.
  int dash = int(least) + 1;
  Show(dash + 1 + int(most) + 1, dash);
}

void RarityStars::SetColor(Colour color) {
  color_ = color;
  for (int i = 0; i < Get<Rows>()->Count(); ++i) Get<Rows>()->At(i).Get<Image>()->tint = color;
}

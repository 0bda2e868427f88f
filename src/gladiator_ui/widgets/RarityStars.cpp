/*
 * Lights as many stars as the rarity asks for and dims the rest.
 */
#include "gladiator_ui/widgets/RarityStars.h"

#include "engine/ui/image.h"
#include "engine/ui/rows.h"

DESCRIBE(RarityStars) { type.Base<Component>(); }

void RarityStars::SetRarity(Rarity rarity) {
  Rows& stars = *Get<Rows>();
  stars.Resize(MOST);
  for (int i = 0; i < MOST; ++i) {
    Image& star = *stars.At(i).Get<Image>();
    // Counted from 0: a rarity of value 2 lights three stars.
    bool isLit = i <= int(rarity);
    star.grey = isLit ? 0 : 1;
    star.tint.a = isLit ? 1 : 0.45f;
  }
}

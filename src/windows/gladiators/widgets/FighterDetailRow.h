#pragma once
#include "data/enums/Rarity.h"
#include "engine/world/component.h"

class RarityStars;
class Text;

// A line with a name and a value, or with stars.
class FighterDetailRow : public Component {
 public:
  DESCRIBED_CLASS(FighterDetailRow)
  void Initialize(const std::string& infoKey, const std::string& value, bool showBg);
  void Initialize(Rarity rarity, bool showBg);

 private:
  void Show(const std::string& infoKey, bool hasStars, bool showBg);
  Ref<Text> infoTitleTxt, infoValueTxt;
  Ref<RarityStars> starsImgs;
  Ref<Object> backgroundImg;
};

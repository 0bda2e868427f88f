#pragma once
#include "data/items/ChestReward.h"
#include "engine/ui/image.h"
#include "engine/ui/rows.h"
#include "engine/ui/text.h"

// How many of something, in a guaranteed rewards panel.
class GuaranteeItemsInModule : public Component {
 public:
  void Show(const std::string& sprite, int number, std::optional<Rarity> rarity);
  DESCRIBED_CLASS(GuaranteeItemsInModule)

 private:
  Ref<Image> icon;
  Ref<Text> value;
};

// What chests will hold for certain, before they are opened: by kind, or only how rare.
class GuaranteeRewardsModule : public Component {
 public:
  using Recipes = std::vector<ChestReward::ChestRewardInfo>;
  bool groupedByRarity = true;
  std::string nothingKey = "NOTHING_GUARANTEED";
  std::string hardCoinsSprite = "hard-coin", itemsSprite = "sword", forgeStoneSprite = "forge-stone",
              consumableSprite = "crate", customizationWildCardSprite = "brush", forgeWildCardSprite = "forge-blank";
  DESCRIBED_CLASS(GuaranteeRewardsModule)

  void SetGuaranteeItems(const std::string& titleKey, const Recipes& guaranteeItems);
  void SetError();  // nothing is certain
  struct Kind {
    std::string sprite;
    int number;
    Colour tint;
  };
  const std::vector<Kind>& Shown() const { return shown_; }

 protected:
  Spread spread_ = Spread::Start;  // of the pictures in their row

 private:
  void ShowRow(bool on);
  void ShowByKind(const Recipes& recipes);
  void ShowByRarity(const Recipes& recipes);
  void Add(const std::string& sprite, int number, std::optional<Rarity> rarity = {});

  std::vector<Kind> shown_;
  Ref<Text> moduleTitle, errosMsg;
  RowList<GuaranteeItemsInModule> guaranteeItemsTemplate;
};

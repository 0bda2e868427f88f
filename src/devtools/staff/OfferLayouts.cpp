#include "devtools/staff/OfferLayouts.h"

#include <set>

#include "engine/files/assets.h"

ENUM(HowMany, uint8_t, Any, None, One, Some)

namespace {
using Info = ChestReward::ChestRewardInfo;

struct OfferLayout {
  GameOffersWindowLayout layout = GameOffersWindowLayout::CUSTOMOFFER;
  std::string words, icon;
  int products = 0;  // 0: any number
  bool discount = false;
  HowMany equipment{}, statues{}, highlighted{}, hardCoins{}, forgeStones{}, wildcards{}, boosters{}, consumables{};
  std::vector<std::string> oneOf;  // of these kinds, at least one
  DESCRIBED(OfferLayout)
};
DESCRIBE(OfferLayout) {
  FIELDS(layout, words, icon, products, discount, equipment, statues, highlighted, hardCoins, forgeStones, wildcards,
         boosters, consumables, oneOf);
}

struct LayoutKind {
  const char *name, *label;
  HowMany OfferLayout::*wanted;
  size_t (*count)(const Info&);
};
constexpr LayoutKind KINDS[] = {
    {"equipment", "equipment", &OfferLayout::equipment,
     [](const Info& i) { return i.guaranteeEquipable.size() + i.ramdomContent.size(); }},
    {"statues", "statue", &OfferLayout::statues, [](const Info& i) { return i.guaranteeStatues.size(); }},
    {"highlighted", "supply in large", &OfferLayout::highlighted,
     [](const Info& i) { return i.highlightedItem.size(); }},
    {"hardCoins", "hard coins", &OfferLayout::hardCoins, [](const Info& i) { return size_t(i.hardCoinsContent > 0); }},
    {"forgeStones", "forge stones", &OfferLayout::forgeStones,
     [](const Info& i) { return i.guaranteeForgeStone.size(); }},
    {"wildcards", "wildcards of the fitting room", &OfferLayout::wildcards,
     [](const Info& i) { return size_t(std::max(0, i.guaranteeCustomizationWildCard)); }},
    {"boosters", "booster", &OfferLayout::boosters, [](const Info& i) { return i.guaranteeBoosters.size(); }},
    {"consumables", "consumable", &OfferLayout::consumables,
     [](const Info& i) { return i.guaranteeConsumables.size(); }}};

std::string WhatIsWrong(HowMany wanted, size_t count) {
  if (wanted == HowMany::None && count > 0) return "takes no ";
  if (wanted == HowMany::One && count != 1) return "takes exactly one ";
  if (wanted == HowMany::Some && count == 0) return "needs ";
  return "";
}

const std::vector<OfferLayout>& AllLayouts() {
  static const auto all = Assets::LoadTable<OfferLayout>("Staff/OfferLayouts");
  return all;
}

void AddFaults(const OfferLayout& layout, const TarskShopItem& item, std::vector<std::string>& faults) {
  std::string start = item.inGameItemName + ": this layout ", choice;
  bool hasOne = layout.oneOf.empty();
  for (const LayoutKind& kind : KINDS) {
    size_t count = kind.count(item);
    if (std::string wrong = WhatIsWrong(layout.*kind.wanted, count); !wrong.empty())
      faults.push_back(start + wrong + kind.label);
    if (std::find(layout.oneOf.begin(), layout.oneOf.end(), kind.name) == layout.oneOf.end()) continue;
    hasOne |= count > 0;
    choice += (choice.empty() ? "" : ", ") + std::string(kind.label);
  }
  if (!hasOne) faults.push_back(start + "needs one of these: " + choice);
  if (layout.discount && item.bonus == 0) faults.push_back(start + "tells how much is saved");
}

void ChoosePicture(const std::string& title, const std::vector<Panel::Row>& rows) {
  Panel::Open({title, [rows] { return rows; }});
}
}  // namespace

std::vector<std::string> OfferLayouts::FindFaults(const ShopOfferRule& offer,
                                                  const std::vector<TarskShopItem>& contents) {
  std::vector<std::string> faults;
  for (const OfferLayout& layout : AllLayouts()) {
    if (layout.layout != offer.layout) continue;
    if (layout.products > 0 && contents.size() != size_t(layout.products))
      faults.push_back("this layout has places for " + std::to_string(layout.products));
    for (const TarskShopItem& item : contents) AddFaults(layout, item, faults);
  }
  return faults;
}

bool OfferLayouts::Takes(GameOffersWindowLayout wanted, const std::string& name) {
  for (const OfferLayout& layout : AllLayouts())
    for (const LayoutKind& kind : KINDS)
      if (layout.layout == wanted && kind.name == name) return layout.*kind.wanted != HowMany::None;
  return true;
}

void OfferLayouts::Choose(std::function<void(GameOffersWindowLayout)> take) {
  std::vector<Panel::Row> rows;
  for (const OfferLayout& layout : AllLayouts()) {
    rows.push_back({EnumName(layout.layout), [&layout] { return layout.words; }, {{"Take", [take, &layout] {
                                                                                     take(layout.layout);
                                                                                     Panel::Back();
                                                                                   }}}});
    rows.back().icon = layout.icon;
  }
  ChoosePicture("Layout", rows);
}

// Those of the events, and what the shop shows.
void OfferLayouts::ChoosePoster(std::function<void(const std::string&)> take) {
  std::set<std::string> pictures;
  for (const std::string& path : Assets::List("icons", ".svg"))
    if (path.starts_with("icons/event-")) pictures.insert(path.substr(path.rfind('/') + 1));
  for (const TarskShopItem& item : TarskShopItem::GetAll()) pictures.insert(item.picture);
  std::vector<Panel::Row> rows;
  for (const std::string& picture : pictures) {
    rows.push_back({picture, {}, {{"Take", [take, picture] {
                                     take(picture);
                                     Panel::Back();
                                   }}}});
    rows.back().icon = picture;
  }
  ChoosePicture("Poster", rows);
}

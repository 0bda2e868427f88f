/*
 * Checks what a shop offer holds against the demands of its window layout, and opens two pickers,
 * for a layout and for a poster. The demands come from a table with one row for each layout. KINDS
 * ties a column of that table to its field and to a way of counting such things in a recipe, so
 * FindFaults and Judge go through the same kinds. Both leave the comparison of a demand with a
 * count to WhatIsWrong, and add the rules that span several kinds, oneOf and together.
 */
#include "devtools/staff/OfferLayouts.h"

#include <set>

#include "engine/files/assets.h"
#include "rules/shop/TarskShopItem.h"

// Unasked: nobody looks at them; Locked: there is no room for them.
ENUM(HowMany, uint8_t, Any, Unasked, None, One, Some, Locked)

namespace {
using Info = ChestReward::ChestRewardInfo;

// A row of the table. Left at its defaults it asks for no discount, no poster and no choice of
// kinds, which is what Of gives for a layout without a row. The names in oneOf and together have
// to be those of KINDS, since a name that is not there matches nothing.
struct OfferLayout {
  GameOffersWindowLayout layout = GameOffersWindowLayout::CUSTOMOFFER;
  std::string words, icon;
  bool discount = false, poster = false;
  HowMany equipment{}, statues{}, highlighted{}, hardCoins{}, forgeStones{}, wildcards{}, boosters{}, consumables{};
  std::vector<std::string> oneOf;     // of these kinds, at least one
  std::vector<std::string> together;  // right all at once, also those of which there is none
  DESCRIBED(OfferLayout)
};
DESCRIBE(OfferLayout) {
  FIELDS(layout, words, icon, discount, poster, equipment, statues, highlighted, hardCoins, forgeStones, wildcards,
         boosters, consumables, oneOf, together);
}

// The name is what the table and the callers of Judge use, the label is what the staff reads in a
// fault.
struct LayoutKind {
  const char *name, *label;
  HowMany OfferLayout::*wanted;
  size_t (*count)(const Info&);
};
// Lists count by their entries, not by the quantity in an entry: one entry of five boosters is 1.
// Hard coins count as 0 or 1, whatever the sum, so One and Some ask the same of them. Wildcards
// count by their number, and a negative one becomes 0 first, because as size_t it would be huge.
constexpr LayoutKind KINDS[] = {
    {"equipment", "equipment", &OfferLayout::equipment, [](const Info& i) { return i.guaranteeEquipable.size(); }},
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

// Read at the first call and kept until the end, so the references that Of hands out stay good.
const std::vector<OfferLayout>& AllLayouts() {
  static const auto all = Assets::LoadTable<OfferLayout>("Staff/OfferLayouts");
  return all;
}
const OfferLayout& Of(GameOffersWindowLayout wanted) {
  // If a layout has two rows, the first one counts.
  for (const OfferLayout& layout : AllLayouts())
    if (layout.layout == wanted) return layout;
  // Static because a reference to it leaves the function.
  static const OfferLayout any;
  return any;
}

// Gives the start of a phrase that the label completes, or nothing if the count fits. One with a
// count of 2 gives "takes exactly one ", and AddFaults makes "this layout takes exactly one
// statue" of it. Any and Unasked fit every count.
std::string WhatIsWrong(HowMany wanted, size_t count) {
  if ((wanted == HowMany::None || wanted == HowMany::Locked) && count > 0) return "takes no ";
  if (wanted == HowMany::One && count != 1) return "takes exactly one ";
  if (wanted == HowMany::Some && count == 0) return "needs ";
  return "";
}

bool Has(const std::vector<std::string>& kinds, const LayoutKind& kind) {
  return std::find(kinds.begin(), kinds.end(), kind.name) != kinds.end();
}
// An empty oneOf asks for nothing. Otherwise a single thing of a single listed kind is enough.
bool LacksOneOf(const OfferLayout& layout, const Info& recipe) {
  return !layout.oneOf.empty() && std::none_of(std::begin(KINDS), std::end(KINDS), [&](const LayoutKind& kind) {
    return Has(layout.oneOf, kind) && kind.count(recipe) > 0;
  });
}
// A kind on its own is right once there is something of it and the layout cares. A kind in
// together is right only when no kind of that group is wrong, so one with None and a count of 0
// can be right too.
bool IsRight(const OfferLayout& layout, const LayoutKind& kind, const Info& recipe) {
  if (!Has(layout.together, kind)) return layout.*kind.wanted != HowMany::Unasked && kind.count(recipe) > 0;
  return std::none_of(std::begin(KINDS), std::end(KINDS), [&](const LayoutKind& other) {
    return Has(layout.together, other) && !WhatIsWrong(layout.*other.wanted, other.count(recipe)).empty();
  });
}

// Collects the labels of oneOf on the way through KINDS, so the choice is listed in that order and
// not in the table's.
void AddFaults(const OfferLayout& layout, const Info& recipe, const std::string& start,
               std::vector<std::string>& faults) {
  std::string choice;
  for (const LayoutKind& kind : KINDS) {
    if (std::string wrong = WhatIsWrong(layout.*kind.wanted, kind.count(recipe)); !wrong.empty())
      faults.push_back(start + wrong + kind.label);
    if (Has(layout.oneOf, kind)) choice += (choice.empty() ? "" : ", ") + std::string(kind.label);
  }
  if (LacksOneOf(layout, recipe)) faults.push_back(start + "needs one of these: " + choice);
}

// The one that is chosen already says so.
template <class T>
Panel::Row PictureRow(const std::string& label, const std::string& icon, const std::string& about, bool isChosen,
                      const std::function<void(T)>& take, T value) {
  // The button keeps its own copy of the value, even when T is a reference, so the row may outlive
  // the list it was made from.
  Panel::Row row{label, [about, isChosen] { return isChosen ? "chosen" : about; }, {{"Take", [take, value] {
                                                                                       take(value);
                                                                                       Panel::Back();
                                                                                     }}}};
  row.icon = icon;
  return row;
}
}  // namespace

// With three contents a fault starts with its number, so i = 1 gives "2: this layout ...". A
// missing discount is already a fault when the loop begins: the first content is still looked at,
// the others wait.
std::vector<std::string> OfferLayouts::FindFaults(const GameOfferContent& offer) {
  if (offer.windowLayout == GameOffersWindowLayout::CUSTOMOFFER) return {"the game alone makes offers of this layout"};
  std::vector<std::string> faults;
  const OfferLayout& layout = Of(offer.windowLayout);
  if (layout.discount && offer.percentageOfSavings == 0) faults.push_back("this layout tells how much is saved");
  // Of three, the first that is wrong is mended before the others are looked at.
  for (size_t i = 0; i < offer.Count() && (i == 0 || faults.empty()); ++i)
    AddFaults(layout, offer.At(i), (offer.HasThree() ? std::to_string(i + 1) + ": " : "") + "this layout ", faults);
  return faults;
}

bool OfferLayouts::HasDiscount(GameOffersWindowLayout layout) { return Of(layout).discount; }
bool OfferLayouts::HasPoster(GameOffersWindowLayout layout) { return Of(layout).poster; }

// A name that is not in KINDS leaves the defaults: taken, neither right nor wrong.
OfferLayouts::Standing OfferLayouts::Judge(GameOffersWindowLayout wanted, const Info& recipe, const std::string& name) {
  const OfferLayout& layout = Of(wanted);
  Standing standing;
  for (const LayoutKind& kind : KINDS) {
    if (kind.name != name) continue;
    HowMany asked = layout.*kind.wanted;
    standing.isTaken = asked != HowMany::Locked;
    // While nothing of oneOf is there, each kind listed in it is wrong. With statues and boosters
    // listed and both at 0, both are wrong, and one booster clears that fault from both.
    standing.isWrong =
        !WhatIsWrong(asked, kind.count(recipe)).empty() || (Has(layout.oneOf, kind) && LacksOneOf(layout, recipe));
    standing.isRight = !standing.isWrong && IsRight(layout, kind, recipe);
  }
  return standing;
}

// The rows are made once, so "chosen" marks what was chosen when the panel opened.
void OfferLayouts::Choose(GameOffersWindowLayout chosen, std::function<void(GameOffersWindowLayout)> take) {
  std::vector<Panel::Row> rows;
  for (const OfferLayout& layout : AllLayouts())
    rows.push_back(
        PictureRow(EnumName(layout.layout), layout.icon, layout.words, layout.layout == chosen, take, layout.layout));
  Panel::Open({"Layout", [rows] { return rows; }});
}

// Those of the events, and what the shop shows.
void OfferLayouts::ChoosePoster(const std::string& chosen, std::function<void(const std::string&)> take) {
  // A set, so a picture that is both an event's and a shop item's appears once, and the list is
  // sorted.
  std::set<std::string> pictures;
  for (const std::string& path : Assets::List("icons", ".svg"))
    if (path.starts_with("icons/event-")) pictures.insert(path.substr(path.rfind('/') + 1));
  for (const TarskShopItem& item : TarskShopItem::GetAll()) pictures.insert(item.picture);
  std::vector<Panel::Row> rows;
  // T is named here because the callback takes a const reference while the value alone would be
  // deduced as a plain string, and the two would not agree.
  for (const std::string& picture : pictures)
    rows.push_back(PictureRow<const std::string&>(picture, picture, "", picture == chosen, take, picture));
  Panel::Open({"Poster", [rows] { return rows; }});
}

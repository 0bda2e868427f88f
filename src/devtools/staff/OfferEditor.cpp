/*
 * Edits a campaign's offers along with contents of their own, checks them, previews them and
 * writes them as CSV. Rows lists the offers and opens OfferRows for one, whose buttons reach the
 * shared vector by the offer's place. An offer's products are only names: ContentOf finds what
 * each holds, first in the offer's contents and then in the shop. TakeOver copies the shop's item
 * into the offer before anything in it is changed, so the shop's stays as it was. FindFaults,
 * ContentsOf and CreateCsv all read through ContentOf and so agree on what is sold.
 */
#include "devtools/staff/OfferEditor.h"

#include <set>

#include "data/player/CurrentGame.h"
#include "devtools/RecordForm.h"
#include "devtools/staff/OfferLayouts.h"
#include "devtools/staff/Recipe.h"
#include "devtools/staff/StaffDesk.h"
#include "engine/base/plain_text.h"
#include "engine/files/files.h"
#include "rules/items/consumables/QevConsumableItemManager.h"
#include "rules/shop/CustomOfferManager.h"
#include "windows/shop/GameOfferWindow.h"

namespace {
using OfferEditor::Offers;
// Visualize has three places for product ids, and FindFaults holds offers to this number before
// they are filled. A higher number needs more places there.
constexpr size_t MOST_PRODUCTS = 3;
constexpr const char* FIELDS_OF_OFFER[][2] = {{"hours", "Hours that it lasts"},
                                              {"pauseDays", "Days before the next one"},
                                              {"hqLevel", "From this headquarters on"},
                                              {"day", "Days after the player came"},
                                              {"after", "Who has bought this product"},
                                              {"onlyWhoNeverPaid", "Only who never paid"},
                                              {"duringCarnival", "Only during a carnival"},
                                              {"isStarterPack", "In the starter pack's place"}};

// The first is the column in the table, the second the end of the item's path: StatueGold counts
// what lies at Statues/Fighter_Statue_Gold. The paths are compared whole, so the spelling has to
// be that of the items.
constexpr std::pair<const char*, const char*> STATUES[] = {{"StatueWood", "Wood"},
                                                           {"StatueMarble", "Marble"},
                                                           {"StatueSilver", "Silver"},
                                                           {"StatueGold", "Gold"},
                                                           {"StatueEquipped", "Equiped"}};

using Items = ChestReward::ChestRewardInfo::Items;

// Pages stay open while what they show is removed elsewhere.
ShopOfferRule& At(const Offers& offers, size_t place) {
  if (place >= offers->size()) throw Cheats::Fault{"the offer is gone"};
  return (*offers)[place];
}

// As this offer sells it.
const TarskShopItem* ContentOf(const ShopOfferRule& offer, const std::string& product) {
  // The offer's own contents come first, or a changed product would still show what the shop has.
  // The pointer leads into one of the two lists, so it is not to be kept while the offer's
  // contents change. Null when neither has the product.
  for (const TarskShopItem& item : offer.contents)
    if (item.inGameItemName == product) return &item;
  for (const TarskShopItem& item : TarskShopItem::GetAll())
    if (item.inGameItemName == product) return &item;
  return nullptr;
}

// Quotes where a table needs them. What a spreadsheet would calculate stays text.
std::string Cell(std::string text) {
  // Done before the quoting, so that the apostrophe ends up inside the quotes: =1+1 becomes '=1+1,
  // and =A1,B1 becomes "'=A1,B1". A negative number gets one too.
  if (!text.empty() && std::string_view("=+-@").find(text[0]) != std::string_view::npos) text.insert(0, "'");
  if (text.find_first_of(",\"\n;") == std::string::npos) return text;
  std::string quoted = "\"";
  // A quote within a quoted cell is written twice: 5" disc, red becomes "5"" disc, red".
  for (char c : text) quoted += c == '"' ? "\"\"" : std::string(1, c);
  return quoted + "\"";
}

// Adds up quantities, not entries: two that match with 3 and 2 give 5. Without a match it is 0,
// which still fills the column.
int Sum(const Items& items, const std::function<bool(const ChestReward::ItemOrLootTable&)>& counts) {
  int sum = 0;
  for (auto& entry : items)
    if (counts(entry)) sum += entry.quantityOrRolls;
  return sum;
}

// A column's name and what stands there.
using Columns = std::vector<std::pair<std::string, std::string>>;
// Adds the same columns in the same order for every item, with zeros and empty texts for what it
// lacks. CreateCsv needs that, as one head stands above all lines.
void AddContents(Columns& columns, const TarskShopItem& item) {
  // substr drops the first letter of the rarity's name, so R3 goes under ItemRarity3.
  for (Rarity rarity : {Rarity::R1, Rarity::R2, Rarity::R3, Rarity::R4, Rarity::R5})
    columns.push_back({"ItemRarity" + EnumName(rarity).substr(1),
                       std::to_string(Sum(item.guaranteeEquipable, [&](auto& e) { return e.rarity == rarity; }))});
  for (auto [column, statue] : STATUES)
    columns.push_back({column, std::to_string(Sum(item.guaranteeStatues, [&](auto& e) {
                         return e.itemOrPath == std::string("Statues/Fighter_Statue_") + statue;
                       }))});
  columns.push_back({"HardCoins", std::to_string(item.hardCoinsContent)});
  columns.push_back({"ForgeStones", std::to_string(Sum(item.guaranteeForgeStone, [](auto&) { return true; }))});
  // Only the first highlighted item has a place in the table.
  const auto* shown = item.highlightedItem.empty() ? nullptr : &item.highlightedItem[0];
  // Leaves what follows the last slash: Items/Bomb gives Bomb. Without a slash rfind returns npos,
  // and adding 1 wraps it to 0, so the whole text stays.
  columns.push_back({"HighlightedConsumable", shown ? shown->itemOrPath.substr(shown->itemOrPath.rfind('/') + 1) : ""});
  columns.push_back({"HighlightedConsumableQuantity", std::to_string(shown ? shown->quantityOrRolls : 0)});
  // Two passes over the same list put the columns of all other consumables before those of the
  // boosters. Each kind is counted in the list that belongs to its pass.
  for (bool booster : {false, true})
    for (const ConsumableItemPrefab* kind : QevConsumableItemManager::Instance().ConsumableList())
      if (kind->GetConsumableItemDefinition().IsBooster() == booster)
        columns.push_back({kind->name, std::to_string(Sum(booster ? item.guaranteeBoosters : item.guaranteeConsumables,
                                                          [&](auto& e) { return e.itemOrPath == kind->path; }))});
}

// In the offers' own folder, whatever the offer is called.
void ExportCsv(const ShopOfferRule& offer) {
  std::string name = offer.id, error;
  // The id is free text, so whatever could lead to another folder or not fit a file name becomes
  // an underscore: summer/sale 2 is written as summer_sale_2. The cast is needed because isalnum
  // is undefined for negative chars.
  for (char& c : name)
    if (!std::isalnum(uint8_t(c)) && c != '-' && c != '_') c = '_';
  std::string path = Files::DataFolder() + "/OffersCsv/" + name + ".csv";
  if (!Files::Write(path, OfferEditor::CreateCsv(offer), &error)) throw Cheats::Fault{error};
  StaffDesk::Tell("Written to " + path);
}

// In the game's own window, as the player will see it. It is not made to anybody.
void Visualize(const ShopOfferRule& offer) {
  // Has to precede the loop below, which writes through three places and relies on the number of
  // products being checked.
  if (auto faults = OfferEditor::FindFaults({offer}); !faults.empty()) throw Cheats::Fault{faults[0]};
  GameOfferProperties shown;
  shown.id = offer.id;
  shown.showDuration = true;
  shown.expireDate = CurrentGame::ServerTime().AddSeconds(offer.hours * 3600.0);
  std::string* places[] = {&shown.inApp1Id, &shown.inApp2Id, &shown.inApp3Id};
  for (size_t i = 0; i < offer.products.size(); ++i) *places[i] = offer.products[i];
  // In use only while the window is opened, so Open has to stay between this call and the one that
  // brings back the contents of GetOffers.
  ShopOfferRule::UseContents({offer});
  QevWindow::Of<GameOfferWindow>().Open(shown);
  std::string campaign;
  ShopOfferRule::UseContents(CustomOfferManager::GetOffers(campaign));  // what is bought is as it was
}

// From now on it may hold something else here than in the shop.
void TakeOver(ShopOfferRule& offer, const std::string& product) {
  // Does nothing when the offer already has its own copy, so earlier changes are kept, and nothing
  // when the shop does not know the product either.
  auto isIt = [&](const TarskShopItem& item) { return item.inGameItemName == product; };
  if (std::none_of(offer.contents.begin(), offer.contents.end(), isIt))
    if (const TarskShopItem* own = ContentOf(offer, product)) offer.contents.push_back(*own);
}

void ChangeContent(const Offers& offers, size_t place, const std::string& product) {
  // Happens on opening, before any field is changed, because the page can only edit an item in the
  // offer's own contents. From then on the product is listed with other contents, even if they are
  // still equal.
  TakeOver(At(offers, place), product);
  // Searches anew at each call instead of keeping a pointer: adding to the contents may move them,
  // and the product or the whole offer may be removed while the page is open. Null then, which the
  // page checks before it builds its fields.
  auto find = [offers, place, product]() -> TarskShopItem* {
    if (place < offers->size())
      for (TarskShopItem& item : (*offers)[place].contents)
        if (item.inGameItemName == product) return &item;
    return nullptr;
  };
  Panel::Open({product, [find, offers, place]() -> std::vector<Panel::Row> {
                 if (!find()) return {{"It is gone"}};
                 std::vector<Panel::Row> rows{
                     RecordForm::FieldRow(Place::Of<TarskShopItem>(find), "bonus", "Percent that are saved")};
                 rows[0].name = "discount";
                 rows.push_back(RecordForm::FieldRow(Place::Of<TarskShopItem>(find), "picture",
                                                     "Picture: an icon's name, or where one lies online"));
                 // Asks for the layout at the time of the call, so a layout chosen later counts.
                 // When the offer is gone there is no layout to ask, and every kind is let
                 // through.
                 auto takes = [offers, place](const std::string& kind) {
                   return place >= offers->size() || OfferLayouts::Takes((*offers)[place].layout, kind);
                 };
                 for (Panel::Row& row : Recipe::Rows(find, takes)) rows.push_back(std::move(row));
                 return rows;
               }});
}

void AddProduct(const Offers& offers, size_t place) {
  std::vector<std::string> names;
  for (const TarskShopItem& item : TarskShopItem::GetAll()) names.push_back(item.inGameItemName);
  Panel::Choose("A product", names, [=](const std::string& name) { At(offers, place).products.push_back(name); });
}

// What the player sees of it before he reads.
void AddLooks(std::vector<Panel::Row>& rows, const Offers& offers, size_t place) {
  const ShopOfferRule& offer = (*offers)[place];
  rows.push_back(
      {"Layout",
       [name = EnumName(offer.layout)] { return name; },
       {{"Choose",
         [=] { OfferLayouts::Choose([=](GameOffersWindowLayout layout) { At(offers, place).layout = layout; }); },
         "layoutButton"}}});
  // The icon below is the picture of the first product found, so without one there is no row for
  // the poster.
  auto contents = OfferEditor::ContentsOf(offer);
  if (contents.empty()) return;
  rows.push_back({"Poster",
                  {},
                  {{"Choose",
                    [=] {
                      OfferLayouts::ChoosePoster([=](const std::string& picture) {
                        ShopOfferRule& offer = At(offers, place);
                        // Every product is taken over first: the loop after it reaches only the
                        // offer's own contents, and a product still left to the shop would keep
                        // its old picture.
                        for (const std::string& product : offer.products) TakeOver(offer, product);
                        for (TarskShopItem& item : offer.contents) item.picture = picture;
                      });
                    },
                    "backgroundButton"}}});
  rows.back().icon = contents[0].picture;
}

// Only a sound offer can be seen and written down.
void AddDeeds(std::vector<Panel::Row>& rows, const Offers& offers, size_t place) {
  // Checks this offer alone. Two offers with the same id, or with other contents for one product,
  // are found only when all are passed to FindFaults together.
  size_t faults = OfferEditor::FindFaults({At(offers, place)}).size();
  Panel::Row row{faults ? "<color=loss>" + Counted(faults, "fault") + ", listed below</color>" : "Valid"};
  row.buttons = {{"Validate",
                  [=] {
                    // Checked again at the click, as the offer may have changed since the row was
                    // built.
                    auto faults = OfferEditor::FindFaults({At(offers, place)});
                    StaffDesk::Tell(faults.empty() ? "The offer is valid" : faults[0]);
                  },
                  "validateOffer"}};
  if (faults == 0) {
    row.buttons.push_back({"Visualize", [=] { Visualize(At(offers, place)); }, "visualizeOffer"});
    row.buttons.push_back({"Export CSV", [=] { ExportCsv(At(offers, place)); }, "exportCsv"});
  }
  row.buttons.push_back({"Delete",
                         [=] {
                           Panel::Confirm("Do you want to delete this offer?", [=] {
                             // The difference of the two addresses is the place itself. Going
                             // through At makes a place past the end throw before erase gets an
                             // iterator that is not valid. Back then leaves the page whose offer
                             // is gone.
                             offers->erase(offers->begin() + (&At(offers, place) - offers->data()));
                             Panel::Back();
                           });
                         },
                         "deleteOffer"});
  rows.push_back(row);
}

std::vector<Panel::Row> OfferRows(const Offers& offers, size_t place) {
  if (place >= offers->size()) return {{"It is gone"}};
  const ShopOfferRule& offer = (*offers)[place];
  std::vector<Panel::Row> rows;
  AddDeeds(rows, offers, place);
  Place whole = Place::Of(offers).Item(place);
  rows.push_back(RecordForm::FieldRow(whole, "id", "Id"));
  rows.back().name = "offerId";
  AddLooks(rows, offers, place);
  for (size_t i = 0; i < offer.products.size(); ++i) {
    const std::string& product = offer.products[i];
    const TarskShopItem* item = ContentOf(offer, product);
    // Tells whether the offer has its own copy, not whether that differs from the shop's.
    bool isOther = std::any_of(offer.contents.begin(), offer.contents.end(),
                               [&](auto& content) { return content.inGameItemName == product; });
    rows.push_back(
        {product,
         [name = item ? item->GetName() : "", isOther] { return name + (isOther ? ", other contents" : ""); },
         {{"Contents", [=] { ChangeContent(offers, place, product); }},
          {"Remove", [=] {
             ShopOfferRule& offer = At(offers, place);
             // The contents go along with the name. Left behind, they would still be checked by
             // FindFaults and would come back if the product were added again.
             std::erase_if(offer.contents, [&](auto& c) { return c.inGameItemName == product; });
             std::erase(offer.products, std::string(product));
           }}}});
  }
  if (offer.products.size() < MOST_PRODUCTS)
    rows.push_back({"", {}, {{"Add a product", [=] { AddProduct(offers, place); }}}});
  for (auto& [field, label] : FIELDS_OF_OFFER) rows.push_back(RecordForm::FieldRow(whole, field, label));
  // Last: what stands above them stays in its place when one is mended.
  for (const std::string& fault : OfferEditor::FindFaults({offer}))
    rows.push_back({"<color=loss>" + fault + "</color>"});
  return rows;
}
}  // namespace

std::vector<TarskShopItem> OfferEditor::ContentsOf(const ShopOfferRule& offer) {
  std::vector<TarskShopItem> contents;
  // Keeps the order of the products but leaves out those found nowhere: of A, X and B with X
  // unknown, A and B remain. A place in the result is therefore not always the place in products.
  for (const std::string& product : offer.products)
    if (const TarskShopItem* item = ContentOf(offer, product)) contents.push_back(*item);
  return contents;
}

std::string OfferEditor::CreateCsv(const ShopOfferRule& offer) {
  std::string head, lines;
  for (size_t i = 0; i < offer.products.size(); ++i) {
    const TarskShopItem* item = ContentOf(offer, offer.products[i]);
    // Such a product gets no line, while NumberOfOffers and the numbers in OfferId still count it.
    // If none is found the table is empty, without even a head.
    if (!item) continue;
    bool isOne = offer.products.size() == 1;
    // Several products need ids that differ, so an offer called sale with two gives sale_1 and
    // sale_2. With a single one it stays sale.
    Columns columns{{"OfferId", offer.id + (isOne ? "" : "_" + std::to_string(i + 1))},
                    {"OfferName", offer.products[i]},
                    {"NumberOfOffers", std::to_string(offer.products.size())},
                    {"Layout", EnumName(offer.layout)},
                    {"DiscountePercentaje", std::to_string(item->bonus)},
                    {"BackgroundImagePath", item->picture}};
    AddContents(columns, *item);
    // Built again for each item and kept from the last one, so the head appears once while the
    // lines pile up.
    head.clear();
    for (auto& [name, value] : columns) {
      head += (head.empty() ? "" : ",") + Cell(name);
      // The first cell is known by its address, since its value may be empty. It starts the line
      // with a break, which also parts the head from the first line and leaves none at the end.
      lines += (&name == &columns[0].first ? "\n" : ",") + Cell(value);
    }
  }
  return head + lines;
}

std::vector<std::string> OfferEditor::FindFaults(const std::vector<ShopOfferRule>& offers) {
  std::vector<std::string> faults;
  std::set<std::string> ids;
  // Points into the given offers or the shop's list, so it is of use only within this call.
  // emplace keeps the first item met for a product, and each later one is compared with it by its
  // fields. If one offer has a bonus of 20 for gems and a later one 10, the later one gets the
  // fault; a copy that was never changed passes.
  std::map<std::string, const TarskShopItem*> sold;  // players get the same for a product in whichever offer it is
  for (const ShopOfferRule& offer : offers) {
    auto add = [&](const std::string& why) {
      faults.push_back((offer.id.empty() ? "an offer" : offer.id) + ": " + why);
    };
    if (offer.id.empty()) add("it needs an id");
    // Only the second and later offers with an id get this fault. Two without an id are taken as
    // equal as well.
    if (!ids.insert(offer.id).second) add("there are two with this id");
    if (offer.products.empty() || offer.products.size() > MOST_PRODUCTS) add("it has one to three products");
    for (const std::string& product : offer.products) {
      const TarskShopItem* item = ContentOf(offer, product);
      if (!item)
        add("the store has no " + product);
      else if (!SameFields(*sold.emplace(product, item).first->second, *item))
        add("another offer has other contents for " + product);
    }
    if (offer.hours <= 0 || offer.pauseDays < 0) add("it lasts at least an hour");
    // Only contents of the offer's own are checked here; what it leaves to the shop is not.
    for (const TarskShopItem& item : offer.contents)
      for (const std::string& fault : Recipe::FindFaults(item)) add(item.inGameItemName + ": " + fault);
    for (const std::string& fault : OfferLayouts::FindFaults(offer, OfferEditor::ContentsOf(offer))) add(fault);
  }
  return faults;
}

std::vector<Panel::Row> OfferEditor::Rows(const Offers& offers) {
  std::vector<Panel::Row> rows;
  for (size_t i = 0; i < offers->size(); ++i) {
    const ShopOfferRule& offer = (*offers)[i];
    rows.push_back({offer.id.empty() ? "New" : offer.id,
                    [count = offer.products.size()] { return Counted(count, "product"); },
                    {{"Edit",
                      [=] {
                        // The page gets the pointer and the place, not the offer: a new offer may
                        // move the vector's elements and leave a reference behind.
                        Panel::Open({"Offer", [=] { return OfferRows(offers, i); }});
                      }},
                     {"See it", [=] { Visualize(At(offers, i)); }},
                     {"CSV", [=] { ExportCsv(At(offers, i)); }},
                     {"Remove", [=] { offers->erase(offers->begin() + (&At(offers, i) - offers->data())); }}}});
  }
  rows.push_back({"", {}, {{"New offer", [offers] { offers->emplace_back(); }, "newOffer"}}});
  return rows;
}

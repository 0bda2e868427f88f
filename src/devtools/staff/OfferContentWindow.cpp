/*
 * Builds the panel's rows for a campaign's offers, changes the offers, checks them and shows one
 * in the shop's window. Rows lists them, and its Edit button opens a page that OfferRows fills.
 * The pages share one vector through a shared pointer and remember an offer by its place, so their
 * changes go through At, which looks it up when the button is pressed. FaultsOf judges an offer by
 * itself, FindFaults adds the clashes between offers, and Visualize throws the first fault before
 * it opens anything.
 */
#include "devtools/staff/OfferContentWindow.h"

#include <set>

#include "data/player/CurrentGame.h"
#include "devtools/RecordForm.h"
#include "devtools/staff/OfferConfiguratorScene.h"
#include "engine/base/plain_text.h"
#include "rules/shop/CustomOfferManager.h"
#include "windows/shop/GameOfferWindow.h"

namespace {
using OfferContentWindow::Contents;
using OfferContentWindow::Offers;
// Both the text for an offer without a reference and a choice in the list. Choosing it leaves the
// reference empty, which FaultsOf and FindFaults take as the shop's own contents.
constexpr const char* AS_IN_THE_SHOP = "what the shop has in them";
constexpr const char* FIELDS_OF_OFFER[][2] = {{"hours", "Hours that it lasts"},
                                              {"pauseDays", "Days before the next one"},
                                              {"hqLevel", "From this headquarters on"},
                                              {"day", "Days after the player came"},
                                              {"after", "Who has bought this product"},
                                              {"onlyWhoNeverPaid", "Only who never paid"},
                                              {"duringCarnival", "Only during a carnival"},
                                              {"isStarterPack", "In the starter pack's place"}};

// Pages stay open while what they show is removed elsewhere.
ShopOfferRule& At(const Offers& offers, size_t place) {
  // Thrown before the vector is read, so a button on an old page ends in a Fault and not in a read
  // past the end.
  if (place >= offers->size()) throw Cheats::Fault{"the offer is gone"};
  return (*offers)[place];
}

// Null when no entry has the id. The callers take that differently: the choice shows the bare id,
// FaultsOf reports it.
const GameOfferContent* ContentOf(const ShopOfferRule& offer, const Contents& contents) {
  for (const GameOfferContent& content : contents)
    if (content.id == offer.offer) return &content;
  return nullptr;
}

const TarskShopItem* ProductOf(const std::string& name) {
  for (const TarskShopItem& item : TarskShopItem::GetAll())
    if (item.inGameItemName == name) return &item;
  return nullptr;
}

void AddProduct(const Offers& offers, size_t place) {
  std::vector<std::string> names;
  for (const TarskShopItem& item : TarskShopItem::GetAll()) names.push_back(item.inGameItemName);
  Panel::Choose("A product", names, [=](const std::string& name) { At(offers, place).products.push_back(name); });
}

void AddProducts(std::vector<Panel::Row>& rows, const Offers& offers, size_t place) {
  const ShopOfferRule& offer = (*offers)[place];
  for (const std::string& product : offer.products) {
    const TarskShopItem* item = ProductOf(product);
    // The functions get copies of the name and the product, as the references here are good only
    // while the rows are built. std::erase takes out every equal name, so a product that is in
    // twice goes as a whole.
    rows.push_back({product,
                    [name = item ? item->GetName() : ""] { return name; },
                    {{"Remove", [=] { std::erase(At(offers, place).products, std::string(product)); }}}});
  }
  if (offer.products.size() < GameOfferContent::MOST)
    rows.push_back({"", {}, {{"Add a product", [=] { AddProduct(offers, place); }}}});
}

std::vector<Panel::Row> OfferRows(const Offers& offers, size_t place, const Contents& contents) {
  if (place >= offers->size()) return {{"It is gone"}};
  const ShopOfferRule& offer = (*offers)[place];
  Place whole = Place::Of(offers).Item(place);
  std::vector<Panel::Row> rows{RecordForm::FieldRow(whole, "id", "Id")};
  rows.push_back(Panel::Choice(
      "What is in it", "offerId",
      [content = ContentOf(offer, contents), id = offer.offer] {
        return content ? OfferConfiguratorScene::NameOf(*content) : id.empty() ? AS_IN_THE_SHOP : id;
      },
      [contents] {
        std::vector<std::string> names{AS_IN_THE_SHOP};
        for (const GameOfferContent& content : contents) names.push_back(OfferConfiguratorScene::NameOf(content));
        return names;
      },
      [=](const std::string& name) {
        // Cleared first, so that a name without an entry, as the one for the shop, leaves it
        // empty. NameOf has the id in it, which keeps entries of the same name apart: Summer#4 and
        // Summer#9.
        At(offers, place).offer.clear();
        for (const GameOfferContent& content : contents)
          if (OfferConfiguratorScene::NameOf(content) == name) At(offers, place).offer = content.id;
      }));
  AddProducts(rows, offers, place);
  for (auto& [field, label] : FIELDS_OF_OFFER) rows.push_back(RecordForm::FieldRow(whole, field, label));
  // Last: what stands above them stays in its place when one is mended.
  for (const std::string& fault : OfferContentWindow::FindFaults({offer}, contents))
    rows.push_back({"<color=loss>" + fault + "</color>"});
  return rows;
}

std::vector<std::string> FaultsOf(const ShopOfferRule& offer, const Contents& contents) {
  std::vector<std::string> faults;
  size_t count = offer.products.size();
  if (offer.id.empty()) faults.push_back("it needs an id");
  if (count == 0 || count > GameOfferContent::MOST) faults.push_back("it has one to three products");
  for (const std::string& product : offer.products)
    if (!ProductOf(product)) faults.push_back("the store has no " + product);
  if (offer.hours <= 0 || offer.pauseDays < 0) faults.push_back("it lasts at least an hour");
  // Without a reference nothing is left to compare. With one, its entry must exist, have as many
  // parts as the offer has products, and be free of faults itself: three parts for two products is
  // a fault.
  if (offer.offer.empty()) return faults;
  const GameOfferContent* content = ContentOf(offer, contents);
  if (!content) return faults.push_back("there is no offer " + offer.offer), faults;
  if (content->Count() != count) faults.push_back(offer.offer + " is sold as " + Counted(content->Count(), "product"));
  for (const std::string& fault : OfferConfiguratorScene::FindFaults(*content))
    faults.push_back(offer.offer + ": " + fault);
  return faults;
}
}  // namespace

// Takes the offer by value, so SetContents fills this copy and the campaign's own offer stays as
// it is.
void OfferContentWindow::Visualize(ShopOfferRule offer, const Contents& contents, const std::string& title) {
  // Must come first: the loop below writes through three places, and this check of the number of
  // products keeps it within them as long as MOST is not above three.
  if (auto faults = FindFaults({offer}, contents); !faults.empty()) throw Cheats::Fault{faults[0]};
  if (const GameOfferContent* content = ContentOf(offer, contents)) offer.SetContents(*content);
  GameOfferProperties shown;
  shown.id = offer.id;
  shown.showDuration = true;
  shown.expireDate = CurrentGame::ServerTime().AddSeconds(offer.hours * 3600.0);
  std::string* places[] = {&shown.inApp1Id, &shown.inApp2Id, &shown.inApp3Id};
  for (size_t i = 0; i < offer.products.size(); ++i) *places[i] = offer.products[i];
  // Open has to stand between the two UseContents calls: the first puts this offer's contents in
  // use, the second brings back those of GetOffers.
  ShopOfferRule::UseContents({offer});
  QevWindow::Of<GameOfferWindow>().Open(shown, title);
  std::string campaign;
  ShopOfferRule::UseContents(CustomOfferManager::GetOffers(campaign));  // what is bought is as it was
}

std::vector<std::string> OfferContentWindow::FindFaults(const std::vector<ShopOfferRule>& offers,
                                                        const Contents& contents) {
  std::vector<std::string> faults;
  std::set<std::string> ids;
  // Holds each product with the reference and place under which it was first met. If an offer
  // sells gems as the first part of 7, that is 7_0. A later one that sells gems as the second part
  // has 7_1 and gets the fault, as does one that leaves gems to the shop, whose text is empty.
  // Such clashes show only among offers that are passed in together.
  std::map<std::string, std::string> sold;  // players get the same for a product in whichever offer it is
  for (const ShopOfferRule& offer : offers) {
    std::vector<std::string> own = FaultsOf(offer, contents);
    // The insert fails from the second offer with an id on, so the first one is not blamed. Empty
    // ids count as equal too.
    if (!ids.insert(offer.id).second) own.push_back("there are two with this id");
    for (size_t i = 0; i < offer.products.size(); ++i) {
      std::string content = offer.offer.empty() ? "" : offer.offer + "_" + std::to_string(i);
      if (sold.emplace(offer.products[i], content).first->second != content)
        own.push_back("another offer has other contents for " + offer.products[i]);
    }
    for (const std::string& why : own) faults.push_back((offer.id.empty() ? "an offer" : offer.id) + ": " + why);
  }
  return faults;
}

std::vector<Panel::Row> OfferContentWindow::Rows(const Offers& offers, const Contents& contents) {
  std::vector<Panel::Row> rows;
  for (size_t i = 0; i < offers->size(); ++i) {
    const ShopOfferRule& offer = (*offers)[i];
    // Copies the pointer, the place and the contents, but no reference to the offer: a new offer
    // may move the vector's elements.
    auto open = [=] { Panel::Open({"Offer", [=] { return OfferRows(offers, i, contents); }}); };
    rows.push_back({offer.id.empty() ? "New" : offer.id,
                    [count = offer.products.size()] { return Counted(count, "product"); },
                    {{"Edit", open},
                     {"See it", [=] { Visualize(At(offers, i), contents); }},
                     RecordForm::RemoveButton(Place::Of(offers), i)}});
  }
  rows.push_back({"", {}, {{"New offer", [offers] { offers->emplace_back(); }, "newOffer"}}});
  return rows;
}

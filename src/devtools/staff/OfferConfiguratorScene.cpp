/*
 * Edits the offers that campaigns can make: it loads the server's whole list, takes one offer out
 * as a working copy, checks it, and puts it back or deletes it. The rows write straight into
 * offer_, while onServer_ remembers what the server is known to hold and validated_ keeps the JSON
 * of the offer as it was last validated. Showing, sending, exporting and deleting are offered only
 * while the offer is validated and without faults. Changes go through the list's Put, with
 * functions that look for the offer again in the list they are given.
 */
#include "devtools/staff/OfferConfiguratorScene.h"

#include "devtools/staff/OfferContentWindow.h"
#include "devtools/staff/Recipe.h"
#include "engine/files/assets.h"
#include "engine/files/files.h"
#include "rules/items/consumables/QevConsumableItemManager.h"
#include "rules/rewards/ChestRewardGenerator.h"

namespace {
using Recipes = ChestReward::ChestRewardInfo;
// The column in the CSV, and the end of the statue's path in a recipe. The second text is compared
// letter by letter, so it must be spelled as the paths spell it.
constexpr std::pair<const char*, const char*> STATUES[] = {{"StatueWood", "Wood"},
                                                           {"StatueMarble", "Marble"},
                                                           {"StatueSilver", "Silver"},
                                                           {"StatueGold", "Gold"},
                                                           {"StatueEquipped", "Equiped"}};

// "Weekend statues": "weekend-statues".
std::string MakeId(const std::string& name) {
  // Letters and digits are kept in lower case, and any run of other characters becomes one dash,
  // with none at either end: "50% off!" gives "50-off". The bytes are read as unsigned because
  // isalnum must not get negative values.
  std::string id;
  for (unsigned char c : name)
    if (std::isalnum(c))
      id += char(std::tolower(c));
    else if (!id.empty() && id.back() != '-')
      id += '-';
  while (id.ends_with('-')) id.pop_back();
  // A name without a single letter or digit still needs an id.
  return id.empty() ? "offer" : id;
}

// No colour until the offer has been validated, so a new one does not start out all red.
std::string Marked(bool isChecked, bool isRight) { return !isChecked ? "" : isRight ? "green" : "red"; }

// Adds up quantities, not entries: 3 of one thing and 2 of another give 5. Rolls on a loot table
// count in the same way.
int Sum(const Recipes::Items& items, const std::function<bool(const ChestReward::ItemOrLootTable&)>& counts) {
  int sum = 0;
  for (auto& entry : items)
    if (counts(entry)) sum += entry.quantityOrRolls;
  return sum;
}

// A column's name and what stands there.
using Columns = std::vector<std::pair<std::string, std::string>>;
// Each recipe has to give the same columns in the same order, with 0 for what it lacks, because
// CreateCsv writes one head for all its lines.
void AddRecipe(Columns& columns, const Recipes& recipe) {
  // The leading letter of the enum's name is cut off, so R3 goes into the column "ItemRarity3".
  for (Rarity rarity : {Rarity::R1, Rarity::R2, Rarity::R3, Rarity::R4, Rarity::R5})
    columns.push_back({"ItemRarity" + EnumName(rarity).substr(1),
                       std::to_string(Sum(recipe.guaranteeEquipable, [&](auto& e) { return e.rarity == rarity; }))});
  for (auto [column, statue] : STATUES)
    columns.push_back({column, std::to_string(Sum(recipe.guaranteeStatues, [&](auto& e) {
                         return e.itemOrPath == std::string("Statues/Fighter_Statue_") + statue;
                       }))});
  columns.push_back({"HardCoins", std::to_string(recipe.hardCoinsContent)});
  columns.push_back({"ForgeStones", std::to_string(Sum(recipe.guaranteeForgeStone, [](auto&) { return true; }))});
  // Only the first highlighted item is written, by the last part of its path: "Items/Potion" gives
  // "Potion". A path without a slash stays whole, since rfind then gives npos and adding 1 makes
  // it 0.
  const auto* shown = recipe.highlightedItem.empty() ? nullptr : &recipe.highlightedItem[0];
  columns.push_back({"HighlightedConsumable", shown ? shown->itemOrPath.substr(shown->itemOrPath.rfind('/') + 1) : ""});
  columns.push_back({"HighlightedConsumableQuantity", std::to_string(shown ? shown->quantityOrRolls : 0)});
  // Two rounds over the same list, so that the consumables come first and the boosters after them,
  // each summed from its own part of the recipe. Kinds that the recipe lacks still get their
  // column.
  for (bool booster : {false, true})
    for (const ConsumableItemPrefab* kind : QevConsumableItemManager::Instance().ConsumableList())
      if (kind->GetConsumableItemDefinition().IsBooster() == booster)
        columns.push_back(
            {kind->name, std::to_string(Sum(booster ? recipe.guaranteeBoosters : recipe.guaranteeConsumables,
                                            [&](auto& e) { return e.itemOrPath == kind->path; }))});
}

// In the offers' own folder, whatever the offer is called.
void ExportCsv(const GameOfferContent& offer) {
  // Characters that file systems refuse become "_": "50/50: now" is written to "50_50_ now.csv".
  // The cast keeps the bytes of accented letters from counting as control characters where char is
  // signed. The name inside the file stays as it is.
  std::string name = offer.offerName, error;
  for (char& c : name)
    if (uint8_t(c) < ' ' || std::string_view("/\\:*?\"<>|").find(c) != std::string_view::npos) c = '_';
  std::string path = Files::DataFolder() + "/OffersCsv/" + name + ".csv";
  if (!Files::Write(path, OfferConfiguratorScene::CreateCsv(offer), &error)) throw Cheats::Fault{error};
  StaffDesk::Tell("Written to " + path);
}

// As players see it, but for its title and price: which product sells it, a campaign says.
void Visualize(const GameOfferContent& offer) {
  // A rule made up for this one look; nothing is sent. The layout for unlocking a class comes
  // last, so its product wins over the others.
  ShopOfferRule rule{.id = "TEST", .products = {"specialOfferAfterPack3"}, .hours = 48, .offer = offer.id};
  if (offer.HasThree()) rule.products = {"specialOfferAfterPack1", "specialOfferAfterPack2", "specialOfferAfterPack3"};
  if (offer.windowLayout == GameOffersWindowLayout::UNLOCKCLASS) rule.products = {"UnlockNewClass"};
  OfferContentWindow::Visualize(rule, {offer}, rule.id);
}

// The one that was chosen, unless it is gone.
auto FindIn(OfferConfiguratorScene::Offers& all, const std::string& id, const OnServer& chosen) {
  // An offer that stands under this id must be one that the editor knows from loading or sending
  // it, or somebody else's work would be written over. The end of the list comes back when the id
  // is not there; whether that is right is for the caller to judge.
  auto place = std::ranges::find(all, id, &GameOfferContent::id);
  if (place != all.end() && !chosen.MayBe(ToJson(*place)))
    throw Cheats::Fault{"another offer has this id, or somebody else has changed this one: choose it again"};
  return place;
}

// Compares each pair once. Ids have to be unique because Find and FindIn stop at the first match
// and would never reach the second offer.
void CheckAll(const OfferConfiguratorScene::Offers& now, const OfferConfiguratorScene::Offers&) {
  for (size_t i = 0; i < now.size(); ++i)
    for (size_t j = 0; j < i; ++j)
      if (now[i].id == now[j].id) throw Cheats::Fault{"two offers have the id " + now[i].id};
}
}  // namespace

// Begins with an empty offer, so that onServer_ exists before anything asks for it.
OfferConfiguratorScene::OfferConfiguratorScene()
    : all_(std::make_shared<ServerList<Offers>>("Offers", GameOfferContent::COLLECTION_NAME, CheckAll)) {
  SetAnOffer({});
}

// The window opens only after the list has arrived, and its functions keep the scene alive from
// then on.
void OfferConfiguratorScene::Open() {
  auto scene = std::make_shared<OfferConfiguratorScene>();
  scene->all_->Load([scene] {
    StaffDesk::Open(
        {.title = "Offers", .rows = [scene] { return scene->Rows(); }, .unsent = [scene] { return scene->Unsent(); }});
  });
}

// Loads a list of its own, apart from any editor that is open. The function held by Load keeps
// that list alive, so whoever gets the offers should copy what he needs for longer than the call.
void OfferConfiguratorScene::GetAllOffers(std::function<void(const Offers&)> then) {
  auto all = std::make_shared<ServerList<Offers>>("Offers", GameOfferContent::COLLECTION_NAME, CheckAll);
  all->Load([all, then] { then(*all->now); });
}

// Points into the list itself, so the result is good only until the list changes. Null means that
// the offer is not there, which is how a new one is recognised.
const GameOfferContent* OfferConfiguratorScene::Find(const std::string& id) const {
  for (const GameOfferContent& offer : *all_->now)
    if (offer.id == id) return &offer;
  return nullptr;
}

// Copies into the object that offer_ already points to, because rows drawn earlier hold that same
// pointer. onServer_ is made anew each time, which lets DeleteOffer see whether another offer was
// chosen meanwhile.
void OfferConfiguratorScene::SetAnOffer(const GameOfferContent& offer) {
  *offer_ = offer;
  onServer_ = std::make_shared<OnServer>(ToJson(offer));
  validated_ = offer.id.empty() ? "" : ToJson(offer);  // what is loaded is looked at at once
}

std::vector<std::string> OfferConfiguratorScene::FindFaults(const GameOfferContent& offer) {
  std::vector<std::string> faults;
  if (offer.offerName.empty()) faults.push_back("it needs a name");
  for (const std::string& fault : OfferLayouts::FindFaults(offer)) faults.push_back(fault);
  // The first recipe is examined in any case, a later one only if no fault has turned up so far:
  // with a fault in the first of three, the other two wait. With three offers each fault starts
  // with its number, as in "2: ".
  for (size_t i = 0; i < offer.Count() && (i == 0 || faults.empty()); ++i) {
    std::string start = offer.HasThree() ? std::to_string(i + 1) + ": " : "";
    for (const std::string& fault : Recipe::FindFaults(offer.At(i))) faults.push_back(start + fault);
    if (!ChestRewardGenerator::AreValid(offer.At(i))) faults.push_back(start + "the game does not know what is in it");
  }
  return faults;
}

void OfferConfiguratorScene::OnClickValidate() {
  // Goes through all the places and not just those that the layout uses, as all of them belong to
  // the offer. It has to come before validated_ is set, or the cleaning would count as a change
  // made after the check.
  for (size_t i = 0; i < GameOfferContent::MOST; ++i) Recipe::LeaveOutNone(offer_->At(i));
  validated_ = ToJson(*offer_);
  auto faults = FindFaults(*offer_);
  // Only the first fault is told; Rows lists them all.
  StaffDesk::Tell(faults.empty() ? "The offer is valid" : faults[0]);
}

void OfferConfiguratorScene::UpdateAnOffer() {
  // A taken id gets a number, beginning with 2: "weekend-statues", then "weekend-statues-2".
  // Setting the id changes the offer, so validated_ has to be renewed or the offer would seem
  // unchecked again.
  if (offer_->id.empty()) {  // it keeps the one that it gets, however often it is sent
    std::string id = MakeId(offer_->offerName);
    offer_->id = id;
    for (int i = 2; Find(offer_->id); ++i) offer_->id = id + "-" + std::to_string(i);
    validated_ = ToJson(*offer_);
  }
  // A copy of this moment: what is typed while the request is under way does not slip into it.
  // Whether the offer was in the list is also settled now, before put sees a list that may be
  // newer.
  auto sent = std::make_shared<GameOfferContent>(*offer_);
  auto put = [sent, onServer = onServer_, isThere = bool(Find(offer_->id))](Offers& all) {
    auto place = FindIn(all, sent->id, *onServer);
    // An offer that was there when the button was pressed and is gone now was deleted by somebody.
    // It is not brought back silently; only one that was new from the start is appended.
    if (place == all.end() && isThere) throw Cheats::Fault{"it is deleted by now: \"Create\" makes it again"};
    if (place == all.end()) place = all.insert(all.end(), GameOfferContent());
    *place = *sent;
    // Noted as sent at once and as arrived only after the answer. Both notes go to the onServer_
    // of this offer, even if another has been chosen by then.
    onServer->HasSent(ToJson(*sent));
  };
  all_->Put(put, [sent, onServer = onServer_] { onServer->HasArrived(ToJson(*sent)); });
}

void OfferConfiguratorScene::DeleteOffer() {
  // If the offer is already gone there is nothing to erase, and that is no fault.
  auto drop = [id = offer_->id, onServer = onServer_](Offers& all) {
    if (auto place = FindIn(all, id, *onServer); place != all.end()) all.erase(place);
  };
  all_->Put(drop, [scene = shared_from_this(), deleted = onServer_] {
    // The editor is emptied only if it still shows the deleted offer; one chosen in the meantime
    // stays untouched.
    if (scene->onServer_ == deleted) scene->SetAnOffer({});
    StaffDesk::Tell("Deleted. Campaigns make this offer no longer");
  });
}

// What uses the offer waits until it is found valid, and waits again after any change.
void OfferConfiguratorScene::AddDeeds(std::vector<Panel::Row>& rows) {
  auto scene = shared_from_this();
  // Faults are searched only in a validated offer, so an empty list alone does not mean that it is
  // valid: IsValidated has to be asked as well.
  auto faults = IsValidated() ? FindFaults(*offer_) : std::vector<std::string>();
  bool isNew = !Find(offer_->id);
  Panel::Row row{!IsValidated()   ? "Not validated yet"
                 : faults.empty() ? "Valid"
                                  : Counted(faults.size(), "fault") + ", listed below"};
  row.mark = Marked(IsValidated(), faults.empty());
  if (!IsValidated() || !faults.empty())
    row.buttons.push_back({"Validate", [=] { scene->OnClickValidate(); }, "validateOffer"});
  if (IsValidated() && faults.empty()) {
    std::string server = StaffDesk::Get().IsPreview() ? "Preview" : "Live";
    row.buttons.push_back({"Visualize", [=] { ::Visualize(*scene->offer_); }, "visualizeOffer"});
    // The button's name carries the server, such as "createNewOfferPreview" or "modifyOfferLive".
    row.buttons.push_back({isNew ? "Create" : "Modify", [=] { scene->UpdateAnOffer(); },
                           (isNew ? "createNewOffer" : "modifyOffer") + server});
    row.buttons.push_back({"Export CSV", [=] { ExportCsv(*scene->offer_); }, "exportCsv"});
    auto ask = [=] { Panel::Confirm("Do you want to delete this offer?", [=] { scene->DeleteOffer(); }); };
    // An offer that is not in the list has nothing to delete.
    if (!isNew) row.buttons.push_back({"Delete", ask, "deleteOffer"});
  }
  rows.push_back(row);
}

void OfferConfiguratorScene::AddLooks(std::vector<Panel::Row>& rows) {
  auto offer = offer_;
  auto choose = [offer] {
    // The layout decides what may be in an offer, so after a change the kinds in each recipe are
    // judged again by the new one.
    OfferLayouts::Choose(offer->windowLayout, [offer](GameOffersWindowLayout layout) {
      offer->windowLayout = layout;
      for (size_t i = 0; i < offer->Count(); ++i)
        Recipe::LeaveOut(offer->At(i), [&](auto& kind) { return OfferLayouts::Judge(layout, offer->At(i), kind); });
    });
  };
  rows.push_back({.label = "Layout",
                  .value = [offer] { return EnumName(offer->windowLayout); },
                  .buttons = {{"Choose", choose, "layoutButton"}},
                  .name = "layout"});
  if (OfferLayouts::HasPoster(offer->windowLayout)) {
    auto choose = [offer] {
      OfferLayouts::ChoosePoster(offer->backgroundImagePath,
                                 [offer](const std::string& picture) { offer->backgroundImagePath = picture; });
    };
    rows.push_back(RecordForm::FieldRow(Whole(), "backgroundImagePath", "Poster: an icon, or where it lies online"));
    rows.back().buttons = {{"Choose", choose, "backgroundButton"}};
    // The path may also lead to a picture online, so an icon is shown only if the game has one of
    // that name.
    if (Assets::Exists("icons/" + offer->backgroundImagePath)) rows.back().icon = offer->backgroundImagePath;
  }
  if (OfferLayouts::HasDiscount(offer->windowLayout)) {
    rows.push_back(RecordForm::FieldRow(Whole(), "percentageOfSavings", "Percent that are saved"));
    rows.back().name = "discount";
    // For a layout with a discount, 0 percent turns red once the offer is validated.
    rows.back().mark = Marked(IsValidated(), offer->percentageOfSavings != 0);
  }
}

void OfferConfiguratorScene::AddContents(std::vector<Panel::Row>& rows) {
  bool isWrong = false;
  for (size_t i = 0; i < offer_->Count(); ++i) {
    // Once a recipe is wrong, those after it stay unmarked, just as FindFaults does not go on to
    // them. This is settled before the recipe's own rows are judged.
    bool isMarked = IsValidated() && !isWrong;
    // Notes a wrong kind even when it is not to be shown, and then passes on only whether the kind
    // is taken. It refers to variables of this loop, so Recipe::Rows has to finish with it before
    // returning.
    auto judge = [&](const std::string& kind) {
      auto standing = OfferLayouts::Judge(offer_->windowLayout, offer_->At(i), kind);
      isWrong |= standing.isWrong;
      return isMarked ? standing : OfferLayouts::Standing{standing.isTaken};
    };
    std::string title = offer_->HasThree() ? "Offer " + std::to_string(i + 1) + " of 3" : "What is in it";
    auto recipe = Recipe::Rows([offer = offer_, i] { return &offer->At(i); }, title, judge);
    // With this layout the title turns red after validation, whatever the recipe holds.
    isWrong |= offer_->windowLayout == GameOffersWindowLayout::CUSTOMOFFER;
    // The first row is the recipe's title. Its mark has to wait until Recipe::Rows is done, since
    // judging the kinds is what sets isWrong.
    recipe[0].mark = Marked(isMarked, !isWrong);
    std::move(recipe.begin(), recipe.end(), std::back_inserter(rows));
  }
}

std::vector<Panel::Row> OfferConfiguratorScene::Rows() {
  auto scene = shared_from_this();
  // The name that is shown comes from the list and not from the working copy, so a name being
  // typed appears here only once the list has it. Choosing goes by name too, and of two alike the
  // first is taken.
  Panel::Row chosen = Panel::Choice(
      "Offer", "allOffersDropdown",
      [scene] { return scene->Find(scene->offer_->id) ? NameOf(*scene->Find(scene->offer_->id)) : "a new one"; },
      [scene] {
        std::vector<std::string> names;
        for (const GameOfferContent& offer : *scene->all_->now) names.push_back(NameOf(offer));
        return names;
      },
      [scene](const std::string& name) {
        for (const GameOfferContent& offer : *scene->all_->now)
          if (NameOf(offer) == name) return scene->SetAnOffer(offer);
      });
  // An offer that is still empty needs no "New".
  if (!SameFields(*offer_, GameOfferContent()))
    chosen.buttons.push_back({"New", [scene] { scene->SetAnOffer({}); }, "newOffer"});
  std::vector<Panel::Row> rows{chosen};
  AddDeeds(rows);
  rows.push_back(RecordForm::FieldRow(Whole(), "offerName", "Name"));
  rows.back().name = "offerName";
  rows.back().mark = Marked(IsValidated(), !offer_->offerName.empty());
  // Left empty, it is filled by UpdateAnOffer when the offer is first sent.
  rows.push_back(RecordForm::FieldRow(Whole(), "id", "Id"));
  rows.back().name = "offerId";
  rows.back().hint = "made from the name";
  AddLooks(rows);
  AddContents(rows);
  // Last: what stands above them stays in its place when one is mended.
  if (IsValidated())
    for (const std::string& fault : FindFaults(*offer_)) rows.push_back({"<color=loss>" + fault + "</color>"});
  return rows;
}

std::string OfferConfiguratorScene::CreateCsv(const GameOfferContent& offer) {
  bool isThree = offer.windowLayout == GameOffersWindowLayout::THREEOFFERS;
  std::string head, lines;
  // One line for each recipe: three for the layout with three offers, whose ids end in _1, _2 and
  // _3, and otherwise a single one with the plain id.
  for (size_t i = 0; i < (isThree ? GameOfferContent::MOST : 1); ++i) {
    Columns columns{{"OfferId", offer.id + (isThree ? "_" + std::to_string(i + 1) : "")},
                    {"OfferName", offer.offerName},
                    {"NumberOfOffers", isThree ? "3" : "1"},
                    {"Layout", EnumName(offer.windowLayout)},
                    {"DiscountePercentaje", std::to_string(offer.percentageOfSavings)},
                    {"BackgroundImagePath", offer.backgroundImagePath}};
    AddRecipe(columns, offer.At(i));
    // Built again for each line, so that the head stands only once in the result.
    head.clear();
    for (auto& [name, value] : columns) {
      head += (head.empty() ? "" : ",") + name;
      // The first column is recognised by its address and begins a new line; the others get a
      // comma. As each line brings its own break in front, the head needs none and the text ends
      // without one.
      lines += (&name == &columns[0].first ? "\n" : ",") + value;
    }
  }
  return head + lines;
}

/*
 * Picks the starter pack and the special offer that a player sees, from rules in which a
 * campaign's come before the game's own. Initialize has MakeNext fill both places in the game
 * data, and GetOffer later reads them, holding back what has expired or has nothing to sell. A
 * purchase reported by ShopManager ends the offers that hold the product. The rule list is shared
 * static state: ShopOfferRule::GetAll rebuilds it when the campaign or the carnival changes, and
 * then also replaces the contents that products are sold with.
 */
#include "rules/shop/ShopOffersManager.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/storage/SaveSoon.h"
#include "engine/files/assets.h"
#include "online/PlayFabCore.h"
#include "rules/items/loot/GenericLootTable.h"
#include "rules/rewards/ChestRewardGenerator.h"
#include "rules/rewards/ResourceReward.h"
#include "rules/shop/CustomOfferManager.h"
#include "rules/shop/ShopManager.h"

DESCRIBE(ShopOfferRule) {
  FIELDS(id, products, isStarterPack, hqLevel, day, after, onlyWhoNeverPaid, duringCarnival, hours, pauseDays, offer,
         contents);
}
DESCRIBE(ShopOffersManager) { type.Base<Component>(); }

Event<> ShopOffersManager::OnOffersChanged;

namespace {
constexpr std::string_view WEEKLY = "WEEKEND";
// Endings of resource names. With a carnival's tag put before one, it is the name of that
// carnival's own resource.
constexpr std::string_view OF_CARNIVALS[] = {"_REGULAR_KEY", "_SPECIAL_KEY", "_SPECIAL_TICKET"};
constexpr double LAST_DAY = 1;  // of a carnival, for whoever has bought its keys

// As whose keys and tickets those of the carnival that is on are known.
std::string CarnivalNow() { return GenericLootTable::liveEventTag ? GenericLootTable::liveEventTag() : ""; }

// Whether there was something to exchange.
bool Exchange(ChestReward::ChestRewardInfo& contents, const std::string& carnival) {
  bool isOne = false;
  for (ChestReward::ResourceAndQuantity& part : contents.guaranteeResources) {
    // A reward of another kind gives null here, so its name stays empty and no ending fits.
    auto* held = dynamic_cast<ResourceReward*>(RewardSO::Load(part.reward));
    std::string name = held ? EnumName(held->resourceType) : "";
    for (std::string_view thing : OF_CARNIVALS) {
      // With the tag T, a resource that ends in _REGULAR_KEY is looked up as T_REGULAR_KEY. If
      // there is no such resource, or the part holds it already, the part stays and does not count
      // as exchanged.
      auto own = name.ends_with(thing) ? EnumValue<ResourceTypes>(carnival + std::string(thing)) : std::nullopt;
      const ResourceReward* kind = own && *own != held->resourceType ? ResourceReward::KindOf(*own) : nullptr;
      if (!kind) continue;
      part.reward = kind->name;
      isOne = true;
    }
  }
  return isOne;
}

// Packs hold what the weekly carnival takes. At every other one they hold its own: nothing else opens its chests.
std::vector<TarskShopItem> PacksOfCarnival(const std::string& carnival) {
  std::vector<TarskShopItem> packs;
  if (carnival.empty() || carnival == WEEKLY) return packs;
  // Each pack is a copy, since Exchange writes into it and the listed product has to keep its own
  // contents.
  for (TarskShopItem pack : TarskShopItem::GetAll())
    if (Exchange(pack, carnival)) packs.push_back(std::move(pack));
  return packs;
}
}  // namespace

// The game's own, and before them those of the campaign that the player is in.
const std::vector<ShopOfferRule>& ShopOfferRule::GetAll() {
  static const auto own = Assets::LoadTable<ShopOfferRule>("Shop/Offers");
  static std::vector<ShopOfferRule> all = own;
  static std::string campaign;
  std::string now;
  std::vector<ShopOfferRule> sent = CustomOfferManager::GetOffers(now);
  // The key is what GetOffers left in it plus the carnival's tag, so a change of either rebuilds
  // the list. While both are empty, the list stays the game's own, as it began.
  now += CarnivalNow();
  if (now != campaign) {
    campaign = now;
    all = sent;
    for (ShopOfferRule& rule : all) rule.isFromCampaign = true;
    all.insert(all.end(), own.begin(), own.end());
    UseContents(sent);
  }
  return all;
}

// Hands over one list, the carnival's packs first and then what the offers hold. Contents that are
// not valid are left out whole.
void ShopOfferRule::UseContents(const std::vector<ShopOfferRule>& offers) {
  std::vector<TarskShopItem> contents = PacksOfCarnival(CarnivalNow());
  for (const ShopOfferRule& offer : offers)
    for (const TarskShopItem& item : offer.contents) {
      if (!ChestRewardGenerator::AreValid(item)) continue;
      TarskShopItem& sold = contents.emplace_back(item);
      // A class comes with its first gladiator, whatever else is in it.
      if (sold.deed != ShopItemDeed::UnlocksClass || !sold.guaranteeStatues.empty()) continue;
      for (const TarskShopItem& own : TarskShopItem::GetAll())
        if (own.inGameItemName == sold.inGameItemName) sold.guaranteeStatues = own.guaranteeStatues;
    }
  TarskShopItem::SetSentContents(contents);
}

// A product stays what it is called and what else it does.
void ShopOfferRule::SetContents(const GameOfferContent& content) {
  // Products and contents are paired by position, up to the shorter of the two: with three
  // products and two contents, the third gets none. If nothing matches, the list stays empty and a
  // rule that names a server's offer is not complete.
  contents.clear();
  for (size_t i = 0; i < std::min(products.size(), content.Count()); ++i)
    for (const TarskShopItem& own : TarskShopItem::GetAll()) {
      if (own.inGameItemName != products[i]) continue;
      TarskShopItem& sold = contents.emplace_back(own);
      // The cast assigns the reward part alone, so the name and the deed copied from the game's
      // own product remain.
      static_cast<ChestReward::ChestRewardInfo&>(sold) = content.At(i);
      sold.bonus = content.percentageOfSavings;
      sold.layout = content.windowLayout;
      sold.poster = content.backgroundImagePath;
    }
}

// The first match wins, so a campaign's rule hides one of the game's own with the same id. The
// pointer leads into the shared list and holds only until GetAll rebuilds that.
const ShopOfferRule* ShopOfferRule::Find(const std::string& id) {
  for (const ShopOfferRule& rule : GetAll())
    if (rule.id == id) return &rule;
  return nullptr;
}

namespace {
void SetProducts(GameOfferProperties& offer, const ShopOfferRule& rule) {
  std::string* places[] = {&offer.inApp1Id, &offer.inApp2Id, &offer.inApp3Id};
  // Places beyond the rule's products are emptied, so that a rule that has shrunk from three to
  // two leaves no old product behind.
  for (size_t i = 0; i < std::size(places); ++i) *places[i] = i < rule.products.size() ? rule.products[i] : "";
}
}  // namespace

// Unlike PacksOfCarnival this does not leave out the weekly carnival, because the order may hold
// the keys of another one.
void ShopOffersManager::ExchangeKeys(ChestReward::ChestRewardInfo& ordered) {
  std::string carnival = carnivalOfToday ? carnivalOfToday() : "";
  if (!carnival.empty()) Exchange(ordered, carnival);
}

namespace {
// While an offer of keys can last; unset without a carnival. Whoever buys in the last minute has a day to go there.
DateTime LastOfferOfCarnival() {
  DateTime end = ShopOffersManager::carnivalEnd ? ShopOffersManager::carnivalEnd() : DateTime();
  return end.IsSet() ? end.AddDays(-LAST_DAY) : end;
}
void EndInTime(GameOfferProperties& offer, const ShopOfferRule& rule) {
  DateTime last = rule.duringCarnival ? LastOfferOfCarnival() : DateTime();
  // The date can only move forward in time to the limit, not past it: an offer of 24 hours made 6
  // hours before the limit lasts 6.
  if (last.IsSet()) offer.expireDate = std::min(offer.expireDate, last);
}
}  // namespace

bool ShopOfferRule::IsFor(const GameData& game) const {
  double days = (CurrentGame::ServerTime() - game.m_createUserDate).TotalDays();
  // A throwaway offer, so that GetProducts can tell whether at least one of the products can be
  // sold.
  GameOfferProperties made;
  SetProducts(made, *this);
  // A day of 0 asks for nothing, not even a known creation date. A day of 3 is met 72 hours after
  // the creation.
  return IsComplete() && !ShopOffersManager::GetProducts(made).empty() && game.GetHqLevel() >= hqLevel &&
         (day == 0 || (game.m_createUserDate.IsSet() && days >= day)) &&
         (after.empty() || game.purchases.contains(after)) && !(onlyWhoNeverPaid && game.IsAPayingUser()) &&
         (!duringCarnival || LastOfferOfCarnival() > CurrentGame::ServerTime());
}

void ShopOffersManager::OnCreate() {
  Instance = this;
  // Receive raises this only for a transaction not given before, so a receipt that comes again
  // does not end a later offer.
  ShopManager::OnStorePurchaseSuccesfull.Add(this, &ShopOffersManager::HandlePurchase);
}

float ShopOffersManager::GetSecondsLeft(const GameOfferProperties& offer) {
  return float((offer.expireDate - CurrentGame::ServerTime()).TotalSeconds());
}

ShopOffersManager::Offer ShopOffersManager::GetOffer(bool starterPack) {
  const auto& game = CurrentGame::gameData;
  if (!game || CurrentGame::isSpectator) return nullptr;
  const Offer& offer = starterPack ? game->GetStarterPackProperties() : game->GetSpecialOfferProperties();
  if (!offer || GetSecondsLeft(*offer) <= 0 || GetProducts(*offer).empty()) return nullptr;
  const ShopOfferRule* rule = ShopOfferRule::Find(offer->id);
  // An offer whose rule has left the list can still be had until it expires. Only one whose rule
  // waits for its contents is held back.
  return rule && !rule->IsComplete() ? nullptr : offer;
}
ShopOffersManager::Offer ShopOffersManager::GetBestOffer() {
  Offer special = GetOffer(false);
  return special ? special : GetOffer(true);
}

std::vector<const TarskShopItem*> ShopOffersManager::GetProducts(const GameOfferProperties& offer) {
  std::vector<const TarskShopItem*> products;
  // Ids that are not found are skipped, and a product that unlocks a class counts only while
  // GetClass has one to give.
  for (const std::string& id : {offer.inApp1Id, offer.inApp2Id, offer.inApp3Id})
    if (const TarskShopItem* item = TarskShopItem::Find(id);
        item && (item->deed != ShopItemDeed::UnlocksClass || GetClass(offer)))
      products.push_back(item);
  return products;
}

const FighterTypeUnlockSO::Group* ShopOffersManager::GetClass(const GameOfferProperties& offer) {
  const FighterTypeUnlockSO& classes = FighterTypeUnlockSO::Get();
  auto isToBeHad = [&](UnlockGroup group) { return !classes.IsComingSoon(group) && !classes.IsTypeUnlock(group); };
  if (PlayFabCore::Instance)
    for (UnlockGroup chosen : classes.GetAllTypesToShopOffer(PlayFabCore::Instance->unlockGroup))
      if (isToBeHad(chosen)) return classes.SearchUnlockGroup(chosen);
  // The date is all that this choice takes from the offer, so moving expireDate may change the
  // class.
  UnlockGroup group = classes.GetRandomUnlockGroupForOffer(offer.expireDate);
  return isToBeHad(group) ? classes.SearchUnlockGroup(group) : nullptr;
}

namespace {
// Keeps the order of GetAll, on which MakeNext relies to go from one offer to the next.
std::vector<const ShopOfferRule*> FindFitting(const GameData& game, bool starterPack, bool onlyNewFromCampaign) {
  std::vector<const ShopOfferRule*> fitting;
  for (const ShopOfferRule& rule : ShopOfferRule::GetAll())
    if (rule.isStarterPack == starterPack && rule.IsFor(game) &&
        (!onlyNewFromCampaign || (rule.isFromCampaign && !game.IsConsumableOfferConsumed(rule.id))))
      fitting.push_back(&rule);
  return fitting;
}
}  // namespace

// The one after the last, so that who may choose among several sees them all. While a campaign has something that he
// has not taken yet, the game's own offers wait.
ShopOffersManager::Offer ShopOffersManager::MakeNext(const Offer& last, bool starterPack) {
  // Needs the player's game, which Initialize has checked.
  const GameData& game = *CurrentGame::gameData;
  bool goesFirst = !FindFitting(game, starterPack, true).empty();
  if (last) {
    const ShopOfferRule* rule = ShopOfferRule::Find(last->id);
    if (rule) SetProducts(*last, *rule);  // a campaign may have put it right
    if (rule) EndInTime(*last, *rule);
    // With a pause of 3 days, an offer that expired on the 10th keeps its place until the 13th,
    // though GetOffer no longer shows it. Without a rule it is over at once.
    bool isOver = !rule || CurrentGame::ServerTime() >= last->expireDate.AddDays(rule->pauseDays);
    if (!isOver && (rule->isFromCampaign || !goesFirst)) return last;
  }
  auto fitting = FindFitting(game, starterPack, goesFirst);  // only now: a campaign that ends takes its rules along
  if (fitting.empty()) return last;
  // Of A, B and C, B is followed by C, and C by A. If the last one no longer fits, or there was
  // none, it begins with A.
  auto seen = std::find_if(fitting.begin(), fitting.end(), [&](auto* rule) { return last && rule->id == last->id; });
  const ShopOfferRule& next = seen == fitting.end() || ++seen == fitting.end() ? *fitting.front() : **seen;
  auto offer = std::make_shared<GameOfferProperties>();
  offer->id = offer->consumeId = next.id;
  offer->showDuration = true;
  offer->expireDate = CurrentGame::ServerTime().AddSeconds(next.hours * 3600.0);
  // Has to follow the setting of expireDate, which it shortens.
  EndInTime(*offer, next);
  SetProducts(*offer, next);
  return offer;
}

void ShopOffersManager::Initialize() {
  if (!CurrentGame::gameData || CurrentGame::isSpectator) return;
  if (CustomOfferManager::Instance) CustomOfferManager::Instance->FetchContents();
  GameData& game = *CurrentGame::gameData;
  // Copies of the pointers, to compare with below: MakeNext returns the same object while an offer
  // stays, and another one when it is new.
  const Offer starterPack = game.GetStarterPackProperties(), special = game.GetSpecialOfferProperties();
  if (!game.isStarterPackConsumed) game.SetStarterPackInfo(MakeNext(starterPack, true));
  game.SetSpecialOfferInfo(MakeNext(special, false));
  // A new one ends when it says so, also for whoever does nothing else today.
  if (game.GetStarterPackProperties() != starterPack || game.GetSpecialOfferProperties() != special) SaveSoon();
  m_currentSpecialOffer = game.GetSpecialOfferProperties();
  OnOffersChanged.Raise();
}

// An offer that was taken is over; the next one comes after its pause.
void ShopOffersManager::HandlePurchase(const TarskShopItem& item, bool, const std::string&) {
  GameData& game = *CurrentGame::gameData;
  // An offer that has expired is looked at too, so a payment that arrives late still counts as
  // taking it. If both offers hold the product, both are taken.
  for (const Offer& offer : {game.GetStarterPackProperties(), game.GetSpecialOfferProperties()}) {
    if (!offer) continue;
    auto products = GetProducts(*offer);
    auto isIt = [&](const TarskShopItem* product) { return product->inGameItemName == item.inGameItemName; };
    if (std::none_of(products.begin(), products.end(), isIt)) continue;
    game.ConsumeOffer(offer->consumeId);
    game.AddOfferToConsumedOffer(offer->id);
    // The pause in MakeNext counts from this date. An offer that had already expired keeps its
    // earlier date, so a late payment does not lengthen the wait.
    if (!offer->allowMultiplePurchases) offer->expireDate = std::min(offer->expireDate, CurrentGame::ServerTime());
    if (offer == game.GetStarterPackProperties()) game.isStarterPackConsumed = true;
  }
  OnOffersChanged.Raise();
}

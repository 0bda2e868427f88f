/*
 * Runs two shops: a plain window with packs, an offer and the patron plate, and one with tabs that
 * also sells classes, tints and goods. Each has an opener whose Init keeps it across scenes and
 * listens to ShopManager::OnOpenAsked; both hear a request, and a campaign feature decides which
 * one answers. The windows fill rows of cards from the shop's lists, and changed offers are
 * written again through OnOffersChanged. Closing either window raises OnShopCloseEvent.
 */
#include "windows/shop/ShopWindow.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "engine/base/figures.h"
#include "engine/ui/display.h"
#include "engine/ui/motion.h"
#include "engine/world/scenes.h"
#include "online/PlayFabCore.h"
#include "rules/analytics/EventTracker.h"
#include "rules/gladiators/FighterSurroundings.h"
#include "rules/looks/TintOffer.h"
#include "rules/shop/CampaignsManager.h"
#include "windows/city/CityHud.h"
#include "windows/common/floats/FlyingIcon.h"
#include "windows/common/prices/QevResourcesBar.h"
#include "windows/gladiators/hiring/PreviewGladiatorWindow.h"
#include "windows/shop/UnlockGladiatorClassWindow.h"

DESCRIBE(ShopPackCard) {
  type.Base<Component>();
  FIELDS(picture, bonus, amount, buy);
}
DESCRIBE(ShopWindow) {
  type.Base<QevWindow>();
  FIELDS(offer, offerCard, packs, vip);
}
DESCRIBE(PatronPlate) {
  type.Base<Component>();
  FIELDS(days, vipLeft, subscribe);
}
DESCRIBE(ClassForSaleCard) {
  type.Base<Component>();
  FIELDS(fighterImage, className);
}
DESCRIBE(OffersShopWindow) {
  type.Base<QevTabWindow>();
  FIELDS(offers, packs, classes, tints, goods, noOffers, noClasses);
}
DESCRIBE(GladiatorOffersShopWindows) {
  type.Base<Component>();
  type.Operation("Init", &GladiatorOffersShopWindows::Init);
}
DESCRIBE(GladiatorShopWindows) {
  type.Base<Component>();
  type.Operation("Init", &GladiatorShopWindows::Init);
}

void ShopPackCard::OnCreate() {
  buy->OnPurchaseSuccesfull.Add(this, &ShopPackCard::SendStones);
  // A press anywhere on the card is passed on to the buy button's listeners, so both ways run the
  // same checks and checkout.
  if (auto* card = Get<VeltrinButton>())
    card->OnClickEvent.Add(this, [this](Object& source) { buy->Get<VeltrinButton>()->OnClickEvent(source); });
}

// From the pack to their counter, which is only seen over the city.
void ShopPackCard::SendStones() {
  constexpr int STONES = 8;
  constexpr float SIZE = 44, SPREAD = 46, BETWEEN = 0.06f, FLIGHT = 0.6f;
  // Only the flight is left out here; the purchase itself does not depend on it.
  if (!CityHud::Instance || !IsActiveAndEnabled()) return;
  for (QevResourcesBar* bar : CityHud::Instance->object->GetAllInChildren<QevResourcesBar>()) {
    if (bar->type != ResourceTypes::HARD_COIN) continue;
    // Both middles are taken on the canvas, because the card and the counter sit in different
    // parents.
    vec2 from = picture->OnCanvas().Middle(), to = bar->Get<Rect>()->OnCanvas().Middle();
    for (int i = 0; i < STONES; ++i) {
      float turn = float(i) * 2.4f;  // never twice in the same direction
      Image& stone =
          FlyingIcon::Make(*picture, "hard-coin", SIZE, from + SPREAD * vec2(std::cos(turn), std::sin(turn)));
      // The stones leave one after another: the last starts after 7 * 0.06 = 0.42 seconds and
      // lands at 1.02. Each destroys itself on landing.
      FlyingIcon::Fly(stone, to, FLIGHT).Delay(float(i) * BETWEEN).Easing(Ease::InQuad).OnComplete([&stone] {
        stone.object->Destroy();
      });
    }
  }
}

void ShopPackCard::Show(const TarskShopItem& item) {
  picture->icon = item.picture;
  bonus->object->SetActive(item.bonus > 0);
  bonus->text = "+" + Percent(item.bonus / 100.0);
  amount->text = Grouped(item.hardCoinsContent);
  buy->Init(item);
}

void ShopWindow::OnCreate() {
  QevWindow::OnCreate();
  ShopOffersManager::OnOffersChanged.Add(this, &ShopWindow::ShowOffer);
}

void ShopWindow::Open() { Open(ShopOpenModes::REGULAR, ""); }
void ShopWindow::Open(ShopOpenModes mode, const std::string& titleKey) {
  QevWindow::Open();
  Get<Panel>()->title = Words::Key(titleKey.empty() ? "SHOP" : titleKey);
  packs.Show(TarskShopItem::HardCoinPacks(), [](ShopPackCard& card, const TarskShopItem* item) { card.Show(*item); });
  if (ShopOffersManager::Instance) ShopOffersManager::Instance->Initialize();  // the city may have grown
  // Called directly as well, so that the offer is right even if nothing changed and no event came.
  ShowOffer();
  // This shop has no separate page for patrons, so the window opens as usual and the plate moves
  // to be noticed.
  if (mode == ShopOpenModes::VIP) Tweens::Scale(*vip->object, vec3(1.04f), 0.2f).Loops(4, true);
}

void ShopWindow::ShowOffer() {
  auto best = ShopOffersManager::GetBestOffer();
  offer->object->SetActive(best != nullptr);
  // Of an offer with several products, only the first gets a card here. An inactive card is not
  // filled, which is why the section is switched on beforehand.
  if (best && offerCard->IsActiveAndEnabled()) offerCard->Show(*best, *ShopOffersManager::GetProducts(*best).front());
}

void PatronPlate::OnCreate() {
  GameData::OnVIPSuscriptionChange.Add(this, &PatronPlate::Show);
  ShopManager::OnPricesKnown.Add(this, &PatronPlate::ShowDays);
}
void PatronPlate::OnEnable() {
  ShowDays();
  // The time left has to run, and a subscription can end without an event. The argument is not
  // used; it is there to fit OnVIPSuscriptionChange.
  Every(1, [this] { Show(false); });
}
void PatronPlate::ShowDays() {
  const TarskShopItem* item = TarskShopItem::Find(subscribe->product);
  // Zero stands for "not known" and leaves the text empty; OnPricesKnown calls this again later.
  int lasting = item && ShopManager::Instance ? ShopManager::Instance->GetDays(*item) : 0;
  days->text = lasting > 0 ? Words::Key("SHOP_VIP_DAYS", {std::to_string(lasting)}) : Words();
}
// Whoever plays on when his time is over stays a patron until the next start, and can go on being one.
void PatronPlate::Show(bool) {
  const auto& game = CurrentGame::gameData;
  // Without game data the player counts as not paid, so the subscribe button shows and the pointer
  // is not touched below.
  bool isPaid = game && game->CheckExpirationDateInSubscription(CurrentGame::ServerTime());
  subscribe->object->SetActive(!isPaid);
  vipLeft->object->SetActive(isPaid);
  if (isPaid) vipLeft->text = CurrentGame::TimeUntil(game->subscriptionExpiredDate);
}

void ShopWindow::Close(bool withAnimation) {
  if (!IsOpened()) return;
  QevWindow::Close(withAnimation);
  ShopManager::OnShopCloseEvent.Raise();
}

namespace {
// One of the two shops answers in any scene, as the server has it for this player.
template <class Window, class Opener>
void OpenWhenAsked(Opener& opener, bool isNewStore) {
  // The first opener stays for good. A later one, come with another scene, must not subscribe too,
  // or one request would be answered twice.
  if (Opener::Instance) return;
  Opener::Instance = &opener;
  Scenes::Keep(*opener.object);
  ShopManager::OnOpenAsked.Add(
      &opener, [isNewStore](ShopOpenModes mode, const std::string& source, const std::string& titleKey) {
        // Asked at each request and not in Init, so the choice follows the campaign while the game
        // runs. With the feature active the plain shop returns here and the one with tabs goes on;
        // without it, the reverse. Refused requests are not tracked.
        if (FighterSurroundings::IsTutorialActive() || GladiatorOffersShopWindows::IsOpenToPlayer() != isNewStore)
          return;
        EventTracker::ShopEntered(source);
        QevWindow::Of<Window>().Open(mode, titleKey);
      });
}
}  // namespace

void GladiatorShopWindows::Init() { OpenWhenAsked<ShopWindow>(*this, false); }
void GladiatorOffersShopWindows::Init() { OpenWhenAsked<OffersShopWindow>(*this, true); }
bool GladiatorOffersShopWindows::IsOpenToPlayer() {
  // As long as the new opener has not been set up this is false, and the plain shop answers
  // instead.
  return Instance && CampaignsManager::IsAbFeatureActive(CampaignTypes::NewStore);
}

void ClassForSaleCard::OnCreate() {
  Get<VeltrinButton>()->OnClickEvent.Add(
      this, [this](Object&) { QevWindow::Of<UnlockGladiatorClassWindow>().Open(*group_); });
}
void ClassForSaleCard::Show(const FighterTypeUnlockSO::Group& group) {
  // Only the address is kept for the later press, so the group must outlive the card's use of it.
  group_ = &group;
  className->text = Words::Key(EnumName(group.unlockGroup));
  if (auto example = PreviewGladiatorWindow::MakeExample(group))
    PreviewGladiatorWindow::DrawExample(*fighterImage, example, "COMBAT");
}

void OffersShopWindow::OnCreate() {
  QevTabWindow::OnCreate();
  ShopOffersManager::OnOffersChanged.Add(this, &OffersShopWindow::ShowOffers);
}

// Other tints take the place of today's.
void OffersShopWindow::OnEnable() {
  QevTabWindow::OnEnable();
  Every(1, [this] {
    // The routine runs on other pages too, where the tints need no refresh.
    if (IsOpened() && lastButtonIndex == int(Pages::Customization)) ShowTints();
  });
}

void OffersShopWindow::Open(ShopOpenModes mode, const std::string& titleKey) {
  bool hasOffer = ShopOffersManager::GetBestOffer() != nullptr;
  // VIP goes to its own page in any case. GEMS leads to the hard coins, and so does a regular
  // opening without an offer, which would otherwise land on an empty page.
  Pages page = mode == ShopOpenModes::VIP                 ? Pages::Vip
               : mode == ShopOpenModes::GEMS || !hasOffer ? Pages::HardCoins
                                                          : Pages::Offers;
  Open(int(page));
  // Has to follow the opening, because OnTab writes the common title; the next change of tab
  // brings that back.
  if (!titleKey.empty()) Get<Panel>()->title = Words::Key(titleKey);  // of this page alone
}

void OffersShopWindow::OnTab(int index) {
  Pages page = Pages(index);
  Get<Panel>()->title = Words::Key("SHOP");
  // The cards of this page are not written from here: ShowOffers does it when it hears
  // OnOffersChanged.
  if (page == Pages::Offers && ShopOffersManager::Instance) ShopOffersManager::Instance->Initialize();
  if (page == Pages::HardCoins)
    packs.Show(TarskShopItem::HardCoinPacks(), [](ShopPackCard& card, const TarskShopItem* item) { card.Show(*item); });
  if (page == Pages::NewFighter) ShowClasses();
  if (page == Pages::Customization) ShowTints();
  if (page == Pages::Consumables) ShowGoods();
}

void OffersShopWindow::ShowOffers() {
  // The event also comes while the window is closed or on another page.
  if (!IsOpened() || lastButtonIndex != int(Pages::Offers)) return;
  // Each product is paired with its offer, as a card needs both. An offer of two products and a
  // starter pack of one make a row of three.
  std::vector<std::pair<ShopOffersManager::Offer, const TarskShopItem*>> all;
  for (bool starterPack : {false, true})
    if (auto offer = ShopOffersManager::GetOffer(starterPack))
      for (const TarskShopItem* item : ShopOffersManager::GetProducts(*offer)) all.emplace_back(offer, item);
  offers.Show(all, [](GameOfferCard& card, auto& entry) { card.Show(*entry.first, *entry.second); });
  noOffers->object->SetActive(all.empty());
}

void OffersShopWindow::ShowClasses() {
  std::vector<const FighterTypeUnlockSO::Group*> forSale;
  // The loop must go by reference: the addresses gathered here are handed to the cards, and those
  // of a loop copy would be dead at once.
  for (const auto& group : FighterTypeUnlockSO::Get().GetUnlocksGroups())
    if (UnlockGladiatorClassWindow::IsForSale(group)) forSale.push_back(&group);
  // Stable, so the rest keep their order: A, B, C with C chosen becomes C, A, B. If no name
  // matches, nothing moves.
  std::ranges::stable_partition(forSale, [](auto* group) {  // the server may put one first
    return PlayFabCore::Instance && EnumName(group->unlockGroup) == PlayFabCore::Instance->unlockGroup;
  });
  classes.Show(forSale, [](ClassForSaleCard& card, const FighterTypeUnlockSO::Group* group) { card.Show(*group); });
  noClasses->object->SetActive(forSale.empty());
}

void OffersShopWindow::ShowTints() {
  // The card receives a call that writes the whole row anew, so that a change made through one
  // card shows on the others as well.
  tints.Show(TintOffer::LoadOrGenerateOffer(),
             [this](TintOfferCard& card, const TintReward* tint) { card.Show(*tint, [this] { ShowTints(); }); });
}

void OffersShopWindow::ShowGoods() {
  goods.Show(StoreGoods::All(),
             [this](StoreGoodsCard& card, const StoreGoods& good) { card.Show(good, [this] { ShowGoods(); }); });
}

void OffersShopWindow::Close(bool withAnimation) {
  if (!IsOpened()) return;
  QevTabWindow::Close(withAnimation);
  ShopManager::OnShopCloseEvent.Raise();
}

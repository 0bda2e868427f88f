/*
 * Presents offers that last for a while: cards with picture, contents and price, the window that
 * holds them, and the button that leads there. The button asks ShopOffersManager for the current
 * offer and hands it to OpenOwn; the window copies it and fills one card for each product. Timers
 * rewrite the time left every second. When an offer runs out, a card has the manager initialize
 * again, and the window closes once its own offer is no longer current; both timers hold back
 * while a payment is pending.
 */
#include "windows/shop/GameOfferWindow.h"

#include "data/player/CurrentGame.h"
#include "engine/base/figures.h"
#include "engine/paint/painter.h"
#include "engine/ui/display.h"
#include "engine/ui/surface.h"
#include "engine/ui/token.h"
#include "rules/items/consumables/QevConsumableItemManager.h"
#include "rules/rewards/StatueSO.h"
#include "windows/common/displays/OnlinePicture.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/gladiators/hiring/PreviewGladiatorWindow.h"
#include "windows/items/stores/QevItemWindow.h"
#include "windows/shop/UnlockGladiatorClassWindow.h"

Event<> GameOffersButton::OnOpenStore;

DESCRIBE(GameOfferWindowContentWithScroll) { type.Base<GuaranteeRewardsModule>(); }
DESCRIBE(OfferPile) { type.Base<Rect>(); }
DESCRIBE(GameOfferCard) {
  type.Base<Component>();
  FIELDS(info, model, poster, picture, beside, pile, saved, timeLeft, offerName, content, buy);
}
DESCRIBE(GameOfferWindow) {
  type.Base<QevWindow>();
  FIELDS(offers);
}
DESCRIBE(GameOffersButton) {
  type.Base<Component>();
  FIELDS(isSecond);
}

void GameOfferWindowContentWithScroll::Initialize(ChestReward::ChestRewardInfo content,
                                                  const std::vector<std::string>& exceptions) {
  // The content came by value, so entries can be struck out here without changing the product it
  // was taken from.
  for (auto* entries : {&content.guaranteeEquipable, &content.guaranteeStatues, &content.guaranteeConsumables,
                        &content.guaranteeBoosters})
    std::erase_if(*entries, [&](const ChestReward::ItemOrLootTable& entry) {
      return std::find(exceptions.begin(), exceptions.end(), entry.itemOrPath) != exceptions.end();
    });
  SetGuaranteeItems("", {content});
}

void OfferPile::Show(const std::vector<GuaranteeRewardsModule::Kind>& kinds) {
  things_.clear();
  size_t most = 0;
  // From 8 on, each doubling of the number adds a picture: 8 gives 3 - 2 = 1, 16 gives 2, 64 gives
  // 4, and fractions are cut off. Smaller numbers, zero included, are lifted to 1.
  auto pieces = [](const GuaranteeRewardsModule::Kind& k) { return size_t(std::max(1.0, std::log2(k.number) - 2)); };
  for (auto& kind : kinds) most = std::max(most, pieces(kind));
  // Goes in rounds, so that every kind has one picture in front before a kind repeats. With A of
  // one piece and B of three, in that order, the row becomes B, A, B, B.
  for (size_t i = 0; i < most; ++i)  // the dearest stand last in the row, and in front here
    for (auto kind = kinds.rbegin(); kind != kinds.rend(); ++kind)
      if (i < pieces(*kind)) things_.push_back(*kind);
}

void OfferPile::Draw(DrawContext& on) {
  static const struct {
    vec2 at;  // of the middle, in shares of the height
    float size;
  } PLACES[] = {{{0, .14f}, .58f},     {{-.36f, .16f}, .48f},  {{.36f, .16f}, .48f},  {{-.19f, -.16f}, .46f},
                {{.19f, -.16f}, .46f}, {{-.50f, -.10f}, .36f}, {{.50f, -.10f}, .36f}, {{0, -.36f}, .38f}};
  // A narrow area shrinks the whole heap: 140 wide and 200 high gives a unit of min(200, 100) =
  // 100.
  float unit = std::min(on.area.h, on.area.w / 1.4f);
  // Runs backwards so that the first thing is painted last and lies on top. There are eight
  // places; what goes beyond them is not drawn.
  for (size_t i = std::min(things_.size(), std::size(PLACES)); i-- > 0;) {
    float side = PLACES[i].size * unit;
    on.painter.Icon(things_[i].sprite, Area::Around(on.area.Middle() + PLACES[i].at * unit, side, side),
                    {things_[i].tint, 0, PLACES[i].at.x < 0});
  }
}

void GameOfferCard::OnCreate() {
  info->OnClickEvent.Add(this, [this](Object&) {
    // Both pointers are read at the press, so a card that is shown again leads to its latest
    // product. A class goes before a supply.
    if (class_) return QevWindow::Of<PreviewGladiatorWindow>().Open(*class_);
    if (told_) QevWindow::Of<QevItemWindow>().Open(std::make_shared<ConsumableItemData>(told_->path));
  });
  buy->OnPurchaseSuccesfull.Add(this, [this] {
    if (class_) UnlockGladiatorClassWindow::PresentRecruit(*buy->shopItem);
  });
}

namespace {
bool IsPaying() { return ShopManager::Instance && ShopManager::Instance->PendingTransactions(); }

// Null for an empty list, which the callers take as "nothing to show".
const ConsumableItemPrefab* FirstOf(const ChestReward::ChestRewardInfo::Items& supplies) {
  if (supplies.empty()) return nullptr;
  return QevConsumableItemManager::Instance().GetItemPrefabObjectData(supplies[0].itemOrPath);
}
}  // namespace

void GameOfferCard::Show(const GameOfferProperties& offer, const TarskShopItem& item) {
  // Only the label is hidden; the routine below runs on, so the end of the offer is still noticed.
  timeLeft->object->SetActive(offer.showDuration);
  // A card can be shown again with another offer, and the old routine would go on writing the
  // former one's time into the same label.
  ticking_.Stop();
  // The offer is captured as a copy, since the caller's reference need not last as long as the
  // routine.
  ticking_ = Every(1, [this, offer] {
    timeLeft->text = CurrentGame::TimeUntil(offer.expireDate);
    // The shop goes on without it. What he has ordered is his, also when the offer ends while he pays.
    if (ShopOffersManager::GetSecondsLeft(offer) <= 0 && !IsPaying()) ShopOffersManager::Instance->Initialize();
  });
  class_ = item.deed == ShopItemDeed::UnlocksClass ? ShopOffersManager::GetClass(offer) : nullptr;
  offerName->text = class_ ? Words::Key(EnumName(class_->unlockGroup)) : Words(item.GetName());
  saved->object->SetActive(item.bonus > 0);
  saved->text = "-" + Percent(item.bonus / 100.0);
  content->Initialize(item);
  // Has to come after class_ and content are set, as it reads both, and before told_, which
  // depends on whether the model was made active.
  ShowLarge(item);
  // Beside a statue, a button about something else in the pack would mislead.
  told_ = model->object->IsActive() ? nullptr : FirstOf(item.guaranteeConsumables);
  info->object->SetActive(told_ || class_);
  buy->Init(item, class_ ? EnumName(class_->unlockGroup) : "");
}

// What the layout of the server's list puts in front; the game's own offers show the best that they hold.
void GameOfferCard::ShowLarge(const TarskShopItem& item) {
  using enum GameOffersWindowLayout;
  const auto* booster = FirstOf(item.guaranteeBoosters);
  // With the booster layout only the booster counts: if there is none, large stays null even when
  // an item is highlighted.
  const auto* large = item.layout == ITEMSSCROLLWITHBOOSTER ? booster : FirstOf(item.highlightedItem);
  bool isFree = !large && !class_ && item.picture == PRESENT;  // nobody has chosen a picture
  bool showsStatue =
      isFree && !item.guaranteeStatues.empty() && item.layout != ITEMSSCROOL && item.layout != THREEOFFERSCROLL;
  auto* statue = showsStatue ? Assets::Load<StatueSO>(item.guaranteeStatues.back().itemOrPath) : nullptr;
  // The pile is the last resort: no large item, no class, no picture of its own and no statue, but
  // contents to heap up. An offer of nothing keeps the plain gift.
  bool showsPile = isFree && !statue && !content->Shown().empty();

  poster->object->SetActive(!item.poster.empty());
  OnlinePicture::Show(*poster, item.poster);
  OnlinePicture::Show(*picture, large ? large->consumableIcon : item.picture, PRESENT);
  // Statue, class example and pile each take the picture's place, so it is made transparent under
  // them.
  picture->alpha = statue || class_ || showsPile ? 0 : 1;
  bool hasBeside = statue && booster && item.layout == HIGHLITEDSTATUEBOOSTER;
  beside->object->SetActive(hasBeside);
  if (hasBeside) beside->icon = booster->consumableIcon;
  pile->object->SetActive(showsPile);
  if (showsPile) pile->Show(content->Shown());
  model->object->SetActive(statue || class_);
  if (statue)
    model->DrawBy(statue->id, [statue](Thumbnail& place) {
      if (Object* figure = statue->InstantiateModel()) place.TakeSnapshot(statue->id, *figure, "STATUE");
    });
  if (auto example = class_ ? PreviewGladiatorWindow::MakeExample(*class_) : nullptr)
    PreviewGladiatorWindow::DrawExample(*model, example, "DEFAULT");
}

void GameOfferWindow::OnCreate() {
  QevWindow::OnCreate();
  // Listens to store purchases of whatever product; CloseWhenOver finds out whether this offer has
  // gone, and closes without the message that it is no longer available.
  ShopManager::OnStorePurchaseSuccesfull.Add(
      this, [this](const TarskShopItem&, bool, const std::string&) { CloseWhenOver(true); });
}

void GameOfferWindow::OnEnable() {
  QevWindow::OnEnable();
  Every(1, [this] {
    // An offer that runs out during a payment must not take the window away from the player, so
    // the look is put off until nothing is pending.
    if (!IsPaying()) CloseWhenOver(false);
  });
}

void GameOfferWindow::Open() {
  if (auto offer = ShopOffersManager::GetBestOffer()) OpenOwn(*offer);
}
void GameOfferWindow::OpenOwn(const GameOfferProperties& offer) {
  Open(offer);
  // Must follow Open, which clears the flag. Offers opened directly through Open stay unmarked,
  // and CloseWhenOver leaves them alone.
  isCurrent_ = true;
}
void GameOfferWindow::Open(const GameOfferProperties& offer, const std::string& title) {
  offer_ = offer;  // first: the window looks at once whether it is still the best one
  isCurrent_ = false;
  QevWindow::Open();
  auto products = ShopOffersManager::GetProducts(offer);
  Get<Panel>()->size.x = products.size() > 1 ? 1200 : 620;
  if (!products.empty()) Get<Panel>()->title = title.empty() ? products.front()->GetName() : title;
  offers.Show(products, [&](GameOfferCard& card, const TarskShopItem* item) {
    card.Show(offer, *item);
    card.ShowName(item->deed == ShopItemDeed::UnlocksClass);  // the title says what the others are
  });
}

void GameOfferWindow::CloseWhenOver(bool isBought) {
  if (!IsOpened() || !isCurrent_) return;
  // Looks at both current offers, not just the best, so a starter pack stays open when a special
  // offer overtakes it. The date is compared along with the id: the same offer with a new end
  // counts as another one.
  for (bool starterPack : {false, true})
    if (auto current = ShopOffersManager::GetOffer(starterPack);
        current && current->id == offer_->id && current->expireDate == offer_->expireDate)
      return;
  Close(true);
  if (!isBought) ErrorMessageManager::Tell({"NO_LONGER_AVAILABLE"});
}

void GameOfferWindow::Close(bool withAnimation) {
  // Without this a second call on a closed window would raise OnCloseWindow again.
  if (!IsOpened()) return;
  QevWindow::Close(withAnimation);
  OnCloseWindow.Raise();
}

void GameOffersButton::OnCreate() {
  Get<VeltrinButton>()->OnClickEvent.Add(this, [this](Object&) {
    OnOpenStore.Raise();
    if (auto offer = Current()) QevWindow::Of<GameOfferWindow>().OpenOwn(*offer);
  });
  // The manager is brought up to date before this button listens to it, hence the direct call to
  // Initialize at the end.
  if (ShopOffersManager::Instance) ShopOffersManager::Instance->Initialize();
  ShopOffersManager::OnOffersChanged.Add(this, &GameOffersButton::Initialize);
  Initialize();
}

ShopOffersManager::Offer GameOffersButton::Current() const {
  auto best = ShopOffersManager::GetBestOffer(), starterPack = ShopOffersManager::GetOffer(true);
  // The second button stays empty when the starter pack is itself the best offer, as the first
  // already leads to it.
  return !isSecond ? best : starterPack != best ? starterPack : nullptr;
}

void GameOffersButton::Initialize() {
  auto offer = Current();
  object->SetActive(offer != nullptr);
  if (!offer) return;
  Get<Counter>()->amount = CurrentGame::TimeUntil(offer->expireDate);
  // Initialize comes from the event, from enabling and from its own timer. Stopping the old timer
  // keeps these from starting several chains side by side; a button that is not active starts none
  // and is picked up again by OnEnable.
  ticking_.Stop();
  if (IsActiveAndEnabled()) ticking_ = After(1, [this] { Initialize(); });
}

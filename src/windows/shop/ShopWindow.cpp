#include "windows/shop/ShopWindow.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/tasks/Task.h"
#include "engine/base/figures.h"
#include "engine/ui/display.h"
#include "engine/ui/motion.h"
#include "engine/world/scenes.h"
#include "rules/gladiators/FighterSurroundings.h"
#include "windows/city/CityHud.h"
#include "windows/common/floats/FlyingIcon.h"
#include "windows/common/prices/QevResourcesBar.h"

DESCRIBE(ShopPackCard) {
  type.Base<Component>();
  FIELDS(picture, bonus, amount, buy);
}
DESCRIBE(ShopWindow) {
  type.Base<QevWindow>();
  FIELDS(offer, offerCard, packs, vip, vipLeft, subscribe);
}
DESCRIBE(GladiatorShopWindows) {
  type.Base<Component>();
  type.Operation("Init", &GladiatorShopWindows::Init);
}

void ShopPackCard::OnCreate() {
  buy->OnPurchaseSuccesfull.Add(this, &ShopPackCard::SendStones);
  if (auto* card = Get<VeltrinButton>())
    card->OnClickEvent.Add(this, [this](Object& source) { buy->Get<VeltrinButton>()->OnClickEvent(source); });
}

// From the pack to their counter, which is only seen over the city.
void ShopPackCard::SendStones() {
  constexpr int STONES = 8;
  constexpr float SIZE = 44, SPREAD = 46, BETWEEN = 0.06f, FLIGHT = 0.6f;
  if (!CityHud::Instance || !IsActiveAndEnabled()) return;
  for (QevResourcesBar* bar : CityHud::Instance->object->GetAllInChildren<QevResourcesBar>()) {
    if (bar->type != ResourceTypes::HARD_COIN) continue;
    vec2 from = picture->OnCanvas().Middle(), to = bar->Get<Rect>()->OnCanvas().Middle();
    for (int i = 0; i < STONES; ++i) {
      float turn = float(i) * 2.4f;  // never twice in the same direction
      Image& stone =
          FlyingIcon::Make(*picture, "hard-coin", SIZE, from + SPREAD * vec2(std::cos(turn), std::sin(turn)));
      FlyingIcon::Fly(stone, to, FLIGHT).Delay(float(i) * BETWEEN).Easing(Ease::InQuad).OnComplete([&stone] {
        stone.object->Destroy();
      });
    }
  }
}

void ShopPackCard::Show(const TarskShopItem& item) {
  picture->icon = item.picture;
  bonus->object->SetActive(item.bonus > 0);
  bonus->text = "+" + std::to_string(item.bonus) + "%";
  amount->text = Grouped(item.hardCoinsContent);
  buy->Init(item);
}

void ShopWindow::OnCreate() {
  QevWindow::OnCreate();
  GameData::OnVIPSuscriptionChange.Add(this, &ShopWindow::ShowSubscription);
  ShopOffersManager::OnOffersChanged.Add(this, &ShopWindow::ShowOffer);
}

void ShopWindow::Open() { Open(ShopOpenModes::REGULAR, ""); }
void ShopWindow::Open(ShopOpenModes mode, const std::string& titleKey) {
  QevWindow::Open();
  Get<Panel>()->title = Words::Key(titleKey.empty() ? "SHOP" : titleKey);
  packs.Show(TarskShopItem::HardCoinPacks(), [](ShopPackCard& card, const TarskShopItem* item) { card.Show(*item); });
  ShowSubscription(false);
  if (ShopOffersManager::Instance) ShopOffersManager::Instance->Initialize();  // the city may have grown
  ShowOffer();
  if (mode == ShopOpenModes::VIP) Tweens::Scale(*vip->object, vec3(1.04f), 0.2f).Loops(4, true);
}

void ShopWindow::ShowOffer() {
  auto best = ShopOffersManager::GetBestOffer();
  offer->object->SetActive(best != nullptr);
  if (best) offerCard->Show(*best, *ShopOffersManager::GetProducts(*best).front());
}

void ShopWindow::ShowSubscription(bool) {
  const auto& game = CurrentGame::gameData;
  bool isVip = game && game->GetImVIP();
  subscribe->object->SetActive(!isVip);
  vipLeft->object->SetActive(isVip);
  if (!isVip) return;
  double seconds = (game->subscriptionExpiredDate - CurrentGame::ServerTime()).TotalSeconds();
  vipLeft->text = Veltrin::TaskManaging::Task::GetFormatedDate(float(seconds));
}

void ShopWindow::Close(bool withAnimation) {
  if (!IsOpened()) return;
  QevWindow::Close(withAnimation);
  ShopManager::OnShopCloseEvent.Raise();
}

void GladiatorShopWindows::Init() {
  if (Instance) return;
  Instance = this;
  Scenes::Keep(*object);
  ShopManager::OnOpenAsked.Add(this, [](ShopOpenModes mode, const std::string&, const std::string& titleKey) {
    if (!FighterSurroundings::IsTutorialActive()) QevWindow::Of<ShopWindow>().Open(mode, titleKey);
  });
}

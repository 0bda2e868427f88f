/*
 * Buys things for real money, with one road for each kind of purchase. They differ in the button
 * and the way to it, and share Buy, which takes the store's book of sales as the truth: press
 * until a sale is in it, wait until it is confirmed, then make sure that it is the only one.
 */
#include "Road.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "rules/shop/HardCoinsSavingsController.h"
#include "services/standins/StoreBook.h"
#include "windows/season/SeasonPassWindow.h"

namespace {
using Player = PatientPlayer;

// Whoever has paid gets what he paid for, without paying again.
void Buy(Player& player, const std::string& button, const Player::Deed& way) {
  // More than a test: it also presses "pay" when that shows up, while Ask is waiting. After a
  // death, a sale already in the book keeps him from buying again.
  auto hasPaid = [&] {
    if (Player::Sees("pay")) player.Press("pay");
    return !StoreSale::ReadAll().empty();
  };
  player.Ask(button, hasPaid, [&] {
    player.Close();
    way();
    player.Pass(1);
  });
  auto isHandedOver = [] {
    // This would hold for an empty book too, but Ask has made sure of a sale.
    return std::ranges::all_of(StoreSale::ReadAll(), [](const StoreSale& sale) { return sale.isConfirmed; });
  };
  player.Need("what he has paid for", isHandedOver, 120);
  // A second sale that comes late has ten seconds to show itself before they are counted.
  player.Pass(10);
  if (StoreSale::ReadAll().size() != 1) throw Player::Stuck("he has paid twice");
}

const Road amethysts("buys amethysts", Road::GROWN,
                     [](Player& player) { Buy(player, "$1.99", [&] { player.Press("addHardCoinsButton"); }); });
const Road starter("buys the starter's pack", Road::GROWN,
                   [](Player& player) { Buy(player, "buy", [&] { player.Press("starterPack"); }); });
const Road offer("takes one of three offers", Road::GROWN,
                 [](Player& player) { Buy(player, "$1.99", [&] { player.Press("offers"); }); });
const Road pass("buys the season's pass", Road::GROWN, [](Player& player) {
  Buy(player, "m_inAppButton", [&] {
    QevWindow::Of<SeasonPassWindow>().Open();  // its arch, which may be out of sight
    player.Pass(1);
    player.Press("m_getPassButton");
  });
});
const Road patron("becomes a patron", Road::GROWN,
                  [](Player& player) { Buy(player, "subscribe", [&] { player.Press("addHardCoinsButton"); }); });
const Road pot(
    "breaks his savings pot", Road::GROWN, [](Player& player) { Buy(player, "buy", [&] { player.Press("savings"); }); },
    [](Player&) {
      HardCoinsSavingsController::Instance->AddHardCoins(100 * HardCoinsSavingsController::Instance->fullSavings);
    });
}  // namespace

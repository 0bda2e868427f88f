/*
 * Puts one question for buying and selling alike, and runs the operation after the player agrees.
 * An offer without gain is a purchase; any other is a sale, and that choice sets the titles, the
 * label and the colour. The press itself is handled by resourcesButton, which calls back here to
 * close the window first.
 */
#include "windows/common/prices/QevBuySellWindow.h"

#include "data/gladiators/FighterData.h"
#include "engine/ui/surface.h"
#include "engine/ui/text.h"
#include "windows/common/thumbnails/Thumbnail.h"

DESCRIBE(QevBuySellWindow) {
  type.Base<QevWindow>();
  FIELDS(resourcesButton, message, priceTitle, leaving, whoLeaves);
}

QevBuySellWindow::QevBuySellWindow() {
  popUpWindow = true;
  closeIfBackgroundIsClicked = false;
}

void QevBuySellWindow::Open(const std::string& title, const std::string& text, const Offer& offer,
                            std::function<void()> take, const std::shared_ptr<FighterData>& sold) {
  bool isBuying = offer.gain.empty();
  bool costsHardCoins = !offer.cost.empty() && offer.cost.front().type == ResourceTypes::HARD_COIN;
  // Done before this window opens, while the current one can still be the window that asked.
  if (!IsSeen()) SetParentWindow(GetCurrentOpenedWindow());  // what is sold there is gone with it
  QevWindow::Open();
  Get<Panel>()->title = title;
  message->text = text;
  leaving->SetActive(sold != nullptr);
  if (sold) FighterThumbnailsDrawerHelper::DrawThumbnail(*whoLeaves, sold, "sold " + sold->id);
  priceTitle->text = Words::Key(isBuying ? "YOU_PAY" : "YOU_GET");
  Button& button = *resourcesButton->Get<Button>();
  button.label = Words::Key(isBuying ? "BUY" : "SELL");
  // Has to be set before Initialize, which paints the button with it.
  resourcesButton->canBuyColor = !isBuying ? "red" : costsHardCoins ? "purple" : "saffron";
  resourcesButton->Initialize(offer, [this, take = std::move(take)] {
    auto agreed = take;  // the window may be asked something else from there
    Close(true);
    if (agreed) agreed();
  });
}

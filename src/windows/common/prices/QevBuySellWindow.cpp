#include "windows/common/prices/QevBuySellWindow.h"

#include "engine/ui/surface.h"
#include "engine/ui/text.h"
#include "windows/common/thumbnails/Thumbnail.h"

DESCRIBE(QevBuySellWindow) {
  type.Base<QevWindow>();
  FIELDS(resourcesButton, message, priceTitle, picture);
}

QevBuySellWindow::QevBuySellWindow() {
  popUpWindow = true;
  closeIfBackgroundIsClicked = false;
}

void QevBuySellWindow::Open(const std::string& title, const std::string& text, const std::string& context,
                            QevResourcesCollection cost, Callback whenDone, bool isBuying) {
  object->SetSiblingIndex(int(object->Parent()->Children().size()));
  QevWindow::Open();
  Get<Panel>()->title = title;
  message->text = text;
  priceTitle->text = Words::Key(isBuying ? "YOU_PAY" : "YOU_GET");
  picture->object->Parent()->SetActive(false);
  message->align = message->down = Align::Middle;
  Button& button = *resourcesButton->Get<Button>();
  button.label = Words::Key(isBuying ? "BUY" : "SELL");
  resourcesButton->canBuyColor = !isBuying ? "red" : cost.type == ResourceTypes::HARD_COIN ? "purple" : "saffron";
  auto done = [this, whenDone = std::move(whenDone)](bool bought, int hardCoins) {
    Close(true);
    if (auto answer = whenDone) answer(bought, hardCoins);
  };
  resourcesButton->Initialize(cost, context, done, isBuying);
}

Thumbnail& QevBuySellWindow::ShowPicture() {
  picture->object->Parent()->SetActive(true);
  message->align = message->down = Align::Start;
  return *picture;
}

#pragma once
#include "windows/common/QevWindow.h"
#include "windows/common/prices/QevSingleResourceButton.h"

class Text;
class Thumbnail;

// Asks whether something is to be bought, or sold, for an amount of one resource.
class QevBuySellWindow : public QevWindow {
 public:
  using Callback = QevSingleResourceButton::Callback;
  static QevBuySellWindow& Instance() { return Of<QevBuySellWindow>(); }
  DESCRIBED_CLASS(QevBuySellWindow)
  QevBuySellWindow();
  // Title and message in the player's language. The owner takes the price of what is bought.
  void Open(const std::string& title, const std::string& text, const std::string& context, QevResourcesCollection cost,
            Callback whenDone, bool isBuying);
  using QevWindow::Open;
  Thumbnail& ShowPicture();  // of what it is about, until it closes; for the caller to fill

 protected:
  Ref<QevSingleResourceButton> resourcesButton;
  Ref<Text> message, priceTitle;
  Ref<Thumbnail> picture;
};

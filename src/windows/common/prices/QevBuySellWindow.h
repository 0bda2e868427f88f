#pragma once
#include "windows/common/QevWindow.h"
#include "windows/common/prices/QevSingleResourceButton.h"

class Text;
class Thumbnail;
struct FighterData;

// Asks whether something is to be bought, or sold, for an amount of one resource.
class QevBuySellWindow : public QevWindow {
 public:
  static QevBuySellWindow& Instance() { return Of<QevBuySellWindow>(); }
  DESCRIBED_CLASS(QevBuySellWindow)
  QevBuySellWindow();
  // Title and message in the player's language. Once the player agrees, and can, the operation takes the offer.
  // Whoever is sold is shown before what there is for him.
  void Open(const std::string& title, const std::string& text, const Offer& offer, std::function<void()> take,
            const std::shared_ptr<FighterData>& sold = nullptr);
  using QevWindow::Open;

 protected:
  Ref<QevSingleResourceButton> resourcesButton;
  Ref<Text> message, priceTitle;
  Ref<Object> leaving;
  Ref<Thumbnail> whoLeaves;
};

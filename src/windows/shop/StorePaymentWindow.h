#pragma once
#include "services/Purchases.h"
#include "windows/common/QevWindow.h"

class Text;

// What the store itself shows before it takes money, as long as it is only played on this machine.
class StorePaymentWindow : public QevWindow {
 public:
  using Answer = std::function<void(bool agrees)>;
  DESCRIBED_CLASS(StorePaymentWindow)
  StorePaymentWindow();
  void Open(const Product& product, Answer answer);
  using QevWindow::Open;
  void Close(bool withAnimation) override;

 protected:
  void OnCreate() override;
  void OnDestroy() override;

 private:
  void Decide(bool agrees);
  Ref<Text> what, price;
  Ref<VeltrinButton> pay;
  Answer answer_;
};

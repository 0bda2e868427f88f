#pragma once
#include "windows/common/prices/QevBuyHardWindow.h"

// The same for whoever could build more at once as a patron; its layout says so.
class BuyHardWindowConstructionBecomeVIP : public QevBuyHardWindow {
 public:
  DESCRIBED_CLASS(BuyHardWindowConstructionBecomeVIP)
};

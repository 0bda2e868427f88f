#pragma once
#include "data/items/OrbCollection.h"
#include "windows/common/popups/YesNoWindow.h"

class QevOrbIconPair;

// Asks whether a statue may go for orbs.
class ClaimStatueWindow : public YesNoWindow {
 public:
  DESCRIBED_CLASS(ClaimStatueWindow)
  using YesNoWindow::Open;
  void Open(const OrbCollection& given, const std::string& titleKey, Callback callback);

 private:
  Ref<QevOrbIconPair> orbs;
};

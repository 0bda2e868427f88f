#pragma once
#include "windows/common/QevWindow.h"

class Text;

// While the game and its server find each other again, somewhere in the middle of playing.
class SyncWindow : public QevWindow {
 public:
  static constexpr float NOTICED = 0.6f;  // seconds; a shorter wait needs no window
  DESCRIBED_CLASS(SyncWindow)
  SyncWindow();
  void Open(const std::string& titleKey, const std::string& msgKey);
  static void CloseAnywhere();

 protected:
  Ref<Text> msg;
};

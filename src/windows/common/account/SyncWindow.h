#pragma once
#include "windows/common/QevWindow.h"

class Text;

// While the game and its server find each other again, somewhere in the middle of playing.
class SyncWindow : public QevWindow {
 public:
  static constexpr float NOTICED = 0.6f;  // seconds; a shorter wait needs no window
  static inline bool isOpening = false;   // it goes by itself, and nothing has to make way for it
  DESCRIBED_CLASS(SyncWindow)
  SyncWindow();
  void Open(const std::string& titleKey, const std::string& msgKey);
  static void CloseAnywhere();

 protected:
  Ref<Text> msg;
};

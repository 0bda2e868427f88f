#pragma once
#include "windows/common/QevWindow.h"

class Text;

// While the game and its server find each other again, somewhere in the middle of playing.
class SyncWindow : public QevWindow {
 public:
  DESCRIBED_CLASS(SyncWindow)
  SyncWindow();
  void Open(const std::string& titleKey, const std::string& msgKey);
  static void CloseAnywhere();

 protected:
  Ref<Text> msg;
};

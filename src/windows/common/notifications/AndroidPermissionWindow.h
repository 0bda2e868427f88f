#pragma once
#include "windows/common/QevWindow.h"

class Text;

// Tells what the player has to allow in the settings of his system, and leads there.
class AndroidPermissionWindow : public QevWindow {
 public:
  DESCRIBED_CLASS(AndroidPermissionWindow)
  AndroidPermissionWindow() { closeIfBackgroundIsClicked = false; }
  using QevWindow::Open;
  // Both texts as they are shown. The window stays while he is in the settings; the action follows when he closes it.
  void Open(const std::string& localizedTitle, const std::string& localizedBody, std::function<void()> whenClosed);
  void Close(bool withAnimation) override;

 protected:
  void OnCreate() override;

 private:
  std::function<void()> closedCallback;
  Ref<Text> msgLabel;
  Ref<VeltrinButton> goToSettingsButton, doneButton;
};

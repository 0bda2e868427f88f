#pragma once
#include "engine/ui/tab.h"
#include "windows/common/QevWindow.h"

// The clans wherever the way to the Clan Hall is long: one page for members, one for everybody else. The hall's own
// window shows more.
class UIClanPopup : public QevWindow {
 public:
  DESCRIBED_CLASS(UIClanPopup)
  void Open() override;
  void OpenFromStack() override;
  void RefreshContent();  // to the first panel of the page that fits him

 protected:
  void OnCreate() override;

 private:
  void HandleClanChanged();
  void ShowClan();
  void CloseAllPanels();
  Ref<Object> inClanRoot, noClanRoot, panelRoot;
  Ref<Tab> inClanToggle, noClanToggle, editButton;
  bool hasClan = false;
};

// The only way to it. It rests while the player's last word about his clan is with the server.
class UIClanButton : public Component {
 public:
  DESCRIBED_CLASS(UIClanButton)

 protected:
  void OnCreate() override;
  void OnFrame() override;
};

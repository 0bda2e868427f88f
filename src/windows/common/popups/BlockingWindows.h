#pragma once
#include "engine/world/stage_rest.h"
#include "windows/common/QevWindow.h"

class Text;

// Windows behind which the start of the game stops, and a fight with it. They have no way past them, and no key closes
// them.
class BlockingWindow : public QevWindow {
 public:
  DESCRIBED_CLASS(BlockingWindow)
  BlockingWindow();
  void Close() { QevWindow::Close(true); }

 protected:
  void OnEnable() override;
  void OnDisable() override;
  void Show(const std::string& title, const std::string& text);
  Ref<Text> msg;

 private:
  std::optional<StageRest> rest_;
};

// Why nobody can play just now; some reasons may have passed, and the button tries again.
class BlockPlayWindow : public BlockingWindow {
 public:
  Event<> OnRestartWanted;
  DESCRIBED_CLASS(BlockPlayWindow)
  void Open(const std::string& title, const std::string& text, bool showRestartButton);

 protected:
  void OnCreate() override;
  Ref<VeltrinButton> restartButton;

 private:
  void OnRestart(Object&) { OnRestartWanted.Raise(); }
};

class BanWindow : public BlockingWindow {
 public:
  std::string termsOfServiceUrl;
  DESCRIBED_CLASS(BanWindow)
  void Open(const std::string& title, const std::string& text, const std::string& banMsg);

 protected:
  void OnCreate() override;
  Ref<Text> banReason;
  Ref<VeltrinButton> termsOfServiceButton;

 private:
  void OnTerms(Object&);
};

// The server no longer speaks with this version.
class ForceUpdateWindow : public BlockingWindow {
 public:
  DESCRIBED_CLASS(ForceUpdateWindow)
  void Open() override;

 protected:
  void OnCreate() override;
  Ref<VeltrinButton> updateBtn;

 private:
  void OnUpdateButtonHandle(Object&);
  bool hasOpenedStore_ = false;
};

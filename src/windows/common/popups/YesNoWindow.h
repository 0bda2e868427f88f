#pragma once
#include "engine/world/stage_rest.h"
#include "windows/common/QevWindow.h"

class Text;

// Asks a question. What is no key of a text is shown as it is.
class YesNoWindow : public QevWindow, public PressesAtOnce {
 public:
  using Callback = std::function<void(bool yes)>;
  enum class Yes { GoesOn, Ends };  // what is ended or destroyed is asked for in red
  DESCRIBED_CLASS(YesNoWindow)
  YesNoWindow();
  // Without a title the last one stays, and so does the text when it is empty. The stage can rest while the player
  // thinks.
  void Open(Callback callback, const std::optional<std::string>& titleKey, const std::string& bodyKey, bool pauseTime,
            Yes yes = Yes::GoesOn);
  void Open() override;
  void Close(bool withAnimation) override;
  virtual void BuyCallbackWrapper(bool answer);

 protected:
  void OnCreate() override;
  void OnDisable() override;
  void OnFrame() override;
  Ref<Text> body;
  Ref<VeltrinButton> yesButton, noButton;

 private:
  void OnYes(Object&) { BuyCallbackWrapper(true); }
  void OnNo(Object&) { BuyCallbackWrapper(false); }
  Callback buyCallback;
  int question_ = 0;
  std::optional<StageRest> rest_;
};

/*
 * Asks one question at a time in a window that is used again. Both buttons lead to
 * BuyCallbackWrapper, which gives the answer to the callback of the latest question and then
 * closes; the back key closes without an answer.
 */
#include "windows/common/popups/YesNoWindow.h"

#include "core/texts/VeltrinLocalization.h"
#include "engine/input/input.h"
#include "engine/ui/button.h"
#include "engine/ui/surface.h"
#include "engine/ui/text.h"

DESCRIBE(YesNoWindow) {
  type.Base<QevWindow>();
  FIELDS(body, yesButton, noButton);
}

YesNoWindow::YesNoWindow() {
  popUpWindow = true;  // a question does not close the window that asks it
  closeIfBackgroundIsClicked = false;
  m_lowFrameRate = false;
}

void YesNoWindow::Open() { QevWindow::Open(); }
void YesNoWindow::Open(Callback callback, const std::optional<std::string>& titleKey, const std::string& bodyKey,
                       bool pauseTime, Yes yes) {
  buyCallback = std::move(callback);
  ++question_;
  if (titleKey) Get<Panel>()->title = titleKey->empty() ? "" : VeltrinLocalization::Get(*titleKey);
  if (!bodyKey.empty()) body->text = VeltrinLocalization::Get(bodyKey);
  yesButton->Get<::Button>()->fill = yes == Yes::Ends ? "red" : "saffron";
  // A rest still held from the question before is kept; OnDisable ends it.
  if (pauseTime && !rest_) rest_.emplace();
  staysOnTop = pauseTime;  // what opens meanwhile waits with the time
  Open();
}

void YesNoWindow::OnCreate() {
  QevWindow::OnCreate();
  yesButton->OnClickEvent.Add(this, &YesNoWindow::OnYes);
  noButton->OnClickEvent.Add(this, &YesNoWindow::OnNo);
}
void YesNoWindow::OnDisable() {
  QevWindow::OnDisable();
  SetParentWindow(nullptr);  // the next question may be another window's
  rest_.reset();
}

// The callback may destroy this window or ask again in it, so it is taken out first and both cases
// are checked afterwards. If question 4 is answered and the callback opens another, question_ is 5
// and the window stays open.
void YesNoWindow::BuyCallbackWrapper(bool answer) {
  Ref<YesNoWindow> alive = this;
  int question = question_;
  if (Callback answered = std::exchange(buyCallback, nullptr)) answered(answer);
  if (alive && question == question_) Close(true);  // the answer may have asked the next one
}
void YesNoWindow::Close(bool withAnimation) { QevWindow::Close(withAnimation); }

void YesNoWindow::OnFrame() {
  // The test for the uppermost comes first, so a window lying below another leaves the key alone.
  if (GetUppermost() == this && Input::Get().Take(GetClock(), Key::Back)) Close(false);
}

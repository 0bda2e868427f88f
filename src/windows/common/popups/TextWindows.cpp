/*
 * Exchanges text with the callers of three windows. WriteTextWindow raises an event with its line
 * on closing, and listeners stay until they are removed. InputMessageWindow calls back with the
 * choice and the message, then closes. ErrorInfoWindow shows texts that are already localized and
 * calls back after closing.
 */
#include "windows/common/popups/TextWindows.h"

#include "core/texts/VeltrinLocalization.h"
#include "engine/ui/motion.h"
#include "engine/ui/surface.h"
#include "engine/ui/text.h"
#include "engine/ui/text_field.h"

DESCRIBE(WriteTextWindow) {
  type.Base<QevWindow>();
  FIELDS(inputText, okButton);
}
DESCRIBE(InputMessageWindow) {
  type.Base<QevWindow>();
  FIELDS(defaultMessageLocalizationKey, message, cancelButton, sendButton);
}
DESCRIBE(ErrorInfoWindow) {
  type.Base<QevWindow>();
  FIELDS(msgLabel);
}

WriteTextWindow::WriteTextWindow() { popUpWindow = true; }

void WriteTextWindow::Open(const std::string& initialText, const std::string& titleKey, int charactersLimit,
                           TextValidator textValidator, const std::vector<Text*>& textsToModify) {
  QevWindow::Open();
  Motion::Grow(*Get<Rect>(), 0.6f, 0.4f, 0.35f);
  Get<Panel>()->title = VeltrinLocalization::Get(titleKey);
  validator_ = std::move(textValidator);
  // Kept as Refs, because a text may be destroyed while the player still writes; OnEndEdit skips
  // those.
  textsToModify_.assign(textsToModify.begin(), textsToModify.end());
  inputText->password = false;
  inputText->limit = charactersLimit;
  inputText->SetQuietly(initialText);
  inputText->Focus();
}
void WriteTextWindow::OpenForPassword() {
  Open("", PASSWORD_TITLE_KEY, PASSWORD_LIMIT);
  // Has to follow Open, which turns the password mode off.
  inputText->password = true;
}

void WriteTextWindow::OnCreate() {
  QevWindow::OnCreate();
  okButton->OnClickEvent.Add(this, &WriteTextWindow::OnOk);
  inputText->onEnd.Add(this, &WriteTextWindow::OnEndEdit);
}
// The validator's result replaces what was typed, and the other texts are then filled from the
// field, so they show the corrected form.
void WriteTextWindow::OnEndEdit(const std::string& text) {
  if (validator_) inputText->SetQuietly(validator_(text));
  for (auto& shown : textsToModify_)
    if (shown) shown->text = Words::Name(inputText->Get());
}
void WriteTextWindow::Close(bool) {
  // Without this, closing a window that is already closed would raise the event again.
  if (!IsOpened()) return;
  // A field that still has the focus has not ended its edit, so its text would miss the validator
  // and the other texts.
  if (inputText->HasFocus()) OnEndEdit(inputText->Get());
  QevWindow::Close(true);
  OnWriteNameEnd.Raise(inputText->Get());
}

InputMessageWindow::InputMessageWindow() { popUpWindow = true; }

void InputMessageWindow::Open(Callback callback) {
  QevWindow::Open();
  callback_ = std::move(callback);
  message->SetQuietly("");
}
void InputMessageWindow::OnCreate() {
  QevWindow::OnCreate();
  sendButton->OnClickEvent.Add(this, &InputMessageWindow::OnSend);
  cancelButton->OnClickEvent.Add(this, &InputMessageWindow::OnCancel);
}
void InputMessageWindow::Answer(bool sent) {
  // The default stands in for an empty message just when sending; a cancel passes on what the
  // field holds.
  if (sent && message->Get().empty() && !defaultMessageLocalizationKey.empty())
    message->SetQuietly(VeltrinLocalization::Get(defaultMessageLocalizationKey));
  if (callback_) callback_(sent, message->Get());
  Close(true);
}

ErrorInfoWindow::ErrorInfoWindow() {
  popUpWindow = true;
  closeIfBackgroundIsClicked = false;
}
void ErrorInfoWindow::Open(const std::string& localizedTitle, const std::string& localizedBody,
                           std::function<void()> whenClosed) {
  QevWindow::Open();
  Get<Panel>()->title = localizedTitle;
  msgLabel->text = localizedBody;
  closedCallback = std::move(whenClosed);
}
void ErrorInfoWindow::Close(bool withAnimation) {
  QevWindow::Close(withAnimation);
  // The callback is taken out before it is called, so a second Close does not run it again, and if
  // it opens this window anew, the callback set there stays.
  if (auto closed = std::exchange(closedCallback, nullptr)) closed();
}

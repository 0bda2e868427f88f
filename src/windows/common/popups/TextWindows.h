#pragma once
#include "windows/common/QevWindow.h"

class Text;
class TextField;

// Asks for a line of text, such as a name or a password. Every close gives it to the listeners.
class WriteTextWindow : public QevWindow {
 public:
  static constexpr const char* PASSWORD_TITLE_KEY = "ENTER_PASSWORD";
  static constexpr int PASSWORD_LIMIT = 90;
  using TextValidator = std::function<std::string(const std::string& textToValidate)>;
  Event<const std::string&> OnWriteNameEnd;
  DESCRIBED_CLASS(WriteTextWindow)
  WriteTextWindow();

  // The texts show what is written as soon as it is done.
  void Open(const std::string& initialText, const std::string& titleKey, int charactersLimit,
            TextValidator textValidator = nullptr, const std::vector<Text*>& textsToModify = {});
  void OpenForPassword();
  void Close(bool withAnimation) override;
  bool IsOpen() const { return IsOpened(); }

 protected:
  void OnCreate() override;
  Ref<TextField> inputText;
  Ref<VeltrinButton> okButton;

 private:
  void OnOk(Object&) { Close(true); }
  void OnEndEdit(const std::string& text);
  TextValidator validator_;
  std::vector<Ref<Text>> textsToModify_;
};

// An optional message to send with something, or to leave it.
class InputMessageWindow : public QevWindow {
 public:
  using Callback = std::function<void(bool sent, const std::string& message)>;
  std::string defaultMessageLocalizationKey;  // sent when nothing was written
  DESCRIBED_CLASS(InputMessageWindow)
  InputMessageWindow();
  void Open(Callback callback);

 protected:
  void OnCreate() override;
  Ref<TextField> message;
  Ref<VeltrinButton> cancelButton, sendButton;

 private:
  void OnSend(Object&) { Answer(true); }
  void OnCancel(Object&) { Answer(false); }
  void Answer(bool sent);
  Callback callback_;
};

// A title and a text that are to be read.
class ErrorInfoWindow : public QevWindow {
 public:
  DESCRIBED_CLASS(ErrorInfoWindow)
  ErrorInfoWindow();
  void Open(const std::string& localizedTitle, const std::string& localizedBody,
            std::function<void()> whenClosed = nullptr);
  void Close(bool withAnimation) override;

 protected:
  Ref<Text> msgLabel;

 private:
  std::function<void()> closedCallback;
};

#pragma once
#include "engine/ui/text.h"
#include "engine/ui/text_field.h"
#include "windows/common/QevWindow.h"
#include "windows/common/prices/QevBuyHardButton.h"

// Gives the city another name, for hard coins and not too often. The server has to accept it first: then it is paid.
class CityNameWindow : public QevWindow {
 public:
  static constexpr const char* ERROR_NETWORK_TITLE = "ERROR_NETWORK";
  static constexpr const char* ERROR_MSG = "ERROR_CHANGE_NAME_KEY";
  static constexpr const char* WAIT_FOR_NEXT_CHANGE_KEY = "WAIT_FOR_NEXT_CHANGE_KEY";
  int m_hardCoinCost = 30;
  int m_secondsCooldown = 60;
  Event<bool, const std::string&> OnWriteNameEnd;  // changed or not, and what was written
  DESCRIBED_CLASS(CityNameWindow)

  void Open(const std::string& initialText, const std::string& titleKey, int charactersLimit);
  using QevWindow::Open;
  void OpenFromStack() override;
  void Close(bool withAnimation) override;
  bool ShowsCounters() const override { return false; }
  static bool CheckValidName(std::string_view newName, std::string_view oldName);

 protected:
  void OnCreate() override;
  void OnFrame() override;

 private:
  enum class WindowStateTypes { Normal, WaitingServer, Cooldown };
  void SetWindowState(WindowStateTypes state);
  void RefreshButton();
  Offer OfferName() const;
  void AskForName();
  void UserNameChanged(bool success);
  double SecondsToWait() const;
  static bool IsCheater();  // whom the server has put aside

  Ref<TextField> m_inputText;
  Ref<QevBuyHardButton> m_hardButton;
  Ref<Text> m_description, m_cooldown, m_loadingMode;
  std::string initialText_;
  WindowStateTypes m_currentWindowStateType = WindowStateTypes::Normal;
  bool m_buySuccess = false;
};

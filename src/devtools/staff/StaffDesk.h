#pragma once
#include "devtools/Cheats.h"
#include "devtools/DeveloperWindow.h"
#include "engine/world/component.h"
#include "services/standins/BackendStandIn.h"

// A member of the staff at work. He is signed in beside the player who plays on this machine, on a way to the server of
// his own, so that neither is ever taken for the other. What he may do, the server decides.
class StaffDesk : public Component {
 public:
  static constexpr const char* WRITE_KEY = "MaintenanceWriteEnabled";
  static constexpr const char* SERVER_KEY = "MaintenanceServerMode";  // 0: the one where things are tried out; 1: live
  static constexpr const char* LAST_USER_KEY = "MaintenanceLastUserID";
  static constexpr const char* LOCKED_KEY = "MaintenanceLockedUserID";  // who is kept out, until he is let in again
  static StaffDesk& Get();
  DESCRIBED_CLASS(StaffDesk)

  // With the key that he was given when he was taken on. Whoever is no staff stays outside.
  void SignIn(const std::string& key);
  void SignOut();
  bool IsSignedIn() const { return isStaff_; }  // also after a new start of the game
  std::string Id() const { return session_->PlayerId(); }
  // On which server he works; only before he signs in.
  bool IsPreview() const { return session_->IsPreview(); }
  void SetPreviewMode(bool preview);
  static BackendStandIn& ServerHere();
  // For the machine that the server runs on: whoever has this key is staff from now on.
  void Employ(const std::string& key);

  static bool CanWrite();  // or only looks
  // Players would read the key instead.
  static void MustHaveTexts(const std::vector<std::string>& keys);
  static std::string Unsent(size_t changes);  // for Panel::unsent

  // Failures are told in the window, whatever is done otherwise.
  template <class Request, class Then>
  void Ask(const Request& request, Then then, std::function<void()> otherwise = nullptr) {
    if (!IsSignedIn()) throw Cheats::Fault{"sign in first"};
    Send(request, std::move(then), std::move(otherwise));
  }
  // For what changes something on the server.
  template <class Request, class Then>
  void Change(const Request& request, Then then, std::function<void()> otherwise = nullptr) {
    if (!CanWrite()) RefuseToWrite();
    Ask(request, std::move(then), std::move(otherwise));
  }
  // What an answer brings, unless he has turned to another page since he asked.
  static void Open(const Panel& panel);
  static void Tell(const std::string& words) { QevWindow::Of<DeveloperWindow>().Tell(words); }
  static void Refresh() { QevWindow::Of<DeveloperWindow>().Refresh(); }

 protected:
  void OnCreate() override;

 private:
  template <class Request, class Then>
  void Send(const Request& request, Then then, std::function<void()> otherwise = nullptr) {
    bool follows = isAnswered_;  // from another answer, whose words stay
    if (!follows) Tell("Asking the server ...");
    if (!follows) page_ = QevWindow::Of<DeveloperWindow>().Turns();
    session_->Ask(request, {this, [this, then, otherwise, follows, page = page_](const auto& result) {
                              page_ = page;
                              if (!follows || !result.IsSuccess())
                                Tell(result.IsSuccess() ? "The server has answered" : result.error.message);
                              isAnswered_ = true;
                              try {
                                if (result.IsSuccess())
                                  then(result.answer);
                                else if (otherwise)
                                  otherwise();
                              } catch (const Cheats::Fault& fault) {
                                Tell(fault.why);
                              }
                              isAnswered_ = false;
                              Refresh();
                            }});
  }
  void CheckStaff();
  static void RefuseToWrite();
  BackendStandIn* session_ = nullptr;
  bool isStaff_ = false;
  bool isAnswered_ = false;  // what is done now follows from an answer
  int page_ = 0;             // on which it was asked for
};

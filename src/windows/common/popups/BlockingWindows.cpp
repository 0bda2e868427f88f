/*
 * Stops play behind windows that share one base: it stays on top, ignores background clicks and
 * holds a StageRest from OnEnable to OnDisable. Show opens the window and fills in title and
 * message; the play and ban windows call it and then set their own parts, while the update window
 * opens with the texts it already has. Their buttons raise an event, open a link or open the store
 * page.
 */
#include "windows/common/popups/BlockingWindows.h"

#include "engine/ui/surface.h"
#include "engine/ui/text.h"
#include "online/WhoPlays.h"
#include "services/Device.h"
#include "services/Services.h"
#include "services/Sharing.h"

DESCRIBE(BlockingWindow) {
  type.Base<QevWindow>();
  FIELDS(msg);
}
DESCRIBE(BlockPlayWindow) {
  type.Base<BlockingWindow>();
  FIELDS(restartButton);
}
DESCRIBE(BanWindow) {
  type.Base<BlockingWindow>();
  FIELDS(termsOfServiceUrl, banReason, termsOfServiceButton);
}
DESCRIBE(ForceUpdateWindow) {
  type.Base<BlockingWindow>();
  FIELDS(updateBtn);
}

BlockingWindow::BlockingWindow() {
  popUpWindow = staysOnTop = true;
  closeIfBackgroundIsClicked = false;
}

void BlockingWindow::OnEnable() {
  QevWindow::OnEnable();
  rest_.emplace();
}
void BlockingWindow::OnDisable() {
  QevWindow::OnDisable();
  rest_.reset();
}

void BlockingWindow::Show(const std::string& title, const std::string& text) {
  QevWindow::Open();
  Get<Panel>()->title = title;
  msg->text = text;
}

void BlockPlayWindow::OnCreate() {
  QevWindow::OnCreate();
  restartButton->OnClickEvent.Add(this, &BlockPlayWindow::OnRestart);
}
void BlockPlayWindow::Open(const std::string& title, const std::string& text, bool showRestartButton) {
  Show(title, text);
  restartButton->object->Parent()->SetActive(showRestartButton);  // an empty foot would wait for something
}

void BanWindow::OnCreate() {
  QevWindow::OnCreate();
  termsOfServiceButton->OnClickEvent.Add(this, &BanWindow::OnTerms);
}
void BanWindow::Open(const std::string& title, const std::string& text, const std::string& banMsg) {
  Show(title, text);
  banReason->text = banMsg;
  // The player is signed out as soon as the ban is shown, without waiting for a press.
  WhoPlays::SignOut();
}
void BanWindow::OnTerms(Object&) { Services::Get().sharing.OpenLink(termsOfServiceUrl); }

void ForceUpdateWindow::OnCreate() {
  QevWindow::OnCreate();
  updateBtn->OnClickEvent.Add(this, &ForceUpdateWindow::OnUpdateButtonHandle);
}
void ForceUpdateWindow::Open() {
  QevWindow::Open();
  hasOpenedStore_ = false;
}
void ForceUpdateWindow::OnUpdateButtonHandle(Object&) {
  // exchange returns the old value, so the first press opens the store page and later ones do
  // nothing until Open resets the flag.
  if (!std::exchange(hasOpenedStore_, true)) Services::Get().device.OpenStorePage();
}

/*
 * Shows the current piece of news in a window, with a turning weapon or a picture, and opens it
 * unasked when it is new to this device. Current decides whether there is any news; Open copies
 * its texts and link into the window, and OpenAutomaticallyIfNeeded compares its id with the one
 * kept in the device's record.
 */
#include "windows/common/news/NewsWindows.h"

#include "core/texts/LocalizationManager.h"
#include "data/player/CurrentGame.h"
#include "data/player/RosterRecords.h"
#include "data/player/UserLocalData.h"
#include "data/storage/SaveSoon.h"
#include "engine/ui/image.h"
#include "engine/ui/surface.h"
#include "engine/ui/text.h"
#include "online/PlayFabCore.h"
#include "online/RemoteConfiguration.h"
#include "services/Services.h"
#include "services/Sharing.h"
#include "windows/common/displays/OnlinePicture.h"
#include "windows/common/news/RateWindow.h"
#include "windows/common/news/WeaponShowForWhatsNew.h"
#include "windows/common/thumbnails/ObjectRenderer.h"

DESCRIBE(LastsNewsWindow) {
  type.Base<QevWindow>();
  FIELDS(newsImage, body, moreInfo, okButton);
}
DESCRIBE(UpdateNewsWindow) { type.Base<LastsNewsWindow>(); }

const NewsItem* LastsNewsWindow::Current() {
  const NewsItem* news = PlayFabCore::Instance ? PlayFabCore::Instance->news.get() : nullptr;
  return news && news->IsShown(CurrentGame::ServerTime()) ? news : nullptr;
}

void LastsNewsWindow::OnCreate() {
  QevWindow::OnCreate();
  okButton->OnClickEvent.Add(this, [this](Object&) { Close(true); });
  moreInfo->OnClickEvent.Add(this, [this](Object&) { Services::Get().sharing.OpenLink(link_); });
}

void LastsNewsWindow::Open() {
  const NewsItem* news = Current();
  // The news may have run out since the caller looked; then the window stays shut.
  if (!news) return;
  std::string language = LocalizationManager::GetLanguageCode(LocalizationManager::getInstance().getLanguageLoaded());
  Get<Panel>()->title = NewsItem::In(language, news->title);
  body->text = NewsItem::In(language, news->body);
  // The picture is used only when no model can be made for the weapon. The icon of an empty
  // NewsItem goes along as the third argument.
  if (!WeaponShowForWhatsNew::Show(*newsImage, news->weapon))
    OnlinePicture::Show(*newsImage, news->icon, NewsItem().icon);
  link_ = news->link;
  // The button is hidden for an empty link and for one that does not begin this way.
  moreInfo->object->SetActive(link_.starts_with("https://"));
  QevWindow::Open();
  SlideUp(*this);
}

void LastsNewsWindow::Close(bool withAnimation) {
  if (IsOpened()) ObjectRenderer::Instance().CloseIn(*object);
  QevWindow::Close(withAnimation);
}

bool UpdateNewsWindow::OpenAutomaticallyIfNeeded() {
  const NewsItem* news = Current();
  UserLocalData& device = *CurrentGame::userSaveGame;
  if (!news || news->id == device.currentUpdateNewsWindowId) return false;
  // Comes before the id is kept: otherwise news that has to wait would count as shown and would
  // not open later.
  if (news->id == HERO_NEWS && !CurrentGame::Roster().IsCorvessaAvailable()) return false;
  device.currentUpdateNewsWindowId = news->id;
  SaveSoon();
  QevWindow::Of<UpdateNewsWindow>().Open();
  return true;
}

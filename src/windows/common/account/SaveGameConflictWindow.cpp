/*
 * Fills a local and an online column from two UserInfo records and leaves the asking to
 * YesNoWindow. The virtual Words() gives the texts and names the answer that needs a second
 * question. An answer passes through BuyCallbackWrapper, which hands it to the base at once or
 * asks again first.
 */
#include "windows/common/account/SaveGameConflictWindow.h"

#include "core/texts/MomentText.h"
#include "data/player/CurrentGame.h"
#include "data/player/UserInfo.h"
#include "engine/base/figures.h"
#include "engine/ui/text.h"

DESCRIBE(SaveGameConflictWindow) {
  type.Base<YesNoWindow>();
  FIELDS(localDate, onlineDate, localDevice, onlineDevice, localCityLevel, onlineCityLevel, localPower, onlinePower);
}
DESCRIBE(SaveGameSocialConflictWindow) { type.Base<SaveGameConflictWindow>(); }

const SaveGameConflictWindow::Question& SaveGameConflictWindow::Words() const {
  // Here No is the answer asked for twice, since it gives up the city on the server.
  static constexpr Question words{"ONLINE_NEWER_CLOUD_DATA_TITLE", "ONLINE_NEWER_CLOUD_DATA_BODY", false,
                                  "OVERWRITE_ONLINE_WITH_LOCAL_TITLE", "OVERWRITE_ONLINE_WITH_LOCAL_MSG"};
  return words;
}
const SaveGameConflictWindow::Question& SaveGameSocialConflictWindow::Words() const {
  // Here it is Yes, which gives up the city on this device.
  static constexpr Question words{"ONLINE_SOCIAL_DATA_TITLE", "ONLINE_SOCIAL_DATA_BODY", true,
                                  "CONTINUE_WITH_SOCIAL_TITLE", "CONTINUE_WITH_SOCIAL_MSG"};
  return words;
}

void SaveGameConflictWindow::Open(Callback callback, const UserInfo& online) {
  // There must be a local user: the pointer is not checked.
  const UserInfo& local = *CurrentGame::User();
  const DateTime now = CurrentGame::ServerTime();
  auto show = [](const UserInfo& user, DateTime written, Text& date, Text& device, Text& level, Text& power) {
    date.text = FullMomentText(written);
    device.text = user.deviceName;
    // The leading colons are needed, as the method Words() hides the global name. A GetLevel() of
    // 4 is shown as 5.
    level.text = ::Words::Key("CITY_LEVEL", {std::to_string(user.GetLevel() + 1)});
    power.text = Grouped(user.GetPlayerPower());
  };
  // Without a connection the device's clock counted, which may have been wrong: nothing is newer than now.
  show(local, local.GetHasEverBeenSaved() ? std::min(local.lastTimeWriteLocalUtc, now) : now, *localDate, *localDevice,
       *localCityLevel, *localPower);
  show(online, online.lastTimeWriteLocalUtc, *onlineDate, *onlineDevice, *onlineCityLevel, *onlinePower);
  YesNoWindow::Open(std::move(callback), Words().title, Words().body, true);
}

void SaveGameConflictWindow::BuyCallbackWrapper(bool answer) {
  if (answer != Words().givesUp) return YesNoWindow::BuyCallbackWrapper(answer);
  // The Ref tells whether this window still exists when the second answer comes. A No there passes
  // nothing on. The call names the base, because the override would ask again without end.
  auto sure = [self = Ref(this), answer](bool yes) {
    if (self && yes) self->YesNoWindow::BuyCallbackWrapper(answer);
  };
  QevWindow::Of<YesNoWindow>().Open(sure, Words().sureTitle, Words().sureBody, true, Yes::Ends);
}

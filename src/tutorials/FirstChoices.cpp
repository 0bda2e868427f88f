/*
 * Opens the windows for two choices in the tutorial and ties what follows to their events. The
 * handlers run once and then remove themselves, so a later, ordinary use of the same window
 * doesn't set them off again.
 */
#include "tutorials/FirstChoices.h"

#include "core/names/CityNameUtils.h"
#include "data/player/CurrentGame.h"
#include "data/player/RosterRecords.h"
#include "data/player/UserInfo.h"
#include "rules/city/CityManager.h"
#include "windows/common/options/QevOptionWindow.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/common/popups/TextWindows.h"
#include "windows/looks/CustomizationWindow.h"

namespace {
// The shared scope is the key under which the handler is added and removed, and the handler itself
// keeps it alive. The event is held by reference, so it has to outlive the handler.
template <class Event, class Then>
void Once(Event& event, Then then) {
  auto scope = std::make_shared<Scope>();
  event.Add(scope.get(), [&event, scope, then](const auto&... args) {
    event.RemoveAll(scope.get());
    then(args...);
  });
}
}  // namespace

void FirstChoices::NameCity() {
  auto& entry = QevWindow::Of<WriteTextWindow>();
  // The length is judged without punctuation, but this only decides about the message: the
  // validator's name is returned in both cases.
  auto validate = [](const std::string& text) {
    std::string name = CityNameUtils::CityNameValidator(text);
    if (!CityNameUtils::IsLongEnough(CityNameUtils::WithoutPunctuation(text)))
      ErrorMessageManager::Tell({CityNameUtils::TOO_SHORT_KEY});  // why it gets an invented one
    return name;
  };
  entry.Open(CurrentGame::User()->GetUserName(), "CITY_NAME", QevOptionWindow::CITY_NAME_MAX_LENGTH, validate);
  Once(entry.OnWriteNameEnd, &CityTotals::ChangeName);
}

void FirstChoices::DressForNothing() {
  auto& all = CurrentGame::Roster().fighters;
  // Heroes are passed over; with nobody else in the roster, no window opens.
  auto first = std::find_if(all.begin(), all.end(), [](auto& one) { return one->type != FighterTypes::HERO; });
  if (first == all.end()) return;
  auto& window = QevWindow::Of<CustomizationWindow>();
  window.OpenWithFighter(*first, false, CustomizationWindow::UIMode::FreeMode);
  window.TutorialSelectSlotAndWaitForColorPress();
  window.ToggleResetAndRestartButtons(false);
  Once(window.OnTutorialStageFinished, [&window] { window.ToggleResetAndRestartButtons(true); });
  // He may close the window before the stage is finished, so the buttons are switched on here too,
  // or they would stay off.
  Once(window.OnClose, [&window] {
    window.ToggleResetAndRestartButtons(true);
    window.SetMode(CustomizationWindow::UIMode::ShopMode);
  });
}

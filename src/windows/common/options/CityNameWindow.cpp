/*
 * Lets the player type a new city name and takes the coins for it once the server agrees. Open
 * fills the window, SetWindowState switches it between Normal, WaitingServer and Cooldown, and
 * RefreshButton decides after each edit whether the name can be bought. A press runs AskForName,
 * whose answer passes through TakeName to UserNameChanged, which closes the window or shows an
 * error. On closing, OnWriteNameEnd tells listeners whether the name was changed.
 */
#include "windows/common/options/CityNameWindow.h"

#include "core/names/CityNameUtils.h"
#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/LiveData.h"
#include "data/player/UserInfo.h"
#include "engine/base/log.h"
#include "engine/ui/surface.h"
#include "online/QevOnlineManager.h"
#include "services/Services.h"
#include "windows/common/AwaitedAnswer.h"
#include "windows/common/popups/TextWindows.h"
#include "windows/common/popups/WhyNot.h"

DESCRIBE(CityNameWindow) {
  type.Base<QevWindow>();
  FIELDS(m_hardCoinCost, m_secondsCooldown, m_inputText, m_hardButton, m_description, m_cooldown, m_loadingMode);
}

using Veltrin::TaskManaging::Task;

void CityNameWindow::OnCreate() {
  QevWindow::OnCreate();
  m_inputText->filter = [](const std::string& text) { return CityNameUtils::WithoutPunctuation(text); };
  m_inputText->onChange.Add(this, [this](const std::string&) { RefreshButton(); });
}

void CityNameWindow::Open(const std::string& initialText, const std::string& titleKey, int charactersLimit) {
  QevWindow::Open();
  // The same window serves the next rename too, and Close must not report the success of the last
  // one.
  m_buySuccess = false;
  initialText_ = initialText;
  Get<Panel>()->title = Words::Key(titleKey);
  m_inputText->limit = charactersLimit;
  m_inputText->SetQuietly(initialText);
  m_description->text = Words::Key(WAIT_FOR_NEXT_CHANGE_KEY, {Task::GetFormatedDate(float(m_secondsCooldown))});
  m_hardButton->Initialize(
      "CITY_NAME", [this] { return OfferName(); }, [this] { AskForName(); });
  SetWindowState(WindowStateTypes::Normal);
  if (m_inputText->interactable) m_inputText->Focus();
}

// Covered by another window, it has forgotten what it had asked for.
void CityNameWindow::OpenFromStack() {
  QevWindow::Open();
  SetWindowState(WindowStateTypes::Normal);
}

void CityNameWindow::Close(bool withAnimation) {
  // While the server is asked the window cannot be closed, so UserNameChanged has to leave
  // WaitingServer before it calls Close.
  if (!IsOpened() || m_currentWindowStateType == WindowStateTypes::WaitingServer) return;
  QevWindow::Close(withAnimation);
  OnWriteNameEnd.Raise(m_buySuccess, m_inputText->Get());
}

// The comparison is exact: going from "Roma" to "roma" counts as a new name if it is long enough.
bool CityNameWindow::CheckValidName(std::string_view newName, std::string_view oldName) {
  return newName != oldName && CityNameUtils::IsLongEnough(newName);
}
bool CityNameWindow::IsCheater() { return CurrentGame::liveData && CurrentGame::liveData->quarantine; }

// Zero or less means free to rename, also when no change was ever recorded. With m_secondsCooldown
// at 60 and the last change at 12:00:00, a server time of 12:00:45 gives 15.
double CityNameWindow::SecondsToWait() const {
  if (!CurrentGame::gameData || !CurrentGame::gameData->lastCityNameChanged.IsSet()) return 0;
  DateTime next = CurrentGame::gameData->lastCityNameChanged.AddSeconds(m_secondsCooldown);
  return (next - CurrentGame::ServerTime()).TotalSeconds();
}

void CityNameWindow::SetWindowState(WindowStateTypes state) {
  using enum WindowStateTypes;
  // Callers just ask for Normal; a wait that is still running turns it into Cooldown here.
  if (state == Normal && SecondsToWait() > 0) state = Cooldown;
  m_currentWindowStateType = state;
  closeIfBackgroundIsClicked = state != WaitingServer;
  m_inputText->interactable = state == Normal && !IsCheater();
  m_inputText->object->SetActive(state != WaitingServer);
  m_description->object->SetActive(state == Normal);
  m_loadingMode->object->SetActive(state == WaitingServer);
  m_cooldown->object->SetActive(state == Cooldown);
  // Comes last, because the button's state depends on interactable, set above.
  RefreshButton();
}
void CityNameWindow::RefreshButton() {
  const std::string& name = m_inputText->Get();
  // The field is already locked during a wait, while the server is asked and for a quarantined
  // player, so only the name is left to judge.
  m_hardButton->Toggle(m_inputText->interactable && CheckValidName(name, initialText_));
  WhyNot::Say(*m_hardButton,
              CityNameUtils::IsLongEnough(name) ? "" : VeltrinLocalization::Get(CityNameUtils::TOO_SHORT_KEY));
}

void CityNameWindow::OnFrame() {
  if (m_currentWindowStateType != WindowStateTypes::Cooldown) return;
  double left = SecondsToWait();
  m_cooldown->text = Words::Key("CITY_NAME_COOLDOWN", {CurrentGame::TimeLeft(left)});
  if (left <= 0) SetWindowState(WindowStateTypes::Normal);
}

Offer CityNameWindow::OfferName() const { return {.cost = {{ResourceTypes::HARD_COIN, m_hardCoinCost}}}; }

namespace {
// The name and its price belong together, wherever the player is when the server agrees.
bool TakeName(const Offer& offer, const std::string& name) {
  if (CurrentGame::User() && CurrentGame::User()->GetUserName() == name) return true;  // asked for again meanwhile
  return offer.Take("City Name", [&] {
    if (CurrentGame::User()) CurrentGame::User()->SetUserName(name);
    if (CurrentGame::gameData) CurrentGame::gameData->lastCityNameChanged = CurrentGame::ServerTime();
  });
}
}  // namespace

void CityNameWindow::AskForName() {
  SetWindowState(WindowStateTypes::WaitingServer);
  std::string name = m_inputText->Get();
  // Whoever never had an account is known to nobody who could mind the name.
  if (!Services::Exist() || CurrentGame::UserId().empty()) return UserNameChanged(TakeName(OfferName(), name));
  auto wasRefused = std::make_shared<bool>(false);  // whoever was told so pays nothing any more
  Reply<bool> show = AwaitedAnswer::To(*m_hardButton->object, [this, wasRefused](bool works) {
    *wasRefused = !works;
    UserNameChanged(works);
  });
  // The offer is copied at the press, so a later change of price does not touch it. If another
  // game was loaded meanwhile, lock no longer matches gameData and the answer is dropped without
  // payment. The name that is set is the one handed back as kept, not the text in the field.
  auto take = [offer = OfferName(), game = std::weak_ptr<GameData>(CurrentGame::gameData), wasRefused, show](
                  bool works, const std::string& kept) {
    if (!*wasRefused && game.lock() == CurrentGame::gameData) show(works && TakeName(offer, kept));
  };
  QevOnlineManager::ChangeUserName(name, take);
}

void CityNameWindow::UserNameChanged(bool success) {
  // After a success the time of change is fresh, so this normally ends in Cooldown, which does not
  // hold Close back as WaitingServer would.
  SetWindowState(WindowStateTypes::Normal);
  // Set before Close, which passes it on through OnWriteNameEnd.
  m_buySuccess = success;
  if (success) return Close(true);
  Log::Error("[ERROR] Server sync failed.");
  Of<ErrorInfoWindow>().Open(VeltrinLocalization::Get(ERROR_NETWORK_TITLE), VeltrinLocalization::Get(ERROR_MSG));
}

/*
 * Offers what can be done with a player beside the row that was touched. Open notes whom and which
 * row it is about; a click on a button then hides the tooltip and acts on those notes. Clan and
 * invitation are only raised as events, so whoever listens does the work.
 */
#include "windows/rivals/PlayerOptionsTooltip.h"

#include "data/player/CurrentGame.h"
#include "windows/common/QevWindow.h"
#include "windows/common/visits/VisitCityManager.h"

DESCRIBE(PlayerOptionsTooltip) {
  type.Base<QevTooltip>();
  FIELDS(visitCity, viewClan, invite);
}

Event<const std::string&, Object&> PlayerOptionsTooltip::WantsClan;
Event<const std::string&, Object&> PlayerOptionsTooltip::WantsToInvite;

void PlayerOptionsTooltip::OnCreate() {
  QevTooltip::OnCreate();
  // His row waits for the answer: the buttons are the next player's as soon as another row is touched.
  auto listen = [this](const Ref<VeltrinButton>& button, std::function<void(Object&)> act) {
    button->OnClickEvent.Add(this, [this, act](Object&) {
      // Hiding leaves the notes in place, so the act can still use them. Without a row nothing is
      // done, because each act hands its object on.
      Hide(true);
      if (row_) act(*row_->object);
    });
  };
  listen(visitCity, [this](Object& row) { VisitCityManager::VisitCity(userId, place_, &row); });
  listen(viewClan, [this](Object& row) { WantsClan.Raise(userId, row); });
  listen(invite, [this](Object& row) { WantsToInvite.Raise(userId, row); });
  QevWindow::OnWindowsOpen.Add(this, [this] { Hide(true); });
}

void PlayerOptionsTooltip::Open(const std::string& userId, Rect& beside, const std::string& place) {
  if (userId.empty()) return;
  // Compared by row, not by player: the same player touched in another row gets the options there.
  if (auto* shown = dynamic_cast<PlayerOptionsTooltip*>(Opened()); shown && shown->row_ == &beside)
    return shown->Hide(true);
  auto* options = dynamic_cast<PlayerOptionsTooltip*>(
      ToolTipManager::ShowToolTip("PlayerOptionsTooltip", beside, {}, TOOLTIP_POSITION::UpperCenter));
  if (!options) return;
  options->userId = userId;
  options->row_ = beside;
  // Fill looks only at listeners, so the player's own row is dealt with here: he can't invite
  // himself.
  if (userId == CurrentGame::UserId()) options->invite->object->SetActive(false);
  options->place_ = place;
}

bool PlayerOptionsTooltip::Fill(Object& target) {
  viewClan->object->SetActive(WantsClan.HasHandlers());
  invite->object->SetActive(WantsToInvite.HasHandlers());
  return true;
}

// The row counts as part of the tooltip, so that a second touch on it is left to Open, which hides
// what is shown.
bool PlayerOptionsTooltip::Keeps(const Object& touched) const {
  return touched.IsChildOf(*object) || (row_ && touched.IsChildOf(*row_->object));
}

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
  visitCity->OnClickEvent.Add(this, [this](Object& pressed) { VisitCityManager::VisitCity(userId, place_, &pressed); });
  viewClan->OnClickEvent.Add(this, [this](Object& pressed) { WantsClan.Raise(userId, pressed); });
  invite->OnClickEvent.Add(this, [this](Object& pressed) { WantsToInvite.Raise(userId, pressed); });
  QevWindow::OnWindowsOpen.Add(this, [this] { Hide(true); });
}

void PlayerOptionsTooltip::Open(const std::string& userId, Rect& beside, const std::string& place) {
  if (userId.empty()) return;
  if (auto* shown = dynamic_cast<PlayerOptionsTooltip*>(Opened()); shown && shown->row_ == &beside)
    return shown->Hide(true);
  auto* options = dynamic_cast<PlayerOptionsTooltip*>(
      ToolTipManager::ShowToolTip("PlayerOptionsTooltip", beside, {}, TOOLTIP_POSITION::UpperCenter));
  if (!options) return;
  options->userId = userId;
  options->row_ = beside;
  if (userId == CurrentGame::UserId()) options->invite->object->SetActive(false);
  options->place_ = place;
}

bool PlayerOptionsTooltip::Fill(Object& target) {
  viewClan->object->SetActive(WantsClan.HasHandlers());
  invite->object->SetActive(WantsToInvite.HasHandlers());
  return true;
}

bool PlayerOptionsTooltip::Keeps(const Object& touched) const {
  return touched.IsChildOf(*object) || (row_ && touched.IsChildOf(*row_->object));
}

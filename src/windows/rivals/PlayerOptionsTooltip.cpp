#include "windows/rivals/PlayerOptionsTooltip.h"

#include "data/player/CurrentGame.h"
#include "windows/common/visits/VisitCityManager.h"

DESCRIBE(PlayerOptionsTooltip) {
  type.Base<QevTooltip>();
  FIELDS(visitCity, viewClan, invite);
}

Event<const std::string&> PlayerOptionsTooltip::WantsClan;
Event<const std::string&> PlayerOptionsTooltip::WantsToInvite;

void PlayerOptionsTooltip::OnCreate() {
  QevTooltip::OnCreate();
  visitCity->OnClickEvent.Add(this, &PlayerOptionsTooltip::OnVisit);
  viewClan->OnClickEvent.Add(this, &PlayerOptionsTooltip::OnViewClan);
  invite->OnClickEvent.Add(this, &PlayerOptionsTooltip::OnInvite);
}

void PlayerOptionsTooltip::Open(const std::string& userId, Rect& beside, const std::string& place) {
  if (userId.empty() || userId == CurrentGame::UserId()) return;  // he is at home already
  auto* options = dynamic_cast<PlayerOptionsTooltip*>(
      ToolTipManager::ShowToolTip("PlayerOptionsTooltip", beside, {}, TOOLTIP_POSITION::UpperCenter));
  if (!options) return;
  options->userId = userId;
  options->place_ = place;
  options->viewClan->object->SetActive(WantsClan.HasHandlers());
  options->invite->object->SetActive(WantsToInvite.HasHandlers());
}

bool PlayerOptionsTooltip::Keeps(const Object& touched) const { return touched.IsChildOf(*object); }

void PlayerOptionsTooltip::OnVisit(Object&) {
  VisitCityManager::VisitCity(userId, place_);
  Hide(true);
}
void PlayerOptionsTooltip::OnViewClan(Object&) {
  WantsClan.Raise(userId);
  Hide(true);
}
void PlayerOptionsTooltip::OnInvite(Object&) {
  WantsToInvite.Raise(userId);
  Hide(true);
}

/*
 * Shows a player's name, fame, prestige, division and experience ring on a component that stays
 * hidden until Init has run. The player's own HUD is initialized by the scene signal, while a
 * spectator HUD waits for a caller to hand it a profile. After that OnFrame picks up changes of
 * name and language.
 */
#include "windows/city/AbstractHud.h"

#include "core/experience/ExperienceModuleGeneric.h"
#include "core/scenes/SceneSignals.h"
#include "data/player/CurrentGame.h"
#include "data/player/UserInfo.h"
#include "engine/base/figures.h"
#include "rules/league/LeagueEvent.h"

DESCRIBE(AbstractHud) {
  type.Base<Component>();
  FIELDS(isSpectatorHud, xpBar, userName, fame, prestige, prestigeParent, divisionIcon);
}

void AbstractHud::OnCreate() {
  if (!isSpectatorHud) SceneSignals::SceneInitialized.Add(this, &AbstractHud::HandleSceneInitialized);
}
// Init may come before OnStart; the flag then keeps the HUD from being hidden again.
void AbstractHud::OnStart() {
  if (!hasBeenInitialized) object->SetActive(false);
}

void AbstractHud::Init(const UserInfo& user) {
  object->SetActive(true);
  if (xpBar) xpBar->Initialize(*ExperienceModuleGeneric::City(), user.GetXp());
  ShowName(user);
  ShowFame(user);
  hasBeenInitialized = true;
  // Remembered here so that the first frame doesn't take the language for a changed one.
  language_ = Language::Version();
}

// Runs every frame through OnFrame, so the text is written only when the name differs from the
// last one shown.
void AbstractHud::ShowName(const UserInfo& user) {
  if (!userName || user.useFB || shownName_ == user.customUsername) return;
  shownName_ = user.customUsername;
  userName->text = shownName_;
}
// The options can change the name and the language.
void AbstractHud::OnFrame() {
  if (!hasBeenInitialized || isSpectatorHud) return;
  const UserInfo* user = CurrentGame::isSpectator ? nullptr : CurrentGame::User();
  if (user) ShowName(*user);
  if (std::exchange(language_, Language::Version()) != Language::Version()) ShowFigures();
}
void AbstractHud::ShowFigures() { RefreshFame(); }

bool AbstractHud::PrestigeShouldBeEnabled(const UserInfo& user) { return user.GetPrestige() > 0; }
void AbstractHud::RefreshFame() {
  if (const UserInfo* user = CurrentGame::User()) ShowFame(*user);
}
// What fame is too much becomes prestige, also while the player looks on.
void AbstractHud::ShowFame(const UserInfo& user) {
  if (fame) fame->text = Grouped(user.GetFame());
  if (prestigeParent) prestigeParent->SetActive(PrestigeShouldBeEnabled(user));
  if (prestige) prestige->text = Grouped(user.GetPrestige());
  if (divisionIcon)
    divisionIcon->icon = LeagueEvent::Get().GetDivisionInfoAtIndex(user.GetDivision()).divisionSmallIcon;
}

/*
 * Lets the player arrange a defending team and upload it instead of starting a fight. Changes to
 * the line-up and each frame decide through MaySave whether the save button can be pressed. Saving
 * locks the panel and hands over to the CombatManager, and a refusal unlocks it again.
 */
#include "windows/fight/placing/MultiplayerEventConfigState.h"

#include "data/player/CurrentGame.h"
#include "data/player/RosterRecords.h"
#include "engine/ui/text.h"
#include "online/QevOnlineManager.h"
#include "rules/fight/CombatFeedback.h"
#include "rules/gladiators/FighterSurroundings.h"
#include "rules/matches/CombatManager.h"
#include "windows/common/VeltrinButton.h"
#include "windows/fight/NewCombatHud.h"
#include "windows/fight/placing/PlacementPanel.h"

namespace HudStates {

void MultiplayerEventConfigState::Init() {
  BasePlaceFightersState::Init();
  // A refused defence gives the panel back, so the player can change the team or try again.
  myOwner->Combat().OnDefenceRefused.Add(this, [this] { AwaitsServer(false); });
}

void MultiplayerEventConfigState::Enter(const FSMParameters& parameters) {
  BasePlaceFightersState::Enter(parameters);
  panel->title->text = Words::Key(CONFIGURE_EVENT_TITLE_KEY);
  panel->powers->SetActive(false);
  panel->toCombatButton->object->SetActive(false);
  panel->saveConfigButton->object->SetActive(true);
  panel->saveConfigButton->OnClickEvent.Add(this, &MultiplayerEventConfigState::SaveClicked);
  // Sets the save button for the team as it stands on entering, before anything has changed.
  LineUpChanged();
}

void MultiplayerEventConfigState::Exit(FSMState* nextState) {
  BasePlaceFightersState::Exit(nextState);
  // Mirrors Enter; without it a second visit would register the handler again.
  panel->saveConfigButton->OnClickEvent.Remove(this, &MultiplayerEventConfigState::SaveClicked);
  panel->saveConfigButton->object->SetActive(false);
  panel->toCombatButton->object->SetActive(true);
}

// Whoever does it for the first time is led to a whole team.
bool MultiplayerEventConfigState::MaySave() const {
  bool isLearning = FighterSurroundings::ActiveTutorialStage() == "MultiplayerCombatTutorial";
  return isLearning ? IsTeamWhole() : !myOwner->Combat().GetFighters(true).empty();
}

void MultiplayerEventConfigState::LineUpChanged() {
  panel->saveConfigButton->SetInteractable(MaySave());
  // Raised on each change that leaves a team fit to save, not only on the first.
  if (MaySave()) OnSaveButtonActive.Raise();
}

// The lesson may end between two changes.
void MultiplayerEventConfigState::OnFrame() {
  BasePlaceFightersState::OnFrame();
  panel->saveConfigButton->SetInteractable(MaySave());
}

bool MultiplayerEventConfigState::IsTeamWhole() {
  constexpr int WHOLE = 3;
  CombatManager* combat = CombatManager::Instance;
  if (!combat) return false;
  int most = 0;  // only one of several heroes may come
  // Each class counts for its limit or for what the player owns, whichever is less. With room for
  // one hero and two of another class, a player with three heroes and one of the other reaches 1 +
  // 1 = 2, so two are enough. Where five could come, three are.
  for (auto& of : combat->ClassRestrictions)
    most += std::min(of->quantity,
                     int(std::ranges::count(CurrentGame::Roster().fighters, of->fighterType, &FighterData::type)));
  return int(combat->GetFighters(true).size()) >= std::min(WHOLE, most);
}

void MultiplayerEventConfigState::AwaitsServer(bool on) {
  panel->Get<Rect>()->interactable = !on;
  myOwner->ToggleSurrenderButton(!on, "LEAVE_FIGHT");
  if (on)
    awaited_ = AwaitedAnswer::LieOver(*panel->saveConfigButton->object);
  else if (awaited_)
    awaited_->End();
}

// The server keeps the defence. Whoever can't reach it is told here, and his team stays as it stands.
void MultiplayerEventConfigState::SaveClicked(Object&) {
  // Checked before the panel is locked, so a missing connection leaves it usable. Without an
  // online manager the save goes ahead.
  if (QevOnlineManager* online = QevOnlineManager::Instance; online && !online->IsReady())
    return CombatFeedback::ShowError.Raise("MP_BUTTON_CONNECTION_ERROR");
  if (!MaySave()) return;  // a second finger was quicker
  // Locks before the upload, so a refusal that comes at once still finds something to unlock.
  AwaitsServer(true);
  myOwner->Combat().UploadDefensiveConfigurationAndExit();
}

}  // namespace HudStates

/*
 * Holds the fight HUD's widgets and its state machine, and ties both to the director,
 * CombatManager::Instance. OnCreate builds the states and hooks up the buttons; OnEnable
 * subscribes to the director, whose state changes then pick the HUD's state. The states show and
 * hide widgets through the Toggle methods, while the buttons work the other way and ask the
 * director to start, surrender or change speed. Without a director nothing is hooked up, and
 * whatever goes through Combat() must not be called.
 */
#include "windows/fight/NewCombatHud.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/player/DeveloperMode.h"
#include "data/resources/QevResourcesManager.h"
#include "engine/base/log.h"
#include "rules/fight/skills/SkillPointsManager.h"
#include "rules/gladiators/FighterSurroundings.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/EntryCost.h"
#include "rules/matches/MatchBook.h"
#include "rules/matches/ReplayManager.h"
#include "rules/matches/definitions/CampaignMatch.h"
#include "rules/shop/ShopManager.h"
#include "windows/common/popups/TextWindows.h"
#include "windows/common/prices/Checkout.h"
#include "windows/common/prices/QevMultiResourceButton.h"
#include "windows/common/prices/QevResourcesBar.h"
#include "windows/fight/ArenaTaps.h"
#include "windows/fight/CombatToggle.h"
#include "windows/fight/MatchStates.h"
#include "windows/fight/PointsChange.h"
#include "windows/fight/ReplayPanel.h"
#include "windows/fight/SurrenderButton.h"
#include "windows/fight/banners/BossPresentation.h"
#include "windows/fight/banners/CombatModeInfo.h"
#include "windows/fight/banners/CombatStartAnimation.h"
#include "windows/fight/banners/NextRoundAnimatedUI.h"
#include "windows/fight/placing/DifficultyBar.h"
#include "windows/fight/placing/OpponentPanel.h"
#include "windows/fight/placing/PlacementPanel.h"
#include "windows/fight/playing/TacticTextController.h"
#include "windows/fight/power_ups/SelectPowerUpWindow.h"

DESCRIBE(NewCombatHud) {
  type.Base<Component>();
  FIELDS(placing, fight, results, replayPanel, surrenderButton, speedButton, autoButton, startAnimation,
         nextRoundAnimatedUI, combatModeInfo, bossPresentation, selectPowerUpWindow, tacticViewText, multiplayerParent,
         toCombatButtonWithCosts, hardCoinsBar, skillPointsCounter);
}

NewCombatHud::NewCombatHud() = default;
NewCombatHud::~NewCombatHud() = default;

// Dereferences without a check. Code that may run without a director, such as OnEnable, OnDisable
// and the error window's callback, tests the instance itself.
CombatManager& NewCombatHud::Combat() const { return *CombatManager::Instance; }
ArenaTaps& NewCombatHud::Taps() const { return *Get<ArenaTaps>(); }

Words NewCombatHud::GetMatchTitle() const {
  const CombatManager& combat = Combat();
  // A null Match also gives null here, so such fights take their name from the snapshot.
  auto* mission = dynamic_cast<const CampaignMatch*>(combat.Match);
  if (!mission) return Words::Key(combat.Arena.MatchSnapshot->missionNameKey);
  // Missions are counted from 0 but shown from 1: index 4 reads as 5.
  return Words::Key("MISSION_AND_NAME", {std::to_string(mission->totalMissionIndex + 1),
                                         VeltrinLocalization::Get(mission->missionTitleKey)});
}

bool NewCombatHud::HasMatchBegun() const {
  const CombatManager& combat = Combat();
  // A retry of the first round still has index 0, yet the match has begun.
  return combat.Arena.RoundIndex > 0 || combat.IsRoundRetry;
}

namespace {
// Adds nothing for a part that is null, inactive or without a Rect, so callers can pass whatever
// they have.
void AddSeen(std::vector<Area>& areas, const Object* part) {
  const Rect* rect = part && part->IsActive() ? part->Get<Rect>() : nullptr;
  if (rect) areas.push_back(rect->OnCanvas());
}
}  // namespace

std::vector<Area> NewCombatHud::TakenAbove() const {
  std::vector<Area> taken;
  AddSeen(taken, placing->Get<PlacementPanel>()->difficultybar->object);
  for (Object* part : multiplayerParent->TakenParts()) AddSeen(taken, part);
  return taken;
}

// Areas that visible widgets cover, in canvas coordinates: those of TakenAbove, then the hint, the
// limits, the surrender button and the mode's logo.
std::vector<Area> NewCombatHud::Taken() const {
  std::vector<Area> taken = TakenAbove();
  AddSeen(taken, placing->Get<PlacementPanel>()->hint->object);
  AddSeen(taken, placing->Get<PlacementPanel>()->limitsAndBonuses->object);
  AddSeen(taken, surrenderButton->object);
  for (const Area& part : TakenByMode()) taken.push_back(part);
  return taken;
}

std::vector<Area> NewCombatHud::TakenByMode() const {
  std::vector<Area> taken;
  // The logo counts only once it is in its place; before that the list is empty.
  if (combatModeInfo->IsInPlace())
    for (Object* part : combatModeInfo->object->Children()) AddSeen(taken, part);
  return taken;
}

void NewCombatHud::OnCreate() {
  Instance = *this;
  if (!CombatManager::Instance) return;  // shown alone
  // Taps() dereferences this component, so it has to be there before a state listens for taps.
  object->GetOrAdd<ArenaTaps>();
  Fsm = FSM::CreateFSM(*this);
  AddStates();
  surrenderButton->OnClickEvent.Add(this, &NewCombatHud::SurrenderButtonCliked);
  speedButton->OnClickEvent.Add(this, &NewCombatHud::SpeedButtonClicked);
  hardCoinsBar->Get<VeltrinButton>()->OnClickEvent.Add(this, &NewCombatHud::OpenBuyDiamondsWindow);
  replayPanel->startReplay->OnClickEvent.Add(this, &NewCombatHud::StartReplayClicked);
  // DisableAll doesn't cover the auto and speed buttons, the replay panel or the mode's logo,
  // hence the four lines after it.
  DisableAll();
  ToggleAutoButton(false);
  ToggleSpeedButton(false);
  replayPanel->object->SetActive(false);
  combatModeInfo->object->SetActive(false);
}

void NewCombatHud::OnEnable() {
  CombatManager* combat = CombatManager::Instance;
  if (!combat) return;
  combat->Fsm->OnStateChange.Add(this, &NewCombatHud::ListenCombatStateChanges);
  combat->Arena.OnShowingResults.Add(this, &NewCombatHud::HandleOnGameFinishes);
  combat->OnExit.Add(this, &NewCombatHud::HandleOnCombatExit);
  if (auto* book = combat->Get<MatchBook>())
    book->Replay->OnReplayVerificationFailed.Add(this, &NewCombatHud::HandleOnReplayVerificationFailed);
  if (SkillPointsManager* points = combat->skillPointsManagerPlayer)
    points->OnPointsModified.Add(this, &NewCombatHud::OnPointsModified);
  if (QevResourcesManager* resources = QevResourcesManager::Instance) {
    resources->OnResourcesModified.Add(this, &NewCombatHud::OnResourcesModified);
    // The event reports only later changes, so the bar gets the present amount here.
    hardCoinsBar->ManualUpdate(resources->GetResource(ResourceTypes::HARD_COIN), true);
  }
}

void NewCombatHud::OnDisable() {
  // Done before the director is looked at, because the return below would skip it when the
  // director is already gone.
  if (QevResourcesManager* resources = QevResourcesManager::Instance)
    resources->OnResourcesModified.Remove(this, &NewCombatHud::OnResourcesModified);
  CombatManager* combat = CombatManager::Instance;
  if (!combat) return;
  if (combat->Fsm) combat->Fsm->OnStateChange.Remove(this, &NewCombatHud::ListenCombatStateChanges);
  combat->Arena.OnShowingResults.Remove(this, &NewCombatHud::HandleOnGameFinishes);
  combat->OnExit.Remove(this, &NewCombatHud::HandleOnCombatExit);
}

void NewCombatHud::HandleOnGameFinishes() { GoTo<HudStates::GameOverState>(); }
void NewCombatHud::HandleOnReplayVerificationFailed() {
  // The fight stands still while the window is open and goes on when it is closed.
  Combat().TogglePause(true);
  OpenErrorWindow(VeltrinLocalization::Get("REPLAY_ERROR_TITLE"), VeltrinLocalization::Get("REPLAY_ERROR_MSG"), [] {
    // Looked up again, since the director may have gone while the window was open.
    CombatManager* combat = CombatManager::Instance;
    if (!combat) return;
    combat->TogglePause(false);
    if (!DeveloperMode::IsOn()) combat->Get<MatchBook>()->ForceReplayOutcome();  // developers see how it goes on
  });
}
void NewCombatHud::HandleOnCombatExit(EXIT_REASON) {
  DisableAll();
  GoTo<HudStates::EmptyState>();
}

// Checks, in this order, that no start is already playing, that the director is ready and that the
// entry can be paid. Only then are the widgets cleared, so a refused start leaves the screen as it
// was.
void NewCombatHud::StartCombat() {
  CombatManager& combat = Combat();
  if (startAnimation->IsPlaying()) return;
  if (!combat.CanStartCombat()) return Log::Warning("Can't start combat yet. Try again a bit later");
  // Only the first round has an entry price; later rounds and retries go on with an empty offer.
  bool isFirst = combat.Arena.RoundIndex == 0 && !combat.IsRoundRetry;
  // Whoever came with just enough may have spent it on another opponent.
  Offer price = isFirst ? EntryCost::OfferFirstRound(*combat.Arena.MatchSnapshot) : Offer();
  // After the checkout StartCombat runs again from its top, so readiness and price are tested
  // anew.
  if (!price.IsAffordable())
    return Checkout::Press(
        price, [this] { StartCombat(); }, "BUY_RESOURCES_TO_COMBAT");
  DisableAll();
  // The first fight waits until the whole animation is over; later ones begin while theirs plays.
  if (isFirst) return startAnimation->DoAnimation([this] { BeginFight(); });
  startAnimation->PlayBattleStart();
  BeginFight();
}
// What fills the panel can only show pictures while it is seen.
void NewCombatHud::BeginFight() {
  ToggleCombatPanel(true);
  Combat().StartCombat();
}
// Asks for neither price nor readiness. The start button is hidden separately because DisableAll
// doesn't touch the replay panel.
void NewCombatHud::StartCombatReplay() {
  if (startAnimation->IsPlaying()) return;
  DisableAll();
  replayPanel->startReplay->object->SetActive(false);
  startAnimation->DoAnimation([this] { Combat().StartReplay(); });
}

BossPresentation& NewCombatHud::OpenBossPresentation(const std::string& bossName) {
  bossPresentation->Open(bossName);
  return *bossPresentation;
}

void NewCombatHud::OpenErrorWindow(const std::string& localizedTitle, const std::string& localizedBody,
                                   std::function<void()> whenClosed) {
  QevWindow::Of<ErrorInfoWindow>().Open(localizedTitle, localizedBody, std::move(whenClosed));
}

// One button with several meanings. A replay that is idle or running is simply left. A fight, or a
// placing after the match has begun, is surrendered. What remains exits with a reason: placing in
// round 0 without a retry counts as before the battle, anything else, such as the time between
// rounds, as during it.
void NewCombatHud::SurrenderButtonCliked(Object&) {
  CombatManager& combat = Combat();
  bool isFighting = combat.IsInCombat(), isReplay = combat.IsReplayAvailable();
  bool isPlacing = combat.IsIn(combat.idleState) || combat.IsIn(combat.placeFighterState);
  if (isReplay && (isFighting || isPlacing)) return combat.Exit(EXIT_REASON::REPLAY_EXIT);
  if (isFighting || (isPlacing && HasMatchBegun())) return combat.Surrender();
  combat.Exit(isPlacing ? EXIT_REASON::SURRENDER_BEFORE_BATTLE : EXIT_REASON::SURRENDER_DURING_BATTLE);
}

void NewCombatHud::SpeedButtonClicked(Object&) {
  using State = CombatTimeControllerStates;
  CombatTimeController& time = *Combat().CombatTimeController;
  State before = time.GetCurrentState();
  // Only normal and double speed can be swapped; in any other state of the controller the press
  // does nothing.
  if (before != State::X2 && before != State::NORMAL) return;
  time.ChangeToState(before == State::X2 ? State::NORMAL : State::X2, false);
  const bool isFast = time.GetCurrentState() == State::X2;  // between two rounds nothing changes it
  // Once set it stays set, even if the player goes back to normal speed.
  Combat().Stats.speedModeUsed |= isFast;
  speedButton->Get<CombatToggle>()->Toggle(isFast);
}

void NewCombatHud::OpenBuyDiamondsWindow(Object&) {
  // During the tutorial the press does nothing.
  if (!FighterSurroundings::IsTutorialActive())
    ShopManager::OpenShopWindows(ShopOpenModes::REGULAR, "CombatHud Add HardCoins Button");
}
void NewCombatHud::OnResourcesModified(ResourceTypes type, int, int now, Object*) {
  if (type == ResourceTypes::HARD_COIN) hardCoinsBar->ManualUpdate(now, false);
}
void NewCombatHud::OnPointsModified(int now, int before, bool silently) {
  constexpr float BELOW = 3.3f;  // there is no room above it
  skillPointsCounter->amount = std::to_string(now);
  // The number is brought up to date in any case, but the change floats only from a visible
  // counter: going from 7 to 4 hands on -3.
  if (!silently && skillPointsCounter->object->IsActive())
    ShowPointsChange(*skillPointsCounter, *skillPointsCounter, BELOW, now - before);
}

void NewCombatHud::ToggleAutoButton(bool toggle) { autoButton->object->SetActive(toggle && hasAutoButton_); }
// Lasts beyond this call: with the flag down, ToggleAutoButton(true), as CombatState makes it on
// entering, shows nothing.
void NewCombatHud::DisableAutoButton() {
  hasAutoButton_ = false;
  ToggleAutoButton(false);
}
void NewCombatHud::ToggleSpeedButton(bool toggle) {
  const BaseMatch* match = Combat().Match;
  // A fight without a Match may change its speed; otherwise the match decides, whatever the caller
  // asks for.
  speedButton->object->SetActive(toggle && (!match || match->canChangeCombatSpeed));
}
void NewCombatHud::ToggleCombatPanel(bool toggle) { fight->SetActive(toggle); }
void NewCombatHud::ToggleSurrenderButton(bool toggle, const std::string& labelKey) {
  // Set on each call, so that the label of a replay doesn't linger. DisableAll hides the button
  // directly and leaves its label alone.
  surrenderButton->SetLabel(labelKey);
  surrenderButton->object->SetActive(toggle);
}
void NewCombatHud::ToggleSkillPoints(bool toggle) { skillPointsCounter->object->SetActive(toggle); }
void NewCombatHud::ToggleHardCoins(bool toggle) { hardCoinsBar->object->SetActive(toggle); }
void NewCombatHud::ToogleTacticView(bool option) {
  constexpr float GAINS = 44;  // the line below an opponent that tells what there is to win
  float down = multiplayerParent->object->IsActive() ? GAINS : 0;
  // Pushes the text below the lowest part of the mode's logo, measured from the text's own top.
  // With that at 20, a part ending at 90 needs 70 and beats the 44; one ending at 50 needs 30 and
  // changes nothing in a multiplayer match.
  for (const Area& part : TakenByMode()) down = std::max(down, part.Bottom() - tacticViewText->Get<Rect>()->at.y);
  // Moved only when it is shown; hiding leaves it where it stands.
  if (option) tacticViewText->object->SetLocalPosition({0, down, 0});
  tacticViewText->Toggle(option);
}
// Clears what belongs to single phases of a fight. The auto and speed buttons, the replay panel
// and the mode's logo are left to the callers.
void NewCombatHud::DisableAll() {
  ToggleSkillPoints(false);
  ToggleHardCoins(false);
  ToggleCombatPanel(false);
  surrenderButton->object->SetActive(false);
  placing->SetActive(false);
  multiplayerParent->object->SetActive(false);
}

/*
 * Follows a live fight against another player frame by frame and ends it when the connection is
 * gone before the fight or the player stays away too long. The first watched frame shields the
 * opponent and reports him; leaving before battle or searching on lifts the shield. OnPause only
 * takes the times and sets a flag, which OnFrame acts upon once start-up is over.
 */
#include "rules/league/MultiplayerCombatModule.h"

#include "core/InternetConnectionChecker.h"
#include "data/player/CurrentGame.h"
#include "data/player/MultiplayerRecords.h"
#include "online/QevOnlineManager.h"
#include "rules/league/MultiplayerManager.h"
#include "rules/league/SeasonLog.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/definitions/MultiplayerEvent.h"
#include "services/Backend.h"
#include "services/Services.h"

DESCRIBE(MultiplayerCombatModule) {
  type.Base<Component>();
  FIELDS(awayTimeToQuitPlayerAutomatically);
}

bool MultiplayerCombatModule::IsWatching() const {
  const CombatManager& combat = *combat_;
  return combat.Arena.MatchSnapshot && combat.Arena.MatchSnapshot->type == MatchTypes::MULTIPLAYER &&
         !combat.IsReplayAvailable();
}

void MultiplayerCombatModule::OnCreate() {
  combat_ = Get<CombatManager>();
  CombatManager& combat = *combat_;
  combat.OnExit.Add(this, [this](EXIT_REASON reason) {
    if (!IsWatching()) return;
    if (reason == EXIT_REASON::SURRENDER_BEFORE_BATTLE || reason == EXIT_REASON::FIND_NEXT) ShieldOpponent(false);
    if (reason == EXIT_REASON::SURRENDER_BEFORE_BATTLE) SeasonLog::OnLeftBeforeFight();
  });
  combat.OnPreparingCombat.Add(this, [this](CombatManager& fight) {
    // Only the first try of the first round counts, so later rounds and retries don't log the
    // fight's start again.
    if (IsWatching() && fight.Arena.RoundIndex == 0 && !fight.IsRoundRetry) SeasonLog::OnFightStarts();
  });
}

void MultiplayerCombatModule::ShieldOpponent(bool shielded) const {
  const CombatManager& combat = *combat_;
  auto* event = dynamic_cast<const MultiplayerEvent*>(combat.Match);
  const auto& enemy = combat.Arena.MatchSnapshot->enemyInfo;
  if (event && event->briefShieldWhenEnemyPreviewed && enemy && enemy->isHuman && QevOnlineManager::IsOnline())
    Services::Get().backend.Ask(ShieldPlayer{enemy->id, shielded});
}

void MultiplayerCombatModule::OnFrame() {
  CombatManager& combat = *combat_;
  if (CurrentGame::isStartingUp || !IsWatching()) return;
  // Set for good by the first watched frame, so shield and report go out once for this component.
  if (!std::exchange(hasMetOpponent_, true)) {
    ShieldOpponent(true);
    if (MultiplayerManager* league = MultiplayerManager::Instance)
      league->OnOpponentMet(combat.Arena.MatchSnapshot->enemyInfo->id);
  }
  // The fight has gone on while the game started up again.
  if (std::exchange(isOverdue_, false) && combat.IsInCombat()) {
    MultiplayerRecords::SetMultiplayerTimeOut(1);
    return combat.Exit(EXIT_REASON::TIME_OUT);
  }
  const InternetConnectionChecker* connection = InternetConnectionChecker::Instance;
  bool isOffline = connection && connection->Initialized() && !connection->InternetAvailable();
  // Counts whatever state the fight is in and returns to 0 when the connection is back, but it can
  // end the visit only in the idle state.
  offlineTimeCounter_ = isOffline ? offlineTimeCounter_ + Step() : 0;
  // Cleared on reconnecting, so each outage brings one warning.
  isWarned_ &= isOffline;
  if (!isOffline || !combat.IsIn(combat.idleState)) return;
  if (!std::exchange(isWarned_, true)) CombatFeedback::ShowError.Raise("MP_BUTTON_CONNECTION_ERROR");
  if (offlineTimeCounter_ >= MAX_TIME_OFFLINE) combat.Exit(EXIT_REASON::CONNECTION_LOST);
}

void MultiplayerCombatModule::OnPause(bool paused) {
  if (paused) {
    // Only an absence from a running fight is timed; otherwise the unset date makes the return do
    // nothing.
    leftAt_ = IsWatching() && combat_->IsInCombat() ? CurrentGame::ServerTime() : DateTime();
  } else if (leftAt_.IsSet()) {
    // With the default of 600, an absence of 599 seconds lets the fight go on and one of 600 ends
    // it.
    isOverdue_ = (CurrentGame::ServerTime() - leftAt_).TotalSeconds() >= awayTimeToQuitPlayerAutomatically;
    leftAt_ = {};
  }
}

// How a fight is left: what is given back, what is saved, and where the game goes on.
#include "core/scenes/QevSceneLoader.h"
#include "data/storage/SaveSoon.h"
#include "engine/base/log.h"
#include "rules/fight/TargetBanner.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/EntryCost.h"
#include "rules/matches/MatchBook.h"
#include "rules/matches/ReplayManager.h"
#include "rules/matches/definitions/MultiplayerEvent.h"

namespace {
// Reasons that fall to the default, a surrender during the battle among them, lead to the city
// instead. Exit also goes back to the last scene when a defence is being placed.
bool GoesToLastScene(EXIT_REASON reason) {
  switch (reason) {
    case EXIT_REASON::SURRENDER_BEFORE_BATTLE:
    case EXIT_REASON::TIME_OUT:
    case EXIT_REASON::CONNECTION_LOST:
    case EXIT_REASON::REPLAY_EXIT:
      return true;
    default:
      return false;
  }
}
}  // namespace

void CombatManager::StartReplay() {
  auto* book = Get<MatchBook>();
  if (!IsReplayAvailable() || !book) return Log::Error("[ERROR] You can't start a replay if is not available");
  book->Replay->StartReplay(*this, ReplayMatchResult->replayInfo);
  StartCombat();
}

// isLeaving_ is set only once another enemy is found, so after a refusal the player can still
// leave normally. After a success a later Exit returns at once and never calls Leave.
void CombatManager::ExitAndFindNextMultiplayerEnemy() {
  auto* event = dynamic_cast<MultiplayerEvent*>(Match);
  if (!event || !FindNextEnemy || !FindNextEnemy(*event, Arena.MatchSnapshot->difficulty)) return;
  isLeaving_ = true;
  OnExit.Raise(EXIT_REASON::FIND_NEXT);
}

void CombatManager::ExitAndRevengeThisCombat(const MatchResultSummary& summary) {
  if (!TakeRevenge || !TakeRevenge(summary)) return;
  isLeaving_ = true;
  OnExit.Raise(EXIT_REASON::FIND_NEXT);
}

void CombatManager::UploadDefensiveConfigurationAndExit() {
  Arena.MatchSnapshot->ClearFightersAndRounds(true);
  for (AbstractFighter* f : GetFighters(true))
    if (f->HasData())
      Arena.MatchSnapshot->AddFighter(*f->Data, f->object->Position(), f->object->Rotation(), 1, Arena.RoundIndex,
                                      true);
  // The answer may come after the scene is gone, hence the Ref instead of a bare this. On a
  // refusal isLeaving_ is still false, so the same fighters can be sent again.
  auto leave = [self = Ref(this)](bool kept) {
    if (!self) return;
    if (kept) return self->Exit(EXIT_REASON::MATCH_ENDED);
    CombatFeedback::ShowError.Raise("DEFENCE_NOT_SAVED");
    self->OnDefenceRefused.Raise();
  };
  if (KeepDefence)
    KeepDefence(*Arena.MatchSnapshot, leave);
  else
    leave(false);
}

// Only the first call counts: the flag is set before OnExit is raised, so a listener that calls
// Exit again gets nowhere. The entry cost is given back before the save is requested, so that the
// save can contain it.
void CombatManager::Exit(EXIT_REASON reason) {
  if (std::exchange(isLeaving_, true)) return;
  OnExit.Raise(reason);
  TargetBanner::ClearBanners();
  if (reason == EXIT_REASON::SURRENDER_BEFORE_BATTLE && Match && Match->returnMoney)
    EntryCost::GiveBack(*Arena.MatchSnapshot);
  bool hasEnded = reason == EXIT_REASON::MATCH_ENDED || reason == EXIT_REASON::MATCH_ENDED_BACK_TO_MAP;
  SaveAndUploadSoon(hasEnded ? "Match Ended" : "");
  if (Leave)
    Leave(reason, GoesToLastScene(reason) || IsConfiguringDefence());
  else
    QevSceneLoader::LoadScene("City", false, "CloudsTransition");
}

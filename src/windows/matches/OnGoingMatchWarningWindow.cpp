/*
 * Settles a match that the player left by closing the game. LeftMatchAtHome::Check waits until
 * nothing else holds him up, gives back entry costs, then lets SettleLeftMatch choose between
 * clearing the records, forgiving, and opening the window. Open applies the penalty itself and
 * then shows what it took, so opening the window is what costs the player. Afterwards the routine
 * keeps asking for matches decided elsewhere and tells of a win in the same window, without the
 * cost rows.
 */
#include "windows/matches/OnGoingMatchWarningWindow.h"

#include "core/scenes/QevSceneLoader.h"
#include "core/texts/GladiatorName.h"
#include "data/player/CurrentGame.h"
#include "data/player/RosterRecords.h"
#include "engine/base/figures.h"
#include "engine/base/log.h"
#include "rules/gladiators/FighterSurroundings.h"
#include "rules/matches/DecidedMatches.h"
#include "rules/matches/EntryCost.h"
#include "rules/matches/OnGoingMatchController.h"
#include "windows/city/CityHud.h"

DESCRIBE(LeftGladiator) {
  type.Base<Component>();
  FIELDS(gladiator, gladiatorName);
}
DESCRIBE(OnGoingMatchWarningWindow) {
  type.Base<QevWindow>();
  FIELDS(whatHappened, gladiators, price, famePenalty, lifePenalty, pricePaid, fameText, okButton);
}
DESCRIBE(LeftMatchAtHome) { type.Base<Component>(); }

void OnGoingMatchWarningWindow::OnCreate() {
  QevWindow::OnCreate();
  okButton->OnClickEvent.Add(this, [this](Object&) { Close(true); });
}

void OnGoingMatchWarningWindow::Open(const MultiplayerRecords::LifeByFighter& fighterIds, int fame) {
  // The penalty is taken before anything is shown, because its result decides whether the life row
  // appears. GetPrice is read after it and before ResetData.
  bool costsLife = OnGoingMatchPenalty::Apply(fighterIds, fame);
  std::vector<std::shared_ptr<FighterData>> left;
  // An id without a gladiator in the roster is skipped. If no one remains, the text for a match
  // left alone is used and the list stays empty.
  for (auto& [id, life] : fighterIds)
    if (auto fighter = CurrentGame::Roster().GetFighter(id)) left.push_back(fighter);
  QevWindow::Open();
  whatHappened->text = Words::Key(left.empty() ? "MATCH_LEFT_ALONE" : "MATCH_LEFT_TEXT");
  gladiators.Show(left, [](LeftGladiator& row, const std::shared_ptr<FighterData>& fighter) {
    row.gladiator->Initialize(fighter);
    row.gladiatorName->text = ReadableName(*fighter);
  });
  famePenalty->SetActive(fame != 0);
  lifePenalty->SetActive(costsLife);
  fameText->text = Signed(fame);
  auto paid = OnGoingMatchPenalty::GetPrice();
  pricePaid->SetActive(!paid.empty());
  price.Show(paid, [](QevResourceIconPair& pair, const QevResourcesCollection& cost) {
    pair.autoCheck = false;
    pair.SetResource(cost);
  });
  // Runs here and again in Close, so the city shows the new fame while the window is still open.
  ResetData();
}

void OnGoingMatchWarningWindow::TellOfWin() {
  QevWindow::Open();
  whatHappened->text = Words::Key("MATCH_LEFT_WON");
  gladiators.Clear();
  for (Object* cost : {famePenalty.Get(), lifePenalty.Get(), pricePaid.Get()}) cost->SetActive(false);
}

void OnGoingMatchWarningWindow::Close(bool withAnimation) {
  QevWindow::Close(withAnimation);
  ResetData();
}

void OnGoingMatchWarningWindow::ResetData() {
  OnGoingMatchPenalty::ResetData();
  if (CityHud* hud = CityHud::Instance) hud->RefreshFame();
}

namespace {
bool IsBusy() {
  return !QevWindow::IsPlayerFree() || FighterSurroundings::IsTutorialActive() || !QevSceneLoader::CanLoad();
}

void SettleLeftMatch() {
  // The order matters: a penalty already settled is just cleared, one that isn't due is forgiven,
  // and only what passes all three checks opens the window.
  if (OnGoingMatchPenalty::IsSettled()) return OnGoingMatchPenalty::ResetData();
  if (!OnGoingMatchPenalty::IsDue()) return OnGoingMatchPenalty::Forgive();
  if (OnGoingMatchPenalty::IsForgiven()) {
    Log::Warning("Unable to launch the penalty window until the player has finished the healing tutorial!");
    return OnGoingMatchPenalty::Forgive();
  }
  QevWindow::Of<OnGoingMatchWarningWindow>().Open(MultiplayerRecords::GetFighterIdsForPenalty(),
                                                  MultiplayerRecords::GetFamePenalty());
}
}  // namespace

Routine LeftMatchAtHome::Check() {
  constexpr float LOOKS = 0.25f, ASKS_AGAIN = 1;
  while (IsBusy()) co_await Seconds(LOOKS);
  // Ends the whole routine, so neither the penalty nor the wait for decided matches runs for a
  // spectator or without game data.
  if (CurrentGame::isSpectator || !CurrentGame::gameData) co_return;
  EntryCost::GiveBackUnfought();
  SettleLeftMatch();
  // The stage of an event is known only when the server has sent it.
  while (DecidedMatches::AreAny()) {
    // Asked anew in each round, since another window may have opened during the second of waiting.
    if (!IsBusy()) {
      if (DecidedMatches::WriteDown()) QevWindow::Of<OnGoingMatchWarningWindow>().TellOfWin();
      if (CityHud* hud = CityHud::Instance) hud->RefreshFame();
    }
    co_await Seconds(ASKS_AGAIN);
  }
}

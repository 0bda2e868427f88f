/*
 * Tells how the previous war ended and hands over the prize. Open first settles which war the
 * popup may speak of, then derives the result from it, and result and prize together decide which
 * parts are visible. ShowShare explains what the clan gained, ShowNote why the prize is what it
 * is, and ShowPrize lets the cards land. The prize itself comes from ClanWarsManager and not from
 * the war, so it can be shown without one. It is claimed only by the claim button, which also
 * closes the popup.
 */
#include "windows/clan_wars/CwRewardsPopup.h"

#include "core/sound/SoundManager.h"
#include "data/player/CurrentGame.h"
#include "engine/base/figures.h"
#include "engine/ui/button.h"
#include "engine/ui/motion.h"
#include "windows/clan_wars/ClanWarsRankingWindow.h"

DESCRIBE(CwRewardsPopup) {
  type.Base<QevWindow>();
  FIELDS(won, lost, score, rewards, noRewards, note, share, ownPlace, clanXp, xpBonus, clanFame, fameBonus, place,
         reward1);
  FIELDS(reward2, reward3, rankingButton, claimButton);
}

void CwRewardsPopup::OnCreate() {
  QevWindow::OnCreate();
  // A stray touch beside the popup would otherwise close it without going through ClaimReward.
  closeIfBackgroundIsClicked = false;
  rankingButton->OnClickEvent.Add(this, [](Object&) {  // the next war may have begun
    QevWindow::Of<ClanWarsRankingWindow>().Open(ClanWarsManager::Instance->GetPreviousClanWarsData());
  });
  claimButton->OnClickEvent.Add(this, &CwRewardsPopup::ClaimReward);
}

bool CwRewardsPopup::OpenAutomaticallyIfNeeded() {
  const ClanWarsManager* wars = ClanWarsManager::Instance;
  // The manager may not exist yet; that counts as nothing to tell.
  if (!wars || !wars->HasRewards()) return false;
  Of<CwRewardsPopup>().Open();
  return true;
}

void CwRewardsPopup::Open() {
  QevWindow::Open();
  ClanWarsManager& wars = *ClanWarsManager::Instance;
  ClanWarsData* war = wars.GetPreviousClanWarsData();
  // From here on a null war means that nothing can be said about one: score, share and ranking
  // button stay hidden, while the prize is still shown.
  if (war && !war->serverDetails->isParticipant) war = nullptr;  // the prize is from a clan that he has left
  using Result = ClanWarsManager::Result;
  // Draw also serves as the neutral result without a war: it plays no sound and uses the won
  // banner, whose title is then chosen by the missing war.
  Result result = war ? ClanWarsManager::ResultOf(*war) : Result::Draw;
  won->object->SetActive(result != Result::Defeat);
  lost->object->SetActive(result == Result::Defeat);
  won->title = Words::Key(!war ? "CLAN_WARS_WINDOW_TITLE" : result == Result::Draw ? "_DRAW" : "_VICTORY");
  score->object->SetActive(war);
  if (war) score->InitializePastWarScore(*war);
  share->SetActive(war);
  rankingButton->object->SetActive(war);
  if (war) ShowShare(*war);
  if (result != Result::Draw) SoundManager::PlayUI(result == Result::Victory ? "league-up" : "league-down");
  ClanRankEntryPoints prize = wars.GetRewards();
  // One amount above 0 is enough to show the cards, and then all three are filled, even those with
  // 0.
  bool hasPrize = prize.reward1 + prize.reward2 + prize.reward3 > 0;
  rewards->SetActive(hasPrize);
  noRewards->object->SetActive(!hasPrize);
  ShowNote(hasPrize, war && ClanWarsManager::HasFought(*war), result);
  if (hasPrize) ShowPrize(prize);
  claimButton->Get<Button>()->label = Words::Key(hasPrize ? "CLAN_WARS_TAKE_ALL" : "_NEXT");
  claimButton->Get<Button>()->icon = hasPrize ? "gift" : "";
}

// One card after another.
void CwRewardsPopup::ShowPrize(const ClanRankEntryPoints& prize) {
  // Seconds. The cards set off at 0.5, 0.68 and 0.86, and the last one lands at 1.21.
  constexpr float FIRST = 0.5f, BETWEEN = 0.18f, LANDS = 0.35f;
  float delay = FIRST;
  for (auto& [card, amount] :
       {std::pair{&reward1, prize.reward1}, {&reward2, prize.reward2}, {&reward3, prize.reward3}}) {
    (*card)->amount = Signed(amount);
    Tweens::Kill(**card);  // it may open again while they come
    Tweens::Kill(*(*card)->object);
    (*card)->alpha = 1;
    (*card)->object->SetLocalScale(vec3(1));
    // From makes the given value the start and the present one the end. That is why alpha and
    // scale are set to 1 above, after the old tweens are killed; a card caught halfway would
    // otherwise end halfway.
    Motion::Fade(**card, 0, LANDS / 2).From().Delay(delay);
    Tweens::Scale(*(*card)->object, vec3(1.6f, 1.6f, 1), LANDS).From().Delay(delay).Easing(Ease::InQuad).OnComplete([] {
      SoundManager::PlayUI("coins");
    });
    delay += BETWEEN;
  }
}

// XP gets a sum on top, fame a factor: a victoryBonus of 1.5 reads "x1.5". A draw brings only the
// XP bonus, a defeat neither.
CwRewardsPopup::Bonus CwRewardsPopup::Bonus::Of(ClanWarsManager::Result result) {
  const auto& numbers = ClanWarsRemoteProperties::Get();
  const Words none = Words::Key("CLAN_WARS_FOR_THE_CLAN");
  switch (result) {
    case ClanWarsManager::Result::Victory:
      return {Words::Key("VICTORY_BONUS", {Signed(numbers.xpForWin)}),
              Words::Key("VICTORY_BONUS", {"x" + Decimal(numbers.victoryBonus, 1)})};
    case ClanWarsManager::Result::Draw:
      return {Words::Key("DRAW_BONUS", {Signed(numbers.xpForDraw)}), none};
    default:
      return {none, none};
  }
}

// Why it is what it is, where that can't be seen.
void CwRewardsPopup::ShowNote(bool hasPrize, bool hasFought, ClanWarsManager::Result result) {
  // No note without a prize, nor after a victory in which he fought. If he fought and the war was
  // drawn or lost, the note explains the result. If he didn't fight, or there is no war to show,
  // it speaks of an older prize.
  bool isPart = hasFought && result != ClanWarsManager::Result::Victory;
  note->object->SetActive(hasPrize && (isPart || !hasFought));
  note->text = Words::Key(hasFought ? "CLAN_WARS_TUTORIAL_RESULT" : "CLAN_WARS_OLDER_PRIZE");
}

void CwRewardsPopup::ShowShare(const ClanWarsData& war) {
  ClanWarRules::Gains gains = ClanWarsManager::GainsOf(war);
  Bonus bonus = Bonus::Of(ClanWarsManager::ResultOf(war));
  clanXp->text = Words::Key("AMOUNT_OF_XP", {Signed(gains.xp)});
  xpBonus->text = bonus.xp;
  clanFame->text = Signed(gains.fame);
  fameBonus->text = bonus.fame;
  auto mine = ClanWarsManager::GetParticipationDetails(war, true);
  std::string me = CurrentGame::UserId();
  auto own = std::find_if(mine.begin(), mine.end(), [&](auto& player) { return player.id == me; });
  // Being on the list isn't enough; without an attack he has no place to show.
  bool hasFought = own != mine.end() && own->attackCount > 0;
  ownPlace->SetActive(hasFought);
  // The place is the index in the list plus 1, so the third entry of 12 gives 3 and 12. It is
  // right only as long as GetParticipationDetails puts the best first.
  if (hasFought)
    place->text = Words::Key("CLAN_WARS_PLACE", {std::to_string(own - mine.begin() + 1), std::to_string(mine.size())});
}

void CwRewardsPopup::ClaimReward(Object&) {
  ClanWarsManager::Instance->ClaimReward();
  Close(false);
}

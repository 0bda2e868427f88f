/*
 * Shows one arena of a clan war: its score, its rules and rewards, its fighters, and the buttons
 * to attack or to give an order. Open remembers the arena, asks for fresh details and shows a
 * loading sign until they come; Refresh then fills everything in, and does so again at news from
 * ClanWarsManager. The score component turns points into places on one shared bar and animates
 * what the player has just won. The buttons are also brought up to date once a second, so that
 * their countdowns run.
 */
#include "windows/clan_wars/ClanWarsCapturePointWindows.h"

#include "data/player/CurrentGame.h"
#include "data/resources/QevResourcesManager.h"
#include "engine/base/figures.h"
#include "engine/ui/motion.h"
#include "rules/clan_wars/ClanWarMultiplayerEvent.h"
#include "windows/clans/UIClan.h"
#include "windows/common/AwaitedAnswer.h"

DESCRIBE(ClanWarsCapturePointScoreComponent) {
  type.Base<Component>();
  FIELDS(myFlag, enemyFlag, myMarkFlag, enemyMarkFlag, myMark, enemyMark, myBar, enemyBar, sentence, myPoints);
  FIELDS(myName, enemyName, myLaurel, enemyLaurel, myGlow, enemyGlow, swords);
  FIELDS(enemyPoints, myDeadZone, enemyDeadZone, latestScore);
}
DESCRIBE(ClanWarsCapturePointAttackEntryComponent) {
  type.Base<Component>();
  FIELDS(indexText, attackerName, attackAmount, score, flag);
}
DESCRIBE(ClanWarsCapturePointWindows) {
  type.Base<Component>();
  FIELDS(loading, content, battleHistoric);
  FIELDS(scoreComponent, capturePointInfo, error, anyClass, atMost, difficultyImage, rewardImage, difficultyName,
         amountOfPointsPerSample, rewardQuatity, fameQuatity);
  FIELDS(xpQuatity, counters, entries, playButton, actionButton, giveOrdersButton, closeButton);
}

// Whatever is neither side's is stone. The signs on the map use this too, so an arena has one
// colour in both places.
const char* SignColour(CapturePointOwner owner) {
  return owner == CapturePointOwner::MYTEAM ? "teal" : owner == CapturePointOwner::ENEMY ? "red" : "stone";
}

// ---- The score

namespace {
// Turns a lean into a place along the bar: 1 gives 0, 0 gives the middle at 0.5, -1 gives 1.
// Scores beyond the most that counts are clamped, so a bar can't leave its frame.
float PlaceOf(float lean) { return 0.5f - 0.5f * std::clamp(lean, -1.0f, 1.0f); }  // the player's side comes first

// Takes the ends in either order and keeps min at or below max. Equal ends make a rect without
// width between its anchors, as the marks of the dead zones use it.
void Hang(Rect& rect, float from, float to) {
  rect.anchor.min.x = std::min(from, to);
  rect.anchor.max.x = std::max(from, to);
}
}  // namespace

// Both sides may have a different most, so the sign of the score picks the divisor: 30 of 100
// leans 0.3, -30 of 60 leans -0.5. The 1 keeps a most of 0 from dividing by zero.
float ClanWarsCapturePointScoreComponent::LeanOf(float score) const {
  return score / float(std::max(1, score > 0 ? myMost_ : enemyMost_));
}

// At least one of the two shares is 0, and its bar shrinks to nothing at the middle. With a most
// of 100, a score of 50 leans 0.5 and fills the player's bar from 0.25 to 0.5. The tween in Move
// calls this at its steps, so score_ is where the bar stands now.
void ClanWarsCapturePointScoreComponent::SetBars(float score) {
  score_ = score;
  float mine = std::max(0.0f, score), theirs = std::max(0.0f, -score);
  Hang(*myBar, PlaceOf(LeanOf(mine)), 0.5f);
  Hang(*enemyBar, 0.5f, PlaceOf(LeanOf(-theirs)));
  myPoints->text = std::to_string(std::lround(mine)) + "/" + std::to_string(myMost_);
  enemyPoints->text = std::to_string(std::lround(theirs)) + "/" + std::to_string(enemyMost_);
}

void ClanWarsCapturePointScoreComponent::Configure(const ClanWarsCapturePoint& point, int latest) {
  const ClanWarsManager& wars = *ClanWarsManager::Instance;
  // Both are set before anything is placed, since LeanOf divides by them.
  myMost_ = point.MyTeamOptions.scoreClamp;
  enemyMost_ = point.EnemyTeamOptions.scoreClamp;
  for (auto& [flag, mark, team] :
       {std::tuple{&myFlag, &myMarkFlag, wars.MyTeam()}, {&enemyFlag, &enemyMarkFlag, wars.EnemyTeam()}}) {
    UIClan::ShowBanner(**flag, team->bannerBase64, team->xp);
    (*mark)->RefreshContent(team->bannerBase64);
  }
  myName->text = wars.MyTeam()->teamName;
  enemyName->text = wars.EnemyTeam()->teamName;
  bool isMine = point.Owner == CapturePointOwner::MYTEAM, isTheirs = point.Owner == CapturePointOwner::ENEMY;
  myLaurel->object->SetActive(isMine);
  myGlow->object->SetActive(isMine);
  enemyLaurel->object->SetActive(isTheirs);
  enemyGlow->object->SetActive(isTheirs);
  swords->fill = SignColour(point.Owner);
  myPoints->tone = myDeadZone->tone = isMine ? Tone::Bonus : Tone::Plain;  // as their bars
  enemyPoints->tone = enemyDeadZone->tone = isTheirs ? Tone::Loss : Tone::Plain;
  float mine = PlaceOf(LeanOf(float(point.MyTeamOptions.deadZone))),
        theirs = PlaceOf(LeanOf(float(-point.EnemyTeamOptions.deadZone)));
  Hang(*myMark, mine, mine);
  Hang(*enemyMark, theirs, theirs);
  // With a dead zone of 20, a score of 12 leaves 8 missing. A score of 25 gives -5, told as 6:
  // that many points lost would bring it to 19, just below the zone. At exactly 20 it tells 1.
  int score = point.GetScoreOf(true) - point.GetScoreOf(false), missing = point.MyTeamOptions.deadZone - score;
  sentence->text = missing <= 0 ? Words::Key("CLAN_WARS_POINT_HELD", {std::to_string(1 - missing)})
                                : Words::Key("CLAN_WARS_POINT_MISSING", {std::to_string(missing)});
  myDeadZone->text = std::to_string(point.MyTeamOptions.deadZone);
  enemyDeadZone->text = std::to_string(point.EnemyTeamOptions.deadZone);
  Move(point, float(score), latest);
}

// News that change nothing leave it as it moves.
void ClanWarsCapturePointScoreComponent::Move(const ClanWarsCapturePoint& point, float to, int latest) {
  // Going on here would kill the running tween and set the bar at its goal at once, so a refresh
  // in the midst of the animation would cut it short.
  if (latest <= 0 && shown_ == &point && goal_ == to) return;
  shown_ = point;
  goal_ = to;
  // An older run would go on writing score_ against the new one.
  Tweens::Kill(*object, false);
  // Alpha and scale are put back because a killed tween may have left them halfway, and the From
  // tweens below end at the values they find.
  latestScore->text = latest > 0 ? Words(Signed(latest)) : Words();
  latestScore->alpha = 1;
  latestScore->object->SetLocalScale(vec3(1));
  // The bar starts where it was before the fight: at 15 after winning 20, it starts from -5. A
  // loss or no news starts at the goal and stops there without a tween.
  float from = to - float(std::max(0, latest));
  SetBars(from);
  if (latest <= 0) return;
  Timeline line(*object);
  // The number shrinks into place while it fades in, then fades out, and the bar moves after that.
  line.Append(
      Tweens::Scale(*latestScore->object, vec3(1.5f, 1.5f, 1), SCORE_ANIMATION_TIME).From().Easing(Ease::InExpo));
  line.Join(Motion::Fade(*latestScore, 0, SCORE_ANIMATION_TIME).From().Easing(Ease::InExpo));
  line.Append(Motion::Fade(*latestScore, 0, SCORE_ANIMATION_TIME).Easing(Ease::InExpo));
  auto run = [&](float score) {
    line.Append(Tweens::To(
        *object, [this] { return score_; }, [this](float now) { SetBars(now); }, score, SLIDER_ANIMATION_TIME));
  };
  // Either side of the middle gets a whole SLIDER_ANIMATION_TIME: from -5 to 15 the bar takes 1.15
  // seconds to 0 and another 1.15 to 15.
  if (from < 0 && to > 0) run(0);  // first the enemy's bar, then the player's
  run(to);
}

// ---- Who has fought

void ClanWarsCapturePointAttackEntryComponent::Configure(int index, const ClanWarDetails::WarAttackerEntry& entry) {
  const ClanWarsManager& wars = *ClanWarsManager::Instance;
  indexText->text = std::to_string(index + 1) + ".";
  attackerName->text = entry.name;
  attackAmount->text = std::to_string(entry.attackCount);
  // The sign is dropped, as the tone tells whose side the points went to.
  score->text = std::to_string(std::abs(entry.score));
  score->tone = entry.isYourTeam ? Tone::Gain : Tone::Loss;
  const auto& team = *(entry.isYourTeam ? wars.MyTeam() : wars.EnemyTeam());
  UIClan::ShowBanner(*flag, team.bannerBase64, team.xp);
  // The player's own row is marked first; the others alternate by index to make stripes.
  Get<Surface>()->look = entry.id == CurrentGame::UserId() ? SurfaceLook::Placed
                         : index % 2 == 0                  ? SurfaceLook::Row
                                                           : SurfaceLook::Well;
}

// ---- The arena

void ClanWarsCapturePointWindows::OnCreate() {
  object->SetActive(false);
  playButton->OnClickEvent.Add(this, &ClanWarsCapturePointWindows::OnClickCombatButton);
  giveOrdersButton->OnClickEvent.Add(this, &ClanWarsCapturePointWindows::OnClickGiveOrdersButton);
  actionButton->OnClickEvent.Add(this, [this](Object&) { SetLeaderBoardState(!showsFighters_); });
  closeButton->OnClickEvent.Add(this, [this](Object&) { Close(); });
  // Content is off while the loading sign shows, so news in that time draw nothing; the answer
  // awaited by Open does it.
  ClanWarsManager::OnRefresh.Add(this, [this] {
    if (content->IsActive()) Refresh();
  });
}

// Why something can't be done is told below the arena's own words.
void ClanWarsCapturePointWindows::OnEnable() {
  constexpr float BELOW_THEM = 0.76f;
  refusals_ = ErrorMessageManager::Instance();
  // The manager is shared with other windows, so its old height is kept here for OnDisable to put
  // back.
  refusalsAt_ = std::exchange(refusals_->windowHeightPercentPosY, BELOW_THEM);
}
void ClanWarsCapturePointWindows::OnDisable() {
  if (refusals_) refusals_->windowHeightPercentPosY = refusalsAt_;
  refusals_ = nullptr;
}

void ClanWarsCapturePointWindows::Open(ClanWarsCapturePoint& point) {
  // Asked before the object is activated, or it would be true at every opening.
  bool wasOpen = IsOpen();
  // SetButtons and the answer below read the arena from here, so it is set first.
  cachedCapturePoint = point;
  object->SetActive(true);
  SetLeaderBoardState(false);
  Get<Panel>()->title = Words::Key("CLAN_WARS_ARENA", {std::to_string(point.MyTeamOptions.combatIndex + 1)});
  SetButtons();
  ShowLoading(true);
  ClanWarsManager::Instance->GetClanWarsDetails({this, [this](bool works, const std::string&) {
                                                   // The answer may come after the window was closed,
                                                   // and is dropped then. If another arena was chosen
                                                   // meanwhile, Refresh shows that one, since it reads
                                                   // cachedCapturePoint.
                                                   if (!works || !IsOpen()) return;
                                                   ShowLoading(false);
                                                   Refresh();
                                                 }});
  // Choosing another arena while the window is open changes its contents without a second opening
  // motion or a second timer.
  if (wasOpen) return;
  Motion::Open(*Get<Rect>());
  Every(1, [this] {
    if (IsOpen() && ClanWarsManager::Instance->MyTeam()) SetButtons();
  });
}

void ClanWarsCapturePointWindows::ShowLoading(bool on) {
  loading->SetActive(on);
  content->SetActive(!on);
}

void ClanWarsCapturePointWindows::Close() {
  // Keeps OnClose to one call for an opening: the HUD also calls this at the end of a war, when no
  // arena need be open.
  if (!IsOpen()) return;
  object->SetActive(false);
  OnClose.Raise();
}

void ClanWarsCapturePointWindows::Refresh() {
  // Without an arena or a clan in the war there is nothing to show, so the window closes and its
  // listeners hear of it.
  if (!cachedCapturePoint || !ClanWarsManager::Instance->MyTeam()) return Close();
  ClanWarsCapturePoint& point = *cachedCapturePoint;
  int latest =
      point.GetLatestScoreAndConsume(ClanWarsCapturePoint::SECONDS_TO_DISCARD_LATEST_SCORE_FEEDBACK, false, true);
  // The latest score counts for team 1, so team 2 sees it turned round: -12 becomes 12 won, which
  // Move then animates.
  scoreComponent->Configure(point, ClanWarsManager::Instance->IsTeam1() ? latest : -latest);
  ShowInfo();
  entries.Show(point.AttackersRanking, [i = 0](auto& row, const ClanWarDetails::WarAttackerEntry& entry) mutable {
    row.Configure(i++, entry);
  });
  // Called again after the rows are filled, because the note on an empty list depends on their
  // count. The side the player was looking at stays.
  SetLeaderBoardState(showsFighters_);
  SetButtons();
}

void ClanWarsCapturePointWindows::ShowInfo() {
  static constexpr const char *ICONS[] = {"normal", "hard", "epic"},
                              *NAMES[] = {"DIFFICULTY_NORMAL", "DIFFICULTY_HARD", "DIFFICULTY_EPIC"};
  const ClanWarsCapturePoint::TeamCapturePointOptions& options = cachedCapturePoint->MyTeamOptions;
  // Anything beyond the last entry takes the hardest one, so both tables stay within their three
  // entries.
  size_t difficulty = std::min<size_t>(2, size_t(ClanWarsCapturePoint::GetDifficulty(options.difficulty)));
  difficultyImage->icon = ICONS[difficulty];
  difficultyName->text = Words::Key(NAMES[difficulty]);
  amountOfPointsPerSample->text = std::to_string(int(options.multiplier));
  const QevResourcesIcons* token = QevResourcesManager::Instance->GetResourceIcon(options.reward.type);
  rewardImage->icon = token ? token->sprite : "";
  const ClanWarsManager& wars = *ClanWarsManager::Instance;
  // No tokens left to win is shown as the word for the most, not as 0.
  int tokens = wars.GetTokensOfWin(options.reward);
  const Words most = Words::Key("_MAX");
  rewardQuatity->text = tokens > 0 ? Words(Grouped(tokens)) : most;
  fameQuatity->text = wars.HasMostFame() ? most : Words(Signed(options.clanFameReward));
  xpQuatity->text = wars.HasMostXp() ? most : Words(Signed(ClanWarMultiplayerEvent::WINNING_CLANXP_FOR_WIN_A_BATTLE));
  restrictions_ = options.classRestrictions;
  counters.Resize(int(restrictions_.size()));
  for (size_t i = 0; i < restrictions_.size(); ++i) counters[int(i)].Initialize(restrictions_[i]);
  anyClass->SetActive(restrictions_.empty());
  atMost->SetActive(!restrictions_.empty());
}

void ClanWarsCapturePointWindows::SetLeaderBoardState(bool on) {
  showsFighters_ = on;
  capturePointInfo->SetActive(!on);
  battleHistoric->SetActive(on);
  error->SetActive(entries.Count() == 0);
  auto& tile = *actionButton->Get<Tile>();
  // The tile shows where a tap leads, not what is open now.
  tile.icon = on ? "back" : "list";
  tile.label = Words::Key(on ? "GO_BACK" : "CAPTURE_POINT_INFO_WINDOW_GO_TO_LEADERBOARDS");
}

// Buttons tell why not when they are pressed; times run on them.
void ClanWarsCapturePointWindows::SetButtons() {
  // Colour and label are judged apart: the fill tells whether an attack is possible at all, while
  // icon and label tell of a wait. A button can thus be stone and still say "attack", when
  // something other than time forbids it.
  const ClanWarsManager& wars = *ClanWarsManager::Instance;
  const ClanWarsCapturePoint& point = *cachedCapturePoint;
  // Empty once the moment has passed, which the choices below take for "no wait". It goes by the
  // server's clock.
  auto timeUntil = [](DateTime moment) {
    return moment > CurrentGame::ServerTime() ? CurrentGame::TimeUntil(moment) : std::string();
  };
  std::string why = wars.WhyNotAttack(point), wait = timeUntil(point.GetNextAttack());
  Button& play = *playButton->Get<Button>();
  play.fill = why.empty() ? "saffron" : "stone";
  play.icon = wait.empty() ? "dual-swords" : "clock";
  play.label = wait.empty() ? Words::Key("CLAN_WARS_ATTACK") : Words(wait);
  int index = point.MyTeamOptions.combatIndex;
  const ClanWarDetails::WarOrder* own = wars.GetUserGivenOrder();
  // The player's order may be for another arena; this tile then offers a new order, if WhyNotOrder
  // has nothing against it.
  bool isOwn = own && own->targetIndex == index;
  std::string whyNoOrder = isOwn ? "" : wars.WhyNotOrder(index), orderWait = timeUntil(wars.NextOrder());
  // The tile still wears its look from the last call. Its icon is compared before it is set anew,
  // so the button rests when it turns into "Cancel" and not again at each second's update.
  auto& tile = *giveOrdersButton->Get<Tile>();
  // Whoever takes an order back gives none for a while: a second tap on "Order" isn't meant for that.
  if (isOwn && tile.icon != "close") giveOrdersButton->Rest(VeltrinButton::FIRST_LOOK);
  tile.fill = isOwn ? "cinnabar" : whyNoOrder.empty() ? "saffron" : "stone";
  tile.icon = isOwn ? "close" : "horn";
  // The countdown replaces the label when a recent order is the reason; other refusals keep the
  // usual label on a stone tile.
  tile.label = isOwn ? Words::Key("_CANCEL")
               : whyNoOrder == WarRefusals::ORDERED_LATELY && !orderWait.empty()
                   ? Words(orderWait)
                   : Words::Key("CAPTURE_POINT_INFO_GIVE_ORDERS");
}

void ClanWarsCapturePointWindows::OnClickCombatButton(Object& pressed) {
  // A stone button gets here too: the request goes to the manager, whichever look the button has.
  ClanWarsManager::Instance->StartClanWarMultiplayerMatch(*cachedCapturePoint, AwaitedAnswer::To(pressed));
}

void ClanWarsCapturePointWindows::OnClickGiveOrdersButton(Object& pressed) {
  ClanWarsManager& wars = *ClanWarsManager::Instance;
  int index = cachedCapturePoint->MyTeamOptions.combatIndex;
  // Looked up anew rather than read from the tile, whose look can be up to a second old.
  const ClanWarDetails::WarOrder* own = wars.GetUserGivenOrder();
  if (own && own->targetIndex == index) return wars.CancelOrder(AwaitedAnswer::To(pressed));
  wars.GiveOrder(index, AwaitedAnswer::To(pressed));
}

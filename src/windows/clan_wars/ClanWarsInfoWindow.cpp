/*
 * Shows the clan's present war and lets the player act on it, drawing everything from the state
 * that ClanWarsManager holds. Signals from the manager and from Clan lead to one full Refresh
 * while the window is open, and a one-second timer redraws the parts that depend on the clock.
 * What the main button offers and what a press on it does both come from DeedNow, so the two
 * follow one rule. The row of steps, the popup for a new war and the city's button are types of
 * their own that take their content from the same manager.
 */
#include "windows/clan_wars/ClanWarsInfoWindow.h"

#include "core/scenes/SceneSignals.h"
#include "core/sound/SoundManager.h"
#include "core/texts/VeltrinLocalization.h"
#include "data/player/Countdown.h"
#include "engine/base/figures.h"
#include "online/QevOnlineManager.h"
#include "rules/clans/Clan.h"
#include "rules/clans/ClanController.h"
#include "rules/league/MultiplayerManager.h"
#include "windows/clan_wars/ClanWarsMap.h"
#include "windows/clan_wars/ClanWarsPreviousInfoWindows.h"
#include "windows/clan_wars/ClanWarsRankingWindow.h"
#include "windows/clan_wars/ClanWarsScore.h"
#include "windows/clans/UIClan.h"
#include "windows/common/AwaitedAnswer.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/common/popups/WhyNot.h"
#include "windows/league/MultiplayerEventsWindow.h"

DESCRIBE(ClanWarsTutorialComponent) {
  type.Base<Component>();
  FIELDS(stateSearchButton, statePreviewButton, stateInWarButton, stateCalculateButton, stateEndButton, infoText);
}
DESCRIBE(ClanWarsInfoWindow) {
  type.Base<QevWindow>();
  FIELDS(tutorial, myFlag, enemyFlag, myName, myMembers, myStanding, enemyName, enemyMembers, enemyStanding,
         unknownText);
  FIELDS(enemyCard, unknownCard, middleTitle, middleValue, rewardsTitle, rewards, bronzeRewardText, silverRewardText,
         goldRewardText, viewLastWarInfoButton, viewOtherClanButton, mainButton, myLevel, enemyLevel, rankingButton);
}
DESCRIBE(ClanWarStartedPopup) {
  type.Base<QevWindow>();
  FIELDS(enemyFlag, body);
}
DESCRIBE(ClanWarsButton) {
  type.Base<Component>();
  FIELDS(timeLeft);
}

// ---- The steps

namespace {
// Indexed by the step from StepOf and by the position in the two button lists below, so all these
// orders must agree: InWar gives 2, which is the third text here and stateInWarButton.
constexpr const char* STEP_TEXTS[] = {"CLAN_WARS_SEARCH_TUTORIAL", "CLAN_WARS_TUTORIAL_PREVIEW",
                                      "CLAN_WARS_INWAR_TUTORIAL", "CLAN_WARS_TUTORIAL_CALCULATE_RESULT",
                                      "CLAN_WARS_TUTORIAL_RESULT"};

int StepOf(ClanWarState state) {
  switch (state) {
    case ClanWarState::InPreview:
      return 1;
    case ClanWarState::InWar:
      return 2;
    case ClanWarState::CalculateWarResults:
      return 3;
    case ClanWarState::Ended:
      return 4;
    // Searching and every other state not named above fall on the first step, so Select gets an
    // index that lies inside STEP_TEXTS.
    default:
      return 0;
  }
}
}  // namespace

void ClanWarsTutorialComponent::OnCreate() {
  // Each lambda copies the counter's value when it is made, so the buttons get 0 to 4 in list
  // order. A capture by reference would outlive this local variable.
  int step = 0;
  for (auto* button :
       {&stateSearchButton, &statePreviewButton, &stateInWarButton, &stateCalculateButton, &stateEndButton})
    (*button)->OnClickEvent.Add(this, [this, step = step++](Object&) { Select(step); });
}

void ClanWarsTutorialComponent::Initialize(ClanWarState state) { Select(StepOf(state)); }

void ClanWarsTutorialComponent::Select(int chosen) {
  // The comparison uses the count before it is raised: with 2 chosen, the third button becomes
  // Chosen and the other four go back to Row.
  int step = 0;
  for (auto* button :
       {&stateSearchButton, &statePreviewButton, &stateInWarButton, &stateCalculateButton, &stateEndButton})
    (*button)->Get<SurfaceButton>()->look = step++ == chosen ? SurfaceLook::Chosen : SurfaceLook::Row;
  infoText->text = Words::Key(STEP_TEXTS[chosen]);
}

// ---- The window

void ClanWarsInfoWindow::OnCreate() {
  QevWindow::OnCreate();
  mainButton->OnClickEvent.Add(this, &ClanWarsInfoWindow::OnMainButton);
  viewLastWarInfoButton->OnClickEvent.Add(this, [](Object&) { QevWindow::Of<ClanWarsPreviousInfoWindows>().Open(); });
  rankingButton->OnClickEvent.Add(this, [](Object&) { QevWindow::Of<ClanWarsRankingWindow>().Open(); });
  viewOtherClanButton->OnClickEvent.Add(this, [](Object& pressed) {
    // The enemy is looked up at the press, not when the button was shown, so without an enemy team
    // the press does nothing.
    if (auto* enemy = ClanWarsManager::Instance->EnemyTeam()) ClanWarsScore::OpenClanWindow(enemy->teamId, pressed);
  });
  // A closed window may skip these signals because Open runs a Refresh of its own.
  ClanWarsManager::OnRefresh.Add(this, [this] {
    if (IsOpened()) Refresh();
  });
  Clan::OnChanged.Add(this, [this] {
    if (IsOpened()) Refresh();
  });
  // This one isn't bound to the window being open. It also moves the mark to the new state's step
  // when the player had tapped another one to read it.
  ClanWarsManager::OnStateChange.Add(this, [this](ClanWarState, ClanWarState now) { tutorial->Initialize(now); });
}

void ClanWarsInfoWindow::Open() {
  if (!Clan::HasClan()) return;  // he may have left it since the button was shown
  QevWindow::Open();
  tutorial->Initialize(ClanWarsManager::Instance->GetState());
  Refresh();
  // Being offline only adds a message: the window stays open with what the manager already holds,
  // and the calls below are still made.
  if (!QevOnlineManager::IsOnline())  // what it shows may have changed
    ErrorMessageManager::Tell({"MP_BUTTON_CONNECTION_ERROR"});
  ClanWarsManager::Instance->GetClanWarsDetails();
  if (ClanController::Instance) ClanController::Instance->Refresh();  // others have joined, left and fought
  // Flags, names and rewards wait for a signal; only the countdowns, the score and the main button
  // are redrawn each second.
  Every(1, [this] {
    if (!IsOpened()) return;
    ShowMiddle();
    ShowDeed();  // the clan's rest may be over
  });
}

// In the city it leads to the Arena, where there is one.
void ClanWarsInfoWindow::Close(bool withAnimation) {
  bool wasSeen = IsSeen();
  QevWindow::Close(withAnimation);
  // The Arena follows only a window that was really seen, and not when all windows are being
  // closed, as GoToMap does on its way to the map. wasSeen is read before the base class closes
  // the window, because it asks how things stood until then.
  if (!wasSeen || IsClosingAll() || ClanWarsMap::Instance || !MultiplayerManager::HasArena()) return;
  if (auto& arena = Of<MultiplayerEventsWindow>(); !arena.IsOpened()) arena.Open();
}

bool ClanWarsInfoWindow::OpenAutomaticallyIfNeeded() {
  ClanWarsManager* wars = ClanWarsManager::Instance;
  // Leaving before TakeNoteOfWar keeps the war unannounced, so a later call can still show the
  // popup.
  if (!wars || !wars->HasNewWar() || !Clan::HasClan()) return false;  // whose war it is may be told a little later
  SoundManager::PlayUI("war-horn");
  wars->TakeNoteOfWar();
  Of<ClanWarStartedPopup>().Open(*wars->EnemyTeam());
  return true;
}

void ClanWarStartedPopup::Open(const ClanWarDetails::WarTeamData& enemy) {
  QevWindow::Open();
  enemyFlag->RefreshContent(enemy.bannerBase64);
  body->text = "A clan war has started against " + enemy.teamName + "!";
}

void ClanWarsInfoWindow::Refresh() {
  const ClanWarsManager& wars = *ClanWarsManager::Instance;
  const ClanInfoData* clan = Clan::Current();
  // The clan can vanish while the window is open: Clan::OnChanged then leads here, and the window
  // closes instead of drawing.
  if (!clan) return Close(true);
  myFlag->RefreshContent(clan->bannerBase64);
  UIClan::ShowLevel(*myLevel, clan->xp);
  myName->text = clan->teamName;
  myMembers->text = std::to_string(clan->memberCount);
  ShowEnemy(wars.EnemyTeam());
  ShowMiddle();
  ShowDeed();
  ClanWarState state = wars.GetState();
  // The time in which results are calculated counts as war here, so the rewards still read as won
  // so far and the way to the last war stays hidden.
  bool hasWar = wars.IsAtWar() || state == ClanWarState::CalculateWarResults;
  viewLastWarInfoButton->object->SetActive(!hasWar);
  viewLastWarInfoButton->SetInteractable(wars.HasPreviousClanWars());
  WhyNot::Say(*viewLastWarInfoButton, VeltrinLocalization::Get("CLAN_WARS_NONE_YET"));
  viewOtherClanButton->object->SetActive(state != ClanWarState::InPreview || !ClanWarsMap::Instance);
  rewards->SetActive(state != ClanWarState::InPreview);
  rewardsTitle->text = Words::Key(hasWar ? "CLAN_WARS_WON_SO_FAR" : "CLAN_WARS_UP_TO");
  // With 3 won of at most 10, a war shows "3/10"; without a war just "10" is shown, as what could
  // be won.
  for (auto& [text, type] : {std::pair{&bronzeRewardText, ResourceTypes::TOKEN_MULTIPLAYER_WOOD},
                             {&silverRewardText, ResourceTypes::TOKEN_MULTIPLAYER_SILVER},
                             {&goldRewardText, ResourceTypes::TOKEN_MULTIPLAYER_GOLD}})
    (*text)->text = (hasWar ? std::to_string(wars.GetWinningResources(type)) + "/" : "") +
                    std::to_string(wars.GetMaxWinningResources(type));
}

void ClanWarsInfoWindow::ShowEnemy(const ClanWarDetails::WarTeamData* enemy) {
  bool searches = ClanWarsManager::Instance->GetState() == ClanWarState::Searching;
  // The pointer serves as a yes or no, so exactly one of the two cards is shown. The lines after
  // the null check below may then rely on a team.
  enemyCard->SetActive(enemy);
  unknownCard->SetActive(!enemy);
  unknownText->text = Words::Key(searches ? "CLAN_WARS_SEARCHING" : "CLAN_WARS_WHO");
  if (!enemy) return;
  enemyFlag->RefreshContent(enemy->bannerBase64);
  UIClan::ShowLevel(*enemyLevel, enemy->xp);
  enemyName->text = enemy->teamName;
  enemyMembers->text = std::to_string(enemy->memberCount);
}

// The time until the next step, or the score.
void ClanWarsInfoWindow::ShowMiddle() {
  const ClanWarsManager& wars = *ClanWarsManager::Instance;
  float rests = float((wars.NextWar() - CurrentGame::ServerTime()).TotalSeconds());
  std::string hours = Hours(ClanWarsRemoteProperties::Get().clanWarDurationInHours);
  // Title and value get their defaults first, and the switch below overwrites them where a state
  // has more to tell. While searching, the number of arenas and the duration therefore stay, with
  // an empty value.
  middleTitle->text = Words::Key("CLAN_WARS_SIZE", {std::to_string(ClanWarPoint::All().size()), hours});
  middleValue->text = Words();
  bool isFighting = wars.GetState() == ClanWarState::InWar;
  rankingButton->object->SetActive(isFighting);
  // Both standings are refreshed in every state but are visible only during the fight.
  for (auto [standing, isMine] : {std::pair{&myStanding, true}, {&enemyStanding, false}}) {
    (*standing)->object->SetActive(isFighting);
    (*standing)->RefreshInfo(isMine);
  }
  switch (wars.GetState()) {
    case ClanWarState::InPreview:
      middleTitle->text = Words::Key("CLAN_WAR_TIME_START_TITLE");
      middleValue->text = CurrentGame::TimeLeft(wars.TimePreviewLeftInSeconds());
      break;
    case ClanWarState::InWar:
      middleTitle->text = Words::Key("CLAN_WARS_ENDS_IN", {CurrentGame::TimeLeft(wars.TimeLeftInSeconds())});
      middleValue->text = ScoreLine(wars.MyTeamScore, wars.EnemyTeamScore);
      break;
    case ClanWarState::CalculateWarResults:
      middleTitle->text = Words::Key("CLAN_WAR_CALCULATING_BODY");
      middleValue->text = ScoreLine(wars.MyTeamScore, wars.EnemyTeamScore);
      break;
    case ClanWarState::Searching:
      break;
    // In the remaining states the countdown to the next war replaces the defaults only while that
    // time lies ahead; at 0 seconds or less they stay.
    default:
      if (rests <= 0) break;
      middleTitle->text = Words::Key("CLAN_WARS_RESTS");
      middleValue->text = Countdown::Plain(wars.NextWar());
  }
}

namespace {
// The values index the rows of LOOKS in ShowDeed, so a new deed needs its row at the same place.
enum class WarDeed { Start, Cancel, Map, Back };

// Works from the present state alone, and OnMainButton asks again at the press. If the state has
// changed since the last redraw, the press follows the newer one. With the map loaded, the way to
// it becomes a mere closing of this window.
WarDeed DeedNow() {
  const ClanWarsManager& wars = *ClanWarsManager::Instance;
  if (wars.GetState() == ClanWarState::Searching) return WarDeed::Cancel;
  if (!wars.IsAtWar()) return WarDeed::Start;
  return ClanWarsMap::Instance ? WarDeed::Back : WarDeed::Map;
}
}  // namespace

void ClanWarsInfoWindow::ShowDeed() {
  static constexpr const char* LOOKS[][2] = {{"search", "CLAN_WARS_FIND"},
                                             {"close", "_CANCEL"},
                                             {"map", "CLAN_WARS_VIEW_WAR_MAP"},
                                             {"map", "CLAN_WARS_VIEW_WAR_MAP"}};
  WarDeed deed = DeedNow();
  const ClanWarsManager& wars = *ClanWarsManager::Instance;
  ClanWarState state = wars.GetState();
  bool waitsOnMap = state == ClanWarState::InPreview && ClanWarsMap::Instance;  // nothing leads on from there
  mainButton->object->SetActive(!waitsOnMap && state != ClanWarState::CalculateWarResults);
  // The clan's rest bars only a new search; a running search can be cancelled during it.
  bool rests = deed == WarDeed::Start && CurrentGame::ServerTime() < wars.NextWar();
  // In a war anyone may press, since the button only leads to the map or back to it. Outside one
  // it takes an officer, and for a start also the end of the rest.
  mainButton->SetInteractable(wars.IsAtWar() || (Clan::IsOfficer() && !rests));
  // An officer can be barred only by the rest, so that is the reason he is given; anyone else gets
  // the text about searching.
  WhyNot::Say(*mainButton,
              VeltrinLocalization::Get(Clan::IsOfficer() ? WarRefusals::RESTS : "CLAN_WARS_SEARCH_TUTORIAL"));
  Button& button = *mainButton->Get<Button>();
  // A tap on "Find an opponent" isn't meant for "Cancel", nor the other way round: a second one, or one that comes a
  // moment after another officer's.
  bool wasCancel = button.icon == LOOKS[int(WarDeed::Cancel)][0];
  // The icon left by the last redraw is the only memory of what was offered, so this must run
  // before the new icon is set. A change from "search" to "close" makes the button rest, one from
  // "search" to "map" doesn't.
  if (wasCancel != (deed == WarDeed::Cancel)) mainButton->Rest(VeltrinButton::FIRST_LOOK);
  button.icon = LOOKS[int(deed)][0];
  button.label = Words::Key(LOOKS[int(deed)][1]);
  button.fill = deed == WarDeed::Cancel ? "stone" : "saffron";
}

void ClanWarsInfoWindow::OnMainButton(Object& pressed) {
  ClanWarsManager& wars = *ClanWarsManager::Instance;
  switch (DeedNow()) {
    case WarDeed::Start:
      return wars.TryToStartClanWars(AwaitedAnswer::To(pressed));
    case WarDeed::Cancel:
      return wars.CancelClanWars(AwaitedAnswer::To(pressed));
    case WarDeed::Map:
      return GoToMap();
    case WarDeed::Back:
      return Close(true);
  }
}

void ClanWarsInfoWindow::GoToMap() {
  // Checked before anything closes, so that a player who is offline keeps his windows and sees why
  // nothing happens.
  if (!QevOnlineManager::IsOnline()) return ErrorMessageManager::Tell({"INTERNET_CONNECTION_ERROR"});
  QevWindow::CloseAll();
  SceneSignals::WantsClanWars.Raise();
}

void ClanWarsButton::OnCreate() {
  Get<VeltrinButton>()->OnClickEvent.Add(this, [](Object&) { ClanWarsInfoWindow::GoToMap(); });
  // These subscriptions can bring the button back after Refresh has switched off its own object.
  ClanWarsManager::OnRefresh.Add(this, &ClanWarsButton::Refresh);
  ClanWarsManager::OnStateChange.Add(this, [this](ClanWarState, ClanWarState) { Refresh(); });
  Refresh();
}

// Starts the countdown at each enabling, as Refresh switches the object off without a war and on
// again with one.
void ClanWarsButton::OnEnable() {
  Every(1, [this] { Refresh(); });
}

void ClanWarsButton::Refresh() {
  const ClanWarsManager* wars = ClanWarsManager::Instance;
  bool isAtWar = wars && wars->IsAtWar();
  object->SetActive(isAtWar);
  if (!isAtWar) return;
  // In the preview the time runs to the war's beginning, in any other state of a war to its end.
  bool isPreview = wars->GetState() == ClanWarState::InPreview;
  timeLeft->text = CurrentGame::TimeLeft(isPreview ? wars->TimePreviewLeftInSeconds() : wars->TimeLeftInSeconds());
}

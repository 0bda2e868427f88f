/*
 * Shows one event in detail through independent modules. The window hands the event to each module
 * that is meant for its type and hides the others; closing tells all of them. The defence and the
 * arena modules keep a clock that ticks every second, while the ranking module fills in its places
 * when the answers arrive. Opening from the stack goes through Open again, so the modules start
 * afresh.
 */
#include "windows/league/MultiplayerEventDetailWindow.h"

#include "core/scenes/ScenesInfo.h"
#include "core/texts/GladiatorName.h"
#include "data/player/Countdown.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserInfo.h"
#include "engine/base/figures.h"
#include "online/QevOnlineManager.h"
#include "rules/clans/Clan.h"
#include "rules/clans/server/ClanRequests.h"
#include "rules/league/Defence.h"
#include "rules/league/EventStanding.h"
#include "rules/league/LeagueEvent.h"
#include "windows/clans/UIClan.h"
#include "windows/common/popups/WhyNot.h"
#include "windows/common/tooltips/QevTooltipButton.h"
#include "windows/league/MultiplayerEventsWindow.h"
#include "windows/rivals/QevRankingWindow.h"

DESCRIBE(MultiplayerEventDetailWindowModuleBase) {
  type.Base<Component>();
  FIELDS(events);
}
DESCRIBE(MultiplayerEventDetailWindowDescriptionModule) {
  type.Base<MultiplayerEventDetailWindowModuleBase>();
  FIELDS(eventInformation);
}
DESCRIBE(MultiplayerEventDetailWindowFighterInfo) {
  type.Base<Component>();
  FIELDS(gladiator, fighterName, powerObject, powerTxt);
}
DESCRIBE(MultiplayerEventDetailWindowCurrentTeamModule) {
  type.Base<MultiplayerEventDetailWindowModuleBase>();
  FIELDS(fightersInfo, noDefence, totalPower, OutDatedInfo, rewardChangeTeam, changeTeam);
}
DESCRIBE(MultiplayerEventDetailWindowDivision) {
  type.Base<Component>();
  FIELDS(logo, fame);
}
DESCRIBE(MultiplayerEventDetailWindowDivisionsModule) {
  type.Base<MultiplayerEventDetailWindowModuleBase>();
  FIELDS(divisions);
}
DESCRIBE(MultiplayerEventDetailWindowEventFinalModule) {
  type.Base<MultiplayerEventDetailWindowModuleBase>();
  FIELDS(currentArenaTxt, currentArenaImg, currentSeasonTimer, timer);
}
DESCRIBE(MultiplayerEventDetailWindowRankingModule) {
  type.Base<MultiplayerEventDetailWindowModuleBase>();
  FIELDS(divisionLogo, clanLogo, emptyClanImage, position, clanPosition, ranking, clanRanking);
}
DESCRIBE(MultiplayerEventDetailWindow) { type.Base<QevWindow>(); }

void MultiplayerEventDetailWindowDescriptionModule::Initialize(MultiplayerEvent& event) {
  eventInformation->text = Words::Key(event.eventDescriptionKey);
}

// ---- The defence

void MultiplayerEventDetailWindowFighterInfo::Initialize(const std::shared_ptr<FighterData>& fighter) {
  // Set even for a free place, or the tooltip would go on telling of the fighter who stood there
  // before.
  gladiator->object->GetInChildren<TwoSkillTooltipButton>()->fighterData = fighter;
  fighterName->object->SetActive(bool(fighter));
  powerObject->SetActive(bool(fighter));
  if (!fighter) return gladiator->Toggle(false);
  gladiator->Initialize(fighter);
  fighterName->text = ReadableName(*fighter);
  powerTxt->text = Grouped(fighter->power);
}

void MultiplayerEventDetailWindowCurrentTeamModule::OnCreate() {
  changeTeam->OnClickEvent.Add(this, [this](Object&) {
    // The event is read at the click, so this one subscription serves whichever event the module
    // shows by then.
    if (event_) MultiplayerEventsWindow::ConfigureCombat(*event_);
  });
}

void MultiplayerEventDetailWindowCurrentTeamModule::Initialize(MultiplayerEvent& event) {
  event_ = event;
  const GameData& game = *CurrentGame::gameData;
  auto record = game.SearchMultiplayerEvent(event.GetName());
  // A player without a record is treated like one with an empty team.
  Defence::Team team = record ? Defence::Of(*record) : Defence::Team();
  // Summed before the resize below, which adds null fighters that this loop would dereference.
  int power = 0;
  for (auto& fighter : team) power += fighter->power;
  noDefence->object->SetActive(team.empty());
  totalPower->text = Grouped(power);
  rewardChangeTeam->text = Signed(Defence::rewardForTheFirstOne);
  changeTeam->Get<Button>()->label = Words::Key(team.empty() ? "LEAGUE_PLACE_DEFENCE" : "LEAGUE_CHANGE_DEFENCE");
  // If WHOLE were 3, a team of two would get one null entry, which Initialize of the slot draws as
  // a free place.
  team.resize(Defence::WHOLE);  // places that are free are seen
  fightersInfo.Show(team,
                    [](MultiplayerEventDetailWindowFighterInfo& slot, auto& fighter) { slot.Initialize(fighter); });
  ShowStanding();
  // The former clock is stopped before a new one starts, as Initialize runs again whenever the
  // window opens for an event.
  ticks_.Stop();
  ticks_ = Every(1, [this] { ShowStanding(); });
}

void MultiplayerEventDetailWindowCurrentTeamModule::ShowStanding() {
  EventStanding standing = event_ ? EventStanding::Of(*event_, CurrentGame::ServerTime()) : EventStanding();
  // Only an open event asks for a defence. An open event without one colours the button, shows the
  // reward and, if there is an old team, the note that it is out of date.
  bool outdated = standing.IsOpen() && !standing.isDefended;
  // Relies on Initialize having set noDefence before: with an empty team that text is shown
  // instead, and the two do not appear together.
  OutDatedInfo->SetActive(outdated && !noDefence->object->IsActiveSelf());
  rewardChangeTeam->object->SetActive(outdated);
  changeTeam->Get<Button>()->fill = outdated ? "saffron" : "teal";
  changeTeam->SetInteractable(standing.IsOpen());
  // A disabled button gets its reason from the event's own check, renewed with each tick.
  if (event_) WhyNot::Say(*changeTeam, Refusal{event_->CanBePlayed(CurrentGame::ServerTime())}.Text());
}

// ---- The league's ladder

void MultiplayerEventDetailWindowDivision::Initialize(int division, bool isOwn) {
  const LeagueEvent& league = LeagueEvent::Get();
  logo->Initialize(league, division);
  // The fame to reach a division is kept with the one below it: division 3 reads index 2. Division
  // 0 has none below, so its fame is written as 0.
  fame->text = division == 0 ? "0" : Grouped(league.GetDivisionInfoAtIndex(division - 1).fameToAscendDivision);
  if (auto* surface = Get<Surface>()) surface->look = isOwn ? SurfaceLook::Chosen : SurfaceLook::Well;
}

void MultiplayerEventDetailWindowDivisionsModule::Initialize(MultiplayerEvent&) {
  int own = CurrentGame::User()->GetDivision();
  // The row index is the division number, so 8 rows would show the divisions 0 to 7.
  divisions.Resize(LeagueEvent::Get().GetMaxDivisions(true));
  for (int i = 0; i < divisions.Count(); ++i) divisions[i].Initialize(i, i == own);
}

// ---- Where and how long

void MultiplayerEventDetailWindowEventFinalModule::Initialize(MultiplayerEvent& event) {
  const UserInfo& user = *CurrentGame::User();
  // There may be no season at the moment; the arena and the traps are then left out.
  const MultiplayerEvent::SeasonConfig* season = event.GetCurrentSeasonConfig(user, CurrentGame::ServerTime());
  const ScenesInfo::Scene* arena = season ? ScenesInfo::GetSceneInfo(season->levelName) : nullptr;
  currentArenaTxt->text = arena ? Words::Key(arena->nameKey) : Words();
  // The number of the trap preset follows the name of the arena: a name \"X\" with the preset
  // \"2\" reads \"X 2\".
  if (std::string traps = season && season->trapPreset ? season->trapPreset->trapPresetNumber : ""; !traps.empty())
    currentArenaTxt->text = Log::Fill("{0} {1}", {currentArenaTxt->text.Get(), traps});
  if (arena) currentArenaImg->icon = arena->sceneSprite;
  DateTime end = event.GetNextEndOfSeason();
  // A countdown makes sense only if another season can follow and its time is known.
  timer->SetActive(event.GetMaxSeasons(user) > 1 && end.IsSet());
  ticks_.Stop();
  // The end is captured when the clock starts. Once the event names a different one, the season
  // has changed, and Initialize reads the new arena and starts a clock with the new end; returning
  // at once keeps the old end off the screen.
  ticks_ = Every(1, [this, end, shown = Ref(event)] {
    if (shown && shown->GetNextEndOfSeason() != end) return Initialize(*shown);  // another arena's turn
    currentSeasonTimer->text = Countdown::Until(end);
  });
}

// ---- Places

void MultiplayerEventDetailWindowRankingModule::OnCreate() {
  ranking->OnClickEvent.Add(this, [](Object&) { QevWindow::Of<QevRankingWindow>().Open(); });
  clanRanking->OnClickEvent.Add(this, [](Object&) { MultiplayerEventsWindow::OpenClanRanking(); });
}

void MultiplayerEventDetailWindowRankingModule::Initialize(MultiplayerEvent&) {
  auto show = [](const Ref<Text>& place, int number) {
    // Numbers below 1 stand for an unknown place and show a dash.
    place->text = number > 0 ? Words::Key("LEAGUE_PLACE", {Grouped(number)}) : Words("-");
  };
  divisionLogo->Initialize(LeagueEvent::Get(), CurrentGame::User()->GetDivision());
  // Both places begin as dashes, so nothing from an earlier opening is seen until the answers
  // come, or if none does.
  show(position, 0);
  show(clanPosition, 0);
  // The answer counts from 0, so 0 is shown as place 1, and a -1 would become 0 and keep the dash.
  QevOnlineManager::Instance->GetPositionInLeaderBoard(
      {this, [this, show](int fromZero) { show(position, fromZero + 1); }});
  const ClanInfoData* clan = Clan::Current();
  clanLogo->object->SetActive(clan);
  emptyClanImage->object->SetActive(!clan);
  // Without a clan its place stays a dash, and the banner and the ranking are not asked for.
  if (!clan) return;
  UIClan::ShowBanner(*clanLogo, clan->bannerBase64, clan->xp);
  // The id is copied into the callback, so the answer does not depend on the clan pointer still
  // being valid. If the clan is not in the list, the dash stays.
  Clan::GetClanLeaderboard(false, {this, [this, show, id = clan->teamId](bool, const ClanRanking& known) {
                                     for (const ClanInfoData& other : known.clans)
                                       if (other.teamId == id) show(clanPosition, other.leaderboardRank + 1);
                                   }});
}

// ---- The window

// Clocks have stopped, and the player may have another place.
void MultiplayerEventDetailWindow::OpenFromStack() { event_ ? Open(*event_) : QevWindow::OpenFromStack(); }

void MultiplayerEventDetailWindow::Open(MultiplayerEvent& event) {
  // Kept for OpenFromStack, which opens the same event again.
  event_ = event;
  QevWindow::Open();
  Get<Panel>()->title = Words::Key(event.eventNameKey);
  const std::string& kind = event.GetType().name;
  // Modules hidden for an earlier event have to be among these, since this loop is what turns them
  // on again.
  for (auto* module : object->GetAllInChildren<MultiplayerEventDetailWindowModuleBase>(true)) {
    // A module without a list of types fits every event; otherwise the name of the event's type
    // must be in its list.
    bool isShown = module->events.empty() || std::count(module->events.begin(), module->events.end(), kind) > 0;
    module->object->SetActive(isShown);
    if (isShown) module->Initialize(event);
  }
}

void MultiplayerEventDetailWindow::Close(bool withAnimation) {
  QevWindow::Close(withAnimation);
  // Goes to the hidden modules as well, so it need not be remembered which ones were shown.
  for (auto* module : object->GetAllInChildren<MultiplayerEventDetailWindowModuleBase>(true)) module->Close();
}

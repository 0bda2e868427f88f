/*
 * Shows the clan war as one entry in the list of events. ShowStanding sets what depends on the
 * clan and on whether there is a war, then calls ShowTime for the clock and the scores. Neither
 * uses the standing it is given: the state comes from Clan and ClanWarsManager, whose refresh
 * event draws the entry again. The button leads to the war map during a war and otherwise to the
 * information about clan wars.
 */
#include "windows/league/MultiplayerEventClanWarInfo.h"

#include "data/player/CurrentGame.h"
#include "engine/base/figures.h"
#include "rules/clan_wars/ClanWarsManager.h"
#include "rules/clans/Clan.h"
#include "windows/clan_wars/ClanWarsInfoWindow.h"
#include "windows/common/popups/ErrorMessageManager.h"

DESCRIBE(MultiplayerEventClanWarInfo) {
  type.Base<MultiplayerEventInfo>();
  FIELDS(m_clanBanner, noBanner, clanName, levelLabel, timeToStartLabel, timeLeftLabel, myScore, enemyScore, myTeam,
         enemyTeam, m_hasClanGroup, m_noClanGroup, scores);
}

namespace {
void OpenWarInfo() {
  // Without a clan the window is not opened; the player is told why.
  if (Clan::HasClan()) return QevWindow::Of<ClanWarsInfoWindow>().Open();
  ErrorMessageManager::Tell({WarRefusals::NO_CLAN});
}
}  // namespace

void MultiplayerEventClanWarInfo::OnCreate() {
  infoButton->OnClickEvent.Add(this, [](Object&) { OpenWarInfo(); });
  ClanWarsManager::OnRefresh.Add(this, [this] {
    // A refresh may come while the entry is hidden or has no event yet; then there is nothing to
    // draw.
    if (IsActiveAndEnabled() && multiplayerEvent) ShowStanding({});
  });
}

void MultiplayerEventClanWarInfo::ShowStanding(const EventStanding&) {
  const ClanInfoData* clan = Clan::Current();
  m_hasClanGroup->SetActive(clan);
  m_noClanGroup->SetActive(!clan);
  noBanner->object->SetActive(!clan);
  clanName->text = clan ? Words(clan->teamName) : Words::Key("CLAN_WARS_WINDOW_TITLE");
  m_clanBanner->object->SetActive(clan);
  if (clan) m_clanBanner->RefreshContent(clan->bannerBase64);
  levelLabel->object->SetActive(clan);
  // Levels count from 0 inside and from 1 on screen, so level 0 reads as 1.
  levelLabel->text = Words::Key("LEVEL_SHORT", {std::to_string(Clan::GetLevel() + 1)});
  Foot().ShowOnly(Foot().claimButton);
  Foot().resultsButton->object->SetActive(false);  // of its fights the war's own map tells
  VeltrinButton& button = *Foot().claimButton;
  button.OnClickEvent.Add(this, [this](Object&) { GoToClanWarSceneButton_OnClickEvent(); });
  bool isAtWar = ClanWarsManager::Instance->IsAtWar();
  button.Get<Button>()->icon = isAtWar ? "map" : "dual-swords";
  button.Get<Button>()->label = Words::Key(isAtWar ? "CLAN_WARS_VIEW_WAR_MAP" : "CLAN_WARS_WINDOW_TITLE");
  ShowTime({});
}

void MultiplayerEventClanWarInfo::ShowTime(const EventStanding&) {
  const ClanWarsManager& wars = *ClanWarsManager::Instance;
  // A war alone is not enough: the player's team must be known too, as its name is read below.
  bool isAtWar = wars.IsAtWar() && wars.MyTeam(), isPreview = wars.GetState() == ClanWarState::InPreview;
  // Set before the return, so the scores of a war that is over do not stay visible.
  scores->SetActive(isAtWar);
  if (!isAtWar) return;
  // In the preview the clock runs towards the start of the war, afterwards towards its end.
  float seconds = isPreview ? wars.TimePreviewLeftInSeconds() : wars.TimeLeftInSeconds();
  timeToStartLabel->text = Words::Key(isPreview ? "CLAN_WAR_TIME_START_TITLE" : "CLAN_WAR_TIME_END_TITLE");
  timeLeftLabel->text = CurrentGame::TimeLeft(seconds);
  myTeam->text = wars.MyTeam()->teamName;
  enemyTeam->text = wars.EnemyTeam()->teamName;
  myScore->text = Grouped(wars.MyTeamScore);
  enemyScore->text = Grouped(wars.EnemyTeamScore);
}

void MultiplayerEventClanWarInfo::GoToClanWarSceneButton_OnClickEvent() {
  // Asked again at the click, because the war may have ended or the player left his clan since the
  // button was labelled.
  if (!Clan::HasClan() || !ClanWarsManager::Instance->IsAtWar()) return OpenWarInfo();
  ClanWarsInfoWindow::GoToMap();
}

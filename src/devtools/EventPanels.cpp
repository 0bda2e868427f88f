// The player's defences in the events against others, and the one trial that tests switch on.
#include "data/shop/UserCampaignsData.h"
#include "devtools/RecordForm.h"
#include "devtools/ThePlayer.h"
#include "engine/ui/words.h"
#include "flow/SceneOperations.h"
#include "rules/league/MultiplayerEventsController.h"
#include "rules/league/OnlineMatches.h"

namespace {
constexpr const char* TARGETING_CAMPAIGN_ID = "TARGETING_CAMPAIGN_ID";

std::string StateOf(const MultiplayerEventData* defence, const MultiplayerEvent& event) {
  if (!defence) return "NO MULTIPLAYER EVENT DATA CONFIGURED YET";
  if (defence->IsOutdated(event.GetCurrentSeasonConfigIndex(ThePlayer::User(), CurrentGame::ServerTime())))
    return "OUTDATED, PLACE FIGHTERS AGAIN";
  std::string state = defence->uploadedDate.Format("dd.MM.yyyy HH:mm");
  for (auto& placed : defence->fightersConfig)
    if (auto fighter = ThePlayer::Game().GetFighter(placed.fighterId)) state += ", " + fighter->name;
  return state;
}

void PlaceDefence(MultiplayerEvent& event) {
  auto match = OnlineMatches::GenerateMultiplayerEventConfigMatch(event, CurrentGame::ServerTime());
  if (!SceneOperations::GoToCombatScene(match)) throw Cheats::Fault{"another scene is on its way"};
}

PANEL("Defences") {
  std::vector<Panel::Row> rows;
  for (MultiplayerEvent* event : MultiplayerEventsController::Instance->GetAllLocalEvents()) {
    const auto* season = event->GetCurrentSeasonConfig(ThePlayer::User(), CurrentGame::ServerTime());
    if (!season || season->levelName.empty()) continue;  // nobody defends anything there
    auto defence = ThePlayer::Game().SearchMultiplayerEvent(event->GetName());
    Panel::Row row{Words::Key(event->eventNameKey).Get(),
                   [=] { return StateOf(defence.get(), *event); },
                   {{"Place", [event] { PlaceDefence(*event); }}}};
    if (defence) {
      row.buttons.push_back({"Outdate", [defence] { defence->ForceOutdate(); }});
      row.buttons.push_back({"Open", [defence] { Panel::Open(RecordForm::Page("Defence", Place::Of(defence))); }});
      row.buttons.push_back({"Delete", [defence] { ThePlayer::Game().DeleteMultiplayerEvent(defence->eventId); }});
    }
    rows.push_back(row);
  }
  return rows;
}

// The player takes part in the trial of orders in fights, or does so no more.
CHEAT("Targeting", "") {
  UserCampaignsData& campaigns = ThePlayer::Game().m_userCampaignsData;
  if (std::erase_if(campaigns.m_campaignsData, [](auto& held) { return held.m_campaignId == TARGETING_CAMPAIGN_ID; }))
    return;
  CampaignData* held = campaigns.HasCampaignData(CampaignTypes::Targeting);
  if (!held) held = &campaigns.m_campaignsData.emplace_back();
  held->m_campaignId = TARGETING_CAMPAIGN_ID;
  held->m_campaignType = CampaignTypes::Targeting;
  held->m_isPersistent = held->m_isActive = true;
  held->m_priority = std::numeric_limits<int>::max();
  held->m_lastRefreshDate = CurrentGame::ServerTime();
  held->SaveCampaignRaffleGroup(0, "", "Manual Activate Targeting", false);
  ThePlayer::Save();
}
}  // namespace

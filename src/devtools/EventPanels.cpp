// The player's defences in the events against others, and the one trial that tests switch on.
#include "data/shop/UserCampaignsData.h"
#include "devtools/RecordForm.h"
#include "devtools/ThePlayer.h"
#include "engine/ui/words.h"
#include "flow/SceneOperations.h"
#include "rules/league/MultiplayerEventsController.h"
#include "rules/league/OnlineMatches.h"

namespace {
// Who defends the player in one event.
struct MultiplayerEventDataDeveloperInfo {
  MultiplayerEvent* multiplayerEvent;

  // Looked up by the event's name at each call, so the texts follow a defence that is placed or
  // deleted while the panel is open. Null as long as there is none.
  std::shared_ptr<MultiplayerEventData> Data() const {
    return ThePlayer::Game().SearchMultiplayerEvent(multiplayerEvent->GetName());
  }
  std::string UploadId() const {
    auto data = Data();
    if (!data) return "NO MULTIPLAYER EVENT DATA CONFIGURED YET";
    DateTime now = CurrentGame::ServerTime();
    // A defence belongs to the season in which it was placed; the event's present season decides
    // whether it still holds.
    if (data->IsOutdated(multiplayerEvent->GetCurrentSeasonConfigIndex(ThePlayer::User(), now)))
      return "OUTDATED, PLACE FIGHTERS AGAIN";
    return data->uploadedDate.Format("yyyy-MM-dd HH:mm");
  }
  std::string FighterId(size_t place) const {
    auto data = Data();
    // Empty both without a defence and for a place beyond those filled; Initialize takes this as
    // the sign to make no row.
    if (!data || place >= data->fightersConfig.size()) return "";
    const std::string& id = data->fightersConfig[place].fighterId;
    auto fighter = ThePlayer::Game().GetFighter(id);
    // If the gladiator is no longer with the player, his bare id is still shown.
    return fighter ? fighter->name + "  " + id : id;
  }
  void CreateMultiplayerEventData() const {
    auto match = OnlineMatches::GenerateMultiplayerEventConfigMatch(*multiplayerEvent, CurrentGame::ServerTime());
    if (!SceneOperations::GoToCombatScene(match)) throw Cheats::Fault{"another scene is on its way"};
  }
  std::vector<Panel::Row> Initialize() const {
    // The buttons and texts outlive this call, so they hold a copy and not the struct itself.
    auto own = *this;
    std::vector<Panel::Row> rows{
        {.label = Words::Key(multiplayerEvent->eventNameKey).Get(),
         .value = [own] { return own.UploadId(); },
         .buttons = {{"Place", [own] { own.CreateMultiplayerEventData(); }, "createMultiplayerEventDataButton"}},
         .name = "uploadId"}};
    auto data = Data();
    // Without a defence only "Place" is offered, as the other buttons need a record to work on.
    if (!data) return rows;
    rows[0].buttons.push_back({"Outdate", [data] { data->ForceOutdate(); }, "outdateEventButton"});
    rows[0].buttons.push_back(
        {"Delete", [data] { ThePlayer::Game().DeleteMultiplayerEvent(data->eventId); }, "deleteDefensiveConfig"});
    rows[0].buttons.push_back({"Record", [data] { Panel::Open(RecordForm::Page("Defence", Place::Of(data))); }});
    size_t place = 0;
    for (const char* name : {"fighter1Id", "fighter2Id", "fighter3Id"}) {
      if (!FighterId(place).empty())
        rows.push_back(Panel::Shows(
            "Fighter " + std::to_string(place + 1), [=] { return own.FighterId(place); }, name));
      // Counts on even when a row was left out, so the number names the place: with the second one
      // empty, the rows are "Fighter 1" and "Fighter 3".
      ++place;
    }
    return rows;
  }
};

PANEL("Event defences") {
  std::vector<Panel::Row> rows;
  for (MultiplayerEvent* event : MultiplayerEventsController::Instance->GetAllLocalEvents()) {
    const auto* season = event->GetCurrentSeasonConfig(ThePlayer::User(), CurrentGame::ServerTime());
    if (!season || season->levelName.empty()) continue;  // nobody defends anything there
    for (Panel::Row& row : MultiplayerEventDataDeveloperInfo{event}.Initialize()) rows.push_back(std::move(row));
  }
  if (rows.empty()) rows.push_back({"No event asks for a defence"});
  return rows;
}

// The player takes part in the trial of orders in fights, or does so no more.
struct TargetingFeatureDevelopTool {
  static constexpr const char* TARGETING_CAMPAIGN_ID = "TARGETING_CAMPAIGN_ID";
  static constexpr const char* ENABLED_TARGETING = "Activate Targeting";
  static constexpr const char* DISABLED_TARGETING = "Deactivate Targeting";

  static auto& Campaigns() { return ThePlayer::Game().m_userCampaignsData; }
  // Goes by the id alone, so another campaign of the targeting kind does not count as switched on.
  static bool IsActivated() {
    auto& all = Campaigns().m_campaignsData;
    return std::any_of(all.begin(), all.end(), [](auto& held) { return held.m_campaignId == TARGETING_CAMPAIGN_ID; });
  }
  static void DeleteCampaign() {
    std::erase_if(Campaigns().m_campaignsData, [](auto& held) { return held.m_campaignId == TARGETING_CAMPAIGN_ID; });
  }
  // In the place of another campaign of that kind, if he is in one.
  static void CreateCampaign() {
    // An existing campaign of this kind is overwritten, which keeps the player from having two.
    // DeleteCampaign later removes it and does not bring the earlier one back.
    CampaignData* held = Campaigns().HasCampaignData(CampaignTypes::Targeting);
    if (!held) {
      held = &Campaigns().m_campaignsData.emplace_back();
      ThePlayer::Save();
    }
    held->m_campaignId = TARGETING_CAMPAIGN_ID;
    held->m_campaignType = CampaignTypes::Targeting;
    held->m_isPersistent = held->m_isActive = true;
    // The highest value there is, so no other campaign can have a greater one.
    held->m_priority = std::numeric_limits<int>::max();
    held->m_lastRefreshDate = CurrentGame::ServerTime();
    held->SaveCampaignRaffleGroup(0, "", "Manual Activate Targeting", false);
  }
  // Decides by the present state, so the button and the command both switch back and forth.
  static void OnButtonClick() { IsActivated() ? DeleteCampaign() : CreateCampaign(); }
  static std::vector<Panel::Row> Initialize() {
    bool isOn = IsActivated();
    // The caption names what a press will do and not how things stand: a red "Deactivate
    // Targeting" means that it is on.
    return {{"Orders in fights",
             {},
             {{.label = isOn ? DISABLED_TARGETING : ENABLED_TARGETING,
               .press = OnButtonClick,
               .fill = isOn ? "red" : "green"}}}};
  }
};
const Panel::Entry targeting{"Targeting", TargetingFeatureDevelopTool::Initialize};
CHEAT("Targeting", "") { TargetingFeatureDevelopTool::OnButtonClick(); }
}  // namespace

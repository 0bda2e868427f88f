/*
 * Holds the server's list of campaigns and shows a row for each, with buttons to start, stop, edit
 * and delete. Load asks for the list first, then for live events and offers, and hands the scene
 * over once both answers are in. Changes go through campaigns_->Put as functions that find their
 * campaign by id in the list they are given, so they don't depend on the rows that were on screen.
 * RaiseVersions, handed over on construction, compares the new list with the former one and counts
 * the versions up.
 */
#include "devtools/staff/CampaignsManagementScene.h"

#include "data/player/CurrentGame.h"
#include "devtools/staff/CampaignsManagementEditCampaign.h"
#include "rules/events/LiveEventContentDownloader.h"
#include "rules/shop/CampaignsManager.h"

namespace {
std::string Coloured(const char* colour, const std::string& text) {
  return "<color=" + std::string(colour) + ">" + text + "</color>";
}

// The first match wins: a forced deletion outranks the dates, and a campaign that is over is teal
// before it is asked whether it is active. Saffron is left for those that are neither.
const char* ColourOf(const Campaign& campaign) {
  DateTime now = CurrentGame::ServerTime();
  if (campaign.m_forceDeleteUserCampaignLocalData) return "red";
  return campaign.ItWasActive(now) ? "teal" : campaign.IsActive(now) ? "green" : "saffron";
}

std::string State(const Campaign& campaign) {
  DateTime now = CurrentGame::ServerTime(), start, end;
  // A weekly range that begins later than now doesn't count yet, so the word "weekly" stays muted
  // until its start.
  bool isWeek = campaign.GetWeeklyStartAndEndDate(now, start, end) && start <= now;
  return EnumName(campaign.m_type) + " " + std::to_string(campaign.m_priority) +
         (campaign.m_weeklyCampaign ? Coloured(isWeek ? "gain" : "muted", "  weekly") : "") + "  " +
         (campaign.m_isRunning ? Coloured("gain", "RUNNING") : Coloured("loss", "PAUSED")) + "\n" +
         campaign.m_startDate + " - " + campaign.m_endDate;
}

// A campaign with another content is drawn anew by its players, which its version tells them. Starting and stopping
// changes nothing for who has drawn.
void RaiseVersions(CampaignCollection& now, const CampaignCollection& before) {
  for (Campaign& campaign : now.m_campaigns) {
    auto old = std::ranges::find(before.m_campaigns, campaign.m_id, &Campaign::m_id);
    // A new campaign is compared with an empty one, so whatever it has filled in raises its
    // version too.
    Campaign started = old == before.m_campaigns.end() ? Campaign() : *old;
    // Evens out the running state before the comparison: a changed name takes version 4 to 5,
    // while Stop alone leaves it at 4.
    started.m_isRunning = campaign.m_isRunning;
    if (!SameFields(started, campaign)) ++campaign.m_version;
  }
  // The list's own version rises each time, even if no campaign's did.
  now.m_version = before.m_version + 1;
}
}  // namespace

CampaignsManagementScene::CampaignsManagementScene()
    : campaigns_(std::make_shared<Campaigns>("Campaigns", CampaignsManager::KEY, RaiseVersions)) {}

void CampaignsManagementScene::Load(std::function<void(std::shared_ptr<CampaignsManagementScene>)> then) {
  auto scene = std::make_shared<CampaignsManagementScene>();
  scene->campaigns_->Load([scene, then] {
    constexpr const char* EVENTS = LiveEventContentDownloader::LIVE_EVENT_COLLECTION_NAME;
    constexpr const char* OFFERS = GameOfferContent::COLLECTION_NAME;
    StaffDesk::Get().Ask(GetTitleData{{EVENTS, OFFERS}}, [scene, then](const GetTitleData::Answer& answer) {
      // A key that the answer lacks leaves its list empty, and loading goes on.
      if (answer.data.contains(EVENTS)) FromJson(answer.data.at(EVENTS), scene->liveEvents_);
      if (answer.data.contains(OFFERS)) FromJson(answer.data.at(OFFERS), scene->offers_);
      then(scene);
    });
  });
}

void CampaignsManagementScene::CreateCampaignInServer(const Campaign& campaign) {
  // An id that is already in the list is left alone, so sending the same new campaign twice
  // doesn't double it.
  campaigns_->Put([campaign](CampaignCollection& all) {
    if (std::ranges::find(all.m_campaigns, campaign.m_id, &Campaign::m_id) == all.m_campaigns.end())
      all.m_campaigns.push_back(campaign);
  });
}

void CampaignsManagementScene::Change(const std::string& id, std::function<void(Campaign&)> change) {
  campaigns_->Put([=](CampaignCollection& all) {
    auto campaign = std::ranges::find(all.m_campaigns, id, &Campaign::m_id);
    if (campaign == all.m_campaigns.end()) throw Cheats::Fault{"the campaign is gone"};
    change(*campaign);
  });
}

void CampaignsManagementScene::UpdateCampaignInServer(const Campaign& edited) {
  Change(edited.m_id, [edited](Campaign& campaign) {
    Campaign next = edited;
    // Version and running state come from the list's entry, so an edit neither sets the version
    // back nor restarts a campaign that was stopped meanwhile.
    next.m_version = campaign.m_version;
    next.m_isRunning = campaign.m_isRunning;
    // Another version alone is no conflict. If the edit began at version 3 and the entry is now at
    // 4, it is refused only if the contents differ; if they are already the same, it passes.
    if (campaign.m_version != edited.m_version && !SameFields(next, campaign))
      throw Cheats::Fault{"somebody else has changed it meanwhile: edit it again"};
    campaign = next;
  });
}

void CampaignsManagementScene::DeleteCampaignInServer(const Campaign& campaign) {
  Panel::Confirm(
      "Are you sure you want to delete this campaign? Users will stop seeing it's content if the campaign isn't "
      "persistent,",
      [scene = shared_from_this(), id = campaign.m_id] {
        scene->campaigns_->Put([id](CampaignCollection& all) {
          // If the campaign is already gone this removes nothing and raises no fault, unlike
          // Change.
          std::erase_if(all.m_campaigns, [&](const Campaign& c) { return c.m_id == id; });
        });
      });
}

// Who keeps what he has drawn has to be told to forget it.
void CampaignsManagementScene::ForceDeleteCampaignDataForPersistentCampaigns(const Campaign& campaign) {
  auto marks = [scene = shared_from_this(), id = campaign.m_id](bool is) {
    scene->Change(id, [is](Campaign& c) { c.m_forceDeleteUserCampaignLocalData = is; });
  };
  // Taking the mark back needs no question; only setting it does.
  if (campaign.m_forceDeleteUserCampaignLocalData) return marks(false);
  Panel::Confirm("All users which receive this campaign will remove the local data of the campaign.",
                 [marks] { marks(true); });
}

Panel::Row CampaignsManagementScene::SetupRow(const Campaign& campaign) {
  auto scene = shared_from_this();
  auto runs = [=, id = campaign.m_id](bool is) {
    return [=] { scene->Change(id, [is](Campaign& c) { c.m_isRunning = is; }); };
  };
  Panel::Row row{campaign.m_descriptiveName, [state = State(campaign)] { return state; }};
  row.mark = ColourOf(campaign);
  // The handlers that capture by value copy the campaign, although it comes as a reference, so
  // they stay usable when the list is replaced. Edit therefore opens it as it was when the row was
  // made.
  row.buttons = {campaign.m_isRunning ? Panel::Button{"Stop", runs(false), "m_stopButton"}
                                      : Panel::Button{"Start", runs(true), "m_startButton"},
                 {"Edit", [=] { CampaignsManagementEditCampaign::Open(scene, campaign, false); }, "m_editButton"}};
  bool isForced = campaign.m_forceDeleteUserCampaignLocalData;
  // A persistent campaign gets no plain Delete, only the switch for the mark.
  if (campaign.m_isPersistent)
    row.buttons.push_back({.label = isForced ? "Keep" : "Force delete",
                           .press = [=] { scene->ForceDeleteCampaignDataForPersistentCampaigns(campaign); },
                           .name = "m_forceDeleteButton",
                           .fill = isForced ? "stone" : "red"});
  else
    row.buttons.push_back({"Delete", [=] { scene->DeleteCampaignInServer(campaign); }, "m_deleteButton"});
  return row;
}

std::vector<Panel::Row> CampaignsManagementScene::Rows() {
  std::vector<const Campaign*> sorted;
  for (const Campaign& campaign : All()) sorted.push_back(&campaign);
  std::ranges::stable_sort(sorted, {}, [](const Campaign* c) {
    // False sorts before true, so campaigns marked for forced deletion come last. The minus signs
    // put the latest start first and, for equal starts, the highest priority first.
    return std::tuple(c->m_forceDeleteUserCampaignLocalData, -c->GetStartDateTimeUtc().ticks, -c->m_priority);
  });
  auto scene = shared_from_this();
  auto adds = [scene] {
    Campaign made = Campaign::Make(CurrentGame::ServerTime());
    // With both hours filled in, switching the new campaign to weekly raises no error about a
    // missing hour.
    made.m_weekStartHour = made.m_weekEndHour = "08:00";
    CampaignsManagementEditCampaign::Open(scene, made, true);
  };
  std::vector<Panel::Row> rows{{"",
                                {},
                                {{"New campaign", adds, "m_createCampaignButton"},
                                 {"Refresh", [scene] { scene->campaigns_->Load([] {}); }, "RefreshWithServerData"}}}};
  for (const Campaign* campaign : sorted) rows.push_back(SetupRow(*campaign));
  return rows;
}

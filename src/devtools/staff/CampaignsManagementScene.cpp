#include "devtools/staff/CampaignsManagementScene.h"

#include <set>

#include "data/player/CurrentGame.h"
#include "devtools/staff/CampaignContentWindow.h"
#include "devtools/staff/CampaignsManagementEditCampaign.h"
#include "rules/events/LiveEventContentDownloader.h"
#include "rules/shop/CampaignsManager.h"

namespace {
std::string Coloured(const char* colour, const std::string& text) {
  return "<color=" + std::string(colour) + ">" + text + "</color>";
}

// Of a weekly one: whether its days are on.
std::string Period(const Campaign& campaign) {
  DateTime now = CurrentGame::ServerTime(), start, end;
  if (campaign.m_forceDeleteUserCampaignLocalData) return Coloured("loss", "forgotten");
  if (campaign.ItWasActive(now)) return "over";
  if (!campaign.IsActive(now)) return "to come";
  if (!campaign.GetWeeklyStartAndEndDate(now, start, end)) return Coloured("gain", "now");
  return start <= now ? Coloured("gain", "this week") : "weekly, from " + start.ToLocal().Format("dd.MM. HH:mm");
}

std::string State(const Campaign& campaign) {
  return EnumName(campaign.m_type) + " " + std::to_string(campaign.m_priority) + "  " +
         campaign.GetStartDateTimeUtc().Format("dd.MM.yy") + " - " + campaign.GetEndDateTimeUtc().Format("dd.MM.yy") +
         "  " + Period(campaign) + "  " +
         (campaign.m_isRunning ? Coloured("gain", "RUNNING") : Coloured("loss", "PAUSED"));
}
}  // namespace

CampaignsManagementScene::CampaignsManagementScene()
    : campaigns_(std::make_shared<Campaigns>(
          "Campaigns", CampaignsManager::KEY,
          [this](CampaignCollection& now, const CampaignCollection& before) { Check(now, before); })) {}

void CampaignsManagementScene::Load(std::function<void(std::shared_ptr<CampaignsManagementScene>)> then) {
  auto scene = std::make_shared<CampaignsManagementScene>();
  scene->campaigns_->Load([scene, then] {
    constexpr const char* EVENTS = LiveEventContentDownloader::LIVE_EVENT_COLLECTION_NAME;
    constexpr const char* OFFERS = GameOfferContent::COLLECTION_NAME;
    StaffDesk::Get().Ask(GetTitleData{{EVENTS, OFFERS}}, [scene, then](const GetTitleData::Answer& answer) {
      std::vector<SerializableLiveEvent> events;
      if (answer.data.contains(EVENTS)) FromJson(answer.data.at(EVENTS), events);
      if (answer.data.contains(OFFERS)) FromJson(answer.data.at(OFFERS), scene->offers_);
      for (const SerializableLiveEvent& event : events) scene->liveEvents_.push_back(event.id);
      then(scene);
    });
  });
}

Campaign* CampaignsManagementScene::Find(const std::string& id) const {
  for (Campaign& campaign : campaigns_->now->m_campaigns)
    if (campaign.m_id == id) return &campaign;
  return nullptr;
}

Campaign& CampaignsManagementScene::CreateCampaign(CampaignTypes type, const std::string& name) {
  Campaign made = Campaign::Make(CurrentGame::ServerTime());
  made.m_type = type;
  made.m_descriptiveName = name;
  made.m_weekStartHour = made.m_weekEndHour = "08:00";
  return campaigns_->now->m_campaigns.emplace_back(std::move(made));
}

// A campaign with another content is drawn anew by its players, which its version tells them. Starting and stopping
// changes nothing for who has drawn.
void CampaignsManagementScene::Check(CampaignCollection& now, const CampaignCollection& before) const {
  std::set<std::string> ids;
  for (Campaign& campaign : now.m_campaigns) {
    if (campaign.m_id.empty() || !ids.insert(campaign.m_id).second)
      throw Cheats::Fault{"every campaign needs an id of its own"};
    auto old = std::find_if(before.m_campaigns.begin(), before.m_campaigns.end(),
                            [&](const Campaign& c) { return c.m_id == campaign.m_id; });
    if (old != before.m_campaigns.end()) {
      Campaign started = *old;
      started.m_isRunning = campaign.m_isRunning;
      if (SameFields(started, campaign)) continue;
    }
    if (auto errors = CampaignsManagementEditCampaign::CheckErrors(*this, campaign); !errors.empty())
      throw Cheats::Fault{(campaign.m_descriptiveName.empty() ? "the new one" : campaign.m_descriptiveName) + ": " +
                          errors[0]};
    for (CampaignGroup& group : campaign.m_groups) group.m_contentIsValid = true;
    campaign.m_version = (old == before.m_campaigns.end() ? campaign.m_version : old->m_version) + 1;
  }
  now.m_version = before.m_version + 1;
}

Panel::Row CampaignsManagementScene::SetupRow(const Campaign& campaign) {
  auto scene = shared_from_this();
  std::string id = campaign.m_id;
  auto runs = [=](bool is) {
    return [=] {
      if (Campaign* found = scene->Find(id)) found->m_isRunning = is;
    };
  };
  Panel::Row row{campaign.m_descriptiveName, [state = State(campaign)] { return state; }};
  row.buttons = {campaign.m_isRunning ? Panel::Button{"Stop", runs(false), "m_stopButton"}
                                      : Panel::Button{"Start", runs(true), "m_startButton"},
                 {"Edit", [=] { CampaignsManagementEditCampaign::Open(scene, id); }, "m_editButton"}};
  if (campaign.m_isPersistent)
    row.buttons.push_back({campaign.m_forceDeleteUserCampaignLocalData ? "Keep" : "Force delete",
                           [=] { scene->ForceDeleteCampaignDataForPersistentCampaigns(id); }, "m_forceDeleteButton"});
  else
    row.buttons.push_back({"Delete", [=] { scene->DeleteCampaign(id); }, "m_deleteButton"});
  return row;
}

void CampaignsManagementScene::DeleteCampaign(const std::string& id) {
  if (const Campaign* campaign = Find(id); campaign && campaign->m_isPersistent)
    throw Cheats::Fault{"You can't delete persistent campaigns."};
  Panel::Confirm(
      "Are you sure you want to delete this campaign? Users will stop seeing it's content if the campaign isn't "
      "persistent,",
      [scene = shared_from_this(), id] {
        std::erase_if(scene->campaigns_->now->m_campaigns, [&](const Campaign& c) { return c.m_id == id; });
      });
}

// Who keeps what he has drawn has to be told to forget it.
void CampaignsManagementScene::ForceDeleteCampaignDataForPersistentCampaigns(const std::string& id) {
  auto marks = [scene = shared_from_this(), id](bool is) {
    if (Campaign* campaign = scene->Find(id)) campaign->m_forceDeleteUserCampaignLocalData = is;
  };
  if (const Campaign* campaign = Find(id); campaign && campaign->m_forceDeleteUserCampaignLocalData)
    return marks(false);
  Panel::Confirm("All users which receive this campaign will remove the local data of the campaign.",
                 [marks] { marks(true); });
}

std::vector<Panel::Row> CampaignsManagementScene::Rows() {
  std::vector<const Campaign*> sorted;
  for (const Campaign& campaign : All()) sorted.push_back(&campaign);
  auto key = [](const Campaign* c) {
    return std::tuple(c->m_forceDeleteUserCampaignLocalData, -c->GetStartDateTimeUtc().ticks, -c->m_priority);
  };
  std::stable_sort(sorted.begin(), sorted.end(), [&](auto* a, auto* b) { return key(a) < key(b); });
  std::vector<Panel::Row> rows{SendRow()};
  auto scene = shared_from_this();
  auto adds = [scene] {
    CampaignsManagementEditCampaign::Open(scene, scene->CreateCampaign(CampaignTypes::None, "").m_id);
  };
  rows.push_back({"", {}, {{"New campaign", adds, "m_createCampaignButton"}}});
  for (const Campaign* campaign : sorted) rows.push_back(SetupRow(*campaign));
  return rows;
}

#pragma once
#include "data/shop/Campaign.h"
#include "data/shop/UserCampaignsData.h"
#include "engine/files/json.h"
#include "engine/world/component.h"
#include "services/Reply.h"

// What the server has running for its players: offers, live events, and features that only some of them have. Each
// player draws one group of a campaign and keeps it; what he has is in the saved game, so that it holds without a
// connection too.
class CampaignsManager : public Component {
 public:
  enum class RunningMode { None, EditMode, UserMode };
  static constexpr const char* KEY = "Campaigns";  // of the collection on the server
  static inline Ref<CampaignsManager> Instance;
  DESCRIBED_CLASS(CampaignsManager)

  std::optional<UserSegmentationData> m_userSegmentationData;
  bool IsInitialized = false;
  bool IsRequesting = false;
  std::optional<CampaignCollection> Collection;  // none before the first that came

  // The player's part in them is in his game's m_userCampaignsData.
  void InitializedAndRequestCampaigns(const UserSegmentationData& user, RunningMode mode);
  void RequestCampaigns(RunningMode mode);
  // The player has it, and not in the group for which nothing changes.
  static bool IsAbFeatureActive(CampaignTypes type);
  const Campaign* GetServerCampaign(const std::string& id) const;
  // The calendar: what this player has of that type at another time, and when that may change next.
  const Campaign* FindAt(CampaignTypes type, DateTime when) const;
  bool Rests(CampaignTypes type) const;  // the player's weekly one, until its next window
  DateTime GetNextTurn(CampaignTypes type, DateTime after) const;
  // The content that the player drew of that type, and his record of it.
  template <class Content>
  bool GetActiveCampaignContentFromType(CampaignTypes type, Content& content, CampaignData*& data) const {
    const std::string* json = GetContent(type, data);
    return json && FromJson(*json, content) && data->m_isActive;
  }

 protected:
  void OnCreate() override;
  void OnDestroy() override;

 private:
  void SegmentPlayer();
  std::map<CampaignTypes, const Campaign*> Choose(DateTime when, bool evenResting = false) const;
  const std::string* GetContent(CampaignTypes type, CampaignData*& data) const;
  static UserCampaignsData* User();
  static void PlugIn();
  RunningMode mode_ = RunningMode::None;
};

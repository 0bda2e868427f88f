#pragma once
#include "engine/files/assets.h"
#include "engine/files/json.h"
#include "rules/events/LiveEventContentDownloader.h"
#include "rules/shop/ShopOffersManager.h"

// What campaigns hold again and again, "CampaignContents/". The server where things are tried out has the same as the
// players', unless a file says otherwise.
template <class T>
class CampaignContentSO : public DataAsset {
 public:
  using Content = T;
  std::string m_contentDescription;  // what the group is called, too
  T m_previewContent, m_liveContent;

 protected:
  void OnLoaded() override {
    if (ToJson(m_previewContent) == ToJson(T())) m_previewContent = m_liveContent;
  }
};

class CampaignContentOfferSO : public CampaignContentSO<std::vector<ShopOfferRule>> {
 public:
  static constexpr const char* FOLDER = "CampaignContents/Offers";
  DESCRIBED_CLASS(CampaignContentOfferSO)
};

class CampaignContentLiveEventSO : public CampaignContentSO<CampaignContentLiveEvent> {
 public:
  static constexpr const char* FOLDER = "CampaignContents/LiveEvents";
  DESCRIBED_CLASS(CampaignContentLiveEventSO)
};

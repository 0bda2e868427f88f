/*
 * Names the fields by which both kinds of campaign preset are described and loaded.
 */
#include "devtools/staff/CampaignContentSO.h"

DESCRIBE(CampaignContentOfferSO) {
  type.Base<DataAsset>();
  FIELDS(m_contentDescription, m_previewContent, m_liveContent);
}
DESCRIBE(CampaignContentLiveEventSO) {
  type.Base<DataAsset>();
  FIELDS(m_contentDescription, m_previewContent, m_liveContent);
}

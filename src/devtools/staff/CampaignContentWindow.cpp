/*
 * Edits what one campaign group holds, as a record on a panel, and puts it back into the group as
 * JSON. Open picks the record by the campaign's type and hands its rows to OpenContent, which
 * reads the group's text into a shared copy. Fields, presets and the JSON row work on that copy;
 * Validate runs FindFault on it, and OK then writes the validated text to the group. FindFault
 * compares with the offers and live events that the scene holds at that moment.
 */
#include "devtools/staff/CampaignContentWindow.h"

#include "data/player/CurrentGame.h"
#include "devtools/staff/CampaignContentSO.h"
#include "devtools/staff/OfferContentWindow.h"
#include "rules/events/LiveEventContentDownloader.h"

// Gives the first fault it comes to, so mending one may bring up the next. A default group passes
// whatever it holds, and so does a campaign that is neither for offers nor for a live event.
std::string CampaignContentWindow::FindFault(const CampaignsManagementScene& scene, const Campaign& campaign,
                                             const CampaignGroup& group) {
  std::string fault;
  if (group.m_isDefaultGroup) return "";
  bool holdsSomething = campaign.m_type == CampaignTypes::Offer || campaign.m_type == CampaignTypes::LiveEvent;
  if (holdsSomething && group.m_contentJson.empty()) return "it has no content yet";
  if (campaign.m_type == CampaignTypes::Offer) {
    std::vector<ShopOfferRule> offers;
    if (!FromJson(group.m_contentJson, offers, &fault)) return fault;
    // An empty list "[]" can be read without a fault, so it needs a check of its own.
    if (offers.empty()) return "it has no offer";
    auto faults = OfferContentWindow::FindFaults(offers, scene.Offers());
    return faults.empty() ? "" : faults[0];
  }
  if (campaign.m_type != CampaignTypes::LiveEvent) return "";
  CampaignContentLiveEvent content;
  if (!FromJson(group.m_contentJson, content, &fault)) return fault;
  const auto& events = scene.LiveEvents();
  bool isKnown = std::ranges::find(events, content.m_liveEventId, &SerializableLiveEvent::id) != events.end();
  return isKnown ? "" : "there is no live event \"" + content.m_liveEventId + "\"";
}

namespace {
// One group's content while it is edited: a copy, which the group takes once it has been found valid as it stands.
struct EditedGroup {
  std::shared_ptr<CampaignsManagementScene> scene;
  std::shared_ptr<Campaign> campaign;
  size_t index;

  // Looks the group up by its index each time, because a kept reference would dangle once groups
  // are added or removed while the window is open.
  CampaignGroup& Get() const {
    if (index >= campaign->m_groups.size()) throw Cheats::Fault{"the group is gone"};
    return campaign->m_groups[index];
  }
  void Validate(const std::string& json) const {
    // The text is tried on a copy, so a fault leaves the group as it was.
    CampaignGroup checked = Get();
    checked.m_contentJson = json;
    if (std::string fault = CampaignContentWindow::FindFault(*scene, *campaign, checked); !fault.empty())
      throw Cheats::Fault{"Error validating campaign content " + fault};
  }
};

// What can't be read is not opened, so that nobody writes over it unseen.
template <class Content>
void OpenContent(const std::string& title, const EditedGroup& group,
                 std::function<std::vector<Panel::Row>(std::shared_ptr<Content>)> rows) {
  auto content = std::make_shared<Content>();
  std::string fault;
  const std::string& kept = group.Get().m_contentJson;
  if (!kept.empty() && !FromJson(kept, *content, &fault)) throw Cheats::Fault{"it can't be read: " + fault};
  auto valid = std::make_shared<std::string>();  // as it stood when it was found so
  auto validate = [=] {
    // Kept only once Validate has returned: on a fault it throws, and the text that was valid
    // before stays.
    std::string written = ToJson(*content);
    group.Validate(written);
    *valid = written;
  };
  auto ok = [=] {
    // Compared again here, as the content may have changed since the button was drawn.
    if (ToJson(*content) != *valid) throw Cheats::Fault{"it has been changed: validate it again"};
    group.Get().m_contentJson = *valid;
    Panel::Back();
  };
  Panel::Open({title, [=] {
                 // Validity is a comparison of texts, not a flag: change 24 hours to 48 and the
                 // button turns to Validate, change them back and OK returns.
                 bool isValid = ToJson(*content) == *valid;
                 Panel::Row state{isValid ? "Valid" : "Not validated yet"};
                 state.buttons = {isValid ? Panel::Button{"OK", ok, "m_okButton"}
                                          : Panel::Button{"Validate", validate, "m_validateButton"}};
                 std::vector<Panel::Row> all{state};
                 for (Panel::Row& row : rows(content)) all.push_back(std::move(row));
                 all.push_back(RecordForm::JsonRow(Place::Of(content)));
                 return all;
               }});
}

// Puts one of them in the content's place.
template <class Preset>
Panel::Row PresetRow(std::shared_ptr<typename Preset::Content> content, std::function<void(const Preset&)> taken) {
  auto choose = [=] {
    std::vector<Panel::Row> rows;
    for (const Preset* preset : Assets::LoadAll<Preset>(Preset::FOLDER))
      rows.push_back({preset->name,
                      [preset] { return preset->m_contentDescription; },
                      {{"Take", [=] {
                          *content = StaffDesk::Get().IsPreview() ? preset->m_previewContent : preset->m_liveContent;
                          // Comes after the new content is in place, because for offers it changes
                          // the ids in there.
                          taken(*preset);
                          Panel::Back();
                        }}}});
    Panel::Open({"Preset", [rows] { return rows; }});
  };
  return {"Preset", {}, {{"Choose", choose, "m_dropdownPresets"}}};
}
}  // namespace

void CampaignContentWindow::Open(std::shared_ptr<CampaignsManagementScene> scene, std::shared_ptr<Campaign> campaign,
                                 size_t group) {
  EditedGroup edited{scene, campaign, group};
  switch (campaign->m_type) {
    case CampaignTypes::None:
      throw Cheats::Fault{"Campaign type can not be NONE."};
    case CampaignTypes::Offer:
      return OpenContent<std::vector<ShopOfferRule>>("Offers", edited, [=](OfferContentWindow::Offers offers) {
        std::vector<Panel::Row> rows = OfferContentWindow::Rows(offers, scene->Offers());
        rows.push_back(PresetRow<CampaignContentOfferSO>(offers, [=](const CampaignContentOfferSO& preset) {
          // The name goes to the group at once, while the content waits for OK. Each Take copies
          // the preset in anew, so the day is put behind the preset's own ids and doesn't pile up.
          edited.Get().m_name = preset.m_contentDescription;
          // A new offer each time: who has bought the last one is made this one, too.
          for (ShopOfferRule& offer : *offers) offer.id += CurrentGame::ServerTime().Format("-yyyy-MM-dd");
        }));
        return rows;
      });
    case CampaignTypes::LiveEvent:
      return OpenContent<CampaignContentLiveEvent>("Live event", edited, [=](auto content) {
        Place place = Place::Of(content);
        std::vector<Panel::Row> rows{
            RecordForm::FieldRow(place, "m_liveEventId", "Live event"),
            RecordForm::FieldRow(place, "m_previewDurationHours", "Hours that it is announced before")};
        // The button belongs to the row of the id, which therefore has to stay first in the list.
        rows[0].buttons = {{"Choose", [=] {
                              std::vector<std::string> names;
                              for (const SerializableLiveEvent& event : scene->LiveEvents()) names.push_back(event.id);
                              Panel::Choose("Live event", names,
                                            [=](const std::string& event) { content->m_liveEventId = event; });
                            }}};
        rows.push_back(PresetRow<CampaignContentLiveEventSO>(content, [=](const CampaignContentLiveEventSO& preset) {
          edited.Get().m_name = preset.m_contentDescription;
        }));
        return rows;
      });
    default:
      throw Cheats::Fault{"this type holds nothing: who draws the group has the feature"};
  }
}

#pragma once
#include "engine/ui/rows.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "engine/ui/text_field.h"
#include "windows/clans/UIClanOverview.h"
#include "windows/common/VeltrinButton.h"

// Clans to join, page by page, in the popup about clans.
class UIJoinClan : public Component {
 public:
  static constexpr int PAGE_SIZE = 10, SKIP_STEP = 9;  // the last one begins the next page
  DESCRIBED_CLASS(UIJoinClan)

 protected:
  void OnCreate() override;
  void OnEnable() override;

 private:
  void OnSearchButton(Object* pressed = nullptr, int turnBy = 0);
  void SetupRows(const std::vector<ClanInfoData>& clans);
  Ref<TextField> nameField;
  Ref<VeltrinButton> searchButton, prevButton, nextButton;
  Ref<Text> noClansMessage;
  Ref<ScrollView> scroll;
  RowList<UIClanOverview> rows;
  bool hasSearched = false;
  int skipAmount = 0;
  int search_ = 0;  // only the last one's answer counts
};

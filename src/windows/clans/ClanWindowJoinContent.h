#pragma once
#include "engine/ui/display.h"
#include "engine/ui/rows.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "engine/ui/text_field.h"
#include "windows/clans/ClanJoinButton.h"
#include "windows/clans/ClanWindow.h"
#include "windows/common/displays/UIClanBanner.h"

// A clan to join.
class ClanWindowJoinClanTemplate : public Component {
 public:
  DESCRIBED_CLASS(ClanWindowJoinClanTemplate)
  virtual void Initialize(const ClanInfoData& clan);

 protected:
  void OnCreate() override;

 private:
  void OnClickClanButton(Object&);
  ClanInfoData clanData;
  Ref<Text> clanName, clanFame, clanMembers, kindOfClan;
  Ref<UIClanBanner> clanBanner;
  Ref<ClanJoinButton> joinButton;
};

// The large card of the one that suits the player best.
class ClanSuggestion : public ClanWindowJoinClanTemplate {
 public:
  DESCRIBED_CLASS(ClanSuggestion)
  void Initialize(const ClanInfoData& clan) override;

 private:
  Ref<Text> description;
  Ref<PearlRing> level;
};

// Clans that suit the player, or that he looks for.
class ClanWindowJoinContent : public ClanWindowBaseContent {
 public:
  DESCRIBED_CLASS(ClanWindowJoinContent)
  void Show() override;

 protected:
  void OnCreate() override;

 private:
  void SearchClan();
  void InstantiateClansRows(std::vector<ClanInfoData> clans);
  Ref<TextField> searchField;
  Ref<VeltrinButton> searchButton;
  Ref<Object> noClansMessage;
  Ref<ScrollView> scroll;
  Ref<ClanSuggestion> suggestion;
  RowList<ClanWindowJoinClanTemplate> rows;
  int search_ = 0;  // only the last one's answer counts
};

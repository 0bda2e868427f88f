#pragma once
#include "engine/ui/display.h"
#include "engine/ui/rows.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "engine/ui/text_field.h"
#include "rules/clans/server/ClanRequests.h"
#include "windows/clans/ClanJoinButton.h"
#include "windows/clans/ClanWindow.h"
#include "windows/common/displays/UIClanBanner.h"

// A clan to join.
class ClanWindowJoinClanTemplate : public Component {
 public:
  DESCRIBED_CLASS(ClanWindowJoinClanTemplate)
  virtual void Initialize(const ClanInfoData& clan);
  void ShowAsPast();  // as it was: nobody can look at it or join

 protected:
  void OnCreate() override;
  Ref<Text> description;

 private:
  void OnClickClanButton(Object&);
  ClanInfoData clanData;
  bool isPast_ = false;
  Ref<Text> clanName, clanFame, clanMembers, kindOfClan, clanMasterName, clanPrestige;
  Ref<Object> prestige;
  Ref<UIClanBanner> clanBanner;
  Ref<ClanJoinButton> joinButton;
};

// The large card of the one that suits the player best.
class ClanSuggestion : public ClanWindowJoinClanTemplate {
 public:
  DESCRIBED_CLASS(ClanSuggestion)
  void Initialize(const ClanInfoData& clan) override;

 private:
  Ref<PearlRing> level;
};

class ClanSeasonPrizeRow : public Component {
 public:
  DESCRIBED_CLASS(ClanSeasonPrizeRow)
  void Initialize(int place, int hardCoins);  // from 1

 private:
  Ref<Text> placeText, clanPrize;
};

// Beside the ranking: how long the season goes on, what its end brings, and the way to the last one's.
class ClanSeasonCard : public Component {
 public:
  DESCRIBED_CLASS(ClanSeasonCard)
  Event<Object&> onTurn;  // to the other season's ranking; the pressed button
  Event<> onEnd;          // before the player's eyes
  void Initialize(const ClanRanking& ranking, bool showsLast);

 protected:
  void OnCreate() override;
  void OnFrame() override;

 private:
  Ref<Text> expirationDateString;
  Ref<Object> timeLeft;
  RowList<ClanSeasonPrizeRow> prizes;
  Ref<VeltrinButton> viewPreviousRankingButton;
  DateTime end_;
};

// Clans that suit the player, or that he looks for, or the ranking.
class ClanWindowJoinContent : public ClanWindowBaseContent {
 public:
  static constexpr int PAGE_SIZE = 10;
  DESCRIBED_CLASS(ClanWindowJoinContent)
  void Show() override;
  void Forget() override;

 protected:
  void OnCreate() override;

 private:
  void SearchClan(Object* pressed = nullptr);
  void ShowRanking(bool ofLastSeason, Object* pressed = nullptr);
  void InstantiateClansRows(const std::vector<ClanInfoData>& clans);
  void ShowPage(int page);  // of what was found
  void ShowNoAnswer(std::function<void()> askAgain);
  Ref<TextField> searchField;
  Ref<VeltrinButton> searchButton, previousButton, nextButton;
  Ref<Text> heading, noClansMessage, pageNumber;  // what the rows are; why there are none
  Ref<Object> searchRow, pages;
  Ref<ScrollView> scroll;
  Ref<ClanSuggestion> suggestion;
  Ref<ClanSeasonCard> season;
  RowList<ClanWindowJoinClanTemplate> rows;
  std::vector<ClanInfoData> found_;
  int page_ = 0;
  float goesOnAt_ = 0;  // where the list stands once it is there
  bool isRanking_ = false, showsLastSeason_ = false;
  int search_ = 0;  // only the last one's answer counts
};

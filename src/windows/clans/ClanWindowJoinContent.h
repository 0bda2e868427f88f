#pragma once
#include "engine/ui/rows.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "engine/ui/text_field.h"
#include "rules/clans/server/ClanRequests.h"
#include "windows/clans/ClanJoinButton.h"
#include "windows/clans/ClanWindow.h"
#include "windows/clans/UIClanOverview.h"

// A clan to join.
class ClanWindowJoinClanTemplate : public UIClanOverview {
 public:
  DESCRIBED_CLASS(ClanWindowJoinClanTemplate)
  void Initialize(const ClanInfoData& clan, bool isEven);
  void ShowAsPast();  // as it was: nobody can look at it or join

 protected:
  void OnRowButton() override;

 private:
  bool isPast_ = false;
  Ref<Text> clanName, kindOfClan;
  Ref<ClanJoinButton> joinButton;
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
  DESCRIBED_CLASS(ClanWindowJoinContent)
  void Show() override;

 protected:
  void OnCreate() override;

 private:
  void SearchClan(Object* pressed = nullptr);
  void ShowRanking(bool ofLastSeason, Object* pressed = nullptr);
  void InstantiateClansRows(const std::vector<ClanInfoData>& clans);
  void ShowNoAnswer(std::function<void()> askAgain);
  Ref<TextField> searchField;
  Ref<VeltrinButton> searchButton;
  Ref<Text> heading, noClansMessage;  // what the rows are; why there are none
  Ref<Object> searchRow;
  Ref<ScrollView> scroll;
  Ref<ClanSeasonCard> season;
  RowList<ClanWindowJoinClanTemplate> rows;
  bool showsLastSeason_ = false;
  int search_ = 0;  // only the last one's answer counts
};

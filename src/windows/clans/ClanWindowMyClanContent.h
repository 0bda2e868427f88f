#pragma once
#include "engine/ui/image.h"
#include "engine/ui/rows.h"
#include "engine/ui/scroll_view.h"
#include "windows/clans/ClanJoinButton.h"
#include "windows/clans/ClanWindow.h"
#include "windows/clans/UIClanMember.h"
#include "windows/clans/UIClanOverview.h"

class ClanMemberTooltip;
class SurfaceButton;

// One member; its row opens what can be done about him.
class ClanWindowMyClanMemberTemplate : public UIClanMember {
 public:
  std::function<void(const ClanMember&, Object& row)> onChosen;
  DESCRIBED_CLASS(ClanWindowMyClanMemberTemplate)
  void Initiliaze(int number, const ClanMember& member);

 protected:
  void OnCreate() override;

 private:
  Ref<Text> roleText, playerLevel;
  Ref<Image> inactiveIcon;
};

// One clan with its members: the player's own, or one that he visits.
class ClanWindowMyClanContent : public ClanWindowBaseContent {
 public:
  DESCRIBED_CLASS(ClanWindowMyClanContent)
  void Initialize(ClanWindow& window) override;
  void Show() override;

 protected:
  void OnDisable() override;

 private:
  void InstantiateClanMembers(std::vector<ClanMember> members);
  Ref<UIClanOverview> overview;
  Ref<Object> loading;  // until its members are known
  Ref<ScrollView> scroll;
  RowList<ClanWindowMyClanMemberTemplate> members;
  Ref<ClanMemberTooltip> clanMemberTooltip;
  Ref<ClanJoinButton> joinButton;
  Ref<Object> editClanButton;
  Ref<VeltrinButton> clanWarsPreviousResult;
  std::string shownId_;
};

#pragma once
#include "engine/ui/display.h"
#include "engine/ui/image.h"
#include "engine/ui/rows.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "windows/clans/ClanJoinButton.h"
#include "windows/clans/ClanWindow.h"
#include "windows/clans/UIClanMember.h"
#include "windows/common/displays/UIClanBanner.h"

class ClanMemberTooltip;
class SurfaceButton;

// One member; its row opens what can be done about him.
class ClanWindowMyClanMemberTemplate : public UIClanMember {
 public:
  std::function<void(const ClanMember&, Object& row)> onChosen;
  DESCRIBED_CLASS(ClanWindowMyClanMemberTemplate)
  void Initiliaze(int place, const ClanMember& member);

 protected:
  void OnCreate() override;

 private:
  Ref<Text> place, roleText, playerLevel;
  Ref<Image> roleImage, inactiveIcon;
};

// One clan with its members: the player's own, or one that he visits.
class ClanWindowMyClanContent : public ClanWindowBaseContent {
 public:
  DESCRIBED_CLASS(ClanWindowMyClanContent)
  void Show() override;
  static void AskToLeave(Object& pressed);

 protected:
  void OnCreate() override;
  void OnDisable() override;

 private:
  void BindFoots();
  void SetClanInformation(const ClanInfoData& clan);
  void InstantiateClanMembers(std::vector<ClanMember> members);
  void OnShareButtonClicked(Object&);
  Ref<UIClanBanner> flag;
  Ref<PearlRing> level;
  Ref<Text> clanDesc, clanCurrentFame, clanSuperFame, clanBattleWins, clanMembers, clanId, language, typeOfJoin,
      clanMinimumFame;
  Ref<Image> permissionImage;
  Ref<Chip> clanRanking;
  Ref<Object> prestige;
  Ref<Object> loading;  // until its members are known
  Ref<ScrollView> scroll;
  RowList<ClanWindowMyClanMemberTemplate> members;
  Ref<ClanMemberTooltip> clanMemberTooltip;
  Ref<ClanJoinButton> joinButton;
  Ref<Object> editClanButton;
  Ref<VeltrinButton> clanWarsPreviousResult;
  std::string shownId_;
};

#pragma once
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "windows/clans/ClanWindow.h"

// What the player may do about a member, beside the member's row. A press anywhere else closes it.
class ClanMemberTooltip : public Component {
 public:
  DESCRIBED_CLASS(ClanMemberTooltip)

  void Initialize(const ClanMember& member, Object& row, ClanWindow& window);
  void Hide() { object->SetActive(false); }
  bool IsFor(const ClanMember& member) const {
    return object->IsActiveSelf() && clanMember.playFabPlayerId == member.playFabPlayerId;
  }

 protected:
  void OnCreate() override;
  void OnFrame() override;

 private:
  using Order = void (*)(const ClanMember&, Clan::Done);
  void Place(const Rect& row);
  void Act(Order order, const char* question = nullptr);  // after that question
  void OnViewCity(Object&);
  ClanMember clanMember;
  Ref<ClanWindow> mainWindow;
  Ref<Object> row_;
  double closed_ = -1;  // by a press elsewhere
  Ref<Image> roleImage;
  Ref<Text> playerName, roleText;
  Ref<VeltrinButton> viewCity, promoteButton, demoteButton, kickButton, leaveButton;
};

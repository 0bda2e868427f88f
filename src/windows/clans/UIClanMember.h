#pragma once
#include "data/clans/ClanMember.h"
#include "engine/ui/text.h"
#include "windows/common/VeltrinButton.h"

// A member of a clan, or somebody who would like to be one. Its layout says which buttons it has; those by which the
// player may do nothing are not there, nor is a "buttonPanel" for whoever is no officer.
class UIClanMember : public Component {
 public:
  struct Actions {
    bool view = false, promote = false, demote = false, kick = false, leave = false;
    bool operator==(const Actions&) const = default;
  };
  static Actions ActionsFor(const ClanMember& member, const ClanMember* me, bool isSameClan);
  static void AskToLeave(Object& pressed);
  static void AskToLeave(std::function<void()> leave);
  DESCRIBED_CLASS(UIClanMember)
  void RefreshContent(const ClanMember& member);

 protected:
  void OnCreate() override;
  bool IsPlayer() const;
  ClanMember memberData;
  Ref<Text> playerName;

 private:
  Ref<Text> power, fame;
  ClanMember pressed_;  // whom the finger came down on: others may have moved the rows on since
};

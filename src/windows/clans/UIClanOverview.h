#pragma once
#include "data/clans/ClanInfoData.h"
#include "engine/world/component.h"

// What a clan is like: the player's own, one that he may join, one of a ranking. Its layout says which of it is seen,
// and whether a press shows more.
class UIClanOverview : public Component {
 public:
  bool useCurrentClan = false;  // the player's own, as it changes
  std::string noFame = "-";     // what stands for none
  DESCRIBED_CLASS(UIClanOverview)
  void RefreshContent(const ClanInfoData& clan);
  const ClanInfoData& Shown() const { return clanData; }
  static void Share(const std::string& clanId);

 protected:
  void OnCreate() override;
  void OnEnable() override;
  virtual void OnRowButton();  // a press anywhere on it
  ClanInfoData clanData;

 private:
  template <class Widget>
  Widget* Part(const char* name) const {  // none where the layout has no place for it
    Object* found = object->Find(name);
    return found ? found->Get<Widget>() : nullptr;
  }
};

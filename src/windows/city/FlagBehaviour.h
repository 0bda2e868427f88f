#pragma once
#include "data/player/PlayersOwn.h"
#include "engine/ui/display.h"
#include "engine/ui/image.h"
#include "windows/common/VeltrinButton.h"

// The menu at the side of the screen, and the doors on the other side. They fold up like a flag, so that more of the
// city is seen, and stay as the player leaves them; news in the menu, a new door and a lesson about one unfold them
// again.
class FlagBehaviour : public Component {
 public:
  float tweenTime = 0.5f;
  DESCRIBED_CLASS(FlagBehaviour)
  void OnFlagToggleTouch(Object&);
  void ShowIfClosed();
  bool HasFoldedAway(const std::string& door) const;

 protected:
  void OnCreate() override;
  void OnEnable() override;

 private:
  void Fold(bool isShown, float seconds);
  void ShowButton();
  void ShowHiddenNews();
  int CountNews() const;
  Ref<Rect> buttonsGrpTr, doors;
  Ref<Rect> notices;  // beside the doors, where they stay alone
  Ref<VeltrinButton> xBtn;
  Ref<Image> xButtonImage;
  Ref<Badge> hiddenNews;  // while it is folded
  bool shown = true;
  float besideDoors_ = 0;                    // where the notices stand
  static inline PlayersOwn<int> known_{-1};  // of the news, since his first visit: what he wins elsewhere is new
};

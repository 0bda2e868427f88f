#pragma once
#include "engine/ui/display.h"
#include "engine/ui/image.h"
#include "windows/common/VeltrinButton.h"

// The menu at the side of the screen. It folds up like a flag, and is folded when the player comes home; rewards and
// letters that wait in it unfold it, and so does a lesson about one of its doors.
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
  Ref<Rect> buttonsGrpTr;
  Ref<VeltrinButton> xBtn, achievements;
  Ref<Image> xButtonImage;
  Ref<Object> chat;  // while it is folded
  bool shown = false;
};

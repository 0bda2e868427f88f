#pragma once
#include "engine/ui/ui.h"

// Which point of the box lies on its target: UpperLeft hangs it below and to the right.
ENUM(TOOLTIP_POSITION, int32_t, UpperLeft, UpperCenter, UpperRight, MiddleRight, MiddleCenter, MiddleLeft, BottomLeft,
     BottomCenter, BottomRight)

class TooltipPointer;

// A small box of information beside a control. One is open at a time; it goes with the next touch, or its control. What
// it tells comes from a component of the target.
class QevTooltip : public Component {
 public:
  Event<> OnHide;
  DESCRIBED_CLASS(QevTooltip)

  // False when there is nothing to tell: then nothing opens.
  virtual bool Fill(Object& target) { return true; }
  void Show(Rect& target, vec2 offset, TOOLTIP_POSITION position);
  virtual void Hide(bool withAnimation);
  bool IsAlreadyOpened() const { return isOpened_; }
  static QevTooltip* Opened();

  // Beside the target and on the screen: on the other side where there is no room.
  static Area Place(const Area& target, vec2 size, vec2 offset, TOOLTIP_POSITION position, const Area& within);

 protected:
  void OnCreate() override;
  void OnFrame() override;
  void OnLateFrame() override;
  // Whether a touch that begins there leaves it open; those with buttons keep what is theirs.
  virtual bool Keeps(const Object& touched) const { return false; }

 private:
  void PlaceBeside();

  bool isOpened_ = false, isOld_ = false;
  Ref<Rect> target_;
  vec2 offset_{0};
  TOOLTIP_POSITION position_{};
  ScreenShape screen_;  // on which it has its place
  Ref<TooltipPointer> pointer_;
};

// Shows tooltips by their names, on a canvas over all others: those of TooltipWords, and layouts.
namespace ToolTipManager {
QevTooltip* ShowToolTip(const std::string& name, Rect& target, vec2 offset = vec2(0),
                        TOOLTIP_POSITION position = TOOLTIP_POSITION::BottomCenter);
}

#pragma once
#include "engine/input/pointer.h"
#include "engine/ui/rect.h"

// A window onto its first child, moved by a finger or the wheel. It glides on when let go, gives way at the ends and
// comes back.
class ScrollView : public Rect, public PointerHandler {
 public:
  bool sideways = false;  // instead of down
  bool glides = true;
  bool givesWay = true;    // at the ends
  float slowing = 0.135f;  // the share of its speed that is left after a second
  DESCRIBED_CLASS(ScrollView)
  ScrollView();

  // How far the content has been moved from its start, in canvas units; past the ends while it gives way.
  float Offset() const { return offset_; }
  void GlideTo(float offset, float seconds);
  void SetOffset(float offset);           // within the ends, without gliding on
  virtual float Earliest() { return 0; }  // the offset at which the beginning is seen
  virtual float Longest();                // and the end
  float Share();                          // 0 at the start, 1 at the end
  void SetShare(float share) { SetOffset(Longest() * share); }
  void Show(Rect& inside, float seconds = 0.3f);  // brings it into view
  float Speed() const { return speed_; }          // units a second, positive towards the end
  void SetSpeed(float speed) { speed_ = speed; }
  bool IsDragged() const { return isDragged_; }
  Event<float> onScroll;  // the offset
  Rect* Content();

  bool TakesDrag(const PointerEvent& e) override;
  bool CatchesPress(const PointerEvent& e) override;
  void OnDragBegin(const PointerEvent& e) override;
  void OnDrag(const PointerEvent& e) override;
  void OnDragEnd(const PointerEvent& e) override;
  bool OnWheel(const PointerEvent& e, float turns) override;

 protected:
  void OnFrame() override;
  void OnDisable() override;
  bool HasChanged() override;
  Wish MeasureWidth() override;
  Wish MeasureHeight(float width) override;
  void PlaceChildren() override;

 protected:
  // Without any hint of movement, for lists whose content changes above what is seen.
  void Correct(float by) { offset_ += by; }
  void MarkPlaced() { placed_ = offset_; }
  float Along(vec2 v) const;

 private:
  void Shift(float to);
  float Within(float offset) { return std::clamp(offset, Earliest(), std::max(Longest(), Earliest())); }
  float offset_ = 0, placed_ = 0, speed_ = 0;
  float drift_ = 0;  // of the finger in this frame
  bool isDragged_ = false;
};

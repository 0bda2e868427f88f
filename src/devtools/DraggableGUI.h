#pragma once
#include "devtools/DeveloperWindow.h"
#include "engine/input/pointer.h"

// A panel in small that stays in sight while the game goes on. It is dragged by any free spot of it, and the one that
// was touched last lies on top.
class DraggableGUI : public Component, public PointerHandler {
 public:
  static constexpr float STEP = 60;            // from one to the next
  static constexpr float STAYS_IN_SIGHT = 80;  // of its width, wherever it is dragged
  DESCRIBED_CLASS(DraggableGUI)
  static DraggableGUI* Find(const Panel& panel);           // in sight
  static DraggableGUI& FindAndEnable(const Panel& panel);  // the one that is there, or a new one
  void PutOnTop();

  void OnPointerDown(const PointerEvent&) override;
  void OnPointerUp(const PointerEvent&) override { BlockDrag(false); }
  bool TakesDrag(const PointerEvent&) override { return true; }
  void OnDragBegin(const PointerEvent&) override { BlockDrag(true); }
  void OnDrag(const PointerEvent& e) override;
  void OnDragEnd(const PointerEvent&) override { BlockDrag(false); }
  bool OnWheel(const PointerEvent&, float) override { return true; }  // the city behind it comes no nearer

 protected:
  void OnCreate() override;
  void OnFrame() override;
  void OnDisable() override { BlockDrag(false); }

 private:
  void BlockDrag(bool block);  // the city's camera stands still while a finger is on the pane
  void Fill();
  void CheckForCollisions();  // beside the others
  void GetRect();             // some of it stays in sight
  Ref<Text> title;
  Ref<Button> open, close;
  RowList<DeveloperRow> rows;
  Panel panel_;
  int deeds_ = 0;
  float untilLook_ = 0;
  bool isBlocked_ = false, origCameraDrag_ = true, origCameraZoom_ = true;
};

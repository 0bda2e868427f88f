#pragma once
#include "engine/input/pointer.h"
#include "engine/ui/rect.h"
#include "engine/ui/words.h"

// One line of text that the player writes.
class TextField : public Rect, public PointerHandler, public KeyHandler {
 public:
  Words placeholder;
  Words fault;  // why the text will not do; stands below
  bool password = false;
  int limit = 0;          // in UTF-16 units, as names are counted everywhere; 0: none
  bool writesOn = false;  // Enter alone ends a line, and the next one can follow
  DESCRIBED_CLASS(TextField)
  TextField();

  const std::string& Get() const { return text_; }
  void Set(std::string text);  // raises the event when it changes something
  void SetQuietly(std::string text);
  // What a new text becomes before it is taken: for letters that may not stand in it.
  std::function<std::string(std::string text)> filter;
  Event<const std::string&> onChange;
  Event<const std::string&> onEnd;  // Enter, or the player has turned elsewhere
  Event<> onEnter;                  // after that

  // What stands there is selected, and stays so under the first finger: whoever writes replaces it.
  void Focus();
  bool HasFocus() const;
  std::string Says() const override { return text_.empty() ? placeholder.Get() : Shown(); }

  void OnPointerDown(const PointerEvent& e) override;
  bool TakesDrag(const PointerEvent& e) override { return HasFocus(); }
  void OnDrag(const PointerEvent& e) override;
  void OnText(const std::string& text) override;
  bool OnKey(const InputEvent& e) override;
  void OnFocus(bool has) override;

 protected:
  void Draw(DrawContext& on) override;
  void OnLateFrame() override;
  void OnDisable() override;
  void OnResize() override { KeepCaretInView(); }
  Wish MeasureWidth() override;
  Wish MeasureHeight(float width) override;

 private:
  std::string Shown() const;  // dots for a password
  int ToShown(int byte) const;
  int ByteAt(vec2 onCanvas) const;
  void MoveTo(int byte, bool selects);
  void Write(const std::string& text);  // in place of what is selected
  void Copy(bool cuts);
  void KeepCaretInView();

  std::string text_;
  int caret_ = 0, anchor_ = 0;  // what lies between is selected
  float scrolled_ = 0;
  double blinkFrom_ = 0;
  bool isSuggested_ = false;
};

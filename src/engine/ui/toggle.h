#pragma once
#include "engine/ui/pressable.h"

// On or off.
class Toggle : public Pressable {
 public:
  bool waiting = false;  // for an answer from outside: pale, without reaction
  float slides = 0;      // seconds until its thumb is there and it takes the next press; 0: at once
  DESCRIBED_CLASS(Toggle)
  Toggle();

  bool IsOn() const { return on_; }
  void Set(bool on);  // raises the event when it changes something
  void SetQuietly(bool on) { on_ = on; }
  Event<bool> onChange;
  std::string Says() const override { return Word(on_); }

 protected:
  void OnDisable() override;
  void OnPress() override;
  void Draw(DrawContext& on) override;
  bool HasChanged() override;

 private:
  static const std::string& Word(bool isOn);
  bool on_ = false;
  bool known_ = false, wasSeen_ = false;
  float thumb_ = 0;
  double rests_ = 0;  // until then
};

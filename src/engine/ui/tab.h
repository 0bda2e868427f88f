#pragma once
#include "engine/ui/pressable.h"

// One of several: choosing it lets go of its siblings, and shows its page in place of theirs.
class Tab : public Pressable {
 public:
  Words label;
  std::string icon;
  std::string page;                 // the name of an object near the tabs
  std::string surface = "plaster";  // that it opens
  bool chosen = false;
  bool leadsBack = false;  // pressed again, to the first of them
  DESCRIBED_CLASS(Tab)

  void Choose();
  std::string Says() const override { return label.Get(); }

 protected:
  void OnStart() override;
  void OnPress() override;
  void Draw(DrawContext& on) override;
  bool HasChanged() override;
  Wish MeasureWidth() override;
  Wish MeasureHeight(float width) override;

 private:
  void ShowPage();
  std::string known_;
};

#pragma once
#include "engine/ui/pressable.h"

// Small things of the game's look that react to a finger.

// A resource at the top of the screen.
class Counter : public Pressable {
 public:
  std::string icon, amount;
  float filled = -1;  // of the capacity; none below 0
  bool plus = false;
  DESCRIBED_CLASS(Counter)
  Counter();
  std::string Says() const override { return amount; }

 protected:
  void Draw(DrawContext& on) override;
};

// Over a building that waits for its owner: a harvest, a finished work.
class Bubble : public Pressable {
 public:
  std::string icon, fill = "cream";
  DESCRIBED_CLASS(Bubble)
  Bubble();

 protected:
  void Draw(DrawContext& on) override;
};

ENUM(SlotState, int, Filled, Empty, Locked)
// A place for an item.
class Slot : public Pressable {
 public:
  SlotState state = SlotState::Filled;
  int rarity = 1;
  std::string icon, level;
  Words reason;         // why it is locked
  bool better = false;  // a better item is owned
  bool picked = false;  // something is being chosen for it
  DESCRIBED_CLASS(Slot)
  Slot();
  std::string Says() const override;

 protected:
  void Draw(DrawContext& on) override;
  void DrawOver(DrawContext& on) override;
};

ENUM(SkillState, int, Ready, Chosen, TooDear, Off, Empty)
class SkillButton : public Pressable {
 public:
  SkillState state = SkillState::Ready;
  std::string icon, fill = "teal";
  std::string cost, level;  // what it takes in a fight; how far it has grown, where one reads about it
  DESCRIBED_CLASS(SkillButton)
  SkillButton();
  std::string Says() const override { return cost.empty() ? level : cost; }

 protected:
  void Draw(DrawContext& on) override;
};

// What a chest or a victory gives.
class RewardCard : public Pressable {
 public:
  int rarity = 1;
  std::string icon, amount;
  std::string back = "helmet";  // the icon on it while it lies face down
  Words label, rarityName;
  bool faceUp = true;
  bool brief = false;  // for a small card: the picture and its name, without what else is known
  float grey = 0;      // with all that it holds
  float shine = 0;     // how much a rare one glows while it lies face down
  DESCRIBED_CLASS(RewardCard)
  RewardCard();
  std::string Says() const override;

 protected:
  void Draw(DrawContext& on) override;
  void DrawOver(DrawContext& on) override { on.painter.PopFade(); }
  bool HasChanged() override;
  Area Inside(vec2 size) const override;  // the picture
};

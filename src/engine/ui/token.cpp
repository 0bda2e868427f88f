/*
 * Turns the fields of five pressable controls into calls of the paint functions. The constructors
 * set a default size, the DESCRIBE blocks list the fields that each adds to Pressable's, and Draw
 * packs the current values into a look. Slot and RewardCard also rely on DrawOver, which Ui calls
 * after the children.
 */
#include "engine/ui/token.h"

#include "engine/paint/parts.h"

DESCRIBE(Counter) {
  type.Base<Pressable>();
  FIELDS(icon, amount, filled, plus);
}
DESCRIBE(Bubble) {
  type.Base<Pressable>();
  FIELDS(icon, fill);
}
DESCRIBE(Slot) {
  type.Base<Pressable>();
  FIELDS(state, rarity, icon, level, reason, better, picked);
}
DESCRIBE(SkillButton) {
  type.Base<Pressable>();
  FIELDS(state, icon, cost, level, fill);
}
DESCRIBE(RewardCard) {
  type.Base<Pressable>();
  FIELDS(rarity, icon, amount, back, label, rarityName, faceUp, brief, grey, shine);
}

Counter::Counter() { size = {140, 44}; }
void Counter::Draw(DrawContext& on) { DrawCounter(on.painter, on.area, {icon, amount, filled, plus}); }

Bubble::Bubble() { size = vec2(64); }
void Bubble::Draw(DrawContext& on) {
  // Shrinks with the press while the area keeps its size: 64 high at a depth of 1 gives 64 * 0.94
  // = 60.16.
  DrawBubble(on.painter, on.area.Middle(), icon, on.area.h * (1 - 0.06f * Depth()), Theme::FindFill(fill));
}

namespace {
SlotLook LookOf(const Slot& s) {
  return {SlotLook::State(s.state), s.rarity, s.icon, s.level, s.reason.Get(), s.better, s.picked};
}
}  // namespace

Slot::Slot() { size = vec2(96); }
std::string Slot::Says() const { return state == SlotState::Locked ? reason.Get() : level; }
void Slot::Draw(DrawContext& on) {
  SlotLook look = LookOf(*this);
  // A child would cover the level, so with children it is left to DrawOver, whose look still has
  // it.
  if (!Children().empty()) look.level = {};
  DrawSlot(on.painter, on.area, look);
}
// Over an item's picture, which is a child.
void Slot::DrawOver(DrawContext& on) {
  if (!Children().empty()) DrawSlotMarks(on.painter, on.area, LookOf(*this));
}

SkillButton::SkillButton() { size = vec2(92); }
void SkillButton::Draw(DrawContext& on) {
  DrawSkill(on.painter, on.area, {icon, cost, &Theme::FindFill(fill), SkillLook::State(state), Depth()});
  DrawSlotMarks(on.painter, ButtonFace(on.area, Depth()), {.level = level});  // as on items
}

RewardCard::RewardCard() { size = {196, 256}; }
std::string RewardCard::Says() const {
  // A face-down card must not tell what it holds.
  if (!faceUp) return "";
  return label.Get() + (amount.empty() ? "" : " " + amount);
}
void RewardCard::Draw(DrawContext& on) {
  // Popped in DrawOver, so that the children turn grey too; the two must stay paired.
  on.painter.PushFade(1, grey);
  DrawRewardGlow(on.painter, on.area, rarity, faceUp ? 1 : shine);
  DrawReward(on.painter, on.area, {rarity, faceUp ? icon : back, label.Get(), amount, rarityName.Get(), faceUp, brief});
}
// The rare ones glow; that lies beneath their neighbours.
bool RewardCard::HasChanged() {
  // False puts a card into the earlier pass of Ui::DrawTree: face up with a rarity of 4 or more.
  // Only the drawing and hit order depends on it.
  inFront = !faceUp || rarity < 4;
  return false;
}
Area RewardCard::Inside(vec2 size) const { return RewardPicture({0, 0, size.x, size.y}, brief); }

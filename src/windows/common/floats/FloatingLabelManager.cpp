/*
 * Hands out labels from a pool that grows when none is hidden, and keeps those on show in a second
 * list, from the oldest to the newest. ShowLabel takes a label, starts it and then joins it to
 * that list; late in each frame the places they want are compared and each gets its lift.
 */
#include "windows/common/floats/FloatingLabelManager.h"

#include "engine/world/world.h"
#include "windows/common/floats/Apart.h"

DESCRIBE(FloatingLabelManager) {
  type.Base<Component>();
  FIELDS(floatingLabel, maxLabelsPerGroup);
}

FloatingLabelManager* FloatingLabelManager::Instance() { return World::Get().Find<FloatingLabelManager>(); }

FloatingLabel& FloatingLabelManager::Take() {
  // A label counts as free while it is hidden, so the one taken has to be enabled before the next
  // is asked for.
  for (auto& label : labelsList_)
    if (label && !label->IsShown()) return *label;
  return *labelsList_.emplace_back(World::Get().Instantiate(*floatingLabel, floatingLabel->object->Parent()));
}

FloatingLabel& FloatingLabelManager::ShowLabel(const std::string& text, Colour colour, Object& target, float animTime,
                                               bool group, std::vector<std::string> icons) {
  FloatingLabel& label = Take();
  label.EnableLabel(text, colour, target, animTime, std::move(icons));
  Join(label, group);
  return label;
}
FloatingLabel& FloatingLabelManager::ShowLabel(const std::string& text, Object& target, float animTime, bool group,
                                               std::vector<std::string> icons) {
  FloatingLabel& label = Take();
  label.EnableLabel(text, target, animTime, std::move(icons));
  Join(label, group);
  return label;
}

void FloatingLabelManager::Join(FloatingLabel& label, bool group) {
  // The label is already on here, so an old entry of it would pass as shown. Removing it keeps it
  // from being listed twice.
  std::erase_if(shown_, [&](auto& l) { return !l || !l->IsShown() || l == &label; });
  // Only now, because EnableLabel sets it to false.
  label.InGroup = group;
  auto isOfGroup = [&](auto& l) { return l->IsShown() && l->InGroup && l->Target() == label.Target(); };
  // With a limit of 3, the fourth label of a target ends the first of them.
  if (group && std::count_if(shown_.begin(), shown_.end(), isOfGroup) >= maxLabelsPerGroup)
    (*std::find_if(shown_.begin(), shown_.end(), isOfGroup))->ForceFinish();
  shown_.push_back(label);
}

// The newest stands where it wants to; earlier ones go up until nothing covers them.
void FloatingLabelManager::OnLateFrame() {
  std::vector<FloatingLabel*> labels;
  std::vector<Area> wanted;
  for (size_t i = shown_.size(); i-- > 0;)
    if (FloatingLabel* label = shown_[i]; label && label->IsShown()) {
      labels.push_back(label);
      wanted.push_back(label->Wanted());
    }
  std::vector<float> lifts = LiftApart(wanted);
  for (size_t i = 0; i < labels.size(); ++i) labels[i]->MoveAside(lifts[i]);
}

/*
 * Shows texts over objects and keeps them from covering one another. ShowLabel takes a label that
 * is not in use, or makes one, fills it and lets Join enter it as the newest in shown_. MoveApart
 * relies on that order to decide who gives way.
 */
#include "ui/floats/FloatingLabelManager.h"

#include "engine/world/world.h"

DESCRIBE(FloatingLabelManager) {
  type.Base<Component>();
  FIELDS(floatingLabel, maxLabelsPerGroup);
}

FloatingLabelManager* FloatingLabelManager::Instance() { return World::Get().Find<FloatingLabelManager>(); }

FloatingLabel& FloatingLabelManager::Take() {
  for (auto& label : labelsList_)
    if (label && !label->IsShown()) return *label;
  return *labelsList_.emplace_back(World::Get().Instantiate(*floatingLabel, floatingLabel->object->Parent()));
}

FloatingLabel& FloatingLabelManager::ShowLabel(const std::string& text, Colour colour, Object& target, float animTime,
                                               bool group, std::vector<std::string> icons) {
  FloatingLabel& label = Take();
  label.EnableLabel(text, colour, target, animTime, std::move(icons));
  // Comes after EnableLabel, as Join compares the label's target.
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
  // Empty entries must go before the tests below read them; the label itself goes too, so that it
  // stands in the list once, at the end.
  std::erase_if(shown_, [&](auto& l) { return !l || !l->IsShown() || l == &label; });
  label.InGroup = group;
  auto isOfGroup = [&](auto& l) { return l->IsShown() && l->InGroup && l->Target() == label.Target(); };
  // With a limit of 3, a fourth in the group over the same target ends the oldest.
  if (group && std::count_if(shown_.begin(), shown_.end(), isOfGroup) >= maxLabelsPerGroup)
    (*std::find_if(shown_.begin(), shown_.end(), isOfGroup))->ForceFinish();
  shown_.push_back(label);
}

// The newest stands where it wants to; earlier ones go up until nothing covers them.
void FloatingLabelManager::MoveApart(bool atOnce) {
  std::vector<Area> taken;
  for (size_t i = shown_.size(); i-- > 0;) {
    FloatingLabel* label = shown_[i];
    if (!label || !label->IsShown()) continue;
    Area wanted = label->Wanted(), place = wanted;
    for (bool moved = true; moved;) {
      moved = false;
      for (const Area& other : taken) {
        Area common = place.Cut(other);
        if (common.w < 1 || common.h < 1) continue;
        // With one at 100 and another that wants 110, both 20 high, the second goes to 80 and is
        // moved aside by 30. Each such move goes up by at least 1, so the loop comes to an end.
        place.y = other.y - place.h;
        moved = true;
      }
    }
    taken.push_back(place);
    label->MoveAside(wanted.y - place.y, atOnce);
  }
}

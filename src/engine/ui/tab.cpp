/*
 * Keeps one tab of a row chosen and switches the pages that the tabs name. Every tab sets its
 * page's activity from its own chosen flag, at the start and again whenever Choose runs through
 * the siblings. Pages are looked up by name on each switch, from the tab's parent upwards.
 */
#include "engine/ui/tab.h"

#include "engine/paint/parts.h"

DESCRIBE(Tab) {
  type.Base<Pressable>();
  FIELDS(label, icon, page, surface, chosen, leadsBack);
}

namespace {
constexpr float TAB_SIDES = 24, TAB_ICON = 36, TAB_GAP = 8, TEXT = 22;

std::vector<Tab*> Siblings(const Object& tab) {
  std::vector<Tab*> all;
  if (tab.Parent())
    for (Object* o : tab.Parent()->Children())
      if (Tab* t = o->Get<Tab>()) all.push_back(t);
  return all;
}
// The nearest object of that name outside the tabs themselves.
Object* FindNear(const Object& from, std::string_view name) {
  for (Object* o = from.Parent(); o; o = o->Parent())
    if (Object* found = o->Find(name)) return found;
  return nullptr;
}
}  // namespace

void Tab::OnStart() { ShowPage(); }

void Tab::Choose() {
  for (Tab* t : Siblings(*object)) {
    t->chosen = t == this;
    t->ShowPage();
  }
}

void Tab::OnPress() { (chosen && leadsBack ? *Siblings(*object).front() : *this).Choose(); }

void Tab::ShowPage() {
  if (page.empty()) return;
  if (Object* o = FindNear(*object, page)) o->SetActive(chosen);
}

void Tab::Draw(DrawContext& on) {
  DrawTab(on.painter, on.area, {label.Get(), icon, chosen, &Theme::FindFill(surface)});
}

bool Tab::HasChanged() {
  // The line break keeps icon "a" with label "bc" apart from "ab" with "c".
  std::string now = icon + '\n' + label.Get();
  return std::exchange(known_, now) != now;
}

Rect::Wish Tab::MeasureWidth() {
  float words = std::ceil(TextLayout(label.Get(), LabelOn(Theme::Get().fills.stone, TEXT)).Size().x);
  float rest = 2 * TAB_SIDES + (icon.empty() ? 0 : TAB_ICON + TAB_GAP);
  // Words 100 wide beside an icon give a rest of 48 + 44 = 92, so the tab wishes for 172 to 192;
  // the label may shrink to 0.8, the icon and sides may not.
  return {words * 0.8f + rest, words + rest};
}
Rect::Wish Tab::MeasureHeight(float) { return {Theme::Get().sizes.touch, Theme::Get().sizes.touch}; }

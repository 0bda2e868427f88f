/*
 * Fills one box with whatever words its content makes of the held control, and hides the parts
 * that are empty. Fill remembers the control, so that OnFrame can fill the box again while it is
 * open.
 */
#include "windows/common/tooltips/WordsTooltip.h"

#include "engine/paint/theme.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

DESCRIBE(TooltipFact) {
  type.Base<Component>();
  FIELDS(icon, text, more, value);
}
DESCRIBE(WordsTooltip) {
  type.Base<QevTooltip>();
  FIELDS(icon, title, descr, facts);
}

namespace {
void Say(Text& text, const std::string& words) {
  text.text = words;
  text.object->SetActive(!words.empty());
}
void Show(Image& image, const std::string& icon) {
  image.icon = icon;
  image.object->SetActive(!icon.empty());
}
}  // namespace

void TooltipFact::Show(const TooltipWords::Fact& fact) {
  ::Show(*icon, fact.icon);
  Say(*text, fact.text);
  Say(*more, fact.more);
  Say(*value, fact.value);
}

bool WordsTooltip::Fill(Object& target) {
  // Without content or words nothing is touched, and told_ keeps its former control.
  std::optional<TooltipWords> words = content ? content->tell(target) : std::nullopt;
  if (!words) return false;
  told_ = target;
  ::Show(*icon, words->icon);
  Say(*title, words->title);
  // Bright colours would be lost on the pale box.
  title->colour.reset();
  if (words->titleColour) title->colour = words->titleColour->Mix(Theme::Get().colours.ink, 0.5f);
  // The title's parent goes only when both are empty: an icon alone still shows.
  title->object->Parent()->SetActive(!words->title.empty() || !words->icon.empty());
  Say(*descr, words->descr);
  facts.Show(words->facts, [](TooltipFact& row, const TooltipWords::Fact& fact) { row.Show(fact); });
  static_cast<Rows*>(facts)->object->SetActive(!words->facts.empty());
  return true;
}

void WordsTooltip::Hide(bool withAnimation) { QevTooltip::Hide(withAnimation && !(content && content->closesAtOnce)); }

void WordsTooltip::OnFrame() {
  QevTooltip::OnFrame();
  // Fill runs last, only for contents that count.
  if (IsAlreadyOpened() && content && content->counts && told_ && !Fill(*told_)) Hide(true);
}

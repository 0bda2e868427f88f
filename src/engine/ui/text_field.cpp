/*
 * Edits one line of UTF-8 text with a caret, a selection, the clipboard and a sideways scroll.
 * caret_ and anchor_ are byte positions in text_, kept at the starts of letters; for a password
 * they are translated to and from the dots that are shown. Typing, pasting, cutting and deleting
 * all go through Write, which replaces the selection and hands the result to Set for cleaning,
 * filtering and limiting. Caret moves go through MoveTo, which also scrolls and restarts the
 * blinking.
 */
#include "engine/ui/text_field.h"

#include "engine/input/keyboard.h"
#include "engine/paint/parts.h"
#include "engine/ui/ui.h"
#include "engine/world/world.h"

DESCRIBE(TextField) {
  type.Base<Rect>();
  FIELDS(placeholder, fault, password, limit, writesOn);
  type.FieldAs("text", &TextField::text_);
}

namespace {
constexpr double BLINK = 0.5;
constexpr float CARET = 3, FIELD_HEIGHT = 68;
constexpr std::string_view DOT = "•";

// UTF-8 marks the later bytes of a letter with the top bits 10.
bool IsInside(char byte) { return (byte & 0xC0) == 0x80; }  // of a letter, not its start
// In "aé", three bytes long, this steps from 3 to 1, over both bytes of the é. At 0 it stays.
int LetterBefore(const std::string& text, int at) {
  if (at > 0) --at;
  while (at > 0 && IsInside(text[size_t(at)])) --at;
  return at;
}
int LetterAfter(const std::string& text, int at) {
  if (at < int(text.size())) ++at;
  while (at < int(text.size()) && IsInside(text[size_t(at)])) ++at;
  return at;
}
int CountLetters(std::string_view text) {
  return int(std::count_if(text.begin(), text.end(), [](char c) { return !IsInside(c); }));
}
// A first byte of the form 11110xxx starts a letter of four bytes, which takes a surrogate pair in
// UTF-16. The position must be the start of a letter.
int UnitsAt(const std::string& text, int at) { return (text[size_t(at)] & 0xF8) == 0xF0 ? 2 : 1; }
int CountUnits(const std::string& text) {
  int units = 0;
  for (int at = 0; at < int(text.size()); at = LetterAfter(text, at)) units += UnitsAt(text, at);
  return units;
}
// Shortened to so many UTF-16 units: letters of four bytes count as two.
std::string Limited(std::string text, int limit) {
  int units = 0;
  // Cuts before the letter that would pass the limit, never within one: "ab" and an emoji count 4,
  // so a limit of 3 leaves "ab". A limit of 0 or less leaves nothing.
  for (int at = 0; at < int(text.size()); at = LetterAfter(text, at)) {
    units += UnitsAt(text, at);
    if (units > limit) return text.substr(0, size_t(at));
  }
  return text;
}
std::string OnOneLine(std::string text) {
  // For a text of line breaks alone the search gives npos, and npos + 1 is 0, so all of it goes.
  text.erase(text.find_last_not_of("\r\n") + 1);  // often copied with it
  std::ranges::replace_if(
      text, [](char c) { return c == '\n' || c == '\t'; }, ' ');
  // Runs after the replacing, so "a\r\nb" becomes "a b": the break is a space by now and the \r
  // falls away. The cast keeps the bytes of letters beyond ASCII, which are negative where char is
  // signed.
  std::erase_if(text, [](char c) { return uint8_t(c) < 32 || c == 127; });
  return text;
}
TextLayout Laid(const std::string& shown) { return TextLayout(shown, Theme::Get().texts.name); }
}  // namespace

TextField::TextField() { touch = Touch::Solid; }

bool TextField::HasFocus() const { return Pointers::Get().Focused() == this; }
void TextField::Focus() {
  if (HasFocus()) return;
  Pointers::Get().Focus(this);
  MoveTo(int(text_.size()), false);
  // The selection and the flag are set last because OnFocus resets both.
  anchor_ = 0;
  isSuggested_ = true;
}

// Takes the text as it is, without cleaning, filter or limit, and puts the caret at its end.
void TextField::SetQuietly(std::string text) {
  if (text == text_) return;
  text_ = std::move(text);
  caret_ = anchor_ = int(text_.size());
  KeepCaretInView();
}

void TextField::Set(std::string text) {
  text = OnOneLine(std::move(text));
  // The filter runs before the limit, so the limit counts what the filter has left.
  if (filter) text = filter(std::move(text));
  if (limit > 0) text = Limited(std::move(text), limit);
  if (text == text_) return;
  SetQuietly(std::move(text));
  // Raised with a copy, since a listener may change text_ while others still read the argument.
  onChange.Raise(std::string(text_));
}

std::string TextField::Shown() const {
  if (!password) return text_;
  std::string dots;
  for (int i = CountLetters(text_); i > 0; --i) dots += DOT;
  return dots;
}
int TextField::ToShown(int byte) const {
  // A dot has three bytes, so in the password "aé" the end at byte 3 becomes 2 * 3 = 6.
  return password ? CountLetters(std::string_view(text_).substr(0, size_t(byte))) * int(DOT.size()) : byte;
}

int TextField::ByteAt(vec2 onCanvas) const {
  Area room = FieldText({0, 0, Size().x, Size().y});
  TextLayout laid = Laid(Shown());
  float scrolled = HasFocus() ? scrolled_ : 0;
  // Right to left, the text hangs from the right side, and scrolling moves it to the right instead
  // of the left.
  float left = Language::IsRightToLeft() ? room.Right() - laid.Size().x + scrolled : room.x - scrolled;
  int byte = laid.ByteAt(FromCanvas(onCanvas).x - left);
  if (!password) return std::clamp(byte, 0, int(text_.size()));
  int at = 0;
  // Dots are turned back into letters and these into bytes: byte 6 of the dots is two letters,
  // which in "aé" ends at byte 3.
  for (int letters = byte / int(DOT.size()); letters > 0; --letters) at = LetterAfter(text_, at);
  return at;
}

void TextField::KeepCaretInView() {
  float room = FieldText({0, 0, Size().x, Size().y}).w - CARET;
  TextLayout laid = Laid(Shown());
  float at = laid.CaretAt(ToShown(caret_));
  // Right to left, scrolling counts from the text's right end, so the caret's distance does too.
  if (Language::IsRightToLeft()) at = laid.Size().x - at;
  // Moves no further than needed: with room for 100 and the caret at 150, anything from 50 to 150
  // shows it, so a scroll of 0 becomes 50 and one of 70 stays.
  scrolled_ = std::clamp(scrolled_, std::max(at - room, 0.0f), at);
  scrolled_ = std::min(scrolled_, std::max(laid.Size().x - room, 0.0f));  // no gap after a text that has room
  if (World::Exists()) blinkFrom_ = World::Get().screen.time;
}

void TextField::MoveTo(int byte, bool selects) {
  caret_ = byte;
  if (!selects) anchor_ = byte;
  KeepCaretInView();
}

void TextField::OnPointerDown(const PointerEvent& e) {
  // After Focus, the first press only uses up isSuggested_ and leaves the selection alone; the
  // next one places the caret.
  if (!IsInteractable() || (HasFocus() && std::exchange(isSuggested_, false))) return;
  int byte = ByteAt(e.at);  // of what is seen now: without the focus, its beginning
  Pointers::Get().Focus(this);
  MoveTo(byte, false);
}
void TextField::OnDrag(const PointerEvent& e) { MoveTo(ByteAt(e.at), true); }

void TextField::OnFocus(bool has) {
  isSuggested_ = false;
  ShowKeyboard(has);
  blinkFrom_ = World::Get().screen.time;
  anchor_ = caret_;
  // With writesOn, losing the focus doesn't count as ending the line.
  if (!has && !writesOn) onEnd.Raise(std::string(text_));  // a copy: whoever sends a line off empties the field at once
}
// Its window may still be opening, and can change its size.
void TextField::OnLateFrame() {
  if (!HasFocus()) return;
  Area seen = OnCanvas();
  PlaceSuggestions(Ui::Get().ToPixel({seen.x, seen.y}), Ui::Get().ToPixel({seen.w, seen.h}));
}
void TextField::OnDisable() {
  if (HasFocus()) Pointers::Get().Focus(nullptr);
}

void TextField::Write(const std::string& more) {
  isSuggested_ = false;
  int from = std::min(caret_, anchor_), to = std::max(caret_, anchor_);
  std::string after = text_.substr(size_t(to));
  std::string added = OnOneLine(more);
  // With a limit of 10 and two of eight plain letters selected, six stay and four may come in.
  // Left to Set alone, the limit would cut the end of the old text instead.
  if (limit > 0)  // what stands there already stays whole
    added = Limited(std::move(added), limit - CountUnits(text_.substr(0, size_t(from)) + after));
  // Set raises onChange, and a listener may destroy this field; nothing of it may be touched then.
  Ref<TextField> alive = *this;
  Set(text_.substr(0, size_t(from)) + added + after);
  if (!alive) return;
  // Counted from the end, because the filter may have changed the length of what was added. The
  // clamp covers a listener that has put in another text.
  int end = int(text_.size()) - int(after.size());
  MoveTo(std::clamp(end, 0, int(text_.size())), false);
}

void TextField::OnText(const std::string& text) {
  if (interactable) Write(text);
}

void TextField::Copy(bool cuts) {
  int from = std::min(caret_, anchor_), to = std::max(caret_, anchor_);
  // A password never reaches the clipboard, neither by copying nor by cutting.
  if (password || from == to) return;
  Clipboard::Set(text_.substr(size_t(from), size_t(to - from)));
  if (cuts) Write("");
}

bool TextField::OnKey(const InputEvent& e) {
  // A field that can't be used swallows every key but Back, which still takes the focus away.
  if (!interactable && e.key != Key::Back) return true;
  int end = int(text_.size());
  bool selected = caret_ != anchor_;
  if (e.control) switch (e.key) {
      case Key::A:
        anchor_ = 0;
        caret_ = end;
        return true;
      case Key::C:
      case Key::X:
        Copy(e.key == Key::X);
        return true;
      case Key::V:
        Write(Clipboard::Get());
        return true;
      default:
        break;
    }
  switch (e.key) {
    case Key::Left:
    case Key::Right: {
      // Left goes back in the text, but forwards where the language runs right to left.
      bool back = (e.key == Key::Left) != Language::IsRightToLeft();
      MoveTo(back ? LetterBefore(text_, caret_) : LetterAfter(text_, caret_), e.shift);
      return true;
    }
    case Key::Home:
      MoveTo(0, e.shift);
      return true;
    case Key::End:
      MoveTo(end, e.shift);
      return true;
    case Key::Backspace:
    case Key::Delete:
      // Without a selection, the neighbouring letter is selected first, so that Write removes it
      // whole. At the end of the text in that direction the selection stays empty and nothing
      // changes.
      if (!selected) anchor_ = e.key == Key::Backspace ? LetterBefore(text_, caret_) : LetterAfter(text_, caret_);
      Write("");
      return true;
    case Key::Enter:
      // A line sent this way keeps the focus and raises onEnd but not onEnter. With writesOn and
      // no text, Enter gives up the focus and raises onEnter alone.
      if (writesOn && !text_.empty()) {
        onEnd.Raise(std::string(text_));
        return true;
      }
      Pointers::Get().Focus(nullptr);
      onEnter.Raise();
      return true;
    case Key::Back:
      Pointers::Get().Focus(nullptr);
      return true;
    default:
      return e.key >= Key::A || e.key == Key::Space;  // letters arrive as text; nobody else takes them for commands
  }
}

void TextField::Draw(DrawContext& on) {
  std::string shown = Shown();
  bool focused = HasFocus();
  double since = World::Get().screen.time - blinkFrom_;
  // The caret is lit for the first half second after a move, then dark for the next: 0.7 / 0.5
  // gives 1, which is odd. A position of -1 stands for no caret.
  bool lit = focused && int(since / BLINK) % 2 == 0;
  DrawField(on.painter, on.area,
            {shown, placeholder.Get(), fault.Get(), focused, lit ? ToShown(caret_) : -1,
             ToShown(std::min(caret_, anchor_)), ToShown(std::max(caret_, anchor_)), focused ? scrolled_ : 0});
}

Rect::Wish TextField::MeasureWidth() { return {160, 320}; }
Rect::Wish TextField::MeasureHeight(float) { return {Theme::Get().sizes.touch, FIELD_HEIGHT}; }

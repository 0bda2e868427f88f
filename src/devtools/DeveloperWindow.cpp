/*
 * Runs a stack of panels, of which the last is shown as rows. Show pushes a page and Back pops it,
 * each with the scroll offset of the page below. What is pressed or written in a row goes through
 * Do, which tells the result or the fault and marks the page stale; OnFrame then fills it anew.
 * Rows are reused between fills, so each Show of a row sets all its parts again and carries over
 * what somebody is writing. Pages with something unsent are handed to DeveloperMenu when the
 * window is disabled, and taken up again by the next window.
 */
#include "devtools/DeveloperWindow.h"

#include "devtools/Cheats.h"
#include "devtools/DeveloperMenu.h"
#include "devtools/DraggableGUI.h"
#include "devtools/Stand.h"
#include "engine/input/input.h"
#include "engine/ui/ui.h"
#include "engine/world/world.h"
#include "windows/common/popups/ErrorMessageManager.h"

DESCRIBE(DeveloperRow) {
  type.Base<Component>();
  FIELDS(label, value, field, buttons, mark, picture, icon, progress, slider, dark);
}
DESCRIBE(DeveloperWindow) {
  type.Base<QevWindow>();
  FIELDS(path, message, back, pin, search, scroll, stage, beside, rows);
}

namespace {
constexpr size_t PAGES_NAMED = 3;

DeveloperWindow& TheWindow() { return QevWindow::Of<DeveloperWindow>(); }

bool Contains(const std::string& text, const std::string& part) {
  // The cast to uint8_t is needed because tolower is undefined for negative chars, which bytes of
  // UTF-8 text can be.
  auto same = [](char a, char b) { return std::tolower(uint8_t(a)) == std::tolower(uint8_t(b)); };
  return std::search(text.begin(), text.end(), part.begin(), part.end(), same) != text.end();
}

std::string ValueOf(const Panel::Row& row) {
  try {
    return row.value ? row.value() : "";
  } catch (const Cheats::Fault& fault) {
    return fault.why;
  }
}

// By its name, by what it says or by what can be pressed there.
bool IsFound(const Panel::Row& row, const std::string& words) {
  return row.isForAll || Contains(row.label, words) || Contains(ValueOf(row), words) ||
         std::any_of(row.buttons.begin(), row.buttons.end(),
                     [&](auto& button) { return Contains(button.label, words); });
}
}  // namespace

void DeveloperRow::OnCreate() {
  field->onChange.Add(this, [this](const std::string& text) {
    // A live row writes with each change and goes past Do, so no message is told and no deed is
    // counted for a single letter.
    if (!row_.isLive) return;
    row_.write(text);
    TheWindow().Refresh();
  });
  field->onEnd.Add(this, [this](const std::string& text) {
    if (!row_.write || HoldsWords() || text == Value()) return;  // another row may have taken its place
    // The function is copied, because the deed may show another page, which replaces row_ while it
    // still runs.
    TheWindow().Do(row_.label, [write = row_.write, text] { write(text); });
  });
  if (!slider) return;
  slider->onChange.Add(this, [this](float to) {
    if (row_.range.set) row_.range.set(to);
    Refresh();
  });
  // While it is dragged the slider sets its value directly. The empty deed on release counts it
  // once, so that the page and the pinned panes are read anew.
  slider->onRelease.Add(this, [this] { TheWindow().Do(row_.label, [] {}); });
}

void DeveloperRow::Show(const Panel::Row& row) {
  // Must be asked before row_ is replaced. Words for a button survive a refill of the same row,
  // but not a change to another label.
  bool isNew = row.label != row_.label;
  row_ = row;
  if (mark) mark->object->SetActive(!row.mark.empty());
  if (mark && !row.mark.empty()) mark->fill = row.mark;
  if (picture) picture->object->SetActive(bool(row.picture));
  if (picture && row.picture) row.picture(*picture);
  if (icon) icon->object->SetActive(!row.icon.empty());
  if (icon) icon->icon = row.icon;
  dark->SetActive(row.isDark);
  label->colour = value->colour = row.isDark ? std::optional(Colour::Hex(0xffffff)) : std::nullopt;
  label->text = row.label;
  if (label->style != "small") label->style = row.value || row.write || !row.buttons.empty() ? "name" : "value";
  (row.write ? field->object : value->object)->name = row.name.empty() ? "value" : row.name;
  field->object->SetActive(bool(row.write));
  field->placeholder = row.hint;
  field->limit = row.limit;
  field->password = row.isSecret;
  value->object->SetActive(row.value && (!row.write || row.takesWords));
  if (HoldsWords() && isNew) field->SetQuietly("");
  if (progress) progress->object->SetActive(bool(row.progress));
  if (progress) progress->fill = row.fill;
  if (slider) slider->object->SetActive(bool(row.range.set));
  if (slider && row.range.set) {
    slider->lowest = row.range.lowest, slider->highest = row.range.highest, slider->places = row.range.places;
    slider->object->name = row.name.empty() ? "slider" : row.name;
  }
  buttons.Show(row.buttons, [this](Button& button, const Panel::Button& wanted) {
    // Compared before the label is overwritten. The time is shared by all buttons of the row, so a
    // new label on one holds back the others too.
    if (button.label != wanted.label) changedAt_ = World::Get().screen.time;
    button.label = wanted.label;
    button.fill = wanted.isOn ? "green" : wanted.fill;
    button.object->name = wanted.name.empty() ? "button" : wanted.name;
    // The same button is shown again with each fill; without this, one press would also do what
    // earlier fills had added.
    button.onPress.RemoveAll(this);
    button.onPress.Add(this, [this, wanted](Pressable&) {
      if (TheWindow().HasJustTurned() || DeveloperWindow::IsPressedTwice(changedAt_)) return;
      // The next entry comes under the finger, and the next letter would be another.
      if (wanted.label == "Remove" || wanted.label == "Send") changedAt_ = World::Get().screen.time;
      // A field without a value of its own holds the words for the button.
      std::string what = row_.label.empty() ? wanted.label : row_.label + ", " + wanted.label;
      // The words are written first, so that the press finds them. If either throws, the field is
      // not emptied and they can be sent again.
      TheWindow().Do(what, [this, wanted, write = row_.write] {
        if (write && HoldsWords()) write(Written());
        wanted.press();
        if (wanted.empties) field->SetQuietly("");
      });
    });
  });
  Refresh();
}

std::string DeveloperRow::Value() const { return ValueOf(row_); }

void DeveloperRow::Refresh() {
  if (progress && row_.progress) progress->value = row_.progress();
  if (slider && row_.range.get) slider->SetQuietly(row_.range.get());
  if (!row_.value) return;
  std::string now = Value();
  // With takesWords the value has a text of its own and the field is left alone. Otherwise both
  // share the field, which is not touched while it has the focus.
  if (!row_.write || row_.takesWords)
    value->text = now;
  else if (!field->HasFocus())
    field->SetQuietly(now);
}

void DeveloperRow::HandWriting(DeveloperRow& to, const std::string& text) {
  // This leans on onEnd, which writes nothing when the text equals Value().
  field->SetQuietly(Value());  // so that nothing is written here
  to.field->Focus();
  to.field->SetQuietly(text);
}

void DeveloperWindow::OnCreate() {
  QevWindow::OnCreate();
  back->onPress.Add(this, [this](Pressable&) {
    message->text = "";
    Back();
  });
  pin->onPress.Add(this, [this](Pressable&) { Pin(); });
  search->onChange.Add(this, [this](const std::string&) { isStale_ = true; });
  if (auto* menu = World::Get().Find<DeveloperMenu>(); menu && !menu->unsent.empty()) {
    pages_ = {*Panel::Find("Menu")};
    pages_.insert(pages_.end(), menu->unsent.begin(), menu->unsent.end());
    // There is one offset for each page but the top one: with the menu and two unsent pages that
    // makes three pages and two offsets, all zero. Back relies on this when it pops both.
    offsets_.resize(menu->unsent.size());
    isStale_ = true;
  }
}

void DeveloperWindow::Open() {
  if (!IsSeen()) QevWindow::Open();
  if (pages_.empty()) Show(*Panel::Find("Menu"));
}

void DeveloperWindow::Show(const Panel& panel) {
  for (int i = 0; i < rows.Count(); ++i)
    if (rows[i].IsWritten()) Pointers::Get().Focus(nullptr);  // he wrote it on the page before
  // Pushed before the page changes, as it is the offset of the page that will lie below.
  if (!pages_.empty()) offsets_.push_back(scroll->Offset());
  pages_.push_back(panel);
  search->SetQuietly("");
  message->text = "";
  showsBeside_ = false;
  Turn();
  Fill();
  scroll->SetOffset(0);
  if (!IsSeen()) QevWindow::Open();
}

void DeveloperWindow::Turn() {
  ++turns_;
  turnedAt_ = World::Get().screen.time;
}
bool DeveloperWindow::HasJustTurned() const { return IsPressedTwice(turnedAt_); }
bool DeveloperWindow::IsPressedTwice(double changed) { return World::Get().screen.time - changed < PRESSED_TWICE; }

void DeveloperWindow::Back() {
  if (pages_.size() < 2) return Close(true);
  std::string loses = pages_.back().unsent ? pages_.back().unsent() : "";
  // The first press only warns and starts the time. If that was at 10.0 s, a press at 10.2 warns
  // again without starting it anew, and one at 10.4 drops the page. Other unsent things than those
  // told of start over.
  if (!loses.empty() && (loses != lost_ || HasJustTurned())) {
    if (loses != lost_) turnedAt_ = World::Get().screen.time;
    lost_ = loses;
    return Tell(loses + " not sent yet: press Back again to drop it");
  }
  lost_.clear();
  pages_.pop_back();
  float offset = offsets_.back();
  offsets_.pop_back();
  search->SetQuietly("");
  showsBeside_ = false;
  Turn();
  Fill();
  // The scroll view needs the refilled page's length before it can go back to the old offset.
  Ui::Get().LayOut();  // it is as long as it was
  scroll->SetOffset(offset);
}

void DeveloperWindow::Pin() {
  DraggableGUI::FindAndEnable(pages_.back());
  Close(true);
}

void DeveloperWindow::Fill() {
  isStale_ = false;
  std::string way = pages_.size() > PAGES_NAMED ? "..." : "";
  // Names the last three pages: A to E give "... / C / D / E", while two give "A / B".
  for (size_t i = pages_.size() - std::min(pages_.size(), PAGES_NAMED); i < pages_.size(); ++i)
    way += (way.empty() ? "" : " / ") + pages_[i].title;
  path->text = way;
  std::vector<Panel::Row> all = pages_.back().RowsOrWhyNot();
  if (!search->Get().empty()) std::erase_if(all, [&](const Panel::Row& row) { return !IsFound(row, search->Get()); });
  ShowRows(all);
  stage->SetActive(bool(pages_.back().beside));
}

// Rows come and go with what is written. Whoever writes goes on in his, wherever it stands now.
void DeveloperWindow::ShowRows(const std::vector<Panel::Row>& all) {
  int writes = 0;
  while (writes < rows.Count() && !rows[writes].IsWritten()) ++writes;
  bool isWritten = writes < rows.Count();
  // Name and text are taken before rows.Show, which may put another entry into this row and empty
  // its field.
  const auto name = isWritten ? NameOf(writes) : RowName();
  const std::string text = isWritten ? rows[writes].Written() : "";
  rows.Show(all, [](DeveloperRow& row, const Panel::Row& wanted) { row.Show(wanted); });
  for (int i = 0; isWritten && i < rows.Count(); ++i)
    if (i != writes && NameOf(i) == name) rows[writes].HandWriting(rows[i], text);
}

DeveloperWindow::RowName DeveloperWindow::NameOf(int row) const {
  RowName name{rows[row].Name(), 0};
  // Rows of the same name are told apart by their order: under "Gold", "Add", "Add" the last is
  // ("Add", 1).
  for (int i = 0; i < row; ++i) name.second += rows[i].Name() == name.first;
  return name;
}

// Once the page has been laid out, so that it knows how much room there is.
void DeveloperWindow::ShowBeside() {
  // The flag is set before anything is drawn, so a page whose picture fails is not tried again
  // each frame, only after a deed or a turn.
  if (std::exchange(showsBeside_, true)) return;
  Stand::Clear(*beside);
  if (!pages_.back().beside) return;
  try {
    pages_.back().beside(*beside);
  } catch (const Cheats::Fault& fault) {
    Tell(fault.why);
  }
}

void DeveloperWindow::OnDisable() {
  if (IsOpened() && beside) Stand::Clear(*beside);
  showsBeside_ = false;
  ++turns_;
  if (auto* menu = World::Get().Find<DeveloperMenu>()) {
    // All pages are copied first and those with nothing to lose are dropped, so an empty list also
    // clears what an earlier window left there.
    menu->unsent = pages_;
    std::erase_if(menu->unsent, [](const Panel& page) { return !page.unsent || page.unsent().empty(); });
  }
  QevWindow::OnDisable();
}

void DeveloperWindow::Do(const std::string& what, const std::function<void()>& deed) {
  // If the deed opens or leaves a page, the count differs afterwards and no "done" is told over
  // the new page.
  size_t page = pages_.size();
  std::string named = what.substr(0, what.find('\n'));  // there is room for one line
  Tell("");
  lost_.clear();  // whoever goes on is told anew
  // Counted before it runs, so a deed that ends in a fault makes the pinned panes look again as
  // well.
  ++deeds_;
  try {
    deed();
    bool hasSaidIt = !message->text.IsEmpty() || page != pages_.size();
    if (!hasSaidIt && IsSeen()) Tell(named + ": done");
  } catch (const Cheats::Fault& fault) {
    Tell(named + ": " + fault.why);
  }
  // Reached after a Fault too, since a deed may have changed something before it failed.
  isStale_ = true;
  showsBeside_ = false;
  sinceDeed_ = 0;
}

void DeveloperWindow::Tell(const std::string& words) {
  message->text = words;
  if (!IsSeen() && !words.empty()) ErrorMessageManager::Instance().ShowSuccess(words);
}

void DeveloperWindow::OnFrame() {
  if (!IsOpened() || pages_.empty()) return;
  if (Input::Get().IsHeld(World::Get().screen)) return;  // what he presses stays under the finger
  // The picture beside waits for a later frame, when the new rows have been laid out.
  if (isStale_) return Fill();
  ShowBeside();
  sinceDeed_ += World::Get().screen.step;
  if ((untilLook_ -= World::Get().screen.step) > 0) return;
  untilLook_ = BETWEEN_LOOKS;
  // For five seconds after a deed whole pages are made anew, about every quarter of a second, so
  // rows can still appear or vanish. Later only the values in the present rows are read.
  // sinceDeed_ starts at the limit, so a fresh window begins with the latter.
  if (sinceDeed_ < ANSWERS_COME) return Fill();
  for (int i = 0; i < rows.Count(); ++i) rows[i].Refresh();
}

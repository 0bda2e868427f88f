/*
 * Keeps the list of named pages and builds the common kinds of row, while DeveloperWindow does the
 * showing. Pages enter the list through Panel::Entry objects, which other files construct as
 * static objects, and they are found there by title. A page reaches the window through Open, which
 * lets it reset its choices first. Its rows come from a function, and a fault thrown there can be
 * turned into a row that tells the reason. The row builders keep their callbacks by value, so a
 * row can be used after its builder has returned.
 */
#include "devtools/Panel.h"

#include "devtools/Cheats.h"
#include "devtools/DeveloperWindow.h"

namespace {
// The list is made at its first use. Entries in several files register during static
// initialization, whose order between files is not fixed, so a plain global could be used before
// it was constructed.
std::vector<Panel>& AllPanels() {
  static std::vector<Panel> panels;
  return panels;
}
}  // namespace

const std::vector<Panel>& Panel::All() { return AllPanels(); }

Panel::Entry::Entry(std::string title, std::function<std::vector<Row>()> rows, std::function<void(Image&)> beside,
                    std::function<void()> begins) {
  auto& all = AllPanels();
  // Finds the first title that sorts after the new one, which keeps the list in order without
  // sorting: "Clan chat" goes in before "Clan chest". Equal titles stay in the order in which they
  // came.
  auto after = std::find_if(all.begin(), all.end(), [&](const Panel& p) { return p.title > title; });
  // The values follow the order of Panel's fields, and the nullptr stands for `unsent`. Inserting
  // can move the other panels, so a pointer from Find holds until the next registration.
  all.insert(after, {std::move(title), std::move(rows), std::move(beside), nullptr, std::move(begins)});
}

// The title has to match exactly, capitals included. Null if there is no such page.
const Panel* Panel::Find(std::string_view title) {
  auto found = std::find_if(All().begin(), All().end(), [&](const Panel& p) { return p.title == title; });
  return found == All().end() ? nullptr : &*found;
}

void Panel::Open(const Panel& panel) {
  // Runs before the window gets the panel, so the first rows are already made from the fresh
  // choices.
  if (panel.begins) panel.begins();
  QevWindow::Of<DeveloperWindow>().Show(panel);
}
void Panel::Back() { QevWindow::Of<DeveloperWindow>().Back(); }
// The cast gives null when another kind of window is on top, or none, and that becomes false.
bool Panel::AreOpen() { return dynamic_cast<DeveloperWindow*>(QevWindow::GetCurrentOpenedWindow()); }
void Panel::Tell(const std::string& words) { QevWindow::Of<DeveloperWindow>().Tell(words); }
void Panel::CloseAll() {
  if (AreOpen()) QevWindow::Of<DeveloperWindow>().Close(false);
}

// Catches faults of the tools and nothing else; other exceptions go on to the caller.
std::vector<Panel::Row> Panel::RowsOrWhyNot() const {
  try {
    return rows();
  } catch (const Cheats::Fault& fault) {
    return {{"There is nothing to show: " + fault.why}};
  }
}

void Panel::Choose(const std::string& title, std::vector<std::string> names,
                   std::function<void(const std::string&)> take) {
  // Each button gets its own copies of the name and of what to do with it, as it is pressed long
  // after the loop has ended.
  Open({title, [names = std::move(names), take = std::move(take)] {
          std::vector<Row> rows;
          for (const std::string& name : names)
            rows.push_back({name,
                            {},
                            {{"Take",
                              [name, take] {
                                Back();  // a fault of what follows is told there
                                take(name);
                              },
                              name}}});
          return rows;
        }});
}

// Makes the page without opening it, which Confirm does. There is no button for "no": whoever
// leaves the page has declined.
Panel Panel::Question(const std::string& question, std::function<void()> deed) {
  return {"Are you sure?", [=] {
            return std::vector<Row>{{question, {}, {{"Yes", [deed] {
                                                       // The question is closed first, so a page that the
                                                       // deed opens lies on top of the one below and is not
                                                       // closed in its place.
                                                       Back();
                                                       deed();
                                                     }}}}};
          }};
}

Panel::Row Panel::Shows(const std::string& label, std::function<std::string()> value, const std::string& name) {
  return {.label = label, .value = std::move(value), .name = name};
}

Panel::Row Panel::Number(const std::string& label, const std::string& name, std::function<int()> get,
                         std::function<void(int)> set) {
  Row row = Shows(
      label, [get] { return std::to_string(get()); }, name);
  row.write = [set](const std::string& text) {
    // The limits keep the number well inside an int, which ends at 2,147,483,647. Narrower ones
    // are left to `set`, as with the amount of orbs in the clan chat.
    constexpr int MOST = 1'000'000'000;
    set(Cheats::Words({text}).Number("value", -MOST, MOST));
  };
  return row;
}

Panel::Row Panel::Switch(const std::string& label, const std::string& name, std::function<bool()> isOn,
                         std::function<void(bool)> set) {
  Row row = Shows(label, [isOn] { return std::string(isOn() ? "on" : "off"); });
  // The state is read at the press, so it turns what holds then and not what was drawn. The name
  // goes to the button and not to the value.
  row.buttons = {{"Switch", [isOn, set] { set(!isOn()); }, name}};
  return row;
}

Panel::Row Panel::Choice(const std::string& label, const std::string& name, std::function<std::string()> chosen,
                         std::function<std::vector<std::string>()> names,
                         std::function<void(const std::string&)> take) {
  Row row = Shows(label, std::move(chosen));
  // The names are asked for at the press, so the page offers those of that moment.
  row.buttons = {{"Choose", [=] { Choose(label, names(), take); }, name}};
  return row;
}

Panel::Row Panel::Asks(const std::string& label, const std::string& hint, const std::string& button,
                       std::function<void(const std::string&)> deed) {
  // Shared by the field, which writes the text, and the button, which reads it, since both outlive
  // this call. Until something is written the deed gets an empty text, and it has to cope with
  // that itself.
  auto words = std::make_shared<std::string>();
  return {label, {}, {{button, [=] { deed(*words); }}}, [words](const std::string& text) { *words = text; }, hint};
}

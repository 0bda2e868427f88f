#pragma once
#include "engine/standard.h"

class Image;
class Thumbnail;

namespace devtools {  // windows are made of panels of another kind
// A page of the developer's tools, as plain rows: the window that shows them knows nothing of what they do.
struct Panel {
  struct Button {
    std::string label;
    std::function<void()> press;  // may throw Cheats::Fault
    std::string name = "";        // of the control, by which scripts find it in any window: "m_skipButton"
    bool isOn = false;            // as things stand: the one of several that is chosen
    std::string fill = "cream";   // otherwise
    bool empties = false;         // the row's field, afterwards
  };
  struct Range {
    float lowest = 0, highest = 1;
    int places = 0;  // where it can stand; 0: anywhere
    std::function<float()> get = nullptr;
    std::function<void(float)> set = nullptr;
  };
  struct Row {
    std::string label;
    std::function<std::string()> value = nullptr;  // follows by itself
    std::vector<Button> buttons = {};
    std::function<void(const std::string&)> write = nullptr;  // the value can be written; may throw Cheats::Fault
    std::string hint = "";                                    // what is to be written there
    int limit = 0;                                            // its longest, in UTF-16 units; 0: any
    bool isSecret = false;                                    // what is written is not shown
    std::string icon = "";
    std::function<void(Thumbnail&)> picture = nullptr;  // draws it
    std::string name = "";                              // of the control that shows the value or takes it
    bool takesWords = false;                            // the field holds words for the buttons, beside the value
    bool isLive = false;                                // each letter counts at once: other rows follow it
    std::function<float()> progress = nullptr;          // 0 to 1, as a bar
    std::string fill = "green";                         // of that bar
    Range range = {};                                   // can be set by a slider
    std::string mark = "";                              // a spot before it, in that fill of the theme
    bool isDark = false;                                // on a ground for pale colours
    bool isForAll = false;                              // a search leaves it: what sends all rows, for example
  };

  std::string title;
  std::function<std::vector<Row>()> rows;         // made anew after each deed; may throw Cheats::Fault
  std::function<void(Image&)> beside = nullptr;   // draws what is seen beside the rows, likewise
  std::function<std::string()> unsent = nullptr;  // "3 changes are": what would be lost if it was left now
  std::function<void()> begins = nullptr;         // whoever opens it finds no choices of an earlier time
  std::vector<Row> RowsOrWhyNot() const;

  // Named pages of the menu, registered in the file that has them:
  //   PANEL("Chests") { return {{"Waiting", [] { return ...; }}, ...}; }
  struct Entry {
    Entry(std::string title, std::function<std::vector<Row>()> rows, std::function<void(Image&)> beside = nullptr,
          std::function<void()> begins = nullptr);
  };
  static const std::vector<Panel>& All();  // by title
  static const Panel* Find(std::string_view title);
  static void Open(const Panel& panel);  // on top of the one that is shown
  static void Back();                    // to the one below
  static void CloseAll();                // what was done is to be seen
  static bool AreOpen();
  static void Tell(const std::string& words);  // below the rows, or over the game
  // One of these names, on a page of its own.
  static void Choose(const std::string& title, std::vector<std::string> names,
                     std::function<void(const std::string&)> take);
  static Panel Question(const std::string& question, std::function<void()> deed);
  static void Confirm(const std::string& question, std::function<void()> deed) { Open(Question(question, deed)); }
  // What most rows are. `name` is that of the control.
  static Row Shows(const std::string& label, std::function<std::string()> value, const std::string& name = "");
  static Row Number(const std::string& label, const std::string& name, std::function<int()> get,
                    std::function<void(int)> set);
  static Row Switch(const std::string& label, const std::string& name, std::function<bool()> isOn,
                    std::function<void(bool)> set);
  static Row Choice(const std::string& label, const std::string& name, std::function<std::string()> chosen,
                    std::function<std::vector<std::string>()> names, std::function<void(const std::string&)> take);
  // A row whose button does something with the words that are written there.
  static Row Asks(const std::string& label, const std::string& hint, const std::string& button,
                  std::function<void(const std::string&)> deed);
};
}  // namespace devtools
using devtools::Panel;

#define PANEL(title) PANEL_NUMBERED(__COUNTER__, title)
#define PANEL_NUMBERED(number, title) PANEL_WITH(number, title)
#define PANEL_WITH(number, itsTitle)                                \
  static std::vector<Panel::Row> Panel##number();                   \
  static const Panel::Entry panel##number{itsTitle, Panel##number}; \
  static std::vector<Panel::Row> Panel##number()

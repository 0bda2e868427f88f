#pragma once
#include <fstream>

#include "Fate.h"
#include "app/Game.h"
#include "engine/ui/reader.h"

enum class Key;

// What a person does with a game, a step a line, such as `press NAME|WORDS|WHICH|SECONDS`, `back 0.5` or `away 7200`.
// A place is named by what stands there, so that a step can be done again when others before it are left out. All is
// noted as the lines of a script, too.
class Hands {
 public:
  Hands(Game& game, Fate& fate, const std::string& folder);
  void Do(const std::string& step);

  void Press(const Seen& seen);
  void Press(vec2 at);  // on the canvas
  void GoBack();        // the key
  void ComeOnline();    // and all is well outside
  void Pass(double seconds);
  template <class Test>
  bool Until(Test test, double seconds) {
    for (double end = game_.Age() + seconds; !test(); game_.Frame())
      if (game_.Age() > end) return false;
    return true;
  }

  static std::vector<Seen> Pressable();
  static std::string Describe(const Seen& seen);  // which "press" finds again

  // Since the step began: what was pressed, and all that could be read then.
  std::string pressed, read;

 private:
  void ReadScreen();
  void PressNamed(const std::string& place, bool twice);
  void Drag(vec2 from, vec2 to);
  void Wait(double seconds);
  void SetServerDelay(double seconds);
  void Note(const std::string& line) { script_ << line << std::endl; }

  Game& game_;
  Fate& fate_;
  std::ofstream script_;
};

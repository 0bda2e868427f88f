#pragma once
#include "engine/base/type.h"

// What developers can do to the game that runs, by name. Scripts, the developer menu and tests call the same functions.
// A cheat registers itself in the file that has it:
//   CHEAT("Fame", "NUMBER") { User().OverrideFame(words.Number("number", 0, MOST)); }
class Cheats {
 public:
  // What follows the name, read from left to right.
  class Words {
   public:
    Words(std::vector<std::string> words) : words_(std::move(words)) {}
    bool Any() const { return next_ < words_.size(); }
    std::string Text(const char* meaning);
    std::string Text(const char*, std::string otherwise) { return Any() ? Text("") : std::move(otherwise); }
    int Number(const char* meaning, int least, int most);
    int Number(const char* meaning, int least, int most, int otherwise) {
      return Any() ? Number(meaning, least, most) : otherwise;
    }
    // As the code writes it or as a person does: HARD_COIN, HardCoins.
    template <class E>
    E Of(const char* meaning) {
      return static_cast<E>(ValueOf(TypeOf<E>(), meaning));
    }
    template <class E>
    E Of(const char* meaning, E otherwise) {
      return Any() ? Of<E>(meaning) : otherwise;
    }

   private:
    int64_t ValueOf(const Type& type, const char* meaning);
    std::vector<std::string> words_;
    size_t next_ = 0;
  };
  // Thrown by a cheat that can't be done, before it has changed anything.
  struct Fault : std::exception {
    std::string why;
    explicit Fault(std::string reason) : why(std::move(reason)) {}
    const char* what() const noexcept override { return why.c_str(); }
  };

  struct Entry {
    std::string name;
    std::string words;  // as a person reads them; [what may be left out]
    std::function<void(Words&)> deed;
    Entry(std::string name, std::string words, std::function<void(Words&)> deed);
  };
  static const std::map<std::string, Entry>& All() { return Registry(); }
  // Empty when it went well, otherwise what was wrong.
  static std::string Do(const std::string& name, const std::vector<std::string>& words = {});
  // For cheats and buttons that lead to another one: what was wrong is their own fault.
  static void Must(const std::string& name, const std::vector<std::string>& words = {});

 private:
  static std::map<std::string, Entry>& Registry();
};

#define CHEAT(name, words) CHEAT_NUMBERED(__COUNTER__, name, words)
#define CHEAT_NUMBERED(number, name, words) CHEAT_WITH(number, name, words)
#define CHEAT_WITH(number, itsName, itsWords)                                 \
  static void Cheat##number(Cheats::Words& words);                            \
  static const Cheats::Entry cheat##number{itsName, itsWords, Cheat##number}; \
  static void Cheat##number([[maybe_unused]] Cheats::Words& words)

/*
 * Keeps the cheats by name and runs them, reading their words as texts, numbers or enum values.
 * Entries add themselves while static objects are built. Do finds the entry, gives it a new reader
 * and turns a Fault into a message; Must turns that message back into a Fault, so a failure passes
 * through nested cheats. The reader moves forward only, so a cheat must ask for its words in the
 * order they are typed.
 */
#include "devtools/Cheats.h"

#include "data/player/DeveloperMode.h"
#include "engine/base/log.h"
#include "engine/base/plain_text.h"

std::string Cheats::Words::Text(const char* meaning) {
  if (!Any()) throw Fault{std::string("the ") + meaning + " is missing"};
  return words_[next_++];
}

int Cheats::Words::Number(const char* meaning, int least, int most) {
  std::string word = Text(meaning);
  int number;
  if (!ReadNumber(word, number) || number < least || number > most)
    throw Fault{Log::Fill("the {0} must be a number from {1} to {2}, not \"{3}\"",
                          {meaning, std::to_string(least), std::to_string(most), word})};
  return number;
}

int64_t Cheats::Words::ValueOf(const Type& type, const char* meaning) {
  // Drops all but letters and digits and ignores case, so HARD_COIN becomes "hardcoin". The typed
  // "HardCoins" becomes "hardcoins" and matches through the added "s".
  auto plain = [](std::string_view name) {
    std::string letters;
    for (char c : name)
      if (std::isalnum(static_cast<unsigned char>(c))) letters += char(std::tolower(c));
    return letters;
  };
  std::string word = Text(meaning), wanted = plain(word);
  for (auto& [name, value] : type.names)
    if (plain(name) == wanted || plain(name) + "s" == wanted) return value;
  std::string known;
  for (auto& [name, value] : type.names) known += (known.empty() ? "" : ", ") + name;
  throw Fault{"\"" + word + "\" is no " + meaning + ", but: " + known};
}

std::map<std::string, Cheats::Entry>& Cheats::Registry() {
  // Made on the first call, because entries in other files register before main in an order that
  // isn't fixed between files.
  static std::map<std::string, Entry> all;
  return all;
}

Cheats::Entry::Entry(std::string itsName, std::string itsWords, std::function<void(Words&)> itsDeed)
    : name(std::move(itsName)), words(std::move(itsWords)), deed(std::move(itsDeed)) {
  // Each entry sets the same function, so the order of registration doesn't matter.
  DeveloperMode::DoCheat() = Cheats::Do;
  // Stores a copy; of two cheats with one name, emplace keeps the first.
  Registry().emplace(name, *this);
}

std::string Cheats::Do(const std::string& name, const std::vector<std::string>& words) {
  auto found = All().find(name);
  if (found == All().end()) {
    std::string names;
    for (auto& [known, cheat] : All()) names += "\n    " + known + " " + cheat.words;
    return "there is no cheat \"" + name + "\", but:" + names;
  }
  try {
    Words read(words);
    found->second.deed(read);
    // Spare words are noticed after the deed is done, so "Armory places 5 7" adds 5 places and
    // still returns a message.
    return read.Any() ? "\"" + name + "\" takes fewer words: " + found->second.words : "";
  } catch (const Fault& fault) {
    return fault.why;
  }
}

void Cheats::Must(const std::string& name, const std::vector<std::string>& words) {
  if (std::string why = Do(name, words); !why.empty()) throw Fault{why};
}

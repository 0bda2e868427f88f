/*
 * Reads one line of a script into a ScriptStep. The first word picks a form from a table, and the
 * letters of that form say what is read next and in which order. The small readers cut what they
 * have used from the front of the rest, so whatever remains at the end is too much and becomes a
 * fault.
 */
#include "app/Script.h"

#include "data/player/DeveloperMode.h"
#include "engine/base/plain_text.h"

namespace {
using Kind = ScriptStep::Kind;

// What follows the word: p = places or texts, t = a time, w = any number of words.
struct Form {
  Kind kind;
  std::string_view word;
  std::string_view rest;
};
// The letter s, for the server alone, is a time or "fails" with a share. A w takes all that is
// left of the line, so it has to be the last letter.
constexpr Form FORMS[] = {
    {Kind::Press, "press", "p"},   {Kind::Drag, "drag", "pp"},     {Kind::Type, "type", "p"},
    {Kind::See, "see", "p"},       {Kind::Gone, "gone", "p"},      {Kind::Until, "until", "pt"},
    {Kind::Wait, "wait", "t"},     {Kind::Clock, "clock", "t"},    {Kind::Offline, "offline", ""},
    {Kind::Online, "online", ""},  {Kind::Pause, "pause", ""},     {Kind::Resume, "resume", ""},
    {Kind::Kill, "kill", ""},      {Kind::Restart, "restart", ""}, {Kind::Picture, "picture", "pw"},
    {Kind::Cheat, "cheat", "pw"},  {Kind::Wheel, "wheel", "p"},    {Kind::Follow, "follow", "tw"},
    {Kind::Shapes, "shapes", "p"}, {Kind::Server, "server", "s"},  {Kind::Film, "film", "ptw"},
    {Kind::Hold, "hold", "p"},     {Kind::Release, "release", ""},
};

// The next word, or a text in quotes in which \" and \n stand for themselves.
std::optional<std::string> NextText(std::string_view& rest) {
  // On success the rest begins behind the text. A quote that never closes leaves it standing at
  // that quote, so the caller still finds something there to complain about.
  rest = Trim(rest);
  if (rest.empty()) return {};
  if (rest[0] != '"') {
    size_t end = std::min(rest.find_first_of(" \t"), rest.size());
    std::string word(rest.substr(0, end));
    rest.remove_prefix(end);
    return word;
  }
  std::string text;
  for (size_t i = 1; i < rest.size(); ++i) {
    if (rest[i] == '"') {
      rest.remove_prefix(i + 1);
      return text;
    }
    if (rest[i] == '\\' && i + 1 < rest.size()) {
      char c = rest[++i];
      text += c == 'n' ? '\n' : c;
    } else {
      text += rest[i];
    }
  }
  return {};  // the quote never closes
}

// "20%"
std::optional<double> ReadShare(std::string_view text) {
  double percent;
  if (!text.ends_with('%') || !ReadNumber(text.substr(0, text.size() - 1), percent)) return {};
  return percent / 100;
}

// "90s", "+8h", "2d", "250ms"
std::optional<double> ReadTime(std::string_view text) {
  // "250ms" splits into 250 and "ms" and gives 0.25 seconds. The unit is required, so "5" is
  // refused, and so is "-5s", as a minus is not among the characters of a number here.
  size_t digits = std::min(text.find_first_not_of("+.0123456789"), text.size());
  double number;
  if (!ReadNumber(text.substr(0, digits), number)) return {};
  std::string_view unit = text.substr(digits);
  constexpr std::pair<std::string_view, double> UNITS[] = {
      {"ms", 0.001}, {"s", 1}, {"m", 60}, {"h", 3600}, {"d", 86400}};
  for (auto& [name, seconds] : UNITS)
    if (unit == name) return number * seconds;
  return {};
}
}  // namespace

// Blank lines and remarks leave the fault as it was, which is how a caller tells them from a bad
// line.
std::optional<ScriptStep> ScriptStep::Read(std::string_view line, std::string& fault) {
  std::string_view rest = Trim(line);
  if (rest.empty() || rest[0] == '#') return {};
  std::string word = NextText(rest).value_or(std::string(rest));
  auto form = std::find_if(std::begin(FORMS), std::end(FORMS), [&](const Form& f) { return f.word == word; });
  bool isForDevelopers = form != std::end(FORMS) && form->kind == Kind::Cheat;
  // Outside developer mode a cheat gets the same answer as a word that does not exist.
  if (isForDevelopers && !DeveloperMode::IsOn()) form = std::end(FORMS);
  if (form == std::end(FORMS)) {
    fault = "There is no step \"" + word + "\"";
    return {};
  }
  ScriptStep step{form->kind, "", "", 0, {}, std::string(Trim(line))};
  for (char wanted : form->rest) {
    if (wanted == 'w') {
      // Stops at an unclosed quote too; what is left then is caught by the check for too much.
      while (!Trim(rest).empty())
        if (auto next = NextText(rest))
          step.words.push_back(*next);
        else
          break;
      continue;
    }
    // "drag A to B" and "drag A B" mean the same: the "to" is dropped before the second place. It
    // must be trimmed first, or the space after A would hide it.
    if (wanted == 'p' && !step.what.empty() && (rest = Trim(rest)).starts_with("to ")) rest.remove_prefix(3);
    auto text = NextText(rest);
    if (wanted == 's') {
      // "server 2s" leaves what empty and stores 2; "server fails 20%" puts "fails" there and
      // stores 0.2. The player tells the two apart by what.
      if (text == "fails") step.what = *text, text = NextText(rest);
      auto value = !text ? std::nullopt : step.what.empty() ? ReadTime(*text) : ReadShare(*text);
      if (!value) return fault = "\"server\" needs a time such as 2s, or \"fails\" and how often: 20%", std::nullopt;
      step.seconds = *value;
      continue;
    }
    auto time = wanted == 't' && text ? ReadTime(*text) : std::nullopt;
    if (!text || text->empty() || (wanted == 't' && !time)) {
      fault = wanted == 't' ? "\"" + word + "\" needs a time such as 5s, 10m or 8h"
                            : "\"" + word + "\" needs a text or a place";
      return {};
    }
    // The first place goes to what, the second to the end of the drag. An empty text was refused
    // above, so an empty what means that none has been read yet.
    if (wanted == 't')
      step.seconds = *time;
    else
      (step.what.empty() ? step.what : step.to) = *text;
  }
  if (!Trim(rest).empty()) {
    fault = "\"" + std::string(Trim(rest)) + "\" is too much; texts of several words stand in quotes";
    return {};
  }
  return step;
}

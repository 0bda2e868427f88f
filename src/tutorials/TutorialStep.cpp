/*
 * Parses one line of a lesson into a TutorialStep, or returns none and says why in the fault.
 * Clauses are cut off the end one after another, so they must be written in the order beside,
 * from, in the light, freely, until, say, if; what remains at the front is the subject. Conditions
 * are then put to TutorialConditions, so a line with an unknown one is refused as it is read.
 */
#include "tutorials/TutorialStep.h"

#include "engine/base/plain_text.h"
#include "tutorials/PlayedStep.h"
#include "tutorials/TutorialConditions.h"

namespace {
// Takes what follows a word off the end of a line.
std::string TakeAfter(std::string_view word, std::string_view& line) {
  // The blanks around the word keep it from matching inside a longer name.
  std::string mark = " " + std::string(word) + " ";
  size_t at = line.rfind(mark);
  if (at == line.npos) return "";
  std::string after(Trim(line.substr(at + mark.size())));
  line = Trim(line.substr(0, at));
  return after;
}
}  // namespace

// The fault has to come in empty, as success is judged by it at the end.
std::optional<TutorialStep> TutorialStep::Read(std::string_view line, std::string& fault) {
  std::string_view rest = Trim(line);
  TutorialStep step;
  step.word = rest.substr(0, rest.find(' '));
  if (!PlayedStep::Knows(step.word)) {
    fault = "There is no step \"" + step.word + "\"";
    return {};
  }
  rest = Trim(rest.substr(step.word.size()));
  const bool waits = step.word == "wait" || step.word == "until", holds = step.word == "hold";
  step.onlyIf = TakeAfter("if", rest);
  if (step.word == "say") {
    step.key = rest;
  } else {
    step.key = TakeAfter("say", rest);
    step.until = TakeAfter("until", rest);
    auto takeEnd = [&rest](std::string_view words) {
      if (!rest.ends_with(words)) return false;
      rest.remove_suffix(words.size());
      return true;
    };
    // takeEnd stands first in the test, as the word has to leave the line even where the step is
    // free anyway.
    step.isFree = takeEnd(" freely") || waits || step.word == "film";
    step.isLit = takeEnd(" in the light");
    if (const std::string from = TakeAfter("from", rest); !from.empty()) {
      auto parts = SplitWords(from);
      if (parts.size() != 2 || !ReadNumber(parts[0], step.zoom) || !ReadNumber(parts[1], step.flight))
        fault = "\"from\" needs a zoom and seconds";
    }
    step.beside = TakeAfter("beside", rest);
    step.what = rest;
  }
  if (step.word == "give") {
    auto parts = SplitWords(rest);
    if (parts.size() != 2 || !ReadNumber(parts[1], step.quantity))
      fault = "\"give\" needs a resource and an amount";
    else
      step.what = parts[0];
  }
  const bool standsAlone =
      std::string_view("close dress fly heal noAuto statue").find(step.word) != std::string_view::npos;
  if (!standsAlone && step.what.empty() && step.key.empty()) fault = "\"" + step.word + "\" needs more words";
  // For these three the condition is the subject: "hold sees ManualTaskIcon" has "sees
  // ManualTaskIcon" in what, and until stays empty.
  const std::string& end = waits || holds ? step.what : step.until;
  for (const std::string& asked : {end, step.onlyIf})
    if (!asked.empty() && !TutorialConditions::Knows(asked)) fault = "Nobody can answer \"" + asked + "\"";
  return fault.empty() ? std::optional(step) : std::nullopt;
}

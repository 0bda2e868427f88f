#include "tutorials/TutorialStep.h"

#include "engine/base/plain_text.h"
#include "tutorials/TutorialConditions.h"

namespace {
using StepKind = TutorialStep::Kind;

// Takes what follows a word off the end of a line.
std::string TakeAfter(std::string_view word, std::string_view& line) {
  std::string mark = " " + std::string(word) + " ";
  size_t at = line.rfind(mark);
  if (at == line.npos) return "";
  std::string after(Trim(line.substr(at + mark.size())));
  line = Trim(line.substr(0, at));
  return after;
}
}  // namespace

std::optional<TutorialStep> TutorialStep::Read(std::string_view line, std::string& fault) {
  constexpr std::pair<std::string_view, StepKind> WORDS[] = {
      {"say", StepKind::Say},     {"point", StepKind::Point},   {"maybe", StepKind::Maybe},
      {"wait", StepKind::Wait},   {"until", StepKind::Until},   {"hold", StepKind::Hold},
      {"give", StepKind::Give},   {"fund", StepKind::Fund},     {"afford", StepKind::Afford},
      {"heal", StepKind::Heal},   {"film", StepKind::Film},     {"achieve", StepKind::Achieve},
      {"sink", StepKind::Sink},   {"noAuto", StepKind::NoAuto}, {"close", StepKind::Close},
      {"fly", StepKind::Fly},     {"open", StepKind::Open},     {"name", StepKind::Name},
      {"dress", StepKind::Dress}, {"unbar", StepKind::Unbar}};
  std::string_view rest = Trim(line), word = rest.substr(0, rest.find(' '));
  auto known = std::find_if(std::begin(WORDS), std::end(WORDS), [&](auto& w) { return w.first == word; });
  if (known == std::end(WORDS)) {
    fault = "There is no step \"" + std::string(word) + "\"";
    return {};
  }
  TutorialStep step;
  step.kind = known->second;
  rest = Trim(rest.substr(word.size()));
  step.onlyIf = TakeAfter("if", rest);
  if (step.kind == StepKind::Say) {
    step.key = rest;
  } else {
    step.key = TakeAfter("say", rest);
    step.until = TakeAfter("until", rest);
    auto takeEnd = [&rest](std::string_view words) {
      if (!rest.ends_with(words)) return false;
      rest.remove_suffix(words.size());
      return true;
    };
    step.isFree = takeEnd(" freely");
    step.isLit = takeEnd(" in the light");
    step.beside = TakeAfter("beside", rest);
    step.what = rest;
  }
  if (step.kind == StepKind::Give) {
    auto parts = SplitWords(rest);
    if (parts.size() != 2 || !ReadNumber(parts[1], step.quantity))
      fault = "\"give\" needs a resource and an amount";
    else
      step.what = parts[0];
  }
  bool needsMore = step.kind != StepKind::Close && step.kind != StepKind::Fly && step.kind != StepKind::Heal &&
                   step.kind != StepKind::NoAuto && step.kind != StepKind::Dress && step.what.empty() &&
                   step.key.empty();
  if (needsMore) fault = "\"" + std::string(word) + "\" needs more words";
  const bool waits = step.kind == StepKind::Wait || step.kind == StepKind::Until || step.kind == StepKind::Hold;
  const std::string& end = waits ? step.what : step.until;
  for (const std::string& asked : {end, step.onlyIf})
    if (!asked.empty() && !TutorialConditions::Knows(asked)) fault = "Nobody can answer \"" + asked + "\"";
  return fault.empty() ? std::optional(step) : std::nullopt;
}

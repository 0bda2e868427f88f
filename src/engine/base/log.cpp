/*
 * Hands each line to the living captures and to the terminal, and errors first of all to the error
 * reports. One mutex guards the captures and the output, so lines from several threads come whole
 * and in the same order everywhere. ReportError runs before that mutex is taken. Silence and the
 * least level hold back only the terminal.
 */
#include "engine/base/log.h"

#include <atomic>
#include <charconv>
#include <cstdio>
#include <mutex>

#include "engine/base/error_reports.h"
#include "engine/base/log_output.h"
#include "engine/base/plain_text.h"

namespace {
std::mutex& Lock() {
  // Made at the first call, so that statics in other files may log before this one's are ready.
  static std::mutex lock;
  return lock;
}
std::vector<Log::Capture*>& Captures() {
  static std::vector<Log::Capture*> captures;
  return captures;
}
std::atomic<bool> output = true;
std::atomic<LogLevel> least = LogLevel::Info;  // that is put out

// A terminal knows no tags.
std::string WithoutColours(std::string text) {
  for (const char* tag : {"<color", "</color"})
    for (size_t from; (from = text.find(tag)) != std::string::npos;) {
      // "<color=red>Low</color>" leaves "Low"; a tag that is never closed stays, which also ends
      // the search.
      size_t to = text.find('>', from);
      if (to == std::string::npos) return text;
      text.erase(from, to + 1 - from);
    }
  return text;
}
}  // namespace

namespace Log {
std::string ToText(double v) { return WriteNumber(v); }
std::string ToText(float v) { return WriteNumber(v); }

// Remembering the former state lets silences nest: the inner one puts back false, the outer one
// true.
Silence::Silence() : before_(output.exchange(false)) {}
Silence::~Silence() { output = before_; }

void Write(LogLevel level, std::string text) {
  if (level == LogLevel::Error) ReportError(text);
  std::lock_guard guard(Lock());
  for (Capture* c : Captures()) c->lines_.push_back({level, text});
  if (output && level >= least)
    std::fprintf(level == LogLevel::Info ? stdout : stderr, "%s\n", WithoutColours(std::move(text)).c_str());
}
void ShowOnlyFaults() { least = LogLevel::Warning; }

std::string Fill(std::string_view pattern, std::initializer_list<std::string> arguments) {
  std::string text;
  for (size_t i = 0; i < pattern.size(); ++i) {
    size_t close = pattern[i] == '{' ? pattern.find('}', i) : std::string_view::npos;
    // The number of arguments stands for "no such argument", and the brace is then copied like any
    // letter. With one argument "a", "{0}-{2}" gives "a-{2}".
    size_t index = arguments.size();
    if (close != std::string_view::npos && close > i + 1) {
      auto [end, error] = std::from_chars(pattern.data() + i + 1, pattern.data() + close, index);
      if (error != std::errc() || end != pattern.data() + close) index = arguments.size();
    }
    if (index < arguments.size()) {
      text += arguments.begin()[index];
      // The loop steps on past the closing brace. What was filled in is not searched again, so
      // braces inside an argument stay.
      i = close;
    } else {
      text += pattern[i];
    }
  }
  return text;
}

Capture::Capture() {
  std::lock_guard guard(Lock());
  Captures().push_back(this);
}
Capture::~Capture() {
  std::lock_guard guard(Lock());
  std::erase(Captures(), this);
}
std::vector<Capture::Line> Capture::Lines() const {
  std::lock_guard guard(Lock());
  return lines_;
}
std::vector<Capture::Line> Capture::Take() {
  std::lock_guard guard(Lock());
  return std::exchange(lines_, {});
}
bool Capture::Has(std::string_view part) const {
  std::lock_guard guard(Lock());
  return std::any_of(lines_.begin(), lines_.end(),
                     [&](const Line& l) { return l.text.find(part) != std::string::npos; });
}
int Capture::Count(LogLevel level) const {
  std::lock_guard guard(Lock());
  return int(std::count_if(lines_.begin(), lines_.end(), [&](const Line& l) { return l.level == level; }));
}
}  // namespace Log

/*
 * Keeps logged errors with their call stacks while an ErrorReports object lives. Its constructor
 * raises the flag that ReportError checks before doing any work, and its destructor lowers it and
 * empties the list. LogException marks its own thread around the write, so that the report made
 * inside that write is known as thrown.
 */
#include "engine/base/error_reports.h"

#include <execinfo.h>

#include <atomic>
#include <cstdlib>
#include <mutex>

namespace {
std::mutex lock;
std::vector<ErrorReports::Report> reports;
std::atomic<bool> areWanted = false;
thread_local bool isThrown = false;

// A place in the program a line, without the folder in which it is installed.
std::string Callers() {
  constexpr int OWN = 3, MOST = 24;  // the first ones are the log's own
  void* calls[MOST];
  int count = backtrace(calls, MOST);
  std::unique_ptr<char*, decltype(&std::free)> names(backtrace_symbols(calls, count), &std::free);
  std::string text;
  for (int i = OWN; names && i < count; ++i) {
    std::string_view name = names.get()[i];
    // The last slash before the bracket ends the folder: "/opt/app/game(f+0x1)" leaves
    // "game(f+0x1)". Without a slash, npos + 1 is 0 and the whole name stays.
    text.append(name.substr(name.rfind('/', name.find('(')) + 1)).append("\n");
  }
  return text;
}
}  // namespace

void ReportError(const std::string& text) {
  if (!areWanted) return;
  std::string stack = Callers();
  std::lock_guard guard(lock);
  reports.push_back({text, std::move(stack), isThrown});
}

ErrorReports::ErrorReports() { areWanted = true; }
ErrorReports::~ErrorReports() {
  areWanted = false;
  Take();
}
std::vector<ErrorReports::Report> ErrorReports::Take() {
  std::lock_guard guard(lock);
  return std::exchange(reports, {});
}

void LogException(std::string text) {
  isThrown = true;
  Log::Write(LogLevel::Error, std::move(text));
  isThrown = false;
}

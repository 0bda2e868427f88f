#include "Trial.h"

#include <fcntl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <csignal>
#include <filesystem>
#include <fstream>
#include <regex>

#include "app/CrashNote.h"
#include "engine/files/files.h"

void Trial::Clear() const {
  std::filesystem::remove_all(folder_);
  std::filesystem::create_directories(folder_);
}

Trial::Ended Trial::Live(const std::function<int()>& life) const {
  const std::string output = folder_ + "/output";
  pid_t child = fork();
  if (child < 0) return {.death = "no further process can be had"};
  if (child == 0) {
    int out = open(output.c_str(), O_WRONLY | O_CREAT | O_APPEND, 0644);
    dup2(out, 1), dup2(out, 2);
    ExplainCrashes();
    _exit(life());
  }
  int status = 0;
  waitpid(child, &status, 0);
  if (!WIFSIGNALED(status)) return {.code = WEXITSTATUS(status)};
  if (WTERMSIG(status) == SIGALRM) return {.death = "it hangs"};
  std::string said = Files::Read(output).value_or("");
  size_t at = said.rfind("Where it happened");
  return {.death = "crash: " + (at == std::string::npos ? "see " + output : said.substr(at, 1500))};
}

Steps Trial::ReadSteps(const std::string& file) {
  Steps steps;
  std::ifstream in(file);
  for (std::string line; std::getline(in, line);)
    if (!line.empty()) steps.push_back(line);
  return steps;
}

bool Trial::AreAlike(const std::string& fault, const std::string& other) {
  auto kind = [](const std::string& text) {
    static const std::regex differs("[-0-9a-f]{20,}|[0-9][0-9.,:]*");
    return std::regex_replace(text, differs, "#").substr(0, 60);
  };
  return kind(fault) == kind(other);
}

// First only the last few, then ever smaller pieces.
Steps Trial::Reduce(Steps steps, const std::string& fault, double seconds) {
  auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(seconds);
  auto remains = [&](const Steps& fewer) { return !fewer.empty() && AreAlike(PlayAgain(fewer), fault); };
  for (size_t last : {3, 10, 40}) {
    if (last >= steps.size()) break;
    Steps tail(steps.end() - std::ptrdiff_t(last), steps.end());
    if (!remains(tail)) continue;
    steps = tail;
    break;
  }
  for (size_t piece = std::max<size_t>(steps.size() / 2, 1);; piece = std::max<size_t>(piece / 2, 1)) {
    bool isLess = false;
    for (size_t at = 0; at < steps.size();) {
      if (std::chrono::steady_clock::now() > end) return steps;
      Steps fewer(steps.begin(), steps.begin() + std::ptrdiff_t(at));
      fewer.insert(fewer.end(), steps.begin() + std::ptrdiff_t(std::min(at + piece, steps.size())), steps.end());
      if (remains(fewer))
        steps = fewer, isLess = true;
      else
        at += piece;
    }
    if (piece == 1 && !isLess) return steps;
  }
}

#include "Lives.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <csignal>
#include <filesystem>
#include <fstream>
#include <regex>

#include "HastyPlayer.h"
#include "app/CrashNote.h"
#include "engine/files/files.h"

namespace fs = std::filesystem;

Lives::Lives(std::string city, std::string folder, bool isTaught)
    : city_(std::move(city)), folder_(std::move(folder)), isTaught_(isTaught) {
  void* room = mmap(nullptr, sizeof(Fate), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
  if (room == MAP_FAILED) throw std::runtime_error("no memory to share");
  fate_ = new (room) Fate();
}
Lives::~Lives() { munmap(fate_, sizeof(Fate)); }

std::string Lives::Play(size_t count, uint32_t seed) {
  static auto pressed = Fate().pressed;  // in earlier cities
  fate_->pressed = pressed;
  std::string fault = Play(nullptr, count, seed);
  pressed = fate_->pressed;
  return fault;
}

std::string Lives::Play(const Steps* steps, size_t count, uint32_t seed) {
  fs::remove_all(folder_);
  fs::create_directories(folder_);
  if (!city_.empty()) fs::copy(city_, folder_ + "/data", fs::copy_options::recursive);
  *fate_ = Fate{.isTaught = isTaught_, .pressed = fate_->pressed};
  fate_->chance = Random(seed).GetState();
  for (;;) {
    pid_t child = fork();
    if (child < 0) return "no further process can be had";
    if (child == 0) _exit(Live(steps, count));
    int status = 0;
    waitpid(child, &status, 0);
    if (WIFSIGNALED(status)) return WTERMSIG(status) == SIGALRM ? "it hangs" : "crash: " + WhereItCrashed();
    switch (End(WEXITSTATUS(status))) {
      case End::Done:
        return "";
      case End::Wrong:
        return fate_->fault;
      case End::DiesAndReturns:
        break;
      default:
        return "ended with " + std::to_string(WEXITSTATUS(status));
    }
  }
}

int Lives::Live(const Steps* steps, size_t count) {
  int out = open((folder_ + "/output").c_str(), O_WRONLY | O_CREAT | O_APPEND, 0644);
  dup2(out, 1), dup2(out, 2);
  ExplainCrashes();
  return int(HastyPlayer(*fate_, folder_, steps, count).Live());
}

std::string Lives::WhereItCrashed() const {
  std::string said = Files::Read(folder_ + "/output").value_or("");
  size_t at = said.rfind("Where it happened");
  return at == std::string::npos ? "see " + folder_ + "/output" : said.substr(at, 1500);
}

Steps Lives::ReadSteps(const std::string& file) {
  Steps steps;
  std::ifstream in(file);
  for (std::string line; std::getline(in, line);)
    if (!line.empty()) steps.push_back(line);
  return steps;
}

bool Lives::AreAlike(const std::string& fault, const std::string& other) {
  auto kind = [](const std::string& text) {
    static const std::regex differs("[-0-9a-f]{20,}|[0-9][0-9.,:]*");
    return std::regex_replace(text, differs, "#").substr(0, 60);
  };
  return kind(fault) == kind(other);
}

// First only the last few, then ever smaller pieces.
Steps Lives::Reduce(Steps steps, const std::string& fault, double seconds) {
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

/*
 * Empties a trial's folder, reads noted steps back and shrinks a faulty run to fewer steps. Reduce
 * plays each shorter list through PlayAgain and keeps it when AreAlike finds the same kind of
 * fault, so every attempt costs a whole replay.
 */
#include "Trial.h"

#include <chrono>
#include <filesystem>
#include <fstream>
#include <regex>

void Trial::Clear() const {
  std::filesystem::remove_all(folder_);
  std::filesystem::create_directories(folder_);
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
    // "fell by 1,250 after" and "fell by 30 after" both become "fell by # after"; beyond 60
    // characters nothing counts.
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
  // Eight steps are tried without 4, then 2, then 1 at a time, and singly again until a whole
  // round leaves nothing out.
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

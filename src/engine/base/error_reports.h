#pragma once
#include "engine/base/log.h"

// The errors that are logged while it lives, for whoever mends the game from afar. One at a time.
class ErrorReports {
 public:
  ErrorReports();
  ~ErrorReports();
  ErrorReports(const ErrorReports&) = delete;
  struct Report {
    std::string text;
    std::string stack;         // who called whom, the innermost first
    bool isException = false;  // it was thrown, and caught by whoever keeps the game going
  };
  std::vector<Report> Take();
};

// Logs what somebody has thrown.
void LogException(std::string text);

// What the log calls for each error.
void ReportError(const std::string& text);

#pragma once
#include "engine/standard.h"

// One file fetched from an address, http(s): or file: (relative paths stand below assets/). Several run side by side.
// It changes only in the answers phase of a frame; letting go of the last handle ends it.
//
//   std::shared_ptr<const Download> table = Download::Start(settings.tableAddress);
//   Wait answered = Until([table] { return !table->IsRunning(); }, 10);
//   co_await answered;
//   if (table->state == Download::Done) Use(table->bytes);
class Download {
 public:
  enum State {
    Running,
    Done,
    NetworkError,  // no whole answer came: no connection, too slow, too large
    HttpError,     // the server refused: see status
  };
  struct Limits {
    float seconds = 30;
    size_t bytes = size_t(64) << 20;
  };
  static std::shared_ptr<const Download> Start(std::string address, Limits limits);
  static std::shared_ptr<const Download> Start(std::string address) { return Start(std::move(address), Limits()); }
  static void RunAll();  // called by the world

  bool IsRunning() const { return state == Running; }
  // 0 to 1; 0 while the length is unknown.
  float Progress() const;

  std::string address;
  State state = Running;
  int status = 0;     // the server's, such as 404; a missing local file counts as one
  std::string error;  // in words, with the status
  std::string bytes;  // what has come so far
  size_t expected = 0;
};

// Answers all downloads by a script while it lives, for tests.
class ScriptedDownloads {
 public:
  struct Answer {
    std::string bytes;
    int status = 200;
    std::string networkError;
    int frames = 1;  // until it is complete; the bytes come evenly. Below 0: never
  };
  explicit ScriptedDownloads(std::function<Answer(const std::string& address)> script);
  ~ScriptedDownloads();
  ScriptedDownloads(const ScriptedDownloads&) = delete;

  std::vector<std::string> addresses;  // asked for so far

 private:
  friend class Download;
  std::function<Answer(const std::string&)> script_;
  ScriptedDownloads* before_;
};

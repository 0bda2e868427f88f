#pragma once
#include "app/Options.h"
#include "app/ScriptPlayer.h"

// Plays a whole script, through deaths and new starts of the program. For these the process replaces itself by a new
// one: nothing of the old one survives but what lay in the data folder, and the script goes on at the next line.
class ScriptRun {
 public:
  ScriptRun(const Options& options, std::vector<std::string> arguments);
  ~ScriptRun();
  int Run();  // the exit code

 private:
  // What the next process has to know.
  struct Rebirth {
    int script = 0;  // an open file
    int line = 0;
    int64_t ticks = 0;  // on the device's clock
    bool isOnline = true;
    bool isRunning = false;  // else it waits for "restart"
    double serverDelay = 0, serverFails = 0;
    bool hasFailed = false;  // a step, before whoever types went on
  };
  static std::optional<Rebirth> TakeOver();
  [[noreturn]] void BeBornAgain(bool isRunning);
  bool ReadLine(std::string& line);
  void Start();
  void Close();
  bool TakesPictures() const;
  std::string Do(const ScriptStep& step);
  void Explain(const std::string& line, const std::string& fault);

  Options options_;
  std::vector<std::string> arguments_;
  Rebirth state_;
  std::unique_ptr<Game> game_;
};

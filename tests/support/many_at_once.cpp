/*
 * Spreads the tests of this program over several forked processes. The parent sorts them by the
 * time they took before; each child then takes the next index from a shared counter, runs that one
 * test through the filter, and leaves its output in a file and its result in shared memory. When a
 * child dies, the parent charges the test it had in hand and forks another while tests are left.
 * At the end it keeps the times and prints what failed.
 */
#include "support/many_at_once.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cmath>
#include <csignal>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <map>
#include <regex>
#include <set>

namespace {
namespace fs = std::filesystem;
constexpr unsigned LONGEST = 300;  // seconds; whatever takes more hangs
// What takes long begins first, so that nobody waits for it at the end. These do where nothing was measured yet.
const char* const KNOWN_AS_LONG[] = {
    "KilledSaves.NoneIsLost",
    "ScriptRoadTest.TheFirstEveningAndTheNextDay",
    "SynthTest.EverySoundOfTheGameIsCleanAndAsLoudAsItsFileSays",
    "LessonsRoadTest.TheArrowLeadsThroughTheFirstMissionsAndTheFirstBuildings",
    "StartUpTest.EachOptionOfTheGraphicsChangesWhatIsDrawn",
    "EveryButtonTest.AndTheGameGoesOn",
};

// The order counts: whatever is below PASSED is listed as failed, and so is a test that was never
// finished and still has NONE.
enum class Outcome { NONE, FAILED, PASSED, SKIPPED };

// In memory that all processes share.
struct Report {
  Outcome outcome = Outcome::NONE;
  double seconds = 0;
  pid_t process = 0;  // that runs it
};

template <class T>
T* Shared(size_t count) {
  // Shared pages aren't copied by a fork, so the parent sees what a child writes. This has to
  // happen before the first fork.
  void* room = mmap(nullptr, sizeof(T) * count, PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
  if (room == MAP_FAILED) throw std::runtime_error("no memory to share");
  return new (room) T[count]();
}

double Now() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

class TestRun {
 public:
  TestRun(int count, const std::string& name) : count_(count) {
    if (!mkdtemp(folder_.data())) throw std::runtime_error("no folder for what the tests say");
    std::ifstream before(TimesPath());
    std::string known;
    for (const char* test : KNOWN_AS_LONG) times_[test] = LONGEST;
    // A line reads like "12.5 Suite.Name": first the number, then the rest as the name. A measured
    // time replaces the 300 set above.
    for (double seconds; before >> seconds && std::getline(before >> std::ws, known);) times_[known] = seconds;
    std::regex wanted(name);
    auto& all = *testing::UnitTest::GetInstance();
    for (int i = 0; i < all.total_test_suite_count(); ++i) {
      auto& suite = *all.GetTestSuite(i);
      for (int j = 0; j < suite.total_test_count(); ++j) {
        std::string full = std::string(suite.name()) + "." + suite.GetTestInfo(j)->name();
        if (full.find("DISABLED_") == std::string::npos && std::regex_search(full, wanted)) tests_.push_back(full);
      }
    }
    // The longest come first. A name without a time gets 0 here and goes to the end, where the
    // stable sort keeps the tests in their old order.
    std::stable_sort(tests_.begin(), tests_.end(), [&](auto& a, auto& b) { return times_[a] > times_[b]; });
    // One more than there are tests, because mmap refuses a length of zero when no name fits.
    reports_ = Shared<Report>(tests_.size() + 1);
    next_ = Shared<std::atomic<size_t>>(1);
  }
  ~TestRun() { fs::remove_all(folder_); }

  int Run() {
    double start = Now();
    RunAll();
    KeepTimes();
    if (shows_) std::cout << "\r\033[K";
    size_t passed = 0, skipped = 0, failed = 0;
    for (size_t test = 0; test < tests_.size(); ++test) {
      passed += reports_[test].outcome == Outcome::PASSED;
      skipped += reports_[test].outcome == Outcome::SKIPPED;
      if (reports_[test].outcome >= Outcome::PASSED) continue;
      ++failed;
      std::cout << "--- " << tests_[test] << "\n" << SaidBy(test) << "\n";
    }
    if (tests_.empty()) std::cout << "No test has such a name\n";
    std::set<std::string> suites;
    for (const std::string& test : tests_) suites.insert(test.substr(0, test.find('.')));
    // The sum as the runner of a single process says it.
    std::cout << "[==========] " << tests_.size() << " tests from " << suites.size() << " test suites ran. ("
              << std::lround((Now() - start) * 1000) << " ms total)\n[  PASSED  ] " << passed << " tests.\n";
    auto list = [&](const char* mark, size_t number, auto isOne) {
      if (number == 0) return;
      std::cout << mark << number << " tests, listed below:\n";
      for (size_t test = 0; test < tests_.size(); ++test)
        if (isOne(reports_[test].outcome)) std::cout << mark << tests_[test] << "\n";
    };
    list("[  SKIPPED ] ", skipped, [](Outcome outcome) { return outcome == Outcome::SKIPPED; });
    list("[  FAILED  ] ", failed, [](Outcome outcome) { return outcome < Outcome::PASSED; });
    std::cout.flush();
    // A name that fits no test gives 1 as well, so a misspelled one doesn't look like a success.
    return tests_.empty() || failed || endedBadly_ ? 1 : 0;
  }

 private:
  static fs::path TimesPath() { return fs::read_symlink("/proc/self/exe").parent_path() / "test-times"; }
  std::string SaidPath(size_t test) const { return folder_ + "/" + std::to_string(test); }
  // Why it failed, without what stands below each test.
  std::string SaidBy(size_t test) const {
    std::string text, line;
    for (std::ifstream said(SaidPath(test)); std::getline(said, line);)
      if (!line.starts_with("[=====") && !line.starts_with("[  PASSED")) text += line + "\n";
    return text;
  }

  void RunAll() {
    std::set<pid_t> processes;
    // Forks up to count_ children, then sleeps until one ends. With a count of 4 and ten tests,
    // four children share the work, and a fifth is forked only if one ends while tests are left.
    while (*next_ < tests_.size() || !processes.empty()) {
      if (*next_ < tests_.size() && int(processes.size()) < count_) {
        // The child gets a copy of whatever still waits in the buffer and would print it a second
        // time.
        std::cout.flush();
        pid_t child = fork();
        if (child < 0) throw std::runtime_error("no process for the tests");
        if (child == 0) TakeTests();
        processes.insert(child);
        continue;
      }
      int status = 0;
      pid_t ended = waitpid(-1, &status, 0);
      if (ended < 0) throw std::runtime_error("nobody tells how the tests' processes end");
      processes.erase(ended);
      kill(-ended, SIGKILL);  // what it has begun and left
      TakeEnd(ended, status);
    }
  }

  // What a process does that runs tests.
  [[noreturn]] void TakeTests() {
    // A group under the child's own id lets the parent's kill(-ended) reach what a test has
    // started, without touching the parent or the other children.
    setpgid(0, 0);
    prctl(PR_SET_PDEATHSIG, SIGKILL);  // nothing goes on when somebody breaks off
    // The atomic increment gives an index to one process only. Each child also counts once past
    // the end, hence the min in the progress line.
    for (size_t test; (test = (*next_)++) < tests_.size();) {
      int said = open(SaidPath(test).c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0600);
      dup2(said, STDOUT_FILENO);
      dup2(said, STDERR_FILENO);
      close(said);
      double start = Now();
      // Written before the test runs, so that TakeEnd finds it by the process id when the child
      // dies in the middle.
      reports_[test] = {Outcome::NONE, 0, getpid()};
      // After 300 s SIGALRM ends the process, which TakeEnd reports as hung; alarm(0) calls it
      // off.
      alarm(LONGEST);
      GTEST_FLAG_SET(filter, tests_[test]);
      bool hasFailed = RUN_ALL_TESTS() != 0;
      alarm(0);
      std::cout.flush();
      fflush(stdout);
      Outcome outcome = hasFailed                                                    ? Outcome::FAILED
                        : testing::UnitTest::GetInstance()->skipped_test_count() > 0 ? Outcome::SKIPPED
                                                                                     : Outcome::PASSED;
      // This sets the process back to 0: the test is no longer in hand, and a later death of the
      // child isn't charged to it.
      reports_[test] = {outcome, Now() - start};
      if (shows_) dprintf(terminal_, "\rTesting %zu of %zu", std::min(next_->load(), tests_.size()), tests_.size());
    }
    alarm(LONGEST);  // what is left to clean up can hang as well
    exit(0);
  }

  void TakeEnd(pid_t process, int status) {
    auto last = std::find_if(reports_, reports_ + tests_.size(), [&](auto& one) { return one.process == process; });
    bool hung = WIFSIGNALED(status) && WTERMSIG(status) == SIGALRM;
    std::string how = !WIFSIGNALED(status) ? "ended its process"
                      : hung               ? "hung for " + std::to_string(LONGEST) + " s"
                                           : std::string("crashed: ") + strsignal(WTERMSIG(status));
    if (last == reports_ + tests_.size()) {  // it had no test in hand
      if (status == 0) return;
      std::cout << "After its last test a process " << how << std::endl;
      endedBadly_ = true;
      return;
    }
    *last = {Outcome::FAILED, hung ? LONGEST : 0.0};
    std::ofstream(SaidPath(size_t(last - reports_)), std::ios::app) << "It " << how << "\n";
  }

  void KeepTimes() {
    // Tests that weren't chosen keep their earlier times. One that hung is kept with 300 and
    // begins early next time; one that crashed is kept with 0.
    for (size_t i = 0; i < tests_.size(); ++i) times_[tests_[i]] = reports_[i].seconds;
    std::ofstream file(TimesPath());
    for (auto& [name, seconds] : times_) file << seconds << " " << name << "\n";
  }

  std::string folder_ = fs::temp_directory_path() / "carvalon-tests-XXXXXX";
  int count_;
  std::vector<std::string> tests_;
  std::map<std::string, double> times_;
  Report* reports_;
  std::atomic<size_t>* next_;
  bool shows_ = isatty(STDOUT_FILENO);
  // Copied before the children turn standard output into a file, so that their progress line still
  // reaches the terminal.
  int terminal_ = dup(STDOUT_FILENO);
  bool endedBadly_ = false;
};
}  // namespace

int RunManyAtOnce(int count, const std::string& name) { return TestRun(count, name).Run(); }

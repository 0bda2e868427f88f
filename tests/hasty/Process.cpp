/*
 * Forks a child in the constructor, runs the given function there with its output going to a file,
 * and lets Wait turn the child's end into an exit code or a text about its death.
 */
#include "Process.h"

#include <fcntl.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>

#include "app/CrashNote.h"
#include "engine/files/files.h"

Process::Process(std::string output, const std::function<int()>& life) : output_(std::move(output)), id_(fork()) {
  if (id_ != 0) return;
  prctl(PR_SET_PDEATHSIG, SIGKILL);  // nobody would look on any more
  int out = open(output_.c_str(), O_WRONLY | O_CREAT | O_APPEND, 0644);
  dup2(out, 1), dup2(out, 2);
  ExplainCrashes();
  _exit(life());
}

Process::Ended Process::Wait() {
  if (id_ < 0) return {.death = "no further process can be had"};
  int status = 0;
  waitpid(id_, &status, 0);
  if (!WIFSIGNALED(status)) return {.code = WEXITSTATUS(status)};
  if (WTERMSIG(status) == SIGALRM) return {.death = "it hangs"};
  // The file is only appended to, so the last such heading belongs to the latest crash.
  std::string said = Files::Read(output_).value_or("");
  size_t at = said.rfind("Where it happened");
  return {.death = "crash: " + (at == std::string::npos ? "see " + output_ : said.substr(at, 1500))};
}

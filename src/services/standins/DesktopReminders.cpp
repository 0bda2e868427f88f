#include "services/standins/DesktopReminders.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstring>
#include <filesystem>
#include <sstream>

#include "engine/base/guid.h"
#include "engine/base/log.h"
#include "engine/base/machine_clock.h"
#include "engine/files/files.h"
#include "engine/files/json.h"

namespace {
constexpr int LONGEST_SLEEP = 30;  // seconds until a game that has come back is noticed

struct Left {
  std::string keeper;  // whose work they are; another name ends the process
  std::vector<DesktopReminders::Reminder> reminders;
  DESCRIBED(Left)
};
DESCRIBE(Left) { FIELDS(keeper, reminders); }

std::string PathIn(const std::string& folder) { return folder + "/reminders.json"; }

Left Read(const std::string& folder) {
  Left left;
  if (auto text = Files::Read(PathIn(folder)); !text || !FromJson(*text, left)) return {};
  return left;
}

// Runs a program without a shell and without anything to read, and answers how it ended; -1 when it could not begin.
// What it says is lost, unless somebody wants to know.
int Run(std::vector<std::string> words, std::string* says = nullptr) {
  std::vector<char*> arguments;
  for (std::string& word : words) arguments.push_back(word.data());
  arguments.push_back(nullptr);
  posix_spawn_file_actions_t files;
  posix_spawn_file_actions_init(&files);
  for (int i = 0; i <= STDERR_FILENO; ++i) posix_spawn_file_actions_addopen(&files, i, "/dev/null", O_RDWR, 0);
  int ends[2] = {-1, -1};
  if (says && pipe2(ends, O_CLOEXEC) == 0) posix_spawn_file_actions_adddup2(&files, ends[1], STDOUT_FILENO);
  pid_t child = 0;
  int failed = posix_spawnp(&child, arguments[0], &files, nullptr, arguments.data(), environ);
  posix_spawn_file_actions_destroy(&files);
  close(ends[1]);
  char part[256];
  for (ssize_t size; says && (size = ::read(ends[0], part, sizeof part)) > 0;) says->append(part, size_t(size));
  close(ends[0]);
  int status = 0;
  if (failed || waitpid(child, &status, 0) != child || !WIFEXITED(status)) return -1;
  return WEXITSTATUS(status);
}

bool AskSession(const char* method, std::vector<std::string> values, std::string* says = nullptr) {
  std::vector<std::string> words{"gdbus",
                                 "call",
                                 "--session",
                                 "--timeout=2",
                                 "--dest=org.freedesktop.Notifications",
                                 "--object-path=/org/freedesktop/Notifications",
                                 std::string("--method=org.freedesktop.Notifications.") + method};
  words.insert(words.end(), values.begin(), values.end());
  return Run(words, says) == 0;
}

// The numbers of those that were shown. They hold for one session, and so does this file.
std::string ShownPath() {
  const char* session = getenv("XDG_RUNTIME_DIR");
  return session && *session ? std::string(session) + "/carvalon-reminders" : "";
}

bool IsInstalled(const std::string& program) {
  std::istringstream folders(getenv("PATH") ? getenv("PATH") : "");
  for (std::string folder; std::getline(folders, folder, ':');)
    if (access((folder + "/" + program).c_str(), X_OK) == 0) return true;
  return false;
}

// As the call wants texts: in quotes, whatever they hold.
std::string Quoted(const std::string& text) {
  std::string quoted = "'";
  for (char c : text) {
    if (c == '\'' || c == '\\') quoted += '\\';
    quoted += c == '\n' ? ' ' : c;
  }
  return quoted + "'";
}
}  // namespace

DESCRIBE(DesktopReminders::Reminder) {
  type.Name("Reminder");
  FIELDS(at, title, body);
}

bool DesktopReminders::IsThere() { return AskSession("GetCapabilities", {}); }

bool DesktopReminders::OpenSettings() {
  static const std::pair<const char*, std::vector<std::string>> PAGES[] = {
      {"GNOME", {"gnome-control-center", "notifications"}}, {"KDE", {"systemsettings", "kcm_notifications"}},
      {"KDE", {"systemsettings5", "kcm_notifications"}},    {"XFCE", {"xfce4-notifyd-config"}},
      {"Cinnamon", {"cinnamon-settings", "notifications"}}, {"MATE", {"mate-notification-properties"}}};
  const char* desktop = getenv("XDG_CURRENT_DESKTOP");
  for (auto& [name, page] : PAGES) {
    if (!desktop || !strstr(desktop, name) || !IsInstalled(page.front())) continue;
    std::vector<std::string> words{"setsid", "--fork"};  // it outlives the game
    words.insert(words.end(), page.begin(), page.end());
    return Run(words) == 0;
  }
  return false;
}

std::string DesktopReminders::IconIn(const std::string& folder) { return folder + "/icon.png"; }

bool DesktopReminders::Show(const Reminder& reminder, const std::string& icon) {
  std::string answer;  // such as "(uint32 12,)"
  if (!AskSession("Notify",
                  {"'Carvalon'", "uint32 0", Quoted(icon), Quoted(reminder.title), Quoted(reminder.body), "@as []",
                   "@a{sv} {}", "int32 -1"},
                  &answer))
    return false;
  unsigned number = 0;
  if (std::string path = ShownPath(); !path.empty() && sscanf(answer.c_str(), "(uint32 %u", &number) == 1)
    Files::Write(path, Files::Read(path).value_or("") + std::to_string(number) + "\n");
  return true;
}

void DesktopReminders::CloseShown() {
  std::string path = ShownPath();
  auto shown = path.empty() ? std::nullopt : Files::Read(path);
  if (!shown) return;
  Files::Delete(path);
  if (!IsThere()) return;  // a session that is silent would be waited for each time
  std::istringstream numbers(*shown);
  for (unsigned number; numbers >> number;) AskSession("CloseNotification", {"uint32 " + std::to_string(number)});
}

void DesktopReminders::Leave(const std::string& folder, std::vector<Reminder> reminders) {
  if (reminders.empty()) return TakeBack(folder);
  std::string error;
  if (!Files::Write(PathIn(folder), ToJson(Left{NewGuid(), std::move(reminders)}), &error))
    return Log::Error("[ERROR] No reminders can be left: {0}", error);
  // By its own name, since nobody wants to find an "exe" that stays behind; an update may have taken that away.
  constexpr const char* SELF = "/proc/self/exe";
  std::error_code unknown;
  std::string program = std::filesystem::read_symlink(SELF, unknown);
  if (Run({Files::Exists(program) ? program : SELF, "--remind", folder}) != 0)
    Log::Error("[ERROR] Nobody keeps the reminders");
}

void DesktopReminders::TakeBack(const std::string& folder) {
  if (Files::Exists(PathIn(folder))) Files::Delete(PathIn(folder));
}

int DesktopReminders::Keep(const std::string& folder) {
  // Whoever started it goes on at once; the session's end is this process's end too.
  if (pid_t child = fork(); child != 0) return child < 0;
  setsid();
  auto sinceStart = [] { return int64_t(MachineClock::SinceStart().TotalSeconds()); };
  int64_t seen = sinceStart();
  const std::string keeper = Read(folder).keeper, icon = Files::Exists(IconIn(folder)) ? IconIn(folder) : "";
  for (;;) {
    Left left = Read(folder);
    if (keeper.empty() || left.keeper != keeper) break;
    int64_t now = sinceStart(), next = std::numeric_limits<int64_t>::max();
    for (const Reminder& reminder : left.reminders) {
      if (reminder.at > seen && reminder.at <= now) Show(reminder, icon);
      if (reminder.at > now) next = std::min(next, reminder.at);
    }
    seen = now;
    if (next == std::numeric_limits<int64_t>::max()) {
      TakeBack(folder);
      break;
    }
    sleep(unsigned(std::min<int64_t>(next - now, LONGEST_SLEEP)));
  }
  _exit(0);
}

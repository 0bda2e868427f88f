/*
 * Describes the machine the game runs on. The constructor gathers the facts once, from the system,
 * the environment and the preferences, so a later change there does not reach them, while free
 * space is worked out at each call. Requests are written down and then go straight to a callback
 * or an event, not through the answer queue.
 */
#include "services/standins/DeviceStandIn.h"

#include <pwd.h>
#include <sys/utsname.h>
#include <unistd.h>

#include <random>

#include "engine/files/files.h"
#include "engine/files/preferences.h"

namespace {
constexpr const char* ID_KEY = "DeviceId";

std::string GetUniqueId() {
  // A stored id wins, so a random one is made only where there is none and is kept from then on.
  std::string id = Preferences::GetText(ID_KEY);
  if (!id.empty()) return id;
  std::random_device chance;
  for (int i = 0; i < 32; ++i) id += "0123456789abcdef"[chance() % 16];
  Preferences::SetText(ID_KEY, id);
  Preferences::Flush();
  return id;
}
}  // namespace

std::string DeviceStandIn::SystemLanguage() {
  // The first variable with exactly two leading letters decides: LC_ALL=C falls through to
  // LANG=de_DE.UTF-8 and gives "de". The tests stop at the terminating zero, so a short value is
  // not read past its end.
  for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"})
    if (const char* value = getenv(name);
        value && std::isalpha(value[0]) && std::isalpha(value[1]) && !std::isalpha(value[2]))
      return std::string(value, 2);  // "de_DE.UTF-8"; nobody speaks C, POSIX or a "kok_IN" here
  return "en";
}

std::string DeviceStandIn::SystemCountry() {
  const char* language = getenv("LANG");
  if (const char* country = language ? strchr(language, '_') : nullptr; country && strlen(country) > 2)
    return std::string(country + 1, 2);  // "de_DE.UTF-8", "fil_PH"
  // Where the language comes from, of a system that does not say where it is.
  static const std::map<std::string, std::string> HOMES{{"en", "GB"}, {"ja", "JP"}, {"ko", "KR"},
                                                        {"zh", "CN"}, {"ar", "EG"}, {"fa", "IR"}};
  std::string spoken = SystemLanguage();
  if (auto home = HOMES.find(spoken); home != HOMES.end()) return home->second;
  for (char& c : spoken) c = char(std::toupper(c));
  return spoken;
}

DeviceStandIn::DeviceStandIn(AnswerQueue& queue) : StandIn(queue) {
  utsname system{};
  uname(&system);
  facts.platform = system.sysname;
  facts.system = std::string(system.sysname) + " " + system.release;
  facts.model = system.machine;
  facts.name = system.nodename;
  if (passwd* user = getpwuid(getuid())) facts.userName = user->pw_name;
  facts.uniqueId = GetUniqueId();
  facts.language = SystemLanguage();
  facts.country = SystemCountry();
  facts.package = "carvalon";
  facts.version = "2.1.0";
  // Dividing the pages by 1024 before multiplying keeps the product small: 4194304 pages of 4096
  // bytes give 4096, then 16777216, then 16384 megabytes.
  facts.memoryMegabytes = int(sysconf(_SC_PHYS_PAGES) / 1024 * sysconf(_SC_PAGESIZE) / 1024);
}

int64_t DeviceStandIn::FreeSpace() const { return freeSpace.value_or(Files::FreeSpace()); }

bool DeviceStandIn::OpenSettingsPage() {
  WriteDown("OpenSettingsPage");
  return !openSettings || openSettings();
}
void DeviceStandIn::MoveToBackground() {
  WriteDown("MoveToBackground");
  onMoveToBackground.Raise();
}

void DeviceStandIn::KeepAwake(bool awake) {
  WriteDown("KeepAwake", awake ? "True" : "False");
  onKeepAwake.Raise(awake);
}

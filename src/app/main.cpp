#include <malloc.h>
#include <unistd.h>

#include <iostream>

#include "app/CrashNote.h"
#include "app/FightRun.h"
#include "app/Game.h"
#include "app/ScriptRun.h"
#include "app/Showcase.h"
#include "services/standins/DesktopReminders.h"

int main(int count, char** words) {
  ExplainCrashes();
  // Large blocks go back to the system when they are freed, instead of staying with the game for good.
  mallopt(M_MMAP_THRESHOLD, 1 << 20);
  // Where the processor draws, each picture needs up to so much: it would be asked for anew each time.
  mallopt(M_TRIM_THRESHOLD, 8 << 20);
  std::vector<std::string> arguments(words, words + count);
  std::string fault;
  auto options = Options::Read({arguments.begin() + 1, arguments.end()}, fault);
  if (!options) {
    std::cerr << fault << ". --help lists what there is.\n";
    return 2;
  }
  if (options->help) {
    std::cout << Options::Help();
    return 0;
  }
  if (!options->remind.empty()) return DesktopReminders::Keep(options->remind);
  try {
    if (!options->script.empty()) return ScriptRun(*options, arguments).Run();
    bool isShown = !options->headless && options->log.empty();
    if (!options->from.empty() || options->teamFights > 0 || options->times > 0 ||
        (!options->fight.empty() && !isShown))
      return FightRun(*options).Run();
    Game game(*options);
    if (!options->show.empty()) return Showcase(game, *options).Run();
    game.Begin();
    game.Run();
    return 0;
  } catch (const std::exception& e) {
    std::cerr << "Carvalon can't go on: " << e.what() << "\n";
    if (!options->headless && !isatty(STDERR_FILENO))
      Screen::Tell("Carvalon", e.what());  // nobody reads the line above
    return 1;
  }
}

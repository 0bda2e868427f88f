/*
 * Runs fights from the command line and reports them as text and as an exit code. The options
 * decide between many team fights, many fights of one mission, and a single fight in a headless
 * Game, for which Begin builds the ArenaFight.
 */
#include "app/FightRun.h"

#include <fstream>
#include <iostream>

#include "app/ArenaStart.h"
#include "app/Game.h"
#include "rules/matches/MissionFights.h"
#include "rules/matches/TeamFights.h"
#include "rules/matches/definitions/CampaignMatch.h"

ArenaFight FightRun::Begin(std::vector<std::string>& diary) const {
  if (options_.from.empty())
    return ArenaFight(ArenaFight::Prepare(FindMission(options_.fight), options_.difficulty, options_.seed), &diary);
  auto record = ArenaFight::ReadRecord(options_.from);
  // Without a file to record to, the old record is played back. With one, only its match is taken
  // over and fought anew.
  if (options_.record.empty()) return ArenaFight(std::move(record), &diary);
  record->matchSnapshot->isPaid = true;
  return ArenaFight(record->matchSnapshot, &diary);
}

int FightRun::Run() {
  if (options_.teamFights > 0) {
    auto outcome = TeamFights::Run(options_.teamFights, options_.seed);
    outcome.Print(std::cout);
    return outcome.faults.empty() ? 0 : 1;
  }
  if (options_.times > 0) {
    int won = MissionFights::CountWins(FindMission(options_.fight), options_.difficulty, options_.times, options_.seed);
    std::cout << won << " of " << options_.times << " fights won\n";
    return 0;
  }
  Options headless = options_;
  headless.headless = true;
  Game game(headless);
  // Declared before the fight, which keeps a pointer to it.
  std::vector<std::string> diary;
  ArenaFight fight = Begin(diary);
  bool ended = fight.Run();
  std::cout << diary.back() << " after " << fight.Turns() << " turns and " << int(fight.Seconds()) << " seconds\n";
  if (!options_.log.empty()) {
    std::ofstream file(options_.log);
    for (const std::string& line : diary) file << line << "\n";
    // Text may still wait in the buffer: only after flushing is it known whether the log was
    // written.
    if (!file.flush()) throw std::runtime_error("can't write " + options_.log);
  }
  if (!fight.WentAsRecorded()) std::cout << "It did not go as it was recorded.\n";
  return ended && fight.WentAsRecorded() ? 0 : 1;
}

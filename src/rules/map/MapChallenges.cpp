/*
 * Renews the challenges of the saved campaign on a visit. Renew first takes out the one just won
 * and those that are over, which frees their places, then makes at most one epic, at most one hard
 * and as many normal ones as are due. A new one gets a random free place on an open path and a
 * random match for the arena of that place, and is in the campaign before it is returned. Harder
 * ones are paid for with wins counted in GameProgress, normal ones with time.
 */
#include "rules/map/MapChallenges.h"

#include "data/player/GameData.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "rules/map/MapPlan.h"
#include "rules/map/MapSettings.h"
#include "rules/matches/definitions/CampaignMatch.h"
#include "rules/matches/factory/MatchsFactory.h"

namespace {
using Challenge = MapChallenges::Challenge;
using Record = GameProgress::CampaignProgress;
using MapProgressRules::CampaignOf;

struct SpawnPoint {
  const MissionPath* path;
  std::string place;
  std::string arena;  // that of the path's mission with the same number
};

std::vector<SpawnPoint> GetFreeRandomSpawnPoints(const GameProgress& progress, const Record& campaign) {
  std::vector<SpawnPoint> free;
  for (const MissionPath* path : MapPlan::Of(progress).open) {
    const auto& missions = path->Missions();
    std::vector<std::string> places = path->Places("challenge");
    for (size_t i = 0; i < places.size() && !missions.empty(); ++i) {
      bool isTaken = std::any_of(campaign.randonMatchs.begin(), campaign.randonMatchs.end(), [&](auto& challenge) {
        return challenge->pathTransformId == path->Id() && challenge->cityTransformId == places[i];
      });
      // A path with fewer missions than places starts over: with 3 missions, places 0 to 4 take
      // the arenas of missions 0, 1, 2, 0 and 1. The loop's condition keeps out a path without
      // missions, where the remainder would divide by zero.
      if (!isTaken) free.push_back({path, places[i], missions[i % missions.size()]->scene});
    }
  }
  return free;
}

Challenge CommonGenerateChallenge(GameProgress& progress, MatchDifficulties difficulty, std::optional<DateTime> end) {
  Record& campaign = CampaignOf(progress);
  auto free = GetFreeRandomSpawnPoints(progress, campaign);
  // Nothing is written to the campaign before SaveNewRandomMatch, so a null answer from here on
  // leaves its challenges as they were.
  if (free.empty()) return nullptr;
  const SpawnPoint point = Random::General().Pick(free);
  std::string arena;
  const auto* choice = RandomMatchesCollection::SearchRandomMatchesForLevel(
      point.arena, MapSettings::Get().possibleMatchesCollection, arena);
  if (!choice || choice->randomMatches.empty()) return nullptr;
  const ChallengeMatch* match = Random::General().Pick(choice->randomMatches).Get();
  if (!match) return nullptr;
  Challenge made = MatchsFactory::GenerateChallengeMatch(*match, arena, difficulty, end);
  campaign.SaveNewRandomMatch(made, point.path->Id(), point.place);
  return made;
}

Challenge GenerateHardOrEpicChallenge(GameProgress& progress, MatchDifficulties difficulty, DateTime now) {
  // Asked with reset, the check also turns enough wins into one more challenge to generate. That
  // count goes down below for a challenge that was really made; when several are due, one comes
  // per visit.
  if (MapChallenges::CheckCreationConditionsForHardAndEpicChallenges(progress, difficulty, true) <= 0) return nullptr;
  const MapSettings& settings = MapSettings::Get();
  int seconds = difficulty == MatchDifficulties::HARD ? settings.secondsToOutdateHardChallenges
                                                      : settings.secondsToOutdateEpicChallenges;
  Challenge made = CommonGenerateChallenge(progress, difficulty, now.AddSeconds(seconds));
  if (made) progress.DecreaseChallengesToGenerate(difficulty);  // else it waits for a free place
  return made;
}

std::vector<Challenge> GenerateNormalChallenge(GameData& game, DateTime now) {
  std::vector<Challenge> made;
  int quantity = MapChallenges::CheckCreationConditionsForNormalChallenges(game, now);
  if (quantity <= 0) return made;
  while (int(made.size()) < quantity) {
    Challenge one = CommonGenerateChallenge(game.progress, MatchDifficulties::NORMAL, {});
    if (!one) break;
    made.push_back(one);
  }
  // The date is noted even when the places ran out early, so the rest waits for the hours to pass
  // again. With nothing due it stays old, and a place that becomes free later can be filled on the
  // next visit.
  CampaignOf(game.progress).generateRandomMatchsDate = now;
  return made;
}

Challenge TakeLastChallengeWon(GameProgress& progress) {
  if (!progress.ThereIsAChallengePendingOfBeingRemoved()) return nullptr;
  Record& campaign = CampaignOf(progress);
  // The id is copied before the pending one is cleared, and the challenge is looked up before it
  // is removed: the shared pointer keeps it for the caller to show.
  std::string id = progress.GetIdOfPendingChallenge();
  progress.SetPendingChallengeIdToRemoveItLater("");
  Challenge won = campaign.SearchExistingRandomMatch(id);
  campaign.RemoveRandomMatch(id);
  return won;
}

bool IsOver(RandomMatchSnapshot& challenge, DateTime now) {
  if (challenge.IsTooOld(now)) {
    Log::Info("Deleting Challenge because it is too old: {0}", challenge.date.ToIso());
    return true;
  }
  if (challenge.HasExpired(now)) return true;
  auto& paths = MissionPath::All();
  auto path = std::find_if(paths.begin(), paths.end(), [&](auto* p) { return p->Id() == challenge.pathTransformId; });
  // An unknown path has no places, so its challenge counts as over. All paths are searched, not
  // just the open ones: a challenge on a path that is closed is kept.
  auto places = path == paths.end() ? std::vector<std::string>() : (*path)->Places("challenge");
  bool isThere = std::find(places.begin(), places.end(), challenge.cityTransformId) != places.end();
  if (isThere && BaseMatch::Of(challenge)) return false;
  Log::Error("[ERROR] Can't create map button for challenge: {0}", challenge.id);
  return true;
}
}  // namespace

int MapChallenges::CheckCreationConditionsForHardAndEpicChallenges(GameProgress& progress, MatchDifficulties difficulty,
                                                                   bool resetChallengesWon) {
  bool isHard = difficulty == MatchDifficulties::HARD;
  if (!isHard && difficulty != MatchDifficulties::EPIC) {
    Log::Error("Can't use difficulty: {0} in this method. Only Hard or Epic are allowed", EnumName(difficulty));
    return 0;
  }
  MatchDifficulties easier = isHard ? MatchDifficulties::NORMAL : MatchDifficulties::HARD;
  const MapSettings& settings = MapSettings::Get();
  int wanted = isHard ? settings.normalChallengesToUnlockHard : settings.hardChallengesToUnlockEpic;
  int due = progress.GetChallengesToGenerate(difficulty);
  if (progress.GetChallengesWon(easier) < wanted) return due;
  if (resetChallengesWon) {
    progress.ResetChallengesWon(easier);
    progress.IncreseChallengesToGenerate(difficulty);
  }
  // The count was read before the increase, so the answer is the same with and without reset. With
  // 1 due and 3 wins of the 3 wanted it is 2; reset also writes that to the progress and takes the
  // wins.
  return due + 1;
}

int MapChallenges::CheckCreationConditionsForNormalChallenges(GameData& game, DateTime now) {
  Record& campaign = CampaignOf(game.progress);
  const MapSettings& settings = MapSettings::Get();
  // The hours must be exceeded, not just reached, and a player without fighters gets none.
  if (game.fighters.empty() ||
      (now - campaign.generateRandomMatchsDate).TotalHours() <= settings.hoursToGenerateRandomMissions)
    return 0;
  // This goes below zero when more normal ones stand than are wanted; the caller takes that as
  // none due.
  return MapSettings::ByPaths(settings.randomMissionCount, campaign.pathProgress.size()) -
         campaign.GetRandomMatchsCount(MatchDifficulties::NORMAL);
}

MapChallenges::News MapChallenges::Renew(GameData& game, DateTime now) {
  GameProgress& progress = game.progress;
  News news;
  news.won = TakeLastChallengeWon(progress);
  auto wins = [&](MatchDifficulties difficulty) {
    bool isNew = news.won && news.won->difficulty == difficulty;
    // The win that is about to be shown is left out: 3 normal wins, the last of them just now,
    // give 2. This has to be read before the generation below, which may spend the wins.
    return std::max(0, progress.GetChallengesWon(difficulty) - isNew);
  };
  news.normalWins = wins(MatchDifficulties::NORMAL);
  news.hardWins = wins(MatchDifficulties::HARD);
  std::erase_if(CampaignOf(progress).randonMatchs, [&](auto& challenge) { return IsOver(*challenge, now); });
  news.epic = GenerateHardOrEpicChallenge(progress, MatchDifficulties::EPIC, now);
  news.hard = GenerateHardOrEpicChallenge(progress, MatchDifficulties::HARD, now);
  news.normal = GenerateNormalChallenge(game, now);
  return news;
}

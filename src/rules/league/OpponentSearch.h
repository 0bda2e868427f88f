#pragma once
#include "data/matches/MatchSnapshot.h"
#include "engine/world/component.h"
#include "rules/rivals/OtherPlayer.h"

class MultiplayerEvent;
struct OpponentWish;

// Finds somebody to fight: of like strength, with a defence that stands. Whoever asks for the next one goes through the
// same list, and meets nobody twice before the fight.
class OpponentSearch : public Component {
 public:
  static constexpr int MATCHAMKING_NUM_RESULTS = 9;  // the nearest; more would bring hopeless ones
  static constexpr float LONGEST_ANSWER = 10;        // seconds
  static OpponentSearch& Instance();
  bool generateDummyMatchIfNoEnemies = true;
  DESCRIBED_CLASS(OpponentSearch)

  struct EnemyCandidate {
    std::string UserId;
    std::string ToString() const { return "[EnemyCandidate: UserId=" + UserId + "]"; }
  };
  // Answers once, unless it is stopped: the match, or none when there is nobody and the player goes home.
  using Found = std::function<void(std::shared_ptr<MatchSnapshot>)>;
  void Find(MultiplayerEvent& event, const OpponentWish& wish, Found found);
  void Stop();

  void ResetCandidates(bool resetAll);                                     // with all: also whom the player has seen
  int GetNewOpponentCounter() const { return newOpponentRequestCounter; }  // since the first search
  bool HasNextCandidate() const;
  std::optional<EnemyCandidate> GetNextCandidate();
  bool IsLastSearch() const;  // of those that the event allows

 protected:
  void OnCreate() override;

 private:
  Routine Search();
  // The match against that one, or none when he can't be fought.
  Routine TryCandidate(EnemyCandidate candidate);
  std::string WhyNot(const GrownPlayer& opponent) const;
  void End(std::shared_ptr<MatchSnapshot> match);

  Ref<MultiplayerEvent> multiplayerEvent;
  MatchDifficulties matchDifficulty = MatchDifficulties::NORMAL;
  std::vector<EnemyCandidate> enemiesCandidates, alreadyDiscartedCandidates;
  int enemiesCandidatesIndex = -1;
  int newOpponentRequestCounter = 0;
  std::string idOfMatchResultSummaryIfRevenge;
  std::shared_ptr<MatchSnapshot> made_;
  bool isForced_ = false;  // nobody else will do
  Found found_;
  RoutineHandle search_;
};

#pragma once
#include "data/matches/MatchSnapshot.h"
#include "engine/world/component.h"
#include "rules/rivals/OtherPlayer.h"

class MultiplayerEvent;
struct OpponentWish;

// Finds somebody to fight: as strong as the difficulty says, with a defence that stands. Whoever asks for the next one
// goes through the same list, and meets nobody twice before the fight.
class OpponentSearch : public Component {
 public:
  static constexpr int MATCHAMKING_NUM_RESULTS = 18;
  static constexpr float LONGEST_ANSWER = 10;  // seconds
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

  void ResetCandidates(bool resetAll);  // with all: also whom the player has seen
  // The powers that belong to a difficulty. The harder ones begin with what they ask for.
  struct Reach {
    int asked = 0, least = 0, most = 0;
    static Reach Of(const MultiplayerEvent& event, MatchDifficulties difficulty);
    bool Has(int power) const { return power >= least && power <= most; }
  };
  int GetNewOpponentCounter() const { return newOpponentRequestCounter; }  // since the first search
  bool HasNextCandidate() const;
  std::optional<EnemyCandidate> GetNextCandidate();
  bool IsLastSearch() const;  // of those that the event allows

 protected:
  void OnCreate() override;

 private:
  bool IsAllowed() const;
  Routine Search();
  Routine AskForCandidates(Reach reach);
  void TakeCandidates(std::vector<PlayerProfile> players, const Reach& reach);
  void SetSeenAside();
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
  bool hasSomebodyInReach_ = false;
  Found found_;
  RoutineHandle search_;
};

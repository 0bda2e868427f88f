#pragma once
#include "core/FSM.h"
#include "data/matches/MatchSnapshot.h"
#include "rules/fight/AbstractFighter.h"

class SkillsManager;
class SoftOrderSystem;
class TurnsManager;

// What everybody in a fight may know of it: who fights and who is gone, on which grid, whose turn it is. The director
// of the match owns it and leads it from round to round; fighters, skills and traps hold it.
class Arena : public Mortal {
 public:
  using Fighters = std::vector<AbstractFighter*>;

  Ref<QevGrid> Grid;
  Ref<::TurnsManager> TurnsManager;
  Ref<::SoftOrderSystem> SoftOrderSystem;
  Ref<::SkillsManager> SkillsManager;

  std::shared_ptr<::MatchSnapshot> MatchSnapshot;
  int RoundIndex = 0;
  bool Initialized = false;   // both sides are in the scene
  float ReferenceHealth = 0;  // of the match's loot level; traps deal shares of it
  bool EveryDeathIsMemorable = false;
  bool BlowComesBack = false;  // amid the blow itself, whose damage is still to be done

  Event<Arena&> OnCombatStarted;
  Event<AbstractFighter&, bool> OnFighterAdded;  // is the local player's
  Event<AbstractFighter&, bool> OnFighterRemoved;
  Event<AbstractFighter&, AbstractFighter&> OnMemorableDeath;  // a killing blow is staged: who, whom
  Event<bool, bool, bool> OnLastDeathState;                    // game over, surrender, more rounds
  Event<bool> OnNextRoundConfigured;
  Event<> OnShowingResults;

  // Dead fighters are left out during the fight, everybody after the last death; not with conditions ignored.
  Fighters GetFighters(bool isPlayer, const AbstractFighter* excludeFighter, bool ignoreConditions,
                       bool includeBanners) const;
  Fighters GetFighters(bool isPlayer) const { return GetFighters(isPlayer, nullptr, false, false); }
  const Fighters& GetFighters() const { return fighters_.empty() ? gathered_ : fighters_; }
  int StepsInTurn() const;  // one for each who lives
  AbstractFighter* GetFighter(const std::string& id, bool includeDeadFighters) const;
  Fighters GetFightersThatCanBeAttacked(const AbstractFighter& attacker) const;
  // While the AI plans, each side is one frozen list, banners included.
  void ToggleCachePlayerAndEnemyFighters(bool on);

  bool IsInCombat() const { return match_ && match_->GetCurrentState() == combat_; }
  bool IsInLastDeath() const { return match_ && match_->GetCurrentState() == lastDeath_; }
  // Some killing blows are staged: draws, and stages this one if the answer is yes.
  bool CheckMemorableDeath(AttackResult& result);

  // For the director of the match.
  void Follow(FSM& match, const FSM::FSMState& combat, const FSM::FSMState& lastDeath);
  void Gather(AbstractFighter& fighter) { gathered_.push_back(&fighter); }
  AbstractFighter* SendAway(const std::string& id);  // one of those gathered; none when it isn't there
  void BeginFight() { fighters_ = std::exchange(gathered_, {}); }
  void Bury(AbstractFighter& fighter) { fallen_.push_back(&fighter); }  // it is still found by its id
  void ClearAllFighters();
  void Close() { EndLife(); }  // whoever holds it holds nothing from now on

  // Whoever knows gladiators makes the bodies; none when that fails.
  struct FighterOrigin {
    const FighterData* data;
    const MatchPlayerInfo::StatBonus* statBonus;
  };
  static inline std::function<AbstractFighter*(const FighterOrigin&)> BuildFighter;

 private:
  Fighters fighters_;  // of the running fight
  Fighters gathered_;  // before it
  Fighters fallen_;
  std::optional<std::array<Fighters, 2>> cache_;
  Ref<FSM> match_;
  const FSM::FSMState* combat_ = nullptr;
  const FSM::FSMState* lastDeath_ = nullptr;
};

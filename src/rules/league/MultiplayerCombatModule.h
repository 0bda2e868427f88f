#pragma once
#include "engine/base/date.h"
#include "engine/world/component.h"

class CombatManager;

// Watches over a fight against another player: whoever loses the connection before it begins, or leaves the game alone
// for too long once it has, has left it.
class MultiplayerCombatModule : public Component {
 public:
  static constexpr float MAX_TIME_OFFLINE = 5;  // seconds
  int awayTimeToQuitPlayerAutomatically = 600;  // seconds
  DESCRIBED_CLASS(MultiplayerCombatModule)

 protected:
  void OnCreate() override;
  void OnFrame() override;
  void OnPause(bool paused) override;

 private:
  bool IsWatching() const;
  // Whoever is looked at by one player is not shown to others meanwhile.
  void ShieldOpponent(bool shielded) const;
  CombatManager* combat_ = nullptr;  // of the same object
  bool hasMetOpponent_ = false;
  float offlineTimeCounter_ = 0;
  bool isWarned_ = false;  // that he must leave
  DateTime leftAt_;        // unset while the game is in front
  bool isOverdue_ = false;
};

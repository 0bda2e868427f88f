#pragma once
#include "Diary.h"
#include "data/gladiators/FighterData.h"

class BaseMatch;

// Recruits, equips, teaches and heals, the strongest first. A thrifty player: he buys silver statues alone.
class School {
 public:
  using Gladiator = std::shared_ptr<FighterData>;
  static constexpr float SOUND = 0.8f;  // health; whoever has less is healed before he fights
  School(Diary& diary, uint32_t seed) : diary_(diary), chance_(seed) {}
  bool Recruit();
  bool Grow();
  bool Heal();
  void Train(double away);
  void Dress();  // whatever is best; what is left over is sold

  // The strongest who are free, sound enough and admitted.
  static std::vector<Gladiator> FindTeam(const BaseMatch* match, float health);
  static int PowerOf(const std::vector<Gladiator>& team);

 private:
  void ChooseSkills(FighterData& fighter);
  bool Join(const Gladiator& recruit);
  bool SendAwayTheWeakest(bool isStatueWaiting);
  Diary& diary_;
  Random chance_;
};

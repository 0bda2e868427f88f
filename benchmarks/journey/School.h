#pragma once
#include <set>

#include "Diary.h"
#include "data/gladiators/FighterData.h"

class BaseMatch;

// Recruits, equips, teaches and heals, the strongest first. A thrifty player: he buys silver statues alone.
class School {
 public:
  using Gladiator = std::shared_ptr<FighterData>;
  using Team = std::vector<Gladiator>;
  using Classes = std::multiset<FighterTypes>;
  static constexpr float SOUND = 0.8f;  // health; whoever has less is healed before he fights
  School(Diary& diary, uint32_t seed) : diary_(diary), chance_(seed) {}
  bool Recruit();
  bool Grow();
  bool Heal();
  void Train(double away);
  void Dress();  // whatever is best; what is left over is forged, or sold

  // The strongest who are free, sound enough and admitted, without those of these ids.
  static Team FindTeam(const BaseMatch* match, float health, const std::set<std::string>& without = {});
  // One of them stays at home, so that it is none of these line-ups.
  static Team FindOtherTeam(const BaseMatch* match, float health, const std::set<Classes>& tried);
  static int PowerOf(const Team& team);
  static Classes ClassesOf(const Team& team);

 private:
  void ChooseSkills(FighterData& fighter);
  void ForgeBest();
  bool Join(const Gladiator& recruit);
  bool SendAwayTheWeakest(bool isStatueWaiting);
  Diary& diary_;
  Random chance_;
};

#pragma once
#include "data/enums/FighterTypes.h"
#include "engine/standard.h"

struct FighterData;
struct MatchSnapshot;

// Many fights of three against three with equal power, in all kinds of arenas, with traps, heroes, and skills drawn
// from all that gladiators can learn. The computer leads both sides. Shows whether skills work, and what each is worth.
class TeamFights {
 public:
  static constexpr int MOST_TURNS = 30;
  struct SkillRecord {
    int fights = 0, won = 0, uses = 0;  // by the side that had it, and the other had not
  };
  struct Outcome {
    int fights = 0, won = 0;  // by the player's side
    int longest = 0;          // turns
    std::vector<std::string> faults;
    std::map<std::string, SkillRecord> skills;
    void Print(std::ostream& out) const;
  };
  static std::shared_ptr<MatchSnapshot> Prepare(uint32_t seed);
  static void GiveSkills(FighterData& fighter);  // two of each kind, in place of his own
  static Outcome Run(int fights, uint32_t firstSeed);
};

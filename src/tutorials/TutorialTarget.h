#pragma once
#include "engine/ui/reader.h"

// What a lesson points at, found as a person finds it.
namespace TutorialTarget {
// Only what would take a press now, were there no lesson. It is named
//   buildButton          by its name; RandomMatch~ is how one begins, CardButton$ is the last of several
//   icon/Infirmary       the one of that name that floats over that building
//   @GLADIATORS          by the words of that key
//   #wounded             by what TutorialSubjects knows
//   %RestSkill           a skill's button in a fight
//   [inventory]          the whole of that place, once something in it can be pressed
//   *enemy, *gladiator   by where it stands in the arena; *cell is free for who is picked
// and may have to stand in the row in which something else stands.
std::optional<Seen> Find(const std::string& what, const std::string& beside);
// A door of the city's menu that the player has folded away: it can be pressed when it is unfolded.
bool IsFoldedAway(const std::string& what);
void Unfold(const std::string& what);
// In a list a gladiator may lie beyond its edge.
void ScrollTo(const std::string& what);
// Where it is seen at this moment; none when it has gone.
std::optional<Area> Where(const Object& target);
// What of it is to be pressed: itself, or the first that can be in a whole place.
std::optional<Area> WhereToPress(const Object& target);
}  // namespace TutorialTarget

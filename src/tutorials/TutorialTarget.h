#pragma once
#include "engine/ui/reader.h"

// What a lesson points at, found as a person finds it.
namespace TutorialTarget {
// By its name or, before a ~, how that begins; after an @ by the words of that key, after a # as TutorialSubjects
// names it, after a * as a place of the arena ("*cell" is free for who is
// picked, "*gladiator", "*enemy"); in the row in which something else stands, unless that is
// empty. Only what would take a press now, were there no lesson.
std::optional<Seen> Find(const std::string& what, const std::string& beside);
// Where it is seen at this moment; none when it has gone.
std::optional<Area> Where(const Object& target);
}  // namespace TutorialTarget

#pragma once
#include "engine/base/date.h"

// Lists in which something that comes again and again stands once, with "everyDays": 14 or "everyMonths": 12. Answers
// them with each of its times, from half a year ago to half a year ahead: the dates in the entry, also in its id, move
// along.
std::string WithRepeats(const std::string& json, DateTime now);

// Leaves out what has an "endDate" that is more than a day ago: until then players see how it ended.
std::string WithoutEnded(const std::string& json, DateTime now);

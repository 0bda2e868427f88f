#pragma once
#include "engine/standard.h"

class AbstractFighter;

// Of these, whose body the player's finger is on; none where it is on the sand beside them.
AbstractFighter* BodyUnderFinger(const std::vector<AbstractFighter*>& among);

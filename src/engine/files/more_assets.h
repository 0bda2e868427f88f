#pragma once
#include "engine/standard.h"

namespace Assets {
// Another folder beside the root, laid out like it, for those who have more than players. The root's files come first.
void AddBeside(std::string folder);
}  // namespace Assets

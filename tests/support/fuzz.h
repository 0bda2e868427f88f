#pragma once
#include "engine/standard.h"

// Feeds a reader damaged copies of sound inputs: cut, spliced, repeated, with flipped bits and extreme numbers. Always
// the same few thousand; FUZZ_SECONDS=60 in the environment goes on with new ones for that long. Run it in the
// sanitizer build. The input of a crash is left in fuzz-input.bin, and one that takes long fails the test.
void Fuzz(const std::vector<std::string>& samples, const std::function<void(const std::string&)>& read);

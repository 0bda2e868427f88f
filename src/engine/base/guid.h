#pragma once
#include "engine/standard.h"

// A new identity: 32 hexadecimal digits in groups of 8-4-4-4-12. Any thread.
std::string NewGuid();

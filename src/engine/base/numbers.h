#pragma once
#include "engine/standard.h"

constexpr float PI = 3.14159265f;

// "1 .5 -2" in files: any count, parted by blanks or commas, the same under every locale. None for anything else.
std::optional<std::vector<float>> ReadNumbers(std::string_view text);

// To the nearest whole number, halves to the even neighbour; beyond the range of an int, its nearest end.
int RoundToEven(double value);

#pragma once
#include "engine/standard.h"

// A file below assets/, as text; empty and logged where it is missing.
std::string ReadPaintFile(const std::string& path);

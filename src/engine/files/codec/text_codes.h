#pragma once
#include "engine/standard.h"

// Bytes as text and back. What is no such text decodes to none.
std::string ToBase64(std::string_view bytes);
std::optional<std::string> FromBase64(std::string_view text);  // padded; blanks and line ends are skipped
std::string ToHex(std::string_view bytes);                     // lower case
std::optional<std::string> FromHex(std::string_view text);

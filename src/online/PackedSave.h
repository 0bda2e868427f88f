#pragma once
#include "engine/standard.h"

// A saved game as the server keeps it: packed, encrypted, in Base64. Takes as long as a few pictures; any thread.
namespace PackedSave {
std::string Pack(const std::string& json);
std::string Unpack(const std::string& base64);  // empty, with an error, when it can't be read
}  // namespace PackedSave

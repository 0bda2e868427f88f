#pragma once
#include "engine/standard.h"

// Who has sent the city that the server keeps. Devices may have the same name.
namespace Uploader {
constexpr const char* KEY = "Uploader";   // beside the player's other texts on the server
const std::string& ThisDevice();          // nobody can sign in with it
constexpr const char* NOBODY = "nobody";  // no device has it: the staff sent it, or the device could not keep it
}  // namespace Uploader

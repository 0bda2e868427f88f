#pragma once
#include "data/player/UserLocalData.h"

// Where the options are kept: the device record, made when there is none yet.
namespace OptionRecord {
UserLocalData& Device();
void Report(const char* option, const std::string& value);  // to the analytics
inline void Report(const char* option, bool on) { Report(option, std::string(on ? "True" : "False")); }
}  // namespace OptionRecord

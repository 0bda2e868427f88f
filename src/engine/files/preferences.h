#pragma once
#include "engine/standard.h"

// Small values that outlive the run. Missing ones, and those of another kind, read as the default.
namespace Preferences {
int GetInt(std::string_view key, int otherwise = 0);
float GetFloat(std::string_view key, float otherwise = 0);
std::string GetText(std::string_view key, std::string otherwise = "");
void SetInt(std::string_view key, int value);
void SetFloat(std::string_view key, float value);
void SetText(std::string_view key, std::string value);
bool Has(std::string_view key);
void Delete(std::string_view key);
void DeleteAll();
// What was set before it survives a power cut. The program calls it when it pauses and when it ends.
void Flush();
// Reads the file again, without what was not flushed: as after a power cut.
void Reload();
}  // namespace Preferences

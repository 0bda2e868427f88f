#pragma once
#include "engine/standard.h"

// Small values that outlive the run. Missing ones read as the default.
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
void Flush();  // what was set before it survives a power cut
}  // namespace Preferences

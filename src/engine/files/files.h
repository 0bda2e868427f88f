#pragma once
#include "engine/standard.h"

// Files of the player's data folder, for any thread. Writes are whole or do not happen: a temporary file is written,
// flushed to the disk and put in the old one's place.
namespace Files {
void SetDataFolder(std::string folder);
const std::string& DataFolder();

std::optional<std::string> Read(const std::string& path, size_t limit = size_t(1) << 30);
bool Write(const std::string& path, std::string_view bytes, std::string* error = nullptr);
// Writes, and keeps the old version at the backup path; at any moment one of the two is whole.
bool Replace(const std::string& path, std::string_view bytes, const std::string& backup, std::string* error = nullptr);
bool Exists(const std::string& path);
bool Delete(const std::string& path);
bool Rename(const std::string& from, const std::string& to);
bool MakeFolder(const std::string& path);
std::vector<std::string> List(const std::string& folder);  // names, sorted
int64_t FreeSpace();

// For tests: the next writes fail as on a full disk.
void SimulateFullDisk(bool full);
}  // namespace Files

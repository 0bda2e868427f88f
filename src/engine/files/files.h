#pragma once
#include "engine/standard.h"

// Files of the player's data folder, for any thread. Writes are whole or do not happen: a temporary file is written,
// flushed to the disk and put in the old one's place. Missing folders are made.
namespace Files {
// Also clears away what a killed run left half written. By default the user's own folder for this program.
void SetDataFolder(std::string folder);
const std::string& DataFolder();  // absolute
// Holds the data folder for this process, until it ends in whatever way or claims another one. False while another
// process holds it: two would overwrite each other's files.
bool ClaimDataFolder();

// None when it is missing, unreadable or longer than the limit.
std::optional<std::string> Read(const std::string& path, size_t limit = size_t(1) << 30);
bool Write(const std::string& path, std::string_view bytes, std::string* error = nullptr);
// Writes, and keeps the old version at the backup path; at any moment the file is whole, and so is its backup.
bool Replace(const std::string& path, std::string_view bytes, const std::string& backup, std::string* error = nullptr);
bool Exists(const std::string& path);
bool Delete(const std::string& path);
bool Rename(const std::string& from, const std::string& to);
bool MakeFolder(const std::string& path);
std::vector<std::string> List(const std::string& folder);  // names of the files in it, sorted
int64_t FreeSpace();

// For tests: the next writes fail as on a full disk.
void SimulateFullDisk(bool full);
}  // namespace Files

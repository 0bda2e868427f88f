/*
 * Replaces files instead of writing into them: new bytes go into a temporary file in the same
 * folder, are flushed, and then take over the old name by a rename. Write and Replace both go
 * through WriteTemporary and PutInPlace, with KeepAs between them when there is an old version to
 * back up. The data folder is one string shared by the whole process; SetDataFolder changes it and
 * removes abandoned temporaries, and ClaimDataFolder locks a file inside it. Failures come back as
 * false or none, with errno put into words where the caller passes a string for it.
 */
#include "engine/files/files.h"

#include <errno.h>
#include <fcntl.h>
#include <pwd.h>
#include <signal.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <sys/statvfs.h>
#include <unistd.h>

#include <atomic>
#include <cstring>
#include <filesystem>

#include "engine/base/plain_text.h"

namespace fs = std::filesystem;

namespace {
constexpr const char* UNFINISHED = ".part";
constexpr const char* LOCK = "in-use";
constexpr int DEEPEST_WRITTEN = 2;  // folders below the data folder that are cleared up
// Atomic because a test may switch it while other threads write.
std::atomic<bool> fullDisk = false;

// Owns one open file and closes it at the end of its scope. O_CLOEXEC matters for the lock of
// ClaimDataFolder: a program started from here would otherwise inherit the file and keep the
// folder locked after this process has ended.
class Handle {
 public:
  // What it makes is for its owner alone: who knows a device's id can sign in as its player.
  Handle(const std::string& path, int flags) : number_(open(path.c_str(), flags | O_CLOEXEC, 0600)) {}
  ~Handle() {
    if (number_ >= 0) close(number_);
  }
  Handle(const Handle&) = delete;
  explicit operator bool() const { return number_ >= 0; }
  int Get() const { return number_; }
  // For writers, since some disks report a failed write as late as the closing. The number becomes
  // -1 first, so the destructor can't close it a second time.
  bool Close() { return close(std::exchange(number_, -1)) == 0; }

 private:
  int number_;
};

std::string FolderOf(const std::string& path) {
  std::string folder = fs::path(path).parent_path();
  return folder.empty() ? "." : folder;
}

// Reads errno, so it has to run before any cleanup such as unlink, which may overwrite it. The
// result is false so that callers can return it directly.
bool Fail(std::string* error, const char* what, const std::string& path) {
  if (error) *error = std::string(what) + " " + path + ": " + std::strerror(errno);
  return false;
}

bool WriteAll(int file, std::string_view bytes) {
  // A simulated full disk takes half of the bytes, 50 of 100, and then fails like a real one, so
  // that tests also meet a partly written file. Empty content still succeeds.
  bool breaksOff = fullDisk && !bytes.empty();
  if (breaksOff) bytes = bytes.substr(0, bytes.size() / 2);
  while (!bytes.empty()) {
    ssize_t written = write(file, bytes.data(), bytes.size());
    if (written < 0 && errno == EINTR) continue;
    if (written < 0) return false;
    bytes.remove_prefix(size_t(written));
  }
  if (breaksOff) errno = ENOSPC;
  return !breaksOff;
}

// A renamed file survives a power cut once its folder has reached the disk.
void FlushFolder(const std::string& path) {
  if (Handle folder(FolderOf(path), O_RDONLY | O_DIRECTORY); folder) fsync(folder.Get());
}

// Every write has a temporary file of its own, so that two of them never mix. Its name says whose it is.
std::string TemporaryBeside(const std::string& path) {
  static std::atomic<uint32_t> count = 0;
  return path + "." + std::to_string(getpid()) + "-" + std::to_string(++count) + UNFINISHED;
}

bool WriteTemporary(const std::string& temporary, std::string_view bytes, std::string* error) {
  std::error_code ignored;
  fs::create_directories(FolderOf(temporary), ignored);
  // O_EXCL refuses a name that is already there, so a file of someone else is not written over.
  Handle file(temporary, O_WRONLY | O_CREAT | O_EXCL);
  if (!file) return Fail(error, "Cannot create", temporary);
  // The flush comes before the rename that follows in PutInPlace; otherwise a power cut could
  // leave the final name on a file whose bytes never reached the disk.
  if (WriteAll(file.Get(), bytes) && fsync(file.Get()) == 0 && file.Close()) return true;
  Fail(error, "Cannot write", temporary);
  unlink(temporary.c_str());
  return false;
}

bool PutInPlace(const std::string& temporary, const std::string& path, std::string* error) {
  // The rename swaps the file in one step: readers find either the old version or the new one.
  // That needs both names on one file system, which is why the temporary stands beside its target.
  if (rename(temporary.c_str(), path.c_str()) != 0) {
    Fail(error, "Cannot replace", path);
    unlink(temporary.c_str());
    return false;
  }
  FlushFolder(path);
  return true;
}

// The current version gets a second name; where links are unknown it is copied.
bool KeepAs(const std::string& path, const std::string& backup, std::string* error) {
  std::error_code ignored;
  fs::create_directories(FolderOf(backup), ignored);
  // A link can't replace an existing backup, so the second name is made under a temporary name
  // first and then renamed over the backup.
  std::string second = TemporaryBeside(backup);
  if (link(path.c_str(), second.c_str()) != 0) {
    auto bytes = Files::Read(path);
    if (!bytes) return Fail(error, "Cannot read", path);
    if (!WriteTemporary(second, *bytes, error)) return false;
  }
  bool kept = PutInPlace(second, backup, error);
  // A rename between two names of one file does nothing and reports success. That happens when an
  // earlier Replace stopped after its backup step: path and backup are then still the same file,
  // and the extra name has to be removed here.
  unlink(second.c_str());  // it stays where both names already meant the same file
  return kept;
}

// "save.enc.1234-5.part" of a process that is gone.
bool IsLeftOver(const fs::path& path) {
  if (path.extension() != UNFINISHED) return false;
  std::string owner = path.stem().extension();
  pid_t process = 0;
  size_t dash = owner.find('-');
  // In the example the stem ends in ".1234-5", the dash is at 5, and the four characters from 1 on
  // give 1234. This process's own number counts as gone, because an earlier run may have had it;
  // nothing may be writing in the folder while SetDataFolder clears it.
  return dash != std::string::npos && ReadNumber(std::string_view(owner).substr(1, dash - 1), process) &&
         (process == getpid() || kill(process, 0) != 0);
}

std::string UserFolder() {
  const char *data = std::getenv("XDG_DATA_HOME"), *home = std::getenv("HOME");
  const passwd* user = home && *home ? nullptr : getpwuid(geteuid());
  if (user) home = user->pw_dir;
  std::string base = data && *data ? data : std::string(home ? home : ".") + "/.local/share";
  return base + "/" + program_invocation_short_name;
}

// Worked out at the first call unless SetDataFolder sets it. DataFolder hands out this very
// string, so a reference kept from there shows later changes.
std::string& Folder() {
  static std::string folder = fs::absolute(UserFolder());
  return folder;
}
}  // namespace

void Files::SetDataFolder(std::string folder) {
  Folder() = fs::absolute(folder).lexically_normal();
  // Normalizing keeps a closing slash: "/data/saves/" becomes "/data/saves", while the root "/"
  // stays as it is.
  if (Folder().size() > 1 && Folder().ends_with('/')) Folder().pop_back();
  MakeFolder(Folder());
  std::error_code failed;
  std::vector<fs::path> leftOver;
  for (fs::recursive_directory_iterator it(Folder(), failed), end; !failed && it != end; it.increment(failed)) {
    // Entries directly in the folder have depth 0, so a/b/x.part at depth 2 is still looked at and
    // a/b/c/x.part is not.
    if (it.depth() == DEEPEST_WRITTEN) it.disable_recursion_pending();
    if (IsLeftOver(it->path())) leftOver.push_back(it->path());
  }
  // Deleted after the walk, so that the folders don't change under the iterator.
  for (const fs::path& path : leftOver) unlink(path.c_str());
}

const std::string& Files::DataFolder() { return Folder(); }

bool Files::ClaimDataFolder() {
  static std::string claimed;
  static std::unique_ptr<Handle> lock;
  // A second lock on a newly opened file would collide with the one this process already holds, so
  // a repeated claim is answered here. If the lock file was deleted, it is claimed anew.
  if (lock && claimed == Folder() && Exists(Folder() + "/" + LOCK)) return true;
  MakeFolder(Folder());
  auto wanted = std::make_unique<Handle>(Folder() + "/" + LOCK, O_RDWR | O_CREAT);
  // Refused only when someone else holds the lock. The file's mere presence means nothing, since
  // the lock goes with the process and the file stays. On refusal the earlier claim is kept.
  if (*wanted && flock(wanted->Get(), LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) return false;
  claimed = Folder();  // on disks that know no locks the game is played all the same
  lock = std::move(wanted);
  return true;
}

std::optional<std::string> Files::Read(const std::string& path, size_t limit) {
  // O_NONBLOCK keeps the opening of a pipe from waiting for a writer; the check for a regular file
  // then turns it away. The size is checked before any memory is taken for it.
  Handle file(path, O_RDONLY | O_NONBLOCK);
  struct stat about;
  if (!file || fstat(file.Get(), &about) != 0 || !S_ISREG(about.st_mode) || size_t(about.st_size) > limit)
    return std::nullopt;
  std::string bytes(size_t(about.st_size), '\0');
  size_t used = 0;
  while (used < bytes.size()) {
    ssize_t got = read(file.Get(), bytes.data() + used, bytes.size() - used);
    if (got < 0 && errno == EINTR) continue;
    if (got < 0) return std::nullopt;
    // The file became shorter since its size was asked for; what was read is returned, cut to its
    // true length.
    if (got == 0) break;
    used += size_t(got);
  }
  bytes.resize(used);
  return bytes;
}

bool Files::Write(const std::string& path, std::string_view bytes, std::string* error) {
  std::string temporary = TemporaryBeside(path);
  return WriteTemporary(temporary, bytes, error) && PutInPlace(temporary, path, error);
}

bool Files::Replace(const std::string& path, std::string_view bytes, const std::string& backup, std::string* error) {
  std::string temporary = TemporaryBeside(path);
  if (!WriteTemporary(temporary, bytes, error)) return false;
  // The new version is complete on the disk before the backup is touched, so a full disk costs
  // neither. Without an old version an existing backup stays as it is.
  if (Exists(path) && !KeepAs(path, backup, error)) {
    unlink(temporary.c_str());
    return false;
  }
  return PutInPlace(temporary, path, error);
}

bool Files::Exists(const std::string& path) {
  std::error_code ignored;
  return fs::exists(path, ignored);
}

bool Files::Delete(const std::string& path) { return unlink(path.c_str()) == 0; }

// Replaces a file that already has the new name. The target's folder must exist and be on the same
// file system.
bool Files::Rename(const std::string& from, const std::string& to) {
  if (rename(from.c_str(), to.c_str()) != 0) return false;
  FlushFolder(to);
  return true;
}

bool Files::MakeFolder(const std::string& path) {
  std::error_code failed;
  fs::create_directories(path, failed);
  // Asks for the result, because create_directories also returns false when the folder was there
  // before.
  return fs::is_directory(path, failed);
}

std::vector<std::string> Files::List(const std::string& folder) {
  std::vector<std::string> names;
  std::error_code failed;
  // A missing folder gives an empty list. An entry that can't be examined is left out, and the
  // next increment resets the error, so the listing goes on.
  for (fs::directory_iterator it(folder, failed), end; !failed && it != end; it.increment(failed))
    if (it->is_regular_file(failed) && it->path().extension() != UNFINISHED) names.push_back(it->path().filename());
  std::sort(names.begin(), names.end());
  return names;
}

int64_t Files::FreeSpace() {
  struct statvfs about;
  if (fullDisk) return 0;
  if (statvfs(DataFolder().c_str(), &about) != 0) return INT64_MAX;  // a folder that can't be made is no full disk
  // Counts the blocks open to ordinary users, without those reserved for the system: 1000 blocks
  // of 4096 bytes give 4096000.
  return int64_t(about.f_bavail) * int64_t(about.f_frsize);
}

void Files::SimulateFullDisk(bool full) { fullDisk = full; }

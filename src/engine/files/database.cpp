#include "engine/files/database.h"

#include <sqlite3.h>
#include <unistd.h>

#include <filesystem>
#include <stdexcept>

#include "engine/base/log.h"

namespace {
constexpr int WAIT_MILLISECONDS = 2000;  // for another program that uses the file

sqlite3_stmt* Statement(void* p) { return static_cast<sqlite3_stmt*>(p); }

struct Finalize {
  void operator()(sqlite3_stmt* s) const { sqlite3_finalize(s); }
};
using Prepared = std::unique_ptr<sqlite3_stmt, Finalize>;
struct Close {
  void operator()(sqlite3* s) const { sqlite3_close_v2(s); }
};

// What was put aside before gives way, but for folders: nobody knows what is in them.
void PutAside(const std::string& path) {
  namespace fs = std::filesystem;
  std::error_code ignored;
  for (const char* ending : {"-wal", "-shm"}) fs::remove(path + ending, ignored);
  std::string aside = path + ".damaged";
  while (fs::is_directory(aside, ignored)) aside += "-before";
  fs::remove(aside, ignored);
  fs::rename(path, aside, ignored);
}
}  // namespace

struct Database::Inner {
  std::unique_ptr<sqlite3, Close> file;
  std::unordered_map<std::string, Prepared> statements;

  [[noreturn]] void Fail(const std::string& where) {
    throw std::runtime_error(std::string(file ? sqlite3_errmsg(file.get()) : "no database") + " in: " + where);
  }

  // For its owner alone, like all files that the game writes; what lies beside it follows.
  static void GiveToOwner(const std::string& path) {
    namespace fs = std::filesystem;
    std::error_code ignored;
    if (fs::is_regular_file(path, ignored))
      fs::permissions(path, fs::perms::owner_read | fs::perms::owner_write, ignored);
  }

  int Open(const std::string& path) {
    GiveToOwner(path);  // one that is protected against writing would be opened to be read only
    sqlite3* opened = nullptr;
    int result = sqlite3_open_v2(path.c_str(), &opened, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE, nullptr);
    file.reset(opened);
    if (result != SQLITE_OK) return result;
    GiveToOwner(path);
    sqlite3_busy_timeout(opened, WAIT_MILLISECONDS);
    return sqlite3_exec(opened, "PRAGMA journal_mode=WAL; PRAGMA synchronous=NORMAL;", nullptr, nullptr, nullptr);
  }

  // Reads all of it; a file of a few megabytes takes some milliseconds.
  bool IsDamaged() {
    std::string answer;
    auto take = [](void* to, int, char** values, char**) {
      *static_cast<std::string*>(to) = values[0] ? values[0] : "";
      return 0;
    };
    int result = sqlite3_exec(file.get(), "PRAGMA quick_check(1)", take, &answer, nullptr);
    if (result != SQLITE_OK) return IsUnreadable(result);
    // One of a format that nobody may write to is of no more use; a file that only this user may not write to is whole.
    bool isOurs = access(sqlite3_db_filename(file.get(), "main"), W_OK) == 0;
    return answer != "ok" || (isOurs && sqlite3_db_readonly(file.get(), "main") == 1);
  }
  // What another try can't mend. The code of a file from nowhere is no more than "error".
  static bool IsUnreadable(int result) {
    return result == SQLITE_NOTADB || result == SQLITE_CORRUPT || result == SQLITE_ERROR;
  }

  // A disk that is full, or a folder that can't be written to: it need not be so when somebody asks. A file that only
  // somebody else may read is no such: the player's city lies beside it, and would begin anew.
  static bool IsForNow(int result, const std::string& path) {
    const int kind = result & 0xff;
    if (kind == SQLITE_FULL || kind == SQLITE_IOERR) return true;
    return (kind == SQLITE_CANTOPEN || kind == SQLITE_READONLY) && (access(path.c_str(), R_OK) == 0 || errno == ENOENT);
  }

  // Statements are prepared once; one that is still being read gets a twin.
  sqlite3_stmt* Prepare(const std::string& text, Prepared& twin) {
    auto& known = statements[text];
    bool isBusy = known && sqlite3_stmt_busy(known.get());
    if (!known || isBusy) {
      sqlite3_stmt* made = nullptr;
      if (sqlite3_prepare_v2(file.get(), text.c_str(), int(text.size()), &made, nullptr) != SQLITE_OK) Fail(text);
      (isBusy ? twin : known).reset(made);
      return made;
    }
    return known.get();
  }
};

Database::Database(const std::string& path) : inner_(std::make_unique<Inner>()) {
  int result = inner_->Open(path);
  std::error_code ignored;
  if (Inner::IsUnreadable(result) || std::filesystem::is_directory(path, ignored) ||
      (result == SQLITE_OK && inner_->IsDamaged())) {
    Log::Error("[ERROR] {0} is damaged and was put aside", path);
    inner_->file.reset();
    PutAside(path);
    result = inner_->Open(path);
  }
  if (result != SQLITE_OK && !Inner::IsForNow(result, path)) inner_->Fail(path);
}

Database::~Database() = default;

void Database::Run(const std::string& statement, const std::vector<Value>& values) {
  Each(statement, values, [](const Row&) {});
}

void Database::Each(const std::string& text, const std::vector<Value>& values,
                    const std::function<void(const Row&)>& use) {
  Prepared twin;
  sqlite3_stmt* statement = inner_->Prepare(text, twin);
  std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> reset(statement, sqlite3_reset);
  if (sqlite3_bind_parameter_count(statement) != int(values.size()))
    throw std::runtime_error("the number of values does not fit: " + text);
  for (int i = 0; i < int(values.size()); ++i) {
    const Value& v = values[i];
    if (auto* n = std::get_if<int64_t>(&v))
      sqlite3_bind_int64(statement, i + 1, *n);
    else if (auto* d = std::get_if<double>(&v))
      sqlite3_bind_double(statement, i + 1, *d);
    else if (auto* t = std::get_if<std::string>(&v))
      sqlite3_bind_text64(statement, i + 1, t->data(), t->size(), SQLITE_TRANSIENT, SQLITE_UTF8);
    else
      sqlite3_bind_null(statement, i + 1);
  }
  Row row;
  row.statement_ = statement;
  int result;
  while ((result = sqlite3_step(statement)) == SQLITE_ROW) use(row);
  if (result != SQLITE_DONE) inner_->Fail(text);
}

void Database::Together(const std::function<void()>& work) {
  Run("BEGIN IMMEDIATE");
  try {
    work();
    Run("COMMIT");
  } catch (...) {
    sqlite3_exec(inner_->file.get(), "ROLLBACK", nullptr, nullptr, nullptr);
    throw;
  }
}

int64_t Database::Row::Integer(int column) const { return sqlite3_column_int64(Statement(statement_), column); }
double Database::Row::Number(int column) const { return sqlite3_column_double(Statement(statement_), column); }
std::string Database::Row::Text(int column) const {
  auto* text = reinterpret_cast<const char*>(sqlite3_column_text(Statement(statement_), column));
  return text ? std::string(text, size_t(sqlite3_column_bytes(Statement(statement_), column))) : std::string();
}
bool Database::Row::IsEmpty(int column) const {
  return sqlite3_column_type(Statement(statement_), column) == SQLITE_NULL;
}

#pragma once
#include <variant>

#include "engine/standard.h"

// Tables in one file (SQLite). Values are always bound to the question marks of a statement, never part of its text.
class Database {
 public:
  using Value = std::variant<std::nullptr_t, int64_t, double, std::string>;
  class Row {
   public:
    int64_t Integer(int column) const;
    double Number(int column) const;
    std::string Text(int column) const;
    bool IsEmpty(int column) const;

   private:
    friend class Database;
    void* statement_ = nullptr;
  };

  // A file that is no database is put aside with the ending ".damaged", and a new one begins. Throws where there can be
  // none; on a full disk, and in a folder that can't be written to, the statements do.
  explicit Database(const std::string& path);
  ~Database();
  Database(const Database&) = delete;

  // All of these throw std::runtime_error with the database's own words.
  void Run(const std::string& statement, const std::vector<Value>& values = {});
  void Each(const std::string& statement, const std::vector<Value>& values, const std::function<void(const Row&)>& use);
  // Everything or nothing: what the work throws undoes it.
  void Together(const std::function<void()>& work);

 private:
  struct Inner;
  std::unique_ptr<Inner> inner_;
};

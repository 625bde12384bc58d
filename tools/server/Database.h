// An SQLite file that this process alone uses, one thread at a time. Values are always bound, never put into the SQL.
// Every failure is an IoError.
#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <variant>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

class Database {
 public:
  using Value = std::variant<int64_t, std::string>;

  class Row {
   public:
    explicit Row(sqlite3_stmt* statement) : _statement(statement) {}
    int64_t Number(int column) const;
    std::string Text(int column) const;

   private:
    sqlite3_stmt* _statement;
  };

  explicit Database(const std::filesystem::path& file);

  // One statement. It is prepared once and known by its address, so it must be a literal.
  void Run(const char* sql, const std::vector<Value>& values = {}, const std::function<void(const Row&)>& each = {});
  // Ends the transaction, if the failure has not done so.
  void RollBack();

 private:
  [[noreturn]] void Fail() const;

  std::unique_ptr<sqlite3, int (*)(sqlite3*)> _database;
  std::map<const char*, std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)>> _statements;
};

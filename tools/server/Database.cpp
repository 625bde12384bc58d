/*
 * Wraps one SQLite connection: runs statements through a cache of prepared ones and turns SQLite's
 * error codes into exceptions. Run hands each result row to a callback; a Row only borrows the
 * running statement, so it must not be kept after the callback returns.
 */
#include "server/Database.h"

#include <sqlite3.h>

#include "engine/Errors.h"

int64_t Database::Row::Number(int column) const {
  return sqlite3_column_int64(_statement, column);
}

std::string Database::Row::Text(int column) const {
  const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(_statement, column));
  return text ? std::string(text, size_t(sqlite3_column_bytes(_statement, column))) : "";
}

Database::Database(const std::filesystem::path& file) : _database(nullptr, sqlite3_close) {
  sqlite3* database = nullptr;
  const int result = sqlite3_open(file.c_str(), &database);
  // Taken over before the check: SQLite usually hands out a handle even when opening fails. Fail
  // needs it for the message, and it has to be closed.
  _database.reset(database);
  if (result != SQLITE_OK) Fail();
  Run("PRAGMA locking_mode = EXCLUSIVE");  // a second server on this folder fails
  Run("PRAGMA journal_mode = WAL");
  Run("PRAGMA synchronous = FULL");
}

void Database::Run(const char* sql, const std::vector<Value>& values, const std::function<void(const Row&)>& each) {
  auto known = _statements.find(sql);
  if (known == _statements.end()) {
    sqlite3_stmt* prepared = nullptr;
    if (sqlite3_prepare_v2(_database.get(), sql, -1, &prepared, nullptr) != SQLITE_OK) Fail();
    known = _statements.try_emplace(sql, prepared, sqlite3_finalize).first;
  }
  // Borrowed from the cache: the deleter resets the statement instead of finalizing it, also when
  // a step or the callback throws, so that it can run again.
  const std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> statement(known->second.get(), sqlite3_reset);

  int place = 0;
  for (const Value& value : values) {
    const std::string* text = std::get_if<std::string>(&value);
    // Places count from 1. SQLITE_STATIC makes no copy of the text, so `values` has to outlive the
    // steps below.
    const int result = text
                           ? sqlite3_bind_text(statement.get(), ++place, text->data(), int(text->size()), SQLITE_STATIC)
                           : sqlite3_bind_int64(statement.get(), ++place, std::get<int64_t>(value));
    if (result != SQLITE_OK) Fail();
  }
  for (int result; (result = sqlite3_step(statement.get())) != SQLITE_DONE;) {
    if (result != SQLITE_ROW) Fail();
    if (each) each(Row(statement.get()));
  }
}

void Database::RollBack() {
  // Autocommit is off only inside a transaction, and some SQLite errors end that by themselves.
  if (!sqlite3_get_autocommit(_database.get())) sqlite3_exec(_database.get(), "ROLLBACK", nullptr, nullptr, nullptr);
}

void Database::Fail() const {
  throw IoError(std::string("The server's database: ") + sqlite3_errmsg(_database.get()));
}

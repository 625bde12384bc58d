// The exceptions of the whole project: one kind for each way to fail. Callers and tests tell them apart by kind,
// parameter name and text.
//
//   throw ArgumentError("content", "Content is missing");
//   try { ... } catch (const std::exception& error) { Log::Error(Describe(error)); }
#pragma once

#include <exception>
#include <functional>
#include <stdexcept>
#include <string>
#include <utility>

class Error : public std::runtime_error {
 public:
  explicit Error(const std::string& message, std::string parameter = "")
      : std::runtime_error(message), _parameter(std::move(parameter)) {}

  // The argument that was wrong, or empty.
  const std::string& Parameter() const { return _parameter; }

 private:
  std::string _parameter;
};

class ArgumentError : public Error {
 public:
  explicit ArgumentError(const std::string& parameter, const std::string& message = "")
      : Error(message.empty() ? "Bad argument: " + parameter : message, parameter) {}
};

class MissingArgumentError : public ArgumentError {
  using ArgumentError::ArgumentError;
};
class ArgumentOutOfRangeError : public ArgumentError {
  using ArgumentError::ArgumentError;
};

class IndexOutOfRangeError : public Error {
  using Error::Error;
};
class InvalidOperationError : public Error {
  using Error::Error;
};
class NotSupportedError : public Error {
  using Error::Error;
};
class NotImplementedError : public Error {
  using Error::Error;
};
class WrongTypeError : public Error {
  using Error::Error;
};
class TimeoutError : public Error {
  using Error::Error;
};

class IoError : public Error {
  using Error::Error;
};
// The disk has refused something. What it has read and is damaged is a plain IoError.
class DiskError : public IoError {
  using IoError::IoError;
};
class DiskFullError : public DiskError {
  using DiskError::DiskError;
};
class AccessDeniedError : public DiskError {
  using DiskError::DiskError;
};

// The functions that were running when the exception now being handled was thrown, one a line. Ask first thing in
// the catch: the next throw on this thread replaces it. Works for the libraries' exceptions too.
std::string CurrentTrace();

// A type or function as in the source: ReadableName(typeid(error).name()).
std::string ReadableName(const char* name);

// Kind, message and, inside a catch, the trace: for logs and reports.
std::string Describe(const std::exception& error);

// ---- The edge between the engine and the game ----

// Inside a catch: writes the exception with its trace to the log and hands both to the listener.
void ReportFailure();

// Runs a piece of the game. What it throws is reported and goes no further. False when it threw.
template <typename Action>
bool RunGuarded(Action&& action) {
  try {
    action();
    return true;
  } catch (...) {
    ReportFailure();
    return false;
  }
}

// The one who is told of every failure reported, on the thread it happened on: the automatic problem report.
void SetFailureListener(std::function<void(const std::string& message, const std::string& trace)> listener);

/*
 * Turns the exception being handled into text, logs it and passes it to a single listener shared
 * by all threads. Describe only returns the text, while ReportFailure also delivers it.
 */
#include "engine/Errors.h"

#include <memory>
#include <mutex>
#include <typeinfo>

#include "engine/Log.h"

namespace {

using Listener = std::function<void(const std::string&, const std::string&)>;

struct Failures {
  std::mutex mutex;
  std::shared_ptr<const Listener> listener;
};

Failures& AllFailures() {
  static auto& failures = *new Failures;  // static objects may still fail while they go
  return failures;
}

std::string KindAndMessage(const std::exception& error) {
  return ReadableName(typeid(error).name()) + ": " + error.what();
}

}  // namespace

std::string Describe(const std::exception& error) {
  const std::string trace = std::current_exception() ? CurrentTrace() : "";
  return KindAndMessage(error) + (trace.empty() ? "" : "\n") + trace;
}

void SetFailureListener(Listener listener) {
  Failures& failures = AllFailures();
  const std::lock_guard lock(failures.mutex);
  failures.listener = std::make_shared<const Listener>(std::move(listener));
}

void ReportFailure() {
  // Taken before the rethrow below, which would replace the trace.
  const std::string trace = CurrentTrace();
  std::string message = "Unknown exception";
  try {
    throw;
  } catch (const std::exception& error) {
    message = KindAndMessage(error);
  } catch (...) {
  }
  Log::Error(message, trace);

  Failures& failures = AllFailures();
  std::unique_lock lock(failures.mutex);
  // The copy keeps the listener alive if another thread replaces it, and lets it run without the
  // lock, so it may itself set a listener.
  const std::shared_ptr<const Listener> listener = failures.listener;
  lock.unlock();
  if (!listener || !*listener) return;
  try {
    (*listener)(message, trace);
  } catch (const std::exception& error) {
    // Only logged: reporting it would call the failing listener again.
    Log::Error(std::string("The failure listener failed: ") + error.what());
  }
}

#include "engine/Errors.h"

#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>
#include <fmt/format.h>

#include <cstdlib>
#include <memory>
#include <mutex>
#include <typeinfo>

#include "engine/Log.h"

// ---- Traces ----

namespace {

struct Trace {
  void* frames[64];
  int length = 0;
};
thread_local Trace lastThrow;

std::string ReadableName(const char* name) {
  int status = 0;
  const std::unique_ptr<char, decltype(&std::free)> readable(abi::__cxa_demangle(name, nullptr, nullptr, &status),
                                                             std::free);
  return readable ? readable.get() : name;
}

}  // namespace

// Every throw of the program and its libraries comes through here on its way to the language's own function.
extern "C" [[noreturn]] void RememberThrow(void* exception, std::type_info* type,
                                           void (*destroy)(void*)) __asm__("__cxa_throw");

void RememberThrow(void* exception, std::type_info* type, void (*destroy)(void*)) {
  using Throw = void (*)(void*, std::type_info*, void (*)(void*));
  static const auto throwOn = reinterpret_cast<Throw>(dlsym(RTLD_NEXT, "__cxa_throw"));
  lastThrow.length = backtrace(lastThrow.frames, int(std::size(lastThrow.frames)));
  throwOn(exception, type, destroy);
  std::abort();
}

std::string CurrentTrace() {
  std::string text;
  for (int i = 0; i < lastThrow.length; ++i) {
    // Where the call stands, not where it returns to: that may already be the next function.
    const uintptr_t address = reinterpret_cast<uintptr_t>(lastThrow.frames[i]) - 1;
    Dl_info place = {};
    dladdr(reinterpret_cast<void*>(address), &place);
    if (place.dli_saddr == reinterpret_cast<void*>(&RememberThrow)) {
      text.clear();
      continue;
    }
    if (place.dli_sname) {
      text += ReadableName(place.dli_sname);
    } else {
      const std::string_view file = place.dli_fname ? place.dli_fname : "?";
      text += fmt::format("{}+{:#x}", file.substr(file.rfind('/') + 1),
                          address - reinterpret_cast<uintptr_t>(place.dli_fbase));
    }
    text += '\n';
  }
  return text;
}

// ---- Reports ----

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
  const std::shared_ptr<const Listener> listener = failures.listener;
  lock.unlock();
  if (!listener || !*listener) return;
  try {
    (*listener)(message, trace);
  } catch (const std::exception& error) {
    Log::Error(std::string("The failure listener failed: ") + error.what());
  }
}

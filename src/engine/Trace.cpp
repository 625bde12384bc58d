// Stack traces of exceptions: taken when they are thrown, made readable when somebody asks.
#include <cxxabi.h>
#include <fmt/format.h>

#include <cstdlib>
#include <iterator>
#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>

#include "engine/Errors.h"

#ifdef __GLIBC__
#include <dlfcn.h>
#include <execinfo.h>
#endif
#ifdef TARNWICK_HAS_LINES
#include <backtrace.h>
#endif

std::string ReadableName(const char* name) {
  int status = 0;
  const std::unique_ptr<char, decltype(&std::free)> readable(abi::__cxa_demangle(name, nullptr, nullptr, &status),
                                                             std::free);
  return readable ? readable.get() : name;
}

// Phones' C libraries know no backtrace, and a program that brings its own C++ library has no room for a second
// function that throws.
#ifndef __GLIBC__

std::string CurrentTrace() {
  return "";
}

#else

namespace {

struct Trace {
  void* frames[64];
  int length = 0;
};
thread_local Trace lastThrow;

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

#ifdef TARNWICK_HAS_LINES

// Functions that the compiler has put into others have lines of their own, so one address can give several.
static std::string Describe(uintptr_t address) {
  const auto ignoreError = [](void*, const char*, int) {};
  static backtrace_state* const state = backtrace_create_state(nullptr, 1, ignoreError, nullptr);
  std::string text;
  const auto add = [](void* data, uintptr_t, const char* file, int line, const char* function) {
    if (!function) return 0;
    const std::string_view path = file ? file : "?";
    auto& lines = *static_cast<std::string*>(data);
    lines += fmt::format("{} ({}:{})\n", ReadableName(function), path.substr(path.rfind('/') + 1), line);
    return 0;
  };
  backtrace_pcinfo(state, address, add, ignoreError, &text);
  return text;
}

#else

static std::string Describe(uintptr_t) {
  return "";
}

#endif

// Without the program's own lines: the function that the linker knows there, or the place in the file.
static std::string DescribePlace(const Dl_info& place, uintptr_t address) {
  if (place.dli_sname) return ReadableName(place.dli_sname) + "\n";
  const std::string_view file = place.dli_fname ? place.dli_fname : "?";
  return fmt::format("{}+{:#x}\n", file.substr(file.rfind('/') + 1),
                     address - reinterpret_cast<uintptr_t>(place.dli_fbase));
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
    const std::string lines = Describe(address);
    text += lines.empty() ? DescribePlace(place, address) : lines;
  }
  return text;
}

#endif

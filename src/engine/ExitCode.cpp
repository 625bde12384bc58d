#include "engine/ExitCode.h"

#include <atomic>
#include <cstdio>
#include <cstdlib>

#include "engine/Log.h"

namespace {
std::atomic<int> code = EXIT_SUCCESS;
}

void ExitCode::Fail(const std::string& why) {
  code = EXIT_FAILURE;
  Log::Error(why);
}

void ExitCode::FailAtOnce(const std::string& why) {
  Fail(why);
  std::fflush(nullptr);
  std::_Exit(EXIT_FAILURE);
}

int ExitCode::Get() {
  return code;
}

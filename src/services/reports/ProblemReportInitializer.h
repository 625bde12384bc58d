// Sets problem reports up: SLogger gets its sender, and the first exception that nobody catches, on whatever thread,
// sends the automatic report "Uncaught exception".
#pragma once

#include <string>
#include <vector>

namespace ProblemReportInitializer {

// An exception whose stack trace holds one of `harmlessTraces`, whatever its case, is not reported. A second call
// begins anew, with the address that the settings have then.
void Install(std::vector<std::string> harmlessTraces = {});

}  // namespace ProblemReportInitializer

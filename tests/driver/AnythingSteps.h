#pragma once

#include <string>

// The path of the control that "anything" has stood for since the last call; empty when there is none.
std::string TakeLastChosenControl();

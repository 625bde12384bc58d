#pragma once

#include "Sheets.h"

// TARNWICK in stone blocks with grass on top, and a torch as the I. The menu shows one pixel for each unit.
Image PaintLogo();

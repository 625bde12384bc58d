// Plays as somebody does who never plays nicely: everything at once, in odd places, for too long, and away in the
// middle of it. What he does are steps of journeys, drawn from a table of whims; a new whim is one more row.
//
//   play at random for 10 minutes
//
// The same --seed leads to the same play. It ends at the first thing that goes wrong and tells the last steps. All of
// them lie beside the journey's pictures, as a journey that leads there again.
#pragma once

// Adds the step, once.
void AddRandomPlay();

// A small meadow that shows what the engine does: blocks under fog, a lamb, smoke, a sign, a label. Dragging looks
// around.
#pragma once

void BuildShowcase();

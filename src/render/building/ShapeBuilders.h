// The builders of the shapes, see BlockBuilder.h.
#pragma once

class BuiltBlock;

void BuildBox(BuiltBlock& built);  // all that fills a box which may turn with its direction
void BuildLadder(BuiltBlock& ladder);

void BuildCross(BuiltBlock& plant);
void BuildTorch(BuiltBlock& torch);
void BuildGrid(BuiltBlock& crop);

void BuildFence(BuiltBlock& fence);
void BuildFenceGate(BuiltBlock& gate);

void BuildDoor(BuiltBlock& door);
void BuildTrapDoor(BuiltBlock& hatch);
void BuildBed(BuiltBlock& bed);
void BuildStandingSign(BuiltBlock& sign);

// Where every program that is the game begins: the players' own, and the one that plays journeys.
//
//   StartApplication(options, {});
//   Scenes::Load(Constants::Scenes::MainApplication);
//   Engine::Run();
//   Engine::Stop();
#pragma once

#include "engine/Engine.h"
#include "frontend/CommandLine.h"

// Starts the engine and the core, and makes the scenes known. None is loaded yet. Throws an IoError when another copy
// of the game is using the data folder.
void StartApplication(const CommandLine& options, const Engine::Options& engine);

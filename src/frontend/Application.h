// Where every program that is the game begins: the players' own, and the one that plays journeys.
//
//   StartApplication(options, {}, StandIns());
//   LoadFirstScene(options);
//   Engine::Run();
//   Engine::Stop();
#pragma once

#include "engine/Engine.h"
#include "frontend/CommandLine.h"
#include "services/platform/PlatformServices.h"

// Starts the engine, the core and the services, and makes the scenes known. None is loaded yet. Throws an IoError when
// another copy of the game is using the data folder.
void StartApplication(const CommandLine& options, const Engine::Options& engine, PlatformServices platform);

// The menu, unless the command line names a world or a scene.
void LoadFirstScene(const CommandLine& options);

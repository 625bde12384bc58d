// The rooms of the gallery, each with its own things to see.
#pragma once

#include <memory>
#include <string>

class Texture;

// Throws for a name that is no room.
std::shared_ptr<Texture> DrawRoom(const std::string& name);

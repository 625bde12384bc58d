// Ken Perlin's simplex noise: smooth, without a seed, and the same on every machine. Worlds differ by where in it they
// lie. It repeats after 256 cells of its skewed grid.
#pragma once

namespace PerlinSimplexNoise {

// From 0 to 1; exactly 0.5 at the origin.
float Noise(float x, float y);

// From -1 to 1; exactly 0 at the origin.
float Noise(float x, float y, float z);

}  // namespace PerlinSimplexNoise

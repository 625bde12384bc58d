// Coats and faces of creatures.

#include <algorithm>
#include <cmath>

#include "Brush.h"
#include "Spread.h"

namespace {

void PaintArea(Canvas& canvas, int left, int top, int width, int height, Ink ink) {
  for (int y = top; y < top + height; y++)
    for (int x = left; x < left + width; x++) canvas.Paint(x, y, ink);
}

void FillFrame(Brush& b, const std::string& name, Ink ink) {
  const std::vector<float>& at = b.NamedFrame(name);
  b.canvas.Frame(at[0], at[1], at[2], at[3]);
  PaintArea(b.canvas, 0, 0, at[2], at[3], ink);
}

// coat iron pot lid: all sides of these boxes, a tone darker towards the ground.
void Coat(Brush& b) {
  const Ink ink = b.MainInk(), darker{ink.ramp, ink.tone - 1, ink.alpha};
  for (size_t i = 1; i < b.step.words.size(); i++) {
    const std::string& box = b.step.words[i];
    FillFrame(b, box + "-top", ink);
    FillFrame(b, box + "-bottom", darker);
    FillFrame(b, box + "-sides", ink);
    const int shadow = b.canvas.Height() / 6;
    PaintArea(b.canvas, 0, b.canvas.Height() - shadow, b.canvas.Width(), shadow, darker);
  }
  b.canvas.WholeFrame();
}

// pelt fur body tail: the same with tufts of hair or feathers.
void Pelt(Brush& b) {
  constexpr int kTexelsPerTuft = 34;
  Coat(b);
  for (size_t i = 1; i < b.step.words.size(); i++) {
    for (const char* side : {"-top", "-sides"}) {
      FillFrame(b, b.step.words[i] + side, {});
      const int count = b.canvas.Width() * b.canvas.Height() / kTexelsPerTuft;
      if (count == 0) continue;
      for (const Point& tuft : SpreadPoints(b.canvas, b.random, count)) {
        const Ink tone{nullptr, tuft.y < b.random.Below(b.canvas.Height()) ? 1 : -1};
        PaintArea(b.canvas, tuft.x, tuft.y, 1, 3, tone);
        PaintArea(b.canvas, tuft.x + 1, tuft.y, 1, 2, tone);
      }
    }
  }
  b.canvas.WholeFrame();
}

// hem 3 hoof: the lowest rows.
void Hem(Brush& b) {
  PaintArea(b.canvas, 0, b.canvas.Height() - b.Number(0), b.canvas.Width(), b.Number(0), b.MainInk());
}

// stripes 2 5 red: so wide, one every so many texels, from a third number on; level unless `upright`.
void Stripes(Brush& b) {
  const int width = b.Number(0), step = std::max(1.0f, b.Number(1));
  const bool isUpright = b.Says("upright");
  for (int at = b.Number(2, 0); at < (isUpright ? b.canvas.Width() : b.canvas.Height()); at += step) {
    if (isUpright) {
      PaintArea(b.canvas, at, 0, width, b.canvas.Height(), b.MainInk());
    } else {
      PaintArea(b.canvas, 0, at, b.canvas.Width(), width, b.MainInk());
    }
  }
}

// eye 1 4 3 4 shine pupil=eye: left, top, width, height. The pupil lies at the lower right; without one it is a bead
// with a glint.
void Eye(Brush& b) {
  const int left = b.Number(0), top = b.Number(1), width = b.Number(2), height = b.Number(3);
  PaintArea(b.canvas, left, top, width, height, b.MainInk());
  const Ink pupil = b.InkOption("pupil", {});
  if (pupil.ramp) {
    const int across = (width + 1) * 3 / 5, down = (height + 1) * 2 / 3;
    PaintArea(b.canvas, left + width - across, top + height - down, across, down, pupil);
  } else {
    b.canvas.Paint(left, top, b.ParseInk("shine"));
  }
}

// mirror: the right half becomes the mirror image of the left one, so that a face needs one eye only.
void Mirror(Brush& b) {
  const int width = b.canvas.Width();
  for (int y = 0; y < b.canvas.Height(); y++)
    for (int x = 0; x < width / 2; x++) *b.canvas.At(width - 1 - x, y) = *b.canvas.At(x, y);
}

}  // namespace

const std::vector<NamedVerb> creatureVerbs = {
    {"coat", Coat}, {"pelt", Pelt}, {"hem", Hem}, {"stripes", Stripes}, {"eye", Eye}, {"mirror", Mirror},
};

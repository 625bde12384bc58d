// What windows cost the main thread, without the graphics driver. A steady frame of a list of 256 cells should stay
// below 0.5 ms in at most 10 draw calls, one that scrolls below 1 ms, and a window must open within a frame.
#include <benchmark/benchmark.h>

#include "engine/interface/InterfaceDrawing.h"
#include "engine/interface/WidgetPainter.h"
#include "support/Screen.h"

namespace {

class ListWindow : public Window {
 public:
  Control<UIScrollViewAdv> list;

 protected:
  void Build(Ui ui) override {
    list = ui.Sheet(Verbatim("List")).content.ScrollCells("Cells", {60, 60}).Inset().Flex();
    for (int i = 0; i < 256; i++) {
      const Ui cell = list.Slot(std::to_string(i), 60);
      cell.Icon("Icon", "coin", 48);
      cell.Line("Count", Verbatim(i)).TextSize(Theme::SmallText).At(Side::BottomRight);
    }
  }
};

size_t Frame() {
  Screen::RunFrames();
  return InterfaceDrawing::Collect().BatchCount();
}

template <typename Step>
void Time(benchmark::State& state, bool isShown, Step step) {
  const Screen screen;
  ListWindow& window = Window::Make<ListWindow>();
  if (isShown) window.Show();
  Screen::RunFrames(10);
  int count = 0;
  for (auto _ : state) {
    step(window, count++);
    Frame();
  }
  state.counters["draw calls"] = double(Frame());
}

void SteadyList(benchmark::State& state) {
  Time(state, true, [](ListWindow&, int) {});
}
BENCHMARK(SteadyList)->Unit(benchmark::kMicrosecond);

void ScrollingList(benchmark::State& state) {
  Time(state, true, [](ListWindow& window, int count) { window.list->OnWheel(count % 100 < 50 ? -0.05f : 0.05f); });
}
BENCHMARK(ScrollingList)->Unit(benchmark::kMicrosecond);

void HiddenList(benchmark::State& state) {
  Time(state, false, [](ListWindow&, int) {});
}
BENCHMARK(HiddenList)->Unit(benchmark::kMicrosecond);

void MakingShowingAndDestroyingTheList(benchmark::State& state) {
  Time(state, false, [](ListWindow&, int) {
    ListWindow& window = Window::Make<ListWindow>();
    window.Show();
    Frame();
    window.Object().Destroy();
  });
}
BENCHMARK(MakingShowingAndDestroyingTheList)->Unit(benchmark::kMicrosecond);

}  // namespace

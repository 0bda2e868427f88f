/*
 * Measures the cost of a crowded window in two parts: laying out its texts, and drawing it. Texts
 * are laid out once with labels that change on each pass and once with labels that stay the same,
 * so the two times show what repetition saves. Drawing uses a screen of its own and reads the
 * picture back.
 */
#include <benchmark/benchmark.h>

#include "engine/paint/parts.h"
#include "engine/render/screen.h"

// A window of 300 widgets: its texts, and its drawing.
namespace {
constexpr int WIDGETS = 300;

std::string LabelOf(int widget, int run) {
  static const char* words[] = {"Marble each hour", "Training Ground", "Finish now", "Oath of Iunia", "Second star"};
  // Widget 7 in run 2 gives "Finish now 607". The number differs for each pair, so no label comes
  // back in a later run.
  return words[widget % 5] + std::string(" ") + std::to_string(run * WIDGETS + widget);
}

void LayOut(int run) {
  const TextStyle& style = Theme::Get().texts.body;
  for (int i = 0; i < WIDGETS; ++i)
    benchmark::DoNotOptimize(TextLayout(LabelOf(i, run), style, {.width = 150, .lines = 2, .smallest = 0.8f}));
}

void NewTextsOf300Widgets(benchmark::State& state) {
  LayOut(0);
  int run = 0;
  for (auto _ : state) LayOut(++run);
}
BENCHMARK(NewTextsOf300Widgets)->Unit(benchmark::kMillisecond);

void KnownTextsOf300Widgets(benchmark::State& state) {
  for (auto _ : state) LayOut(0);
}
BENCHMARK(KnownTextsOf300Widgets)->Unit(benchmark::kMillisecond);

void DrawWindow(Painter& painter) {
  painter.Begin(1280, 720, 1);
  DrawPanel(painter, {40, 14, 1200, 690}, "Options", "gear");
  // Each step draws a button and a bar, so 150 steps make 300 widgets, in 15 rows of ten.
  for (int i = 0; i < WIDGETS / 2; ++i) {
    Area cell{64.0f + float(i % 10) * 116, 102.0f + float(i / 10) * 32, 110, 30};
    DrawButton(painter, cell, {.label = "Help", .icon = "gold", .size = 18});
    DrawBar(painter, cell.Inset(40, 8), {.value = 0.5f});
  }
  painter.End();
}

void Draw300Widgets(benchmark::State& state) {
  auto screen = Screen::Open({"bench", 1280, 720, false});
  Painter painter;
  for (auto _ : state) {
    screen->Begin();
    DrawWindow(painter);
    benchmark::DoNotOptimize(screen->Read());  // waits for the picture
  }
  state.counters["calls"] = painter.DrawCalls();
}
// Real time is counted because waiting for the picture may use little processor time.
BENCHMARK(Draw300Widgets)->Unit(benchmark::kMillisecond)->UseRealTime();
}  // namespace

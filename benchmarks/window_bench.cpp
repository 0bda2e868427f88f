/*
 * Times a window made from a layout file: opening it after the file has changed, and its frames
 * while it stays open. WindowFile gives the assets a temporary root and puts the old one back at
 * its end, so it is declared before the world and outlives it.
 */
#include <benchmark/benchmark.h>

#include <filesystem>
#include <fstream>

#include "engine/files/assets.h"
#include "engine/ui/ui.h"
#include "engine/world/world.h"

namespace {
// A layout file of 300 widgets: fifty cards of four texts and a button each.
class WindowFile {
 public:
  WindowFile() : before_(Assets::Root()), folder_(std::filesystem::temp_directory_path() / "carvalon_bench") {
    std::filesystem::create_directories(folder_);
    // A relative link would be looked up from the temporary folder and lead nowhere, hence the
    // absolute path.
    for (auto& asset : std::filesystem::directory_iterator(before_))  // with the look that the game has
      std::filesystem::create_symlink(std::filesystem::absolute(asset.path()), folder_ / asset.path().filename());
    Write(0);
    Assets::SetRoot(folder_);
  }
  // Other words each time: their letters have not been set before.
  void Write(int edition) {
    std::ofstream file(folder_ / "window.xml");
    file << "<Panel title='Everything' size='1240 690' arrange='Grid' columns='10' gap='4'>\n";
    for (int i = 0; i < 50; ++i) {
      file << "<Surface look='Card' arrange='Column' padding='6'>\n";
      // Edition 2 writes "Word 0 of 8" to "Word 0 of 11" on the first card, where edition 1 ended
      // at 7; its buttons start at "Build 100", after 99.
      for (int k = 0; k < 4; ++k)
        file << "  <Text text='Word " << i << " of " << k + edition * 4 << "' textSize='18' lines='1'/>\n";
      file << "  <Button label='Build " << i + edition * 50 << "' textSize='18'/>\n</Surface>\n";
    }
    file << "</Panel>\n";
  }
  ~WindowFile() {
    Assets::SetRoot(before_);
    std::filesystem::remove_all(folder_);
  }

 private:
  std::string before_;
  std::filesystem::path folder_;
};

void OpenWindowOf300Widgets(benchmark::State& state) {
  WindowFile file;
  World world;
  Canvas& canvas = Canvas::Make("canvas");
  int edition = 0;
  for (auto _ : state) {
    state.PauseTiming();
    file.Write(++edition);
    state.ResumeTiming();
    // Otherwise the template of an earlier edition could be used again.
    Assets::Forget();
    Object& window = world.Instantiate(*Assets::Template("window"), canvas.object);
    world.Frame(1.0 / 60);
    state.PauseTiming();
    // Windows must not pile up on the canvas from one iteration to the next.
    window.DestroyNow();
    world.Frame(1.0 / 60);
    state.ResumeTiming();
  }
}
BENCHMARK(OpenWindowOf300Widgets)->Unit(benchmark::kMillisecond);

void FrameOfAnOpenWindow(benchmark::State& state) {
  WindowFile file;
  World world;
  world.Instantiate(*Assets::Template("window"), Canvas::Make("canvas").object);
  Painter painter;
  for (auto _ : state) {
    world.Frame(1.0 / 60);
    // The difference between the two arguments is the cost of drawing.
    if (state.range(0)) Ui::Get().Draw(painter);
  }
}
BENCHMARK(FrameOfAnOpenWindow)->ArgName("drawn")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);
}  // namespace

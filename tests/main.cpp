#include <gtest/gtest.h>

#include <filesystem>

#include "core/texts/LocalizationManager.h"
#include "data/player/PlayersOwn.h"
#include "engine/base/date.h"
#include "engine/base/random.h"
#include "engine/files/background.h"
#include "engine/files/files.h"
#include "support/many_at_once.h"

// Each test begins as if it was the first: with an empty data folder, in English, on the same random numbers, and at
// the same moment, whenever it is run. Time passes when the test says so. Background work keeps to the frame.
class FreshStart : public testing::EmptyTestEventListener {
  void OnTestStart(const testing::TestInfo&) override {
    folder_ = std::filesystem::temp_directory_path() / "carvalon-test-XXXXXX";
    if (!mkdtemp(folder_.data())) throw std::runtime_error("no folder for a test");
    Files::SetDataFolder(folder_);
    DeviceClock::Set(DateTime(2026, 5, 4, 12));  // a Monday
    Background::SetThreaded(false);
    EndsWithPlayer::EndAll();
    LocalizationManager::getInstance().LoadLanguageV2("EN");
    Random::General() = Random();
  }
  void OnTestEnd(const testing::TestInfo&) override {
    Background::Forget();  // a scene that was still to come would clear the next test's world
    std::filesystem::remove_all(folder_);
  }
  std::string folder_;
};

// carvalon_tests --at-once COUNT [NAME]; otherwise GoogleTest's own arguments
int main(int argc, char** argv) {
  bool areManyAtOnce = argc > 2 && std::string(argv[1]) == "--at-once";
  if (areManyAtOnce) GTEST_FLAG_SET(brief, true);
  testing::InitGoogleTest(&argc, argv);
  testing::UnitTest::GetInstance()->listeners().Append(new FreshStart);
  if (areManyAtOnce) return RunManyAtOnce(std::max(1, atoi(argv[2])), argc > 3 ? argv[3] : "");
  return RUN_ALL_TESTS();
}

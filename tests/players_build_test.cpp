#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

namespace {
// What only developers have is no part of the program that players get.
TEST(PlayersBuildTest, HasNoCheats) {
  auto folder = std::filesystem::temp_directory_path() / ("carvalon-play-" + std::to_string(getpid()));
  std::string configure = "cmake -S . -B " + folder.string() + " -G Ninja -DCMAKE_BUILD_TYPE=Play >/dev/null 2>&1";
  ASSERT_EQ(std::system(configure.c_str()), 0);
  bool hasFlow = false, hasTools = false;
  for (auto& entry : std::filesystem::recursive_directory_iterator(folder / "together")) {
    if (!entry.is_regular_file()) continue;
    std::ifstream file(entry.path());
    std::string text(std::istreambuf_iterator<char>(file), {});
    hasFlow |= text.find("\"flow/") != std::string::npos;
    hasTools |= text.find("\"devtools/") != std::string::npos;
  }
  std::filesystem::remove_all(folder);
  EXPECT_TRUE(hasFlow);
  EXPECT_FALSE(hasTools);
}
}  // namespace

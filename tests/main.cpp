#include <gtest/gtest.h>

#include <filesystem>

#include "engine/files/background.h"
#include "engine/files/files.h"

// Tests run side by side: each process has a data folder of its own, and its background work keeps to the frame.
int main(int argc, char** argv) {
  testing::InitGoogleTest(&argc, argv);
  std::string folder = std::filesystem::temp_directory_path() / "carvalon-test-XXXXXX";
  if (!mkdtemp(folder.data())) return 1;
  Files::SetDataFolder(folder);
  Background::SetThreaded(false);
  int result = RUN_ALL_TESTS();
  std::filesystem::remove_all(folder);
  return result;
}

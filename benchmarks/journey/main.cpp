// A month of an ordinary free player: see README.md beside this file.
#include <filesystem>
#include <iostream>

#include "FreePlayer.h"

// Ends with 0 for a clean journey, 1 if the diary is not clean or an exception broke it off, and 2
// for wrong arguments.
int main(int count, char** words) {
  uint32_t seed = 1;
  int days = 30;
  bool leads = false;
  for (int i = 1; i < count; ++i) {
    std::string name = words[i];
    if (name == "--leads") {
      leads = true;
      continue;
    }
    // A missing value and a word that is no number both give 0, which is refused below.
    int number = ++i < count ? std::atoi(words[i]) : 0;
    if (number <= 0 || (name != "--seed" && name != "--days"))
      return std::cerr << "journey [--seed N] [--days N] [--leads]\n", 2;
    name == "--seed" ? void(seed = uint32_t(number)) : void(days = number);
  }
  std::string folder = std::filesystem::absolute("build/journey/" + std::to_string(seed));
  // Emptied first, so that a run does not go on from saves of an earlier one with this seed.
  std::filesystem::remove_all(folder);
  try {
    FreePlayer player(seed, folder, leads);
    player.Play(days);
    return !player.IsClean();
  } catch (const std::exception& fault) {
    std::cerr << "The journey breaks off: " << fault.what() << std::endl;
    return 1;
  }
}

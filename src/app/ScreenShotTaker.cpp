/*
 * Gets a picture of the screen from the function given to the constructor and writes it as a PNG.
 * The short form of TakeScreenshot chooses folder and name itself, calls the long one and tells
 * the result in a window or the log.
 */
#include "app/ScreenShotTaker.h"

#include <filesystem>
#include <regex>

#include "core/texts/VeltrinLocalization.h"
#include "engine/base/log.h"
#include "engine/files/files.h"
#include "engine/world/world.h"
#include "windows/common/popups/ErrorMessageManager.h"

namespace {
// Where a person looks for them. Desktops call that folder by a word of his language, and tell it in a file.
std::string FolderOfPictures() {
  // Either variable may be missing, and an empty XDG_CONFIG_HOME counts as missing.
  const char *set = std::getenv("HOME"), *settings = std::getenv("XDG_CONFIG_HOME");
  const std::string home = set ? set : "",
                    file = (settings && *settings ? settings : home + "/.config") + "/user-dirs.dirs";
  const std::string folders = Files::Read(file).value_or("");
  // With the home /home/me, XDG_PICTURES_DIR="$HOME/Bilder" gives /home/me/Bilder; a path without
  // $HOME is taken as it is. The name must begin its line, so remarks with # don't match.
  const std::regex line("(?:^|\n)XDG_PICTURES_DIR=\"(\\$HOME)?(/[^\"\n]*)\"");
  std::smatch told;
  std::string folder = home + "/Pictures";
  if (std::regex_search(folders, told, line)) folder = (told[1].matched ? home : "") + told[2].str();
  return std::filesystem::is_directory(folder) ? folder : Files::DataFolder();
}
}  // namespace

bool ScreenShotTaker::TakeScreenshot(const std::string& path, const Shot& shot, std::string* error) {
  std::optional<Picture> picture = look_(shot, error);
  return picture && picture->WritePng(path, error);
}

void ScreenShotTaker::TakeScreenshot() {
  // Commas part the time because Windows allows no colons in file names.
  std::string name = "Carvalon " + DeviceClock::Now().Format("yyyy-MM-dd HH,mm,ss") + ".png";
  std::string path = FolderOfPictures() + "/" + name, error;
  if (!TakeScreenshot(path, {}, &error)) return Log::Error("[ERROR] No picture could be kept: {0}", error);
  ErrorMessageManager::Instance().ShowSuccess(VeltrinLocalization::Get("PICTURE_KEPT", {path}));
}

void ScreenShotTaker::Answer(Key key) {
  if (key == Key::Num1) TakeScreenshot();
  float& speed = World::Get().stageSpeed;
  // Any speed but 0 stops; going on always means 1, whatever it was before.
  if (key == Key::Num2) speed = speed == 0 ? 1 : 0;
}

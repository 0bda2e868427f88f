/*
 * Joins the JSON of two records into the bytes of one file, closed by a line with a length and a
 * check sum, and takes them apart again: the length finds the border, the sum shows damage.
 */
#include "data/storage/GameFile.h"

#include "engine/base/plain_text.h"
#include "engine/files/codec/compression.h"
#include "engine/files/files.h"

namespace {
// The last line: the length of the game's JSON, and the sum of all that stands before the line.
constexpr std::string_view MARK = "\n//SAVE ";
}  // namespace

std::string GameFile::Path() { return Files::DataFolder() + "/GD.bytes"; }

std::string GameFile::Join(std::string_view game, std::string_view device) {
  std::string bytes;
  bytes.reserve(game.size() + device.size() + 64);
  bytes += game;
  bytes += '\n';
  bytes += device;
  uint32_t sum = Crc32(bytes);
  bytes += MARK;
  bytes += WriteNumber(game.size()) + " " + WriteNumber(sum);
  return bytes;
}

std::optional<GameFile> GameFile::Split(std::string_view bytes) {
  size_t mark = bytes.rfind(MARK);
  if (mark == std::string_view::npos) return GameFile{std::string(bytes), ""};
  std::string_view line = bytes.substr(mark + MARK.size()), both = bytes.substr(0, mark);
  size_t blank = line.find(' '), length = 0;
  uint32_t sum = 0;
  // With {} as the game and [] as the device the summed part has 5 bytes and the length is 2: the
  // game is bytes 0 and 1, the line break is byte 2, the device starts at 3. A length of 5 or more
  // would leave no room for the break.
  if (blank == std::string_view::npos || !ReadNumber(line.substr(0, blank), length) ||
      !ReadNumber(line.substr(blank + 1), sum) || length >= both.size() || sum != Crc32(both))
    return std::nullopt;
  return GameFile{std::string(both.substr(0, length)), std::string(both.substr(length + 1))};
}

/*
 * Copies a whole stream into a string, in binary so that line ends stay as stored.
 */
#include "engine/paint/files.h"

#include <fstream>
#include <sstream>

#include "engine/base/log.h"

std::string ReadPaintFile(const std::string& path) {
  std::ifstream file("assets/" + path, std::ios::binary);
  if (!file) Log::Error("File not found: assets/{0}", path);
  std::ostringstream text;
  text << file.rdbuf();
  return text.str();
}

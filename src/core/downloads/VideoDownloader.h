#pragma once
#include <set>

#include "engine/world/component.h"

// Films from outside, by name. Each is fetched once and then kept on the disk.
class VideoDownloader : public Component {
 public:
  static constexpr const char* NONE = "None";
  static constexpr float LONGEST_DOWNLOAD = 120;  // seconds
  std::string serverUrl;                          // the folder that they lie in, with its last "/"
  DESCRIBED_CLASS(VideoDownloader)

  void CacheVideo(const std::string& videoName);              // unless it is here already
  static std::string GetVideo(const std::string& videoName);  // its address on this device, or NONE
  static std::string GeneratePath(const std::string& videoName);

 private:
  Routine DownloadVideo(std::string videoName);
  std::set<std::string> coming_;
};

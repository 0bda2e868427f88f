/*
 * Keeps videos in a folder on disk and gives out their local address. GetVideo only looks and
 * returns NONE until the file is there, while CacheVideo starts the download. No caller is told
 * when it ends; a later GetVideo finds the file.
 */
#include "core/downloads/VideoDownloader.h"

#include "engine/base/log.h"
#include "engine/files/download.h"
#include "engine/files/files.h"

DESCRIBE(VideoDownloader) {
  type.Base<Component>();
  FIELDS(serverUrl);
}

// A name never leads out of the folder.
std::string VideoDownloader::GeneratePath(const std::string& videoName) {
  return Files::DataFolder() + "/Videos/" + videoName.substr(videoName.rfind('/') + 1);
}

std::string VideoDownloader::GetVideo(const std::string& videoName) {
  std::string path = GeneratePath(videoName);
  return Files::Exists(path) ? "file://" + path : NONE;
}

void VideoDownloader::CacheVideo(const std::string& videoName) {
  // The insert succeeds only for a name that is not under way yet, so repeated calls start one
  // download.
  if (GetVideo(videoName) == NONE && coming_.insert(videoName).second) StartTask(DownloadVideo(videoName));
}

Routine VideoDownloader::DownloadVideo(std::string videoName) {
  auto file = Download::Start(serverUrl + videoName, {.seconds = LONGEST_DOWNLOAD});
  Wait whole = Until([file] { return !file->IsRunning(); }, LONGEST_DOWNLOAD + 1);
  co_await whole;
  // Erased after a failure too, so that a later CacheVideo can try again.
  coming_.erase(videoName);
  if (file->state == Download::Done && Files::Write(GeneratePath(videoName), file->bytes))
    Log::Info("Video Downloaded. Bytes: {0}", std::to_string(file->bytes.size()));
  else
    Log::Warning("[WARNING] Video couldn't be downloaded; {0}", file->error);
}

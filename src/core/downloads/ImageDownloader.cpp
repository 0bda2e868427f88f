/*
 * Hands out pictures by address, from the disk where they are kept and otherwise from the network.
 * GetImage queues those who have to wait, and the first in a queue starts DownloadImage, which
 * writes the file, loads it through LoadImageFromLocal and answers the whole queue, without a
 * picture if something failed.
 */
#include "core/downloads/ImageDownloader.h"

#include "engine/base/log.h"
#include "engine/files/background.h"
#include "engine/files/codec/compression.h"
#include "engine/files/download.h"
#include "engine/files/files.h"

DESCRIBE(ImageDownloader) {
  type.Base<Component>();
  FIELDS(serverUrl);
}

// The file's own name, without what may follow it in an address, behind a number for its folder: others may have a
// "poster.png", too.
std::string ImageDownloader::GeneratePath(const std::string& imageUrl) {
  std::string address = imageUrl.substr(0, imageUrl.find_first_of("?#"));
  // Without a slash rfind gives npos, and adding 1 wraps it to 0, so the whole address is the
  // name. For "news/a.png?v=2" the number comes from "news/" and the name is "a.png".
  size_t name = address.rfind('/') + 1;
  return Files::DataFolder() + "/Images/" + std::to_string(Crc32(address.substr(0, name))) + "-" + address.substr(name);
}
bool ImageDownloader::HasHost(const std::string& imageUrl) {
  return imageUrl.starts_with("file:") || imageUrl.find("://") != imageUrl.npos;
}
bool ImageDownloader::AlreadyExist(const std::string& imageUrl) { return Files::Exists(GeneratePath(imageUrl)); }
void ImageDownloader::DeleteImageFromLocal(const std::string& imageUrl) { Files::Delete(GeneratePath(imageUrl)); }

void ImageDownloader::GetImage(const std::string& imageUrl, Reply<const Image&> completed) {
  // A kept file that turns out to be no picture gives null here, and so the call goes on to the
  // download.
  if (Image kept = AlreadyExist(imageUrl) ? LoadImageFromLocal(GeneratePath(imageUrl)) : nullptr)
    return Background::OnMainThread([kept, completed] { completed(kept); });
  auto& waiting = pendingCallbacks[imageUrl];
  waiting.push_back(std::move(completed));
  // Whoever asks while the download runs only joins the list, so an address is not fetched twice
  // at once.
  if (waiting.size() == 1) StartTask(DownloadImage(imageUrl));
}

Routine ImageDownloader::DownloadImage(std::string imageUrl) {
  auto file = Download::Start(HasHost(imageUrl) ? imageUrl : serverUrl + imageUrl,
                              {.seconds = LONGEST_DOWNLOAD, .bytes = 8 << 20});
  Wait whole = Until([file] { return !file->IsRunning(); }, LONGEST_DOWNLOAD + 1);
  co_await whole;
  Image image;
  if (file->state != Download::Done)
    Log::Warning("Couldn't Download: {0}   {1}", file->error, imageUrl);
  else if (Files::Write(GeneratePath(imageUrl), file->bytes))
    image = LoadImageFromLocal(GeneratePath(imageUrl));
  // The list is emptied before the first answer goes out. A reply that asks for the same address
  // again then starts a new list instead of changing the one being walked.
  for (auto& waits : std::exchange(pendingCallbacks[imageUrl], {})) waits(image);
}

ImageDownloader::Image ImageDownloader::LoadImageFromLocal(const std::string& path) {
  // While a texture is still in use, others share it without reading and decoding the file again.
  if (Image known = shown_[path].lock()) return known;
  auto bytes = Files::Read(path);
  auto picture = bytes ? Picture::FromPng(*bytes) : std::nullopt;
  if (!picture) {
    Log::Error("[ERROR] {0} is no picture", path);
    Files::Delete(path);  // so that it is fetched again
    return nullptr;
  }
  Image image = std::make_shared<PictureTexture>(*picture);
  shown_[path] = image;
  return image;
}

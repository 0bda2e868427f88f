#pragma once
#include "engine/render/picture.h"
#include "engine/world/component.h"
#include "services/Reply.h"

// Pictures from outside, by their address: of events, offers and news. Each is fetched once and then kept on the disk.
class ImageDownloader : public Component {
 public:
  using Image = std::shared_ptr<const PictureTexture>;  // none when it can't be had
  static inline Ref<ImageDownloader> Instance;
  static constexpr float LONGEST_DOWNLOAD = 10;  // seconds
  // Where addresses without a host lie: a folder of the game's own file host, with its last "/". Here it is assets/.
  std::string serverUrl = "file:";
  DESCRIBED_CLASS(ImageDownloader)

  void GetImage(const std::string& imageUrl, Reply<const Image&> completed);
  static bool HasHost(const std::string& imageUrl);  // else it lies below serverUrl
  static bool AlreadyExist(const std::string& imageUrl);
  static void DeleteImageFromLocal(const std::string& imageUrl);
  static std::string GeneratePath(const std::string& imageUrl);

 protected:
  void OnCreate() override { Instance = this; }

 private:
  Routine DownloadImage(std::string imageUrl);
  Image LoadImageFromLocal(const std::string& path);
  std::map<std::string, std::vector<Reply<const Image&>>> pendingCallbacks;  // by address
  std::map<std::string, std::weak_ptr<const PictureTexture>> shown_;         // by path, while anybody shows it
};

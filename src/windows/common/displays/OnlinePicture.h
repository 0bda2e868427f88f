#pragma once
#include "core/downloads/ImageDownloader.h"
#include "engine/ui/image.h"

// A picture that comes from an address, in place of an image's icon. Until it has come, and where it can't be had, the
// icon is shown.
class OnlinePicture : public Component {
 public:
  DESCRIBED_CLASS(OnlinePicture)
  // A name with a host, or that ends in ".png", is an address; any other is an icon.
  static void Show(Image& image, const std::string& name, const std::string& otherwise = "");

 private:
  void Take(ImageDownloader::Image picture);
  std::string address_;
  ImageDownloader::Image picture_;
};

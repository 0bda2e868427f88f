/*
 * Sorts names into icons and addresses, and sets the icon at once in both cases. For an address a
 * component is added to the image, which remembers what was asked for and holds the picture when
 * it comes.
 */
#include "windows/common/displays/OnlinePicture.h"

#include "engine/world/object.h"

DESCRIBE(OnlinePicture) { type.Base<Component>(); }

void OnlinePicture::Show(Image& image, const std::string& name, const std::string& otherwise) {
  bool isAddress = ImageDownloader::HasHost(name) || name.ends_with(".png");
  image.icon = isAddress || name.empty() ? otherwise : name;
  auto* picture = image.object->Get<OnlinePicture>();
  // A plain icon needs no component if none was ever added.
  if (!picture && !isAddress) return;
  if (!picture) picture = &image.object->Add<OnlinePicture>();
  // Asking for the same address again keeps the picture or the running download.
  if (std::exchange(picture->address_, isAddress ? name : "") == picture->address_) return;
  picture->Take(nullptr);
  if (ImageDownloader* downloader = isAddress ? ImageDownloader::Instance.Get() : nullptr)
    downloader->GetImage(name, {picture, [picture, name](const ImageDownloader::Image& come) {
                                  // Another picture may have been asked for since; the late one is
                                  // dropped.
                                  if (picture->address_ != name) return;
                                  picture->Take(come);
                                  if (!come) picture->address_.clear();  // whoever looks again may have a connection
                                }});
}

void OnlinePicture::Take(ImageDownloader::Image picture) {
  picture_ = std::move(picture);
  object->Get<Image>()->SetTexture(picture_ ? picture_->Id() : 0, picture_ ? picture_->Size() : vec2(0));
}

#pragma once
#include "windows/common/thumbnails/ThumbnailsCache.h"

class CameraView;

// Takes pictures of models, once for each id: whoever asks for the same id gets the same texture, for as long as
// anybody holds it.
class ThumbnailManager : public Component {
 public:
  using Texture = ThumbnailsCache::Texture;
  static ThumbnailManager& Instance();
  DESCRIBED_CLASS(ThumbnailManager)

  int framesToWaitBeforeTakingSnapshot = 3;  // for poses and effects to settle

  ThumbnailsCache& CacheSystem() { return object->GetOrAdd<ThumbnailsCache>(); }
  CameraView& Cam();

  Texture Find(const std::string& id) const;
  Texture Put(const std::string& id, const Picture& picture);  // found from now on, as long as anybody holds it
  // The model must stand before the camera; it is destroyed. The picture itself is given back if it is asked for.
  Texture TakeSnapshot(const std::string& id, Object& model, vec2 size, Picture* picture = nullptr);
  // As large as the machine should bear, of the same shape.
  static vec2 CapSize(vec2 size, int memoryMegabytes);

 private:
  std::map<std::string, std::weak_ptr<const PictureTexture>> texturesDict;
  Ref<CameraView> cam_;
};

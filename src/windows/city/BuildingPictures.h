#pragma once
#include "windows/common/thumbnails/ObjectRenderer.h"
#include "windows/common/thumbnails/Thumbnail.h"

class BuildingModel;

// Buildings as windows show them: on a piece of land, seen as in the city.
class BuildingThumbnail : public Thumbnail {
 public:
  DESCRIBED_CLASS(BuildingThumbnail)
  // Taken once for each kind and stage. The kind is a template, or stays as long as this is seen.
  void Show(const BuildingModel& kind, int level);
  // The same large and alive, until the renderer is closed.
  static void Open(Image& in, const BuildingModel& kind, int level);

 protected:
  void OnEnable() override;

 private:
  void Take();
  Ref<const BuildingModel> kind_;
  int level_ = 1;
};

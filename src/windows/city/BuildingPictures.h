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
  static std::string IdOf(const BuildingModel& kind, int level);
  virtual void Keep(const std::string& id, const Picture& taken) {}  // otherwise it lives while it is seen

 private:
  void Take();
  Ref<const BuildingModel> kind_;
  int level_ = 1;
};

// Takes the pictures of all that can be built while the player looks at his city, one after the other, and keeps them
// for as long as it stands: the catalogue has them at once. It has their size there, and is not seen itself.
class BuildingIcons : public BuildingThumbnail {
 public:
  DESCRIBED_CLASS(BuildingIcons)

 protected:
  void OnStart() override;
  void Draw(DrawContext&) override {}
  void Keep(const std::string& id, const Picture& taken) override;

 private:
  Routine TakeAll();
  std::vector<Texture> taken_;
};

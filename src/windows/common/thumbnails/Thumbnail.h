#pragma once
#include "windows/common/thumbnails/RenderTextureImage.h"
#include "windows/common/thumbnails/ThumbnailManager.h"

struct FighterData;

// Shows the picture of a model, taken while the game runs.
class Thumbnail : public RenderTextureImage {
 public:
  using Texture = ThumbnailManager::Texture;
  using Taken = std::function<void(const Texture&, const Picture&)>;
  Event<> onShow, onHide;
  float resolutionMultiplier = 2;
  bool autoHideOnDisable = true;
  DESCRIBED_CLASS(Thumbnail)

  // Takes the model over, whatever happens. The type is the id of one of the model's configs; no size means its own on
  // the screen.
  void TakeSnapshot(std::string id, Object& model, std::string thumbnailType, bool waitEndOfFrame = true,
                    vec2 frameSize = vec2(0), Taken snapshotTaked = nullptr);
  // For pictures that can be made again: the call draws the subject now, or once the slot can be seen, and again when
  // it comes back without its picture.
  void DrawBy(std::string subject, std::function<void(Thumbnail&)> draw);
  bool Awaits(const std::string& subject) const { return subject_ == subject && !picture_ && IsActiveAndEnabled(); }
  bool ShowKnown(const std::string& id);  // one that was taken before; the one under way is dropped
  void SetTexture(Texture texture);
  void Hide();
  void Remove(bool reset);
  void DestroyThumbnail();
  bool IsSetted() const { return picture_ != nullptr; }
  vec2 PictureSize() const;  // that looks sharp in its place, in pixels

 protected:
  void OnEnable() override;
  void OnDisable() override;
  // It is taken for a place, here or elsewhere; no place grows with it.
  bool AsksForTexturesSize() const override { return false; }

 private:
  struct Order {
    std::string id, type;
    bool waits = true;
    vec2 size{0};
    Taken taken;
  };
  Routine Take(std::shared_ptr<Order> order);
  void DropOrder();
  void Release();
  void Redraw();
  Texture picture_;
  Ref<Object> goToTakeSnapshot;
  RoutineHandle routine_;
  std::string subject_;
  std::function<void(Thumbnail&)> draw_;
};

// A gladiator, from the cache while its looks are the same.
namespace FighterThumbnailsDrawerHelper {
void DrawThumbnail(Thumbnail& thumbnail, const std::shared_ptr<FighterData>& fighterData,
                   const std::string& asyncRequestId);
}

// An item, worn or used up, by the path of its asset; its model for windows that show it large.
namespace ItemThumbnailsDrawerHelper {
void DrawThumbnail(Thumbnail& thumbnail, const std::string& itemPath);
Object* MakeModel(const std::string& itemPath);  // none where there is no such item
}  // namespace ItemThumbnailsDrawerHelper

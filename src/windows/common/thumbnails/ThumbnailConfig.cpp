/*
 * Places models before the camera that takes or shows their picture. A model carries an array of
 * configs, from which callers pick one by id; PreApplyConfig comes first and may start an
 * animation, ApplyConfig then sets place, rotation and scale. Most kinds use fixed values, while
 * weapons look up a pose by equipment type in a table and are fitted to the picture's shape. A
 * weapon may also name a centre of its own, which replaces the middle of its bounds.
 */
#include "windows/common/thumbnails/ThumbnailConfig.h"

#include "engine/anim/animator.h"
#include "engine/base/log.h"
#include "engine/files/csv.h"
#include "engine/files/from_files.h"
#include "engine/render/camera.h"
#include "engine/render/figure_view.h"
#include "engine/render/model_view.h"
#include "engine/world/world.h"
#include "rules/items/EquipableItem.h"

DESCRIBE(ThumbnailConfig) { FIELDS(id); }
DESCRIBE(DefaultThumbnailConfig) {
  type.Base<ThumbnailConfig>();
  FIELDS(position, rotation, scale);
}
DESCRIBE(ConsumableThumbnailConfig) { type.Base<DefaultThumbnailConfig>(); }
DESCRIBE(FighterThumbnailConfig) {
  type.Base<DefaultThumbnailConfig>();
  FIELDS(animationName, showWeapon, placesHead, tallest);
}
DESCRIBE(WeaponThumbnailConfig) {
  type.Base<ThumbnailConfig>();
  FIELDS(isPortrait, showMannequin);
}
DESCRIBE(ThumbnailConfigsArray) {
  type.Base<Component>();
  FIELDS(configs);
}
DESCRIBE(WeaponCustomCenterForObjectRenderer) {
  type.Base<Component>();
  FIELDS(m_customCenter);
}

namespace {
constexpr float AHEAD = 3;  // of the camera, before a model is fitted

// How a kind of item is turned, how much of the picture it fills, and how much wider than it is one sees it there.
struct ItemPose {
  vec3 rotation{0};
  float share = 0.9f, width = 1;
};
using ItemPoses = std::map<EquipableType, ItemPose>;

ItemPoses LoadItemPoses() {
  ItemPoses poses;
  CsvTable table = CsvTable::Load("Thumbnails/ItemPoses");
  for (size_t row = 0; row < table.Rows(); ++row) {
    EquipableType kind = EquipableType::NONE;
    ItemPose pose;
    // A row counts only if all four columns read; a later row of the same kind replaces an earlier
    // one.
    bool reads = ValueFromText(kind, table.At(row, "equipableType")) &&
                 ValueFromText(pose.rotation, table.At(row, "rotation")) &&
                 ValueFromText(pose.share, table.At(row, "share")) && ValueFromText(pose.width, table.At(row, "width"));
    if (reads)
      poses[kind] = pose;
    else
      Log::Error("Thumbnails/ItemPoses: row {0} does not read", row + 2);
  }
  return poses;
}

const ItemPose& PoseOf(EquipableType kind) {
  static FromFiles<ItemPoses> poses(LoadItemPoses);
  // Static, because a reference to it is returned: no rotation, a share of 0.9 and a width of 1.
  static const ItemPose plain;
  auto found = poses->find(kind);
  if (found != poses->end()) return found->second;
  Log::Warning("[WARNING] No thumbnail config defined for equipable type: {0}", int(kind));
  return plain;
}

// Moves the model so that it lies in the middle of what the camera sees and fills that share of it.
void Fit(Object& model, const CameraView& camera, float share) {
  auto* custom = model.GetInChildren<WeaponCustomCenterForObjectRenderer>();
  Bounds bounds = BoundsOf(model);
  if (bounds.IsEmpty()) return;
  // A centre set by hand changes what lies in the middle; the size still comes from the bounds.
  vec3 middle = custom && custom->HasCenterAssigned() ? custom->GetCustomCenter() : bounds.Middle();
  vec3 size = bounds.Size();
  float shape = camera.Pixels().x / std::max(camera.Pixels().y, 1.0f);
  // The tighter side decides. In a picture of 200 by 100 a model 3 wide and 1 high needs a height
  // of 1.5 for its width, and about 1.67 at a share of 0.9.
  float needed = std::max(size.y, size.x / shape) / share;
  // Half the depth is added so that the front of the model, not its middle, keeps to the share.
  // Depth is read on z, so this counts on a camera that looks along z.
  float distance = needed / 2 / std::tan(glm::radians(camera.field) / 2) + size.z / 2;
  vec3 place = camera.object->Position() + camera.object->Forward() * std::max(distance, AHEAD / 10);
  model.SetPosition(model.Position() + place - middle);
}

void PutOnMannequin(Object& helmet) {
  constexpr const char* MANNEQUIN = "items/mannequin";
  Object& head = World::Get().Create(MANNEQUIN, &helmet);
  head.SetLocalPosition(vec3(0));
  head.Add<ModelView>().model = MANNEQUIN;
}
}  // namespace

void DefaultThumbnailConfig::ApplyConfig(Object& model, CameraView&) {
  model.SetLocalPosition(position);
  model.SetLocalEuler(rotation);
  model.SetLocalScale(scale);
}

void ConsumableThumbnailConfig::ApplyConfig(Object& model, CameraView& camera) {
  DefaultThumbnailConfig::ApplyConfig(model, camera);
  // The config's position is relative to a point 3 ahead, not to the parent's origin.
  model.SetLocalPosition(position + vec3(0, 0, AHEAD));
}

void FighterThumbnailConfig::PreApplyConfig(Object& model, CameraView&) {
  Animator* animator = model.GetInChildren<Animator>(true);
  // Played before the wait, so that the pose can have settled when ApplyConfig reads where the
  // head is.
  if (animator && animator->HasState(animationName)) animator->Play(animationName);
}
void FighterThumbnailConfig::ApplyConfig(Object& model, CameraView& camera) {
  DefaultThumbnailConfig::ApplyConfig(model, camera);
  FigureView* figure = model.GetInChildren<FigureView>();
  if (placesHead && figure) {
    vec3 head = figure->PlaceOf("Head") - model.Position();
    // Brings the head sideways and in height to where the model's origin was: a head 1.7 above it
    // lowers the model by 1.7. The depth stays the config's.
    model.SetPosition(model.Position() - vec3(head.x, head.y, 0));
  }
  // Needs the scale set above. A figure of scale 1.2 with a tallest of 1 stands 1.2 times as far
  // off; smaller ones keep the plain position.
  if (tallest > 0 && figure) model.SetLocalPosition(position * std::max(1.0f, figure->object->Scale().y / tallest));
  if (showWeapon) return;
  for (FigureView* any : model.GetAllInChildren<FigureView>(true)) any->left = any->right = "";
}

void WeaponThumbnailConfig::ApplyConfig(Object& model, CameraView& camera) {
  EquipableItem* item = model.GetInChildren<EquipableItem>(true);
  EquipableType kind = item && item->GetItemSO() ? item->GetItemSO()->equipmentInfo.type : EquipableType::NONE;
  // Added before the fitting, as a child of the helmet, so that it turns along and counts in the
  // bounds.
  if (kind == EquipableType::HELMET && showMannequin) PutOnMannequin(*item->object);
  const ItemPose& pose = PoseOf(kind);
  model.SetLocalEuler(pose.rotation);
  // Widens x and z alike and leaves the height. Rotation and scale must come before Fit, which
  // measures the model as it then stands.
  model.SetLocalScale({pose.width, 1, pose.width});
  // A portrait leaves more room around the item: 0.9 becomes 0.72.
  Fit(model, camera, isPortrait ? pose.share * 0.8f : pose.share);
}

ThumbnailConfig* ThumbnailConfigsArray::GetConfig(std::string_view id) const {
  // The first match wins. The array keeps ownership, so the result must not outlive it.
  for (auto& config : configs)
    if (config && config->id == id) return config.get();
  Log::Error("[ERROR] Config {0} not found in {1}", id, object->name);
  return nullptr;
}

void ThumbnailConfigsArray::AddConfig(std::unique_ptr<ThumbnailConfig> config, std::string id) {
  // The given id replaces the config's own; the config must not be null.
  config->id = std::move(id);
  configs.push_back(std::move(config));
}

vec3 WeaponCustomCenterForObjectRenderer::GetCustomCenter() const {
  // Stored in the object's own space, so it moves and turns with the weapon. Without one the pivot
  // serves, which callers avoid by asking HasCenterAssigned first.
  if (m_customCenter) return object->PointToWorld(*m_customCenter);
  Log::Error("[ERROR] Custom center isn't set in weapon {0}", object->name);
  return object->Position();
}

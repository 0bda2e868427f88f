#pragma once
#include "data/enums/ResourceTypes.h"
#include "engine/ui/canvas.h"
#include "engine/ui/rows.h"
#include "engine/world/world.h"
#include "windows/city/AbstractHud.h"
#include "windows/city/ResourcesParticlesFeedback.h"
#include "windows/common/VeltrinButton.h"

// A screen with counters of what the player holds. Its first six children are its layers; gains rise from where they
// come from. Over a window that asks for something, what is asked for is counted.
class ResourceHud : public AbstractHud {
 public:
  // The number of the child that is the layer, from the lowest up.
  enum class CanvasLayer { FLOATING_BACK, FLOATING_FRONT, HUD, WINDOWS, RESOURCES, CHAT };
  DESCRIBED_CLASS(ResourceHud)

  void Init(const UserInfo& user) override;
  Canvas* GetHudLayerGroup(CanvasLayer layer) const;
  void ToggleCanvasLayer(CanvasLayer layer, bool on) { GetHudLayerGroup(layer)->object->SetActive(on); }
  // A copy of the template on that layer.
  template <class T>
  T& CreateChild(const T& prefab, CanvasLayer layer) const {
    return World::Get().Instantiate(prefab, GetHudLayerGroup(layer)->object);
  }

  // Only these are counted, above the windows, until they are restored.
  void EnableSpecificResources(const std::vector<ResourceTypes>& types);
  void RestoreResources();
  void ActivateResourcesHud() { ToggleCanvasLayer(CanvasLayer::RESOURCES, true); }
  void DisableResourcesHud() { ToggleCanvasLayer(CanvasLayer::RESOURCES, false); }
  void OpenBuyDiamondsWindow(Object& source);

 protected:
  Ref<ResourcesParticlesFeedback> flights;  // of what was gained
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnFrame() override;
  void ShowFigures() override;
  Ref<VeltrinButton> addHardCoinsButton, openShopButton;

 private:
  void OpenShopWindow(Object& source);
  void HandleOnResourcesModified(ResourceTypes type, int last, int now, Object* source);
  void ShowGain(ResourceTypes type, int amount, Object& source);
  void ShowAmount(ResourceTypes type);
  QevResourcesBar* FindBar(ResourceTypes type) const;
  static void ToggleResourcesBarIfNeeded(QevResourcesBar& bar);
  static std::string SpecialAmount(ResourceTypes type);

  std::vector<Ref<QevResourcesBar>> commonResources;
  Ref<Rect> counters;
  RowList<Counter> specialResources;  // whatever else a window spends
  std::vector<ResourceTypes> shownSpecials_, purse_;
  bool firstTime = true;
};

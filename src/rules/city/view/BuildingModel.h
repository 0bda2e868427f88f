#pragma once
#include "core/Footprint.h"
#include "core/tasks/AbstractEntity.h"
#include "engine/files/assets.h"
#include "engine/render/view.h"
#include "engine/sound/clip.h"

// How a building looks: the model of its level, scaffolding while it grows, a board that tells that it can, and the
// effects of its work. Nothing here changes what is saved. Its rules are in what derives from it.
class BuildingModel : public AbstractEntity, public Footprint {
 public:
  // From one level on it looks like this.
  struct BuildingLevel {
    int level = 0;
    vec3 iconRenderPosition{0}, iconRenderRotation{0};  // of the camera that takes its picture
    bool automaticAnimationAction = true;               // it moves by itself from time to time
    std::string idleClipName;                           // none: the model's own
    DESCRIBED(BuildingLevel)
  };
  int xSize = 1, ySize = 1;  // in squares
  std::vector<BuildingLevel> levels;
  bool getIconFromMagic = true;
  std::string iconPathWithoutMagic;
  std::string scaffoldsRoute, planeForVisualizer;  // none: those of its size
  bool allowHighlight = true;
  static Event<BuildingModel&> OnBuildingInstantiated;  // another model is shown
  DESCRIBED_CLASS(BuildingModel)

  glm::ivec2 Cells() const override { return {xSize, ySize}; }
  const std::string& GetOriginalPrefabName() const;  // its template's, which is its kind

  virtual std::string LoadOriginalPrefabName(int level) const;  // "Forge_2"
  // Makes the model of a level below the parent, without its land; none, with a warning, where there is none.
  virtual Object* LoadOriginalPrefab(int level, Object* parent) const;
  const BuildingLevel* GetModelLevel(int level) const;
  vec3 GetIconRenderPosition(int level) const;
  vec3 GetIconRenderRotation(int level) const;
  virtual void InstantiateModel(int level);
  void InstantiateUpgradingScaffolds();
  void RemoveScaffolds();
  void InstantiateVisualizerPlane(Object& model) const;
  void ToggleUpdateSignboard(bool show);
  void DoAnimationAction();
  void EmitParticles();
  void PlayReady();   // its work waits for the player
  void PlayFinish();  // and is done
  std::string GetIconBuildingKey() const;
  void PunchModel();              // a nod to the finger
  void Highlight(Colour colour);  // black: none

  Object* MeshTransform() const { return meshTransform; }
  int CurrentLevel() const { return currentLevel; }

 protected:
  Ref<Object> meshTransform;  // the model that is shown
  int currentLevel = 0;

 private:
  bool IsBig() const { return xSize >= 4; }
  std::string AnimationName() const;
  void PrepareAnimation(Object& model, int level);
  Routine AutomaticAnimation();
  Routine Act();

  mutable std::string cachedName;
  Ref<Object> scaffolds, updateSignboard, readyParticles;
  RoutineHandle automaticAnimation_;
};

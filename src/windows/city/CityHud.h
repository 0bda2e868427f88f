/*
 * Declares the HUD that lies over a city and a component, CityHudFactory, that puts it into a
 * scene. CityHud has two bases: through the CityScreen side the city's rules ask for errors, place
 * buttons, labels and trainees without knowing this class. The private handlers take the news of
 * selections, tasks and experience. What they show is kept in the Refs and maps at the end, so
 * that a later call can find it again.
 */
#pragma once
#include "data/tasks/Task.h"
#include "rules/city/CityScreen.h"
#include "windows/city/ResourceHud.h"
#include "windows/city/WindowSlot.h"

// Names are enough here, as the header holds these types only in Refs, slots, pointers and
// references. Code that calls into one of them needs its full header.
class AbstractEntity;
class BuildingSelectedButtons;
class CityLevelUpWindow;
class CityObstacle;
class FloatingLabel;
class GladiatorThumbnail;
class ObstacleSelectedButtons;
class PlaceBuildingsButtons;
class QevBuildingSelectedWindow;
class QevBuildingsWindow;
class SpectatorHud;

// The screen over a city: counters, doors to the windows, and what floats over the buildings. It answers what the city
// asks of its player.
class CityHud : public ResourceHud, public CityScreen {
 public:
  // Test it before use, as CityIntro::SetFree does: there may be no HUD. That method also relies
  // on each direct child of the HUD's object having a Canvas.
  static inline Ref<CityHud> Instance;
  DESCRIBED_CLASS(CityHud)

  WindowSlot<QevBuildingsWindow> constructionWindow;
  WindowSlot<QevBuildingSelectedWindow> buildingSelectedWindow;
  WindowSlot<CityLevelUpWindow> levelUpWindow;
  Ref<BuildingSelectedButtons> buildingSelectedButtons;

  void Init(const UserInfo& user) override;

  void OpenBuildingSelection(Object& source);
  void OpenSelectedBuildingWindow(Building& building);
  void UpdateAvailableBuildingsIcon();
  void WriteYourOpinionClick(Object& source);
  // Whether what is as wide as that can stand right below the counters.
  bool IsFreeBelowCounters(const Area& wide) const;

  bool IsCovered() const override;
  bool IsInterfacePressed() const override;
  void IgnoreClicks() override;
  void ShowError(const std::string& text) override;
  void AskForMissing(const Need& need, Answer answer) override;
  // Both answers are taken by value, so they can outlive this call. Whatever they capture by
  // reference must live until the player has decided.
  void ShowPlaceButtons(Building& building, std::function<void()> ok, std::function<void()> no) override;
  void ClosePlaceButtons() override;
  void ToggleBonusLabels(const SculptorStatue* statue, Building* building, bool toggle) override;
  void ShowTrainee(Building& building, const std::shared_ptr<FighterData>& fighter) override;

 protected:
  void OnCreate() override;

 private:
  using Task = Veltrin::TaskManaging::Task;
  void HandleOnSelectedBuilding(Building& building);
  void HandleOnUnselectedBuilding(Building& building, bool toMoving);
  void HandleOnSelectedObstacle(CityObstacle& obstacle);
  void HandleOnUnselectedObstacle(CityObstacle& obstacle);
  void HandleOnTaskAdded(Task& task);
  void HandleOnManualTask(Task& task);
  void HandleOnTaskComplete(Task& task);
  void HandleOnAddXp(int xp, int level, float progress, bool newLevel, Object* source);
  void ShowXp(ResourceTypes type);
  void RefreshVipStatus(bool);
  void InitializeProgressBars();
  void InitializeProgressBar(AbstractEntity& source);
  void CreateHarvestIcon(Building& building);
  // ManualTaskIcon keeps one entry for a building id, and its Setup leaves an existing entry
  // alone. A second icon over the same building could not be found through GetManualTaskIcon.
  void CreateManualTaskIconIfNeeded(Building& building);
  Object& AddFloating(const char* layout, CanvasLayer layer);

  Ref<Building> selectedBuilding;
  Ref<VeltrinButton> buildButton, missions, feedback;
  Ref<Object> vipPlayer;
  Ref<SpectatorHud> spectatorHud;
  Ref<Rect> profile, hostProfile, offersAndSavings;
  Ref<ObstacleSelectedButtons> obstacleSelectedButtons;
  Ref<PlaceBuildingsButtons> placeBuildingsButtons;
  // Keyed by the building's address, so two houses of the same kind have separate entries and one
  // house has at most one.
  std::map<const Building*, Ref<GladiatorThumbnail>> trainees_;
  std::map<const Building*, Ref<FloatingLabel>> bonusesLabels;  // what a statue adds there
  Colour bonusTextColor = Colour::Hex(0xb9f08a);
};

// Lays the HUD over the city of its scene.
class CityHudFactory : public Component {
 public:
  static constexpr const char* k_prefabName = "CityHud";
  static void Create();
  DESCRIBED_CLASS(CityHudFactory)

 protected:
  void OnCreate() override;
};

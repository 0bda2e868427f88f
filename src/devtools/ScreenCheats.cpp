// Windows without the way to them, and how they look on other screens.
#include "core/utils/LightProbesModifier.h"
#include "devtools/Cheats.h"
#include "engine/base/log.h"
#include "engine/files/assets.h"
#include "engine/render/camera.h"
#include "engine/render/depth_only.h"
#include "engine/render/screen.h"
#include "engine/ui/check.h"
#include "engine/ui/ui.h"
#include "engine/world/world.h"
#include "rules/city/CityManager.h"
#include "windows/city/BuildingActions.h"
#include "windows/common/account/SaveGameConflictWindow.h"

namespace {
// Those beside the road, too, which no city's records hold.
Building& BuildingCalled(const std::string& name) {
  for (Building* building : World::Get().FindAll<Building>())
    if (building->IsPlaced() && building->GetOriginalPrefabName() == name) return *building;
  throw Cheats::Fault{"the city has no " + name};
}

// Where the building is not named, whichever has the door to that window.
Building& BuildingWith(const std::string& window) {
  for (Building* building : World::Get().FindAll<Building>()) {
    BuildingActions actions = ActionsOf(*building);
    if (actions.special.window == window || actions.second.window == window) return *building;
  }
  throw Cheats::Fault{"no building here opens " + window + " now"};
}

// As the building's own door opens it, or as a door of the screen does.
CHEAT("Window", "NAME [BUILDING]") {
  std::string name = words.Text("name");
  const Type* type = Type::Find(name);
  if (!type || !type->Is(QevWindow::StaticType())) throw Cheats::Fault{"no window is called " + name};
  if (words.Any()) return OpenBuildingDoor(BuildingCalled(words.Text("building")), name);
  if (!Assets::Template("layouts/" + name)) throw Cheats::Fault{name + " is only a part of other windows"};
  QevWindow& window = QevWindow::Of(*type);
  if (auto* room = dynamic_cast<OpensForBuilding*>(&window)) return room->OpenFor(BuildingWith(name));
  window.Open();
}
// Questions too, which lie on no stack. Only between two cities somebody has to choose: the start waits for that.
CHEAT("Close windows", "") {
  QevWindow::CloseAll();
  for (QevWindow* question : World::Get().FindAll<QevWindow>())
    if (question->IsSeen() && !dynamic_cast<SaveGameConflictWindow*>(question)) question->Close(false);
}
CHEAT("Choose building", "NAME") {
  CityManager::Instance->selection.SelectBuildingManually(BuildingCalled(words.Text("name")));
}

CHEAT("Screen", "WIDTH HEIGHT") {
  constexpr int LEAST = 320, MOST = 8192;
  int width = words.Number("width", LEAST, MOST), height = words.Number("height", LEAST, MOST);
  if (Screen* screen = Screen::Get()) screen->Resize(width, height);
  Ui::Get().SetScreen(width, height);
}

// How far away everything is, and back to the picture.
CHEAT("Depth", "") {
  CameraView* camera = CameraView::Main();
  if (!camera) throw Cheats::Fault{"no camera looks at a scene"};
  if (auto* shown = camera->Get<DrawDepthOnly>())
    shown->Remove();
  else
    camera->object->Add<DrawDepthOnly>();
}
// For whoever sets the light of a scene: how much of it should reach shadows.
CHEAT("Light in shadows", "PERCENT") {
  constexpr int MOST = 1000;
  float share = float(words.Number("percent", 0, MOST)) / 100;
  auto* modifier = World::Get().Find<LightProbesModifier>();
  if (!modifier) modifier = &World::Get().Create("LightProbesModifier").Add<LightProbesModifier>();
  modifier->probresIntensityModifier = share;
  modifier->ModifyLightprobes();
}

// Cut and missing texts, and controls that fingers miss.
CHEAT("Layout faults", "") {
  int faults = 0;
  for (Canvas* canvas : std::vector<Canvas*>(Ui::Get().Canvases()))
    for (const std::string& fault : CheckLayout(*canvas)) {
      Log::Warning("[LAYOUT] {0}", fault);
      ++faults;
    }
  Log::Info("{0} faults of the layout", faults);
}
}  // namespace

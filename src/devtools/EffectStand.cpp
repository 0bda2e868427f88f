// Effects alone: from their start, or stopped in the air at any moment.
#include "devtools/Panel.h"
#include "devtools/RecordForm.h"
#include "devtools/Stand.h"
#include "engine/files/assets.h"
#include "engine/render/particle_view.h"
#include "engine/world/world.h"

// Keeps the effects below its object as they are so long after their start.
class FreezeParticleSystem : public Component {
 public:
  // Read in OnStart, so it has to be set right after the component is added, as ShowEffect does.
  float timeToFreeze = 0;  // seconds
  DESCRIBED_CLASS(FreezeParticleSystem)

 protected:
  void OnStart() override {
    for (ParticleView* effect : object->GetAllInChildren<ParticleView>()) {
      // First brought to the moment, then paused: the pause holds what PlayFrom has set up.
      effect->PlayFrom(timeToFreeze);
      effect->Pause();
    }
  }
};
DESCRIBE(FreezeParticleSystem) {
  type.Base<Component>();
  FIELDS(timeToFreeze);
}

namespace {
const vec3 SPACE(2, 3, 2);  // that most effects fill

struct Shown {
  std::string effect = "sparks";
  float timeToFreeze = 0.3f;
  bool isFrozen = false;
  DESCRIBED(Shown)
};
DESCRIBE(Shown) { FIELDS(effect, timeToFreeze, isFrozen); }
// Held by a shared pointer because the row for the seconds edits the field in place through
// Place::Of. All rows and the picture use this one object.
std::shared_ptr<Shown> TheShown() {
  static auto shown = std::make_shared<Shown>();
  return shown;
}

void ChooseEffect() {
  std::vector<std::string> names;
  for (const std::string& path : Assets::List("effects", "xml")) names.push_back(path.substr(path.find('/') + 1));
  Panel::Choose("Effect", names, [](const std::string& name) { TheShown()->effect = name; });
}

std::vector<Panel::Row> EffectRows() {
  // The buttons only change the shared choice; the effect itself is built by ShowEffect from what
  // it finds there.
  return {{"Effect", [] { return TheShown()->effect; }, {{"Other", ChooseEffect}}},
          RecordForm::FieldRow(Place::Of(TheShown()), "timeToFreeze", "Seconds after its start"),
          {"", {}, {{"Play", [] { TheShown()->isFrozen = false; }}, {"Freeze", [] { TheShown()->isFrozen = true; }}}}};
}

void ShowEffect(Image& in) {
  Object& all = World::Get().Create("effect");
  // The particles hang below "effect", where FreezeParticleSystem looks for them when it starts.
  // Without freezing the component is not added, and the effect runs from its beginning.
  auto& view = World::Get().Create("particles", &all).Add<ParticleView>();
  view.effect = TheShown()->effect;
  if (TheShown()->isFrozen) all.Add<FreezeParticleSystem>().timeToFreeze = TheShown()->timeToFreeze;
  Stand::Show(in, {&all}, SPACE);
}

const Panel::Entry effects{"Effects", EffectRows, ShowEffect};
}  // namespace

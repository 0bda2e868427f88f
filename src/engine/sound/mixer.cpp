/*
 * Keeps one tree of volume groups, loaded on first use, beside a table with the current values of
 * the parameters that the tree names. Setting a parameter changes only that table. A group's
 * volume is worked out anew at each request, by adding decibels from the group up through its
 * parents.
 */
#include "engine/sound/mixer.h"

#include "engine/files/assets.h"

namespace {
struct MixerGroup {
  std::string parent;
  std::string parameter;  // that sets its volume
  float volume = 0;       // decibels
  DESCRIBED(MixerGroup)
};
DESCRIBE(MixerGroup) { FIELDS(parent, parameter, volume); }

struct MixerTree : DataAsset {
  std::map<std::string, MixerGroup> groups;
  std::string pitchParameter;
  DESCRIBED_CLASS(MixerTree)
};
DESCRIBE(MixerTree) {
  type.Base<DataAsset>();
  FIELDS(groups, pitchParameter);
}

struct State {
  MixerTree tree;
  std::map<std::string, float, std::less<>> values;  // of the parameters
};

State Load() {
  State state;
  if (auto* tree = Assets::Load<MixerTree>("sounds/mixer")) state.tree = *tree;
  // Only names entered here can be set later. Where groups share a parameter, the last of them by
  // name gives its first value.
  for (auto& [name, group] : state.tree.groups)
    if (!group.parameter.empty()) state.values[group.parameter] = group.volume;
  if (!state.tree.pitchParameter.empty()) state.values[state.tree.pitchParameter] = 1;
  return state;
}

State& Mine() {
  static State state = Load();
  return state;
}
}  // namespace

bool Mixer::Set(std::string_view parameter, float value) {
  auto found = Mine().values.find(parameter);
  if (found == Mine().values.end()) return false;
  found->second = value;
  return true;
}

float Mixer::Get(std::string_view parameter) {
  auto found = Mine().values.find(parameter);
  return found == Mine().values.end() ? 0 : found->second;
}

bool Mixer::HasGroup(std::string_view group) { return Mine().tree.groups.contains(std::string(group)); }

float Mixer::Volume(std::string_view name) {
  float decibels = 0;
  auto& groups = Mine().tree.groups;
  auto group = groups.find(std::string(name));
  // Counting the depth ends the walk even where parents form a circle.
  for (size_t depth = 0; group != groups.end() && depth < groups.size(); ++depth) {
    const MixerGroup& g = group->second;
    float own = g.parameter.empty() ? g.volume : Get(g.parameter);
    // A silent group silences what is below it: -80 under a parent of +20 would otherwise add up
    // to -60.
    if (own <= SILENCE) return 0;
    decibels += own;
    group = groups.find(g.parent);
  }
  // -6 under a parent of -14 makes -20, a factor of 0.1.
  return DecibelsToFactor(decibels);
}

float Mixer::Pitch() { return Mine().tree.pitchParameter.empty() ? 1 : Get(Mine().tree.pitchParameter); }
void Mixer::Reset() { Mine() = Load(); }

float DecibelsToFactor(float decibels) { return decibels <= SILENCE ? 0 : std::pow(10.0f, decibels / 20); }

#pragma once
#include "engine/world/object.h"

struct LiveData;

// What the city wears for a season: another light, what lies on land and roofs, and decorations. Everything that is
// built meanwhile wears it too.
class CitySkins {
 public:
  // One at most: summer goes before winter, and winter before Halloween.
  static std::string NameFor(const LiveData& live);
  void SetTerrainDependsOnLiveData();
  void SetSkin(const std::string& name);  // a file of assets/CitySkins; none takes it off

 private:
  std::string name_;
  Ref<Object> skin_;
};

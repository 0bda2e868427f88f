#pragma once
#include "engine/render/camera.h"
#include "engine/render/ground.h"
#include "engine/render/light.h"

// A place to be in, from a file of assets/scenery: its land, its light, from where it is looked at, and all that stands
// still in it. What the game moves, builds or lets walk about are objects of their own.
//
//   <scenery>
//     <camera at="0 0 -1" pitch="37.5" distance="32.5" field="35"/>
//     <sun from colour sky bounce height shadows="no"/> <air fog dark haze exposure/>
//     <ground size colour water> paint and hill </ground>
//     anything that a model is made of; it stands on the ground unless free="yes"
//     <use part at="x y z" room="2"/>  nothing is scattered so near to it
//     <scatter part n="60" area="x z width depth" holes="x z radius …"/>  <line part every at="x z …"/>
//     <place name="gate" at="x z" room="1.7"/>  where something will stand; nothing is scattered there
//     <region scenery="map/coast" name="Coast" at="x z"/>  another file's land and things, around that place
//   </scenery>
struct Scenery {
  Viewpoint view;
  Light light;
  std::optional<Ground> ground;
  std::shared_ptr<const Mesh> still, land;
  std::vector<std::shared_ptr<const Mesh>> moving;  // models with parts that always turn
  std::map<std::string, vec3> places;               // on the ground; "Coast/gate" for a region's

  std::optional<vec3> Place(const std::string& name) const;
  float HeightAt(vec2 place) const { return ground ? ground->HeightAt(place) : 0; }

  // None where the file is missing or faulty; that is logged once.
  static std::shared_ptr<const Scenery> Load(const std::string& name);
  // Those that nobody has asked for since the last call: they load anew in a moment.
  static void ForgetUnused();
};

// What the land of one view is painted with.
struct LandPaint {
  std::shared_ptr<const Scenery> land;
  std::vector<Ground::Way> ways;
  Picture Make(int coarse) const;  // for a texture, its size halved so often
  mutable Picture made{};          // beforehand, until it is asked for
};

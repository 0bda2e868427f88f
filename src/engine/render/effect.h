#pragma once
#include "engine/standard.h"

// Sparks, dust, smoke: what a file of assets/effects says of one.
//
//   <effect length="1" loops="yes">
//     <spray n="12" rate="4" life=".4 .9" speed="2 5" direction="0 1 0" cone="30" area=".2 0 .2"
//            at="0 1 0" size=".1 .3" grow="2" gravity="-6" drag="1" colours="fire+2 fire" fade="0 1 0"
//            shape="spark" glows="yes"/>
//   </effect>
//
// n are there at once, rate a second come while it plays. Pairs are drawn from between both. Colours and fade (opacity)
// run from the beginning of a particle's life to its end.
struct Effect {
  // Soft and round; a streak along its flight; a small turning square; a flame, broad below and pointed above.
  enum class Shape { Puff, Spark, Flake, Tongue };
  struct Spray {
    int count = 0;
    float rate = 0;
    float delay = 0;
    vec2 life{1}, speed{1}, size{0.2f};
    vec3 direction{0, 1, 0};
    float cone = 30;  // degrees around the direction
    vec3 area{0};     // half the size of the box in which they begin
    vec3 at{0};       // its middle
    float grow = 1;   // their size at the end
    float gravity = 0, drag = 0;
    std::vector<vec3> colours{vec3(1)};
    std::vector<float> fade{1, 0};
    Shape shape = Shape::Puff;
    bool glows = false;
  };
  float length = 1;
  bool loops = false;
  std::vector<Spray> sprays;

  float LongestLife() const;
  // None where the file is missing or faulty; that is logged once.
  static std::shared_ptr<const Effect> Load(const std::string& name);
};

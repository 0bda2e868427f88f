#pragma once
#include "engine/world/component.h"

class Bar;
class Image;
class Text;

// A bar with an icon: what a class is good at, before anybody owns one.
class IconAndBarStats : public Component {
 public:
  DESCRIBED_CLASS(IconAndBarStats)
  void SetData(float sliderValue, const std::string& newIcon = "");  // empty: as it is

 private:
  Ref<Image> icon;
  Ref<Bar> barSlider;
};

// Its best or its worst stat.
class HighLightsStats : public Component {
 public:
  DESCRIBED_CLASS(HighLightsStats)
  void Show(const std::string& sprite, const std::string& key);

 private:
  Ref<Image> statImage;
  Ref<Text> statDesc;
};

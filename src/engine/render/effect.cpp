/*
 * Reads effects from XML and keeps them by name. Load opens the file and has ReadSpray turn each
 * child of the root into a spray, checking its values on the way; a FileFault on this path is
 * caught and logged in Load, and the name then stands for no effect.
 */
#include "engine/render/effect.h"

#include "engine/base/log.h"
#include "engine/files/assets.h"
#include "engine/files/xml.h"
#include "engine/render/palette.h"

namespace {
constexpr int MOST_PARTICLES = 500;

vec2 ReadRange(const XmlElement& e, const char* name, vec2 otherwise, float least) {
  vec2 range = e.Pair(name, otherwise);
  // Equal ends are allowed: "2 2" passes, "5 2" does not.
  if (range.x < least || range.y < range.x) e.Fail(std::string(name) + " runs from a smaller to a larger number");
  return range;
}

Effect::Spray ReadSpray(const XmlElement& e) {
  Effect::Spray s;
  s.count = e.Whole("n", 0, 0, MOST_PARTICLES);
  s.rate = e.Number("rate", 0, 0, MOST_PARTICLES);
  s.delay = e.Number("delay", 0, 0, 60);
  s.life = ReadRange(e, "life", s.life, 0.01f);
  s.speed = ReadRange(e, "speed", s.speed, 0);
  s.size = ReadRange(e, "size", s.size, 0);
  s.direction = e.Triple("direction", s.direction);
  // Checked before normalizing, which would divide by zero.
  if (glm::length(s.direction) < 1e-3f) e.Fail("direction has no length");
  s.direction = glm::normalize(s.direction);
  s.cone = e.Number("cone", s.cone, 0, 180);
  s.area = e.Triple("area", s.area);
  s.at = e.Triple("at", s.at);
  s.grow = e.Number("grow", s.grow, 0, 100);
  s.gravity = e.Number("gravity", 0);
  s.drag = e.Number("drag", 0, 0, 100);
  if (e.Has("colours")) {
    // The white of the default goes only when colours are named, so the list does not end up
    // empty.
    s.colours.clear();
    for (const std::string& name : e.Words("colours")) {
      // The palette is asked for the bare name, so "fire+2" is known if "fire" is; Find then gets
      // the step as well.
      if (!Palette::Get().Has(ColourName::Parse(name).name)) e.Fail("the palette has no colour " + name);
      s.colours.push_back(Palette::Get().Find(name).colour);
    }
    if (s.colours.empty()) e.Fail("colours names none");
  }
  if (e.Has("fade")) s.fade = e.Numbers("fade", 20);
  std::string shape = e.Text("shape", "puff");
  constexpr std::string_view SHAPES[] = {"puff", "spark", "flake", "tongue"};  // in the order of Shape
  auto known = std::find(std::begin(SHAPES), std::end(SHAPES), shape);
  if (known == std::end(SHAPES)) e.Fail("shape is puff, spark, flake or tongue");
  // The position becomes the value: "flake" is at 2, which is Flake. A new shape has to go to the
  // same position in both lists.
  s.shape = Effect::Shape(known - std::begin(SHAPES));
  s.glows = e.Flag("glows");
  return s;
}
}  // namespace

float Effect::LongestLife() const {
  float longest = 0;
  // A delay of 1 with a life of 0.4 to 0.9 counts as 1.9; the length of the effect is not part of
  // it.
  for (const Spray& s : sprays) longest = std::max(longest, s.delay + s.life.y);
  return longest;
}

std::shared_ptr<const Effect> Effect::Load(const std::string& name) {
  static std::map<std::string, std::shared_ptr<const Effect>> loaded;
  static int generation = Assets::Generation();
  // When the assets have a new generation all names are forgotten, failed ones too. Effects still
  // held elsewhere live on through their shared pointers.
  if (std::exchange(generation, Assets::Generation()) != Assets::Generation()) loaded.clear();
  // The entry begins empty and stays so if loading fails, which keeps a faulty file from being
  // read and logged at each call.
  auto [at, isNew] = loaded.try_emplace(name);
  if (!isNew || name.empty()) return at->second;
  try {
    XmlFile file = XmlFile::Load("effects/" + name + ".xml");
    auto effect = std::make_shared<Effect>();
    effect->length = file.Root().Number("length", 1, 0, 600);
    effect->loops = file.Root().Flag("loops");
    for (const XmlElement& e : file.Root().Children()) effect->sprays.push_back(ReadSpray(e));
    file.CheckAllWasRead();
    // Stored only after the whole file was read and checked, so nobody gets half an effect.
    at->second = effect;
  } catch (const FileFault& fault) {
    Log::Error("[ERROR] {0}", fault.what());
  }
  return at->second;
}

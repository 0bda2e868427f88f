/*
 * Finds one asset by name, puts it alone into the world and either writes it to a file or keeps it
 * on display. Show tries the kinds in turn and calls the matching method, which leaves its object
 * in shown_ for the next Show to destroy. On display, Run compares the newest change time among
 * the asset files and shows the asset again when it differs.
 */
#include "app/Showcase.h"

#include <filesystem>
#include <iostream>

#include "core/texts/LocalizationManager.h"
#include "engine/files/files.h"
#include "engine/render/show.h"
#include "engine/sound/synth.h"

namespace {
namespace fs = std::filesystem;
constexpr double LOOK_EVERY = 0.5;  // seconds between two looks at the files

fs::file_time_type LastChange() {
  auto last = fs::file_time_type::min();
  // A file that vanishes between listing and asking yields the smallest time and so doesn't count.
  std::error_code ignored;
  for (const fs::directory_entry& entry : fs::recursive_directory_iterator(Assets::Root(), ignored))
    last = std::max(last, entry.last_write_time(ignored));
  return last;
}

// The first that is called so, with its folders or without.
std::string FindPath(const std::string& name, const std::string& folder, const std::string& ending) {
  // The slash keeps whole names apart: "sword" finds "weapons/sword" but not "weapons/longsword".
  for (const std::string& path : Assets::List(folder, ending))
    if (path == name || path.ends_with("/" + name)) return path;
  return "";
}
}  // namespace

// The order matters: where two folders hold the same name, the earlier entry wins.
const std::vector<Showcase::Kind>& Showcase::Kinds() {
  static const std::vector<Kind> KINDS = {
      {"templates", "xml", &Showcase::ShowTemplate}, {"layouts", "xml", &Showcase::ShowTemplate},
      {"scenery", "xml", &Showcase::ShowInScene},    {"models", "xml", &Showcase::ShowInScene},
      {"clips", "xml", &Showcase::ShowInScene},      {"effects", "xml", &Showcase::ShowInScene},
      {"sounds", "json", &Showcase::ShowSound},
  };
  return KINDS;
}

int Showcase::Run() {
  auto& texts = LocalizationManager::getInstance();
  if (!texts.LoadLanguageV2(game_.Outside().device.facts.language)) texts.LoadLanguageV2("EN");
  std::string fault = Show();
  if (fault.empty() && !options_.picture.empty()) fault = Write();
  if (!fault.empty()) std::cerr << options_.show << ": " << fault << "\n";
  // A fault at the first showing ends the run with 1. Later ones, in the loop below, are only
  // reported, so a file broken during editing can be mended while the window stays open.
  if (!fault.empty() || !options_.picture.empty()) return fault.empty() ? 0 : 1;
  fs::file_time_type known = LastChange();
  for (double next = 0; game_.Frame();) {
    if (game_.Age() < next) continue;
    next = game_.Age() + LOOK_EVERY;
    fs::file_time_type last = LastChange();
    // Stores the new time and compares the old one in a single step, so each change is handled
    // once.
    if (std::exchange(known, last) == last) continue;
    // Has to come before Show, which would otherwise be given the assets loaded earlier.
    game_.ForgetAssets();
    LocalizationManager::getInstance().Reload();
    if (fault = Show(); !fault.empty()) std::cerr << options_.show << ": " << fault << "\n";
  }
  return 0;
}

std::string Showcase::Show() {
  if (shown_) shown_->DestroyNow();
  for (const Kind& kind : Kinds())
    if (std::string path = FindPath(options_.show, kind.folder, kind.ending); !path.empty())
      return (this->*kind.show)(path);
  return "no asset has this name";
}

std::string Showcase::ShowSound(const std::string& path) {
  sound_ = Assets::Load<SoundClip>(path);
  if (!sound_) return "this is no sound";
  shown_ = World::Get().Create(path);
  auto& source = shown_->Add<AudioSource>();
  source.clip = sound_;
  source.loop = sound_->IsMusic();
  source.Play();
  return "";
}

std::string Showcase::ShowInScene(const std::string& path) {
  shown_ = ShowAlone(path);
  return shown_ ? "" : "it cannot be shown";
}

std::string Showcase::ShowTemplate(const std::string& path) {
  Object* original = Assets::Template(path);
  if (!original) return "this is no template";
  // A Rect without a Canvas of its own needs one around it. Then shown_ holds that canvas instead
  // of the copy, so the next Show removes the canvas made here too.
  bool isWindow = original->Get<Rect>() && !original->Get<Canvas>();
  Object* canvas = isWindow ? Canvas::Make(path).object : nullptr;
  Object& copy = World::Get().Instantiate(*original, canvas);
  copy.SetActive(true);  // windows hide themselves until they are opened
  shown_ = canvas ? *canvas : copy;
  return "";
}

std::string Showcase::Write() {
  std::string fault;
  // A sound is written as WAV data, whatever the ending of the given name.
  if (sound_)
    Files::Write(fs::absolute(options_.picture), SoundJob::Of(*sound_).Render().ToWav(), &fault);
  else
    game_.TakePicture(options_.picture, &fault);
  return fault;
}

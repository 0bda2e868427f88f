/*
 * Plays a film by lending the scene's camera to a chain of shots. Creation remembers where the
 * camera stood, starts the cast and links the shots, whose named moments change the caption or
 * play a sound. The last shot, the skip button and the age limit lead to End, which puts the
 * camera back before the film is destroyed.
 */
#include "tutorials/TutorialFilm.h"

#include "core/sound/SoundManager.h"
#include "engine/files/assets.h"
#include "engine/render/camera.h"
#include "engine/ui/motion.h"
#include "engine/ui/text.h"
#include "engine/world/world.h"
#include "windows/city/CityIntro.h"
#include "windows/common/VeltrinButton.h"
#include "windows/fight/stage/intros/CameraPathAnimator.h"

DESCRIBE(TutorialFilm) {
  type.Base<Component>();
  FIELDS(shots, cast, above, below, caption, skipButton);
}

namespace {
constexpr float BARS = 0.5f;        // seconds in which they close
constexpr float LONGEST_FILM = 60;  // seconds
constexpr float CAPTION = 0.4f;
}  // namespace

TutorialFilm* TutorialFilm::Play(const std::string& name) {
  const Object* film = Assets::Template("films/" + name);
  if (!film || !CameraView::Main()) return nullptr;
  return World::Get().Instantiate(*film).GetInChildren<TutorialFilm>(true);
}

void TutorialFilm::OnCreate() {
  skipButton->OnClickEvent.Add(this, [this](Object&) { End(); });
  caption->text = Words();
  Begin();
}

void TutorialFilm::Begin() {
  eye_ = CameraView::Main()->object;
  // Read before the first shot plays, since PutBack needs the place the camera had.
  position_ = eye_->Position();
  rotation_ = eye_->Rotation();
  CityIntro::SetFree(false);
  for (auto& bar : {above, below}) Motion::Fade(*bar, 0, BARS).From();
  if (cast)
    for (auto* path : cast->GetAllInChildren<CameraPathAnimator>(true)) {
      path->animationObject = path->object;
      path->Play();
    }
  auto all = shots->GetAllInChildren<CameraPathAnimator>(true);
  for (size_t i = 0; i < all.size(); ++i) {
    all[i]->AnimationCustomEvent.Add(this, &TutorialFilm::Say);
    // Of three shots the first leads to the second, the second to the third, and only the third
    // ends the film.
    if (i + 1 < all.size())
      all[i]->next = all[i + 1];
    else
      all[i]->AnimationFinishedEvent.Add(this, &TutorialFilm::End);
  }
  if (all.empty()) {
    // The next frame's step takes the age past the limit, so OnFrame ends it.
    age_ = LONGEST_FILM;  // it ends once those who wait for that have said so
    return;
  }
  all.front()->animationObject = eye_;
  all.front()->Play();
}

// Names of moments are keys of texts, or sounds.
void TutorialFilm::Say(const std::string& key) {
  constexpr std::string_view SOUNDS = "sounds/";
  // "sounds/bell" plays "bell" and leaves the caption as it is.
  if (key.starts_with(SOUNDS)) return SoundManager::PlayUI(key.substr(SOUNDS.size()));
  caption->text = Words::Key(key);
  Motion::Fade(*caption, 0, CAPTION).From();
}

void TutorialFilm::OnFrame() {
  age_ += Step();
  if (age_ > LONGEST_FILM) End();
}

void TutorialFilm::End() {
  // Several callers may come here; the first wins.
  if (hasEnded_) return;
  PutBack();
  object->Destroy();
}

void TutorialFilm::PutBack() {
  hasEnded_ = true;
  if (eye_) {
    eye_->SetPosition(position_);
    eye_->SetRotation(rotation_);
  }
  CityIntro::SetFree(true);
}

void TutorialFilm::OnDestroy() {
  if (!hasEnded_) PutBack();  // the scene has gone
}

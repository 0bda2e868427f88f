/*
 * Flies the camera once round the city and then calls back. Play makes an instance of the intro's
 * template, Initialize remembers the camera's place and locks the controls, and OnLateFrame moves
 * the camera along the path until the time is up. Then the camera is put back, the controls are
 * freed and the callback runs. SetFree is the one switch for camera, selection and HUD.
 */
#include "windows/city/CityIntro.h"

#include "core/sound/SoundManager.h"
#include "engine/files/assets.h"
#include "engine/ui/canvas.h"
#include "engine/world/tween.h"
#include "engine/world/world.h"
#include "rules/city/CityManager.h"
#include "rules/city/view/CameraBehaviour.h"
#include "windows/city/CityHud.h"

DESCRIBE(CityIntro::Point) { FIELDS(from, at); }
DESCRIBE(CityIntro) {
  type.Base<Component>();
  FIELDS(path, seconds, introSound);
}

void CityIntro::Play(std::function<void()> callback) {
  Object* original = Assets::Template("templates/city/Intro");
  // Without the template, the city or its camera the callback still runs, so whatever waits for
  // the intro goes on.
  if (!original || !CityManager::Instance || !CameraBehaviour::Instance) return callback();
  World::Get().Instantiate(*original).Get<CityIntro>()->Initialize(std::move(callback));
}

void CityIntro::Initialize(std::function<void()> callback) {
  callback_ = std::move(callback);
  CameraBehaviour& camera = *CameraBehaviour::Instance;
  home_ = camera.object->Position();
  homeLook_ = camera.object->Rotation();
  Point home{home_, camera.GetFloorCenteredPosition()};
  // Home stands at both ends, so three points of the template become five. The path grows on the
  // instance, not on the template, and Initialize must run once for each instance.
  path.insert(path.begin(), home);
  path.push_back(home);
  SetFree(false);
  SoundManager::Instance()->Play2DSound(introSound, SoundMangerAudiomixers::JINGLE);
}

void CityIntro::SetFree(bool free) {
  // Camera, city and HUD are tested one by one, so whichever of them exists is switched.
  if (CameraBehaviour* camera = CameraBehaviour::Instance) {
    camera->ToggleCamera(free);
    if (camera->RtsCamera) camera->RtsCamera->SetEnabled(free);
  }
  if (CityManager::Instance) CityManager::Instance->selection.Fsm->SetEnabled(free);
  if (CityHud::Instance)
    for (Object* layer : CityHud::Instance->object->Children()) layer->Get<Canvas>()->SetEnabled(free);
}

// A smooth line through all points.
CityIntro::Point CityIntro::At(float way) const {
  // With five points last is 4: a way of 0.6 gives 2.4, which is part 2 with t 0.4. At a way of 1
  // part is held at 3 and t becomes 1, which is exactly the last point.
  int last = int(path.size()) - 1;
  int part = std::min(int(way * float(last)), last - 1);
  float t = way * float(last) - float(part);
  // The curve needs a neighbour on either side of its part. Before the first and after the last
  // point the end point itself is repeated.
  auto point = [&](int i) -> const Point& { return path[size_t(std::clamp(i, 0, last))]; };
  auto along = [&](vec3 Point::*place) {
    // A Catmull-Rom curve: it is at b when t is 0 and at c when t is 1, so it passes through the
    // points themselves.
    vec3 a = point(part - 1).*place, b = point(part).*place, c = point(part + 1).*place, d = point(part + 2).*place;
    return b + 0.5f * t * (c - a + t * (2.f * a - 5.f * b + 4.f * c - d + t * (3.f * (b - c) + d - a)));
  };
  return {along(&Point::from), along(&Point::at)};
}

void CityIntro::OnLateFrame() {
  if (!CameraBehaviour::Instance || !CityManager::Instance) return object->Destroy();
  Object& camera = *CameraBehaviour::Instance->object;
  age_ += Step();
  // With seconds at 0 this fails at once, so the division below never meets a zero.
  if (age_ < seconds) {
    Point now = At(Eased(Ease::InOutSine, age_ / seconds));
    camera.SetPosition(now.from);
    return camera.SetRotation(LookAlong(now.at - now.from));
  }
  // The last step of the flight falls short of the end, so the remembered place and rotation are
  // set exactly.
  camera.SetPosition(home_);
  camera.SetRotation(homeLook_);
  // The controls come back before the callback, so it finds the HUD and the selection working.
  SetFree(true);
  object->Destroy();
  callback_();
}

/*
 * Draws a picture of the host for each mood once, then switches between them by alpha. The drawing
 * is a callback given to each thumbnail, which poses a new host from the template, so a change of
 * mood needs no new pose.
 */
#include "windows/events/carnival/SpinCharacterController.h"

#include "engine/anim/clip_pose.h"
#include "engine/files/assets.h"
#include "engine/world/tween.h"
#include "engine/world/world.h"

DESCRIBE(SpinCharacterController) {
  type.Base<Component>();
  FIELDS(idle, talk, win, lose);
}

void SpinCharacterController::OnCreate() {
  auto draw = [](Thumbnail& slot, const char* clip, float time) {
    std::string subject = std::string("host ") + clip;
    // Everything is captured by value, because the thumbnail may draw after OnCreate has returned.
    slot.DrawBy(subject, [subject, clip, time](Thumbnail& slot) {
      Object& host = World::Get().Instantiate(*Assets::Template("templates/host"));
      ClipPose& pose = *host.GetInChildren<ClipPose>();
      pose.clip = clip;
      pose.time = time;
      slot.TakeSnapshot(subject, host, "HOST");
    });
  };
  draw(*idle, "idle", 0);
  draw(*talk, "level_up", 0.5f);
  draw(*win, "celebrate", 0.8f);
  draw(*lose, "stunned", 0.5f);
}

void SpinCharacterController::Show(Mood mood) {
  // The window calls this at each refresh; a repeated mood must not restart the punch or the
  // shake. The first call passes, as mood_ starts empty.
  if (std::exchange(mood_, mood) == mood) return;
  for (auto [picture, shows] : {std::pair(idle, Mood::Idle), {talk, Mood::Talk}, {win, Mood::Win}, {lose, Mood::Lose}})
    picture->alpha = shows == mood ? 1 : 0;
  if (mood == Mood::Win) Tweens::PunchScale(*object, vec3(0.25f), 0.5f);
  if (mood == Mood::Lose) Tweens::Shake(*object, vec3(10, 0, 0), 0.4f, 6);
}

/*
 * Shows short messages on banners that are used again and again. Show gets one from TakeBanner,
 * resets it, starts its fade, wait and shrinking, and moves older active ones up. The order of
 * errorList matters: the newest is last, and a banner's height follows from its place. An inactive
 * banner counts as free, so a message ends by switching its object off.
 */
#include "windows/common/popups/ErrorMessageManager.h"

#include "core/Singleton.h"
#include "core/sound/SoundManager.h"
#include "engine/ui/motion.h"
#include "engine/ui/ui.h"

DESCRIBE(ErrorMessageManager) {
  type.Base<Component>();
  FIELDS(errorClip, maxInstances, windowHeightPercentPosY, animTime, lifeTime);
}

namespace {
constexpr float STEP = 68;  // from one message to the next
}  // namespace

ErrorMessageManager& ErrorMessageManager::Instance() {
  static Ref<ErrorMessageManager> instance;
  return *FindOrMake(instance, "ErrorMessageManager");
}

// Forgets destroyed banners, then looks for the first inactive one. With none free, a new one is
// made below maxInstances; at the limit the oldest is taken, even while it shows.
Notice& ErrorMessageManager::TakeBanner() {
  std::erase_if(errorList, [](const Ref<Notice>& n) { return !n; });
  auto free = std::find_if(errorList.begin(), errorList.end(), [](auto& n) { return !n->object->IsActive(); });
  if (free == errorList.end() && int(errorList.size()) >= maxInstances) free = errorList.begin();
  if (free == errorList.end()) {
    Notice& made = World::Get().Create("ErrorMessage", object).Add<Notice>();
    made.kind = NoticeKind::Toast;
    made.size = {600, STEP - 8};
    errorList.emplace_back(made);
  } else {
    // Moves the taken banner to the end and keeps the others in order: taking B from A B C gives A
    // C B.
    std::rotate(free, free + 1, errorList.end());
  }
  return *errorList.back();
}

void ErrorMessageManager::ShowError(const std::string& message, bool playSound) {
  Show(message, "warning");
  if (playSound) SoundManager::PlayUI(errorClip);
}

void ErrorMessageManager::Tell(const Refusal& why, bool playSound) {
  if (why) Instance().ShowError(why.Text(), playSound);
}

void ErrorMessageManager::ShowRefusal(bool works, const std::string& why) {
  if (!works) Tell({why});
}

void ErrorMessageManager::Show(const std::string& message, const char* icon) {
  Notice& banner = TakeBanner();
  // A banner taken while it shows still has its old timeline, which would switch the new message
  // off too early.
  Tweens::Kill(banner);
  banner.object->SetActive(true);
  banner.text = message;
  banner.icon = icon;
  bool isGrounded = ground && ground->IsVisible();
  // A share of the screen's height: with the ground at 834 of 1000, (834 - 34) / 1000 = 0.8, half
  // a step above it.
  float y = isGrounded ? (ground->OnCanvas().y - STEP / 2) / Ui::Get().Screen().size.y : windowHeightPercentPosY;
  banner.anchor = {vec2(0.5f, y), vec2(0.5f, y), vec2(0.5f)};
  banner.at = {0, 0};
  banner.alpha = 0;
  banner.object->SetLocalScale(vec3(1));

  Timeline life(banner);
  // With the default times: 0.2 to fade in, 5.2 to wait and 0.2 to shrink, 5.6 in all.
  life.Append(Motion::Fade(banner, 1, animTime)).Interval(animTime + lifeTime);
  life.Append(Tweens::Scale(*banner.object, vec3(0), animTime));
  life.OnComplete([shown = Ref(banner)] {
    if (shown) shown->object->SetActive(false);
  });
  // Leaves out the last, which is the new banner. With three, i = 1 moves to -68 and i = 0 to
  // -136; with one, the loop does not run.
  for (size_t i = errorList.size() - 1; i-- > 0;)
    if (errorList[i]->object->IsActive())
      Motion::Move(*errorList[i], {0, -STEP * float(errorList.size() - 1 - i)}, animTime).Easing(Ease::OutCubic);
}

bool ErrorMessageManager::IsShowing() const {
  return std::any_of(errorList.begin(), errorList.end(), [](auto& n) { return n && n->object->IsActive(); });
}

void ErrorMessageManager::RemoveAll() {
  for (auto& banner : errorList)
    if (banner) Tweens::Kill(*banner), banner->object->SetActive(false);
}

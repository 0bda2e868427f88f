/*
 * Plays one rising text at a time over an object. EnableLabel splits the text, resets the state of
 * the last showing and draws the first moment at once; OnFrame then moves the clock on and has
 * Animate turn it into place, scale and alpha. The place that the label would have alone is kept
 * apart from the lift that MoveAside gives, and the two meet only when the object is positioned.
 */
#include "windows/common/floats/FloatingLabel.h"

#include "engine/base/random.h"
#include "engine/render/figure_view.h"
#include "engine/ui/follow.h"
#include "engine/ui/ui.h"

DESCRIBE(FloatingLabel) {
  type.Base<Component>();
  FIELDS(offsetCurve, alphaCurve, scaleCurve, targetOffset, maxOnScreenDisplacement, randomVerticalOffset,
         horizontalVerticalOffset, autoDisable);
}

namespace {
constexpr float ASIDE_SPEED = 16;  // how fast one makes room for another
bool IsOfNumber(char c) { return (c >= '0' && c <= '9') || c == '+' || c == '-' || c == '.' || c == ',' || c == '%'; }
}  // namespace

void FloatingLabel::OnCreate() {
  myLabel = Get<DamageText>();
  object->SetActive(false);
}

void FloatingLabel::EnableLabel(const std::string& text, Colour colour, Object& target, float animTime,
                                std::vector<std::string> icons) {
  myLabel->colour = colour;
  EnableLabel(text, target, animTime, std::move(icons));
}

void FloatingLabel::EnableLabel(const std::string& text, Object& target, float animTime,
                                std::vector<std::string> icons) {
  // A number ends at the first plain space; those that languages have inside of it are others.
  size_t number = text.empty() || !IsOfNumber(text[0]) ? 0 : std::min(text.find(' '), text.size());
  // "+12 wood" gives the number "+12" and the word "wood"; "Full" does not begin as a number, so
  // all of it becomes the word.
  myLabel->text = text.substr(0, number);
  size_t word = text.find_first_not_of(' ', number);
  myLabel->word = word == std::string::npos ? "" : text.substr(word);
  myLabel->icons = std::move(icons);
  target_ = target;
  animTime_ = animTime;
  currentTime_ = 0;
  aside_ = 0;
  hasPlace_ = false;
  InGroup = false;
  drift_ = {Random::Looks().Range(-horizontalVerticalOffset, horizontalVerticalOffset),
            -Random::Looks().Range(0.0f, randomVerticalOffset)};
  object->SetActive(true);
  Animate();
}

void FloatingLabel::OnFrame() {
  currentTime_ += Step();
  // The clock is held at the middle: with an animTime of 2 it stops at 1, where the curves are
  // read at 0.5.
  if (!autoDisable && currentTime_ > animTime_ / 2) currentTime_ = animTime_ / 2;
  if (!target_ || currentTime_ >= animTime_) return Finish();
  Animate();
}

void FloatingLabel::Animate() {
  CameraView* camera = CameraView::Main();
  const FigureView* figure = target_->GetInChildren<FigureView>();
  vec3 place = figure ? figure->Ground() : target_->Position();
  auto at = camera ? Follow::OnCanvas(*camera, place + targetOffset) : std::nullopt;
  float t = currentTime_ / animTime_, scale = scaleCurve.keys.empty() ? 1 : scaleCurve.At(t);
  myLabel->alpha = !at ? 0 : alphaCurve.keys.empty() ? 1 : alphaCurve.At(t);
  object->SetLocalScale(vec3(scale, scale, 1));
  if (!at) return;
  float rise = offsetCurve.keys.empty() ? t : offsetCurve.At(t);
  vec2 screen = Ui::Get().Screen().size;
  vec2 body = at.value_or(vec2(0));
  // On a screen 1000 high the default displacement makes a full rise of 200, and the default drift
  // up to 100 more. Labels of a group go straight up.
  place_ = body + rise * screen * (vec2(0, -maxOnScreenDisplacement) + (InGroup ? vec2(0) : drift_));
  // A label 100 wide on a screen of 800 is kept between 50 and 750. One wider than the screen is
  // left out, since the limits of the clamp would cross.
  float half = myLabel->Needs().x / 2;
  // All of it can be read while its target is in sight.
  if (body.x > 0 && body.x < screen.x && 2 * half < screen.x) place_.x = std::clamp(place_.x, half, screen.x - half);
  object->SetLocalPosition({place_.x, place_.y - aside_, 0});
}

Area FloatingLabel::Wanted() const {
  // The lift is left out, so that one already given does not feed into the next.
  vec2 size = myLabel->Needs(), corner = place_ - myLabel->anchor.pivot * size;
  return {corner.x, corner.y, size.x, size.y};
}

void FloatingLabel::MoveAside(float up) {
  // It appears where there is room, and gives way gently later.
  aside_ = std::exchange(hasPlace_, true) ? glm::mix(aside_, up, std::min(1.0f, Step() * ASIDE_SPEED)) : up;
  object->SetLocalPosition({place_.x, place_.y - aside_, 0});
}

void FloatingLabel::ForceFinish() {
  if (IsShown()) Finish();
}

void FloatingLabel::Finish() {
  // Hidden before the event is raised, so a listener already finds the label free for another
  // text.
  object->SetActive(false);
  target_ = nullptr;
  OnAnimationFinished.Raise(*this);
}

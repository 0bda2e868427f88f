#include "tutorials/TutorialHelper.h"

#include "engine/files/assets.h"
#include "engine/ui/text.h"
#include "engine/ui/ui.h"
#include "rules/city/view/CameraBehaviour.h"
#include "tutorials/TutorialTarget.h"
#include "windows/common/VeltrinButton.h"
#include "windows/common/thumbnails/Thumbnail.h"
#include "windows/fight/playing/FightHud.h"

DESCRIBE(TutorialHelper) {
  type.Base<Component>();
  FIELDS(veil, block, spotlight, arrow, speaker, panel, buttons, tail, character, text, nextButton);
}

namespace {
constexpr float AROUND = 8;           // of the light around what is pointed at
constexpr float LARGEST = 300;        // of the light on a thing of the scene
constexpr float ARROW = 84;           // its picture's side
constexpr float BOB = 12, BOBS = .8;  // canvas units; seconds there and back
constexpr float CLOSING = 14;         // how fast the light closes in
constexpr float CHARACTER = 282;      // that the trainer takes of the screen's side
constexpr float WIDEST = 420, NARROWEST = 280;

void HangAtBottom(Rect& rect, bool atStart, vec2 at) {
  vec2 corner(atStart ? 0 : 1, 1);
  rect.anchor = {corner, corner, corner};
  rect.at = atStart ? at : at * vec2(-1, 1);
}
Area Mix(const Area& a, const Area& b, float share) {
  auto mix = [share](float x, float y) { return x + (y - x) * share; };
  return {mix(a.x, b.x), mix(a.y, b.y), mix(a.w, b.w), mix(a.h, b.h)};
}
}  // namespace

TutorialHelper& TutorialHelper::Instance() {
  if (!current_) World::Get().Instantiate(*Assets::Template("layouts/Tutorial"));
  return *current_;
}

void TutorialHelper::OnCreate() {
  current_ = this;
  nextButton->OnClickEvent.Add(this, [this](Object&) { Next(); });
  veil->onPress.Add(this, [this](Pressable&) { Next(); });
  character->DrawBy("trainer", [](Thumbnail& slot) {
    slot.TakeSnapshot("trainer", World::Get().Instantiate(*Assets::Template("templates/trainer")), "TRAINER");
  });
  RestoreButtons();
}

void TutorialHelper::OnDestroy() {
  if (!current_ || current_ == this) Pointers::Get().onlyTarget = nullptr;
  FightHud::somebodyExplains = false;
  if (CameraBehaviour::Instance) CameraBehaviour::Instance->TutorialLockDrag(false);
}

void TutorialHelper::Show(const std::string& key, bool hasButton) {
  speaker->object->SetActive(FightHud::somebodyExplains = !key.empty());
  buttons->object->SetActive(hasButton);
  panel->touch = hasButton ? Touch::Through : Touch::None;
  if (!key.empty()) text->text = Words::Key(key);
}

bool TutorialHelper::IsSpeaking() const { return speaker->object->IsActive(); }

void TutorialHelper::RestoreButtons() {
  target_ = Pointers::Get().onlyTarget = nullptr;
  lit_.reset();
  for (Rect* part : {static_cast<Rect*>(veil), block.Get(), spotlight.Get(), arrow.Get()})
    part->object->SetActive(false);
  Show("", false);
  if (CameraBehaviour::Instance) CameraBehaviour::Instance->TutorialLockDrag(false);
}

void TutorialHelper::BlockAllButtons() {
  RestoreButtons();
  block->object->SetActive(true);
}

void TutorialHelper::ShowTutorialDialog(const std::string& key) {
  RestoreButtons();
  veil->object->SetActive(true);
  Show(key, true);
  PlaceSpeaker(nullptr);
}

void TutorialHelper::ShowTutorialText(const std::string& key) {
  RestoreButtons();
  Show(key, false);
  PlaceSpeaker(nullptr);
}

void TutorialHelper::ShowArrow(Object& target, const std::string& key) {
  RestoreButtons();
  target_ = Pointers::Get().onlyTarget = target;
  spotlight->object->SetActive(true);
  arrow->object->SetActive(true);
  Show(key, false);
  if (CameraBehaviour::Instance) CameraBehaviour::Instance->TutorialLockDrag(true);
  FollowTarget();
}

std::optional<vec2> TutorialHelper::WhereToPress() const {
  if (veil->object->IsActive()) return nextButton->Button()->OnCanvas().Middle();
  auto at = target_ ? TutorialTarget::Where(*target_) : std::nullopt;
  return at ? std::optional(at->Middle()) : std::nullopt;
}

void TutorialHelper::OnLateFrame() {
  age_ += Step();
  if (target_) FollowTarget();
}

void TutorialHelper::FollowTarget() {
  auto seen = TutorialTarget::Where(*target_);
  if (!seen) return;
  Area at = *seen;
  if (!target_->Get<Rect>()) at = Area::Around(at.Middle(), std::min(at.w, LARGEST), std::min(at.h, LARGEST));
  at = at.Inset(-AROUND);
  vec2 screen = Ui::Get().Screen().size;
  lit_ = Mix(lit_.value_or(Area{0, 0, screen.x, screen.y}), at, std::min(1.f, CLOSING * Step()));
  spotlight->at = {lit_->x, lit_->y};
  spotlight->size = {lit_->w, lit_->h};
  PlaceArrow(at);
  if (speaker->object->IsActive()) PlaceSpeaker(&at);
}

// Above it, or below where there is no room.
void TutorialHelper::PlaceArrow(const Area& at) {
  float bob = BOB * std::abs(std::sin(age_ * 3.14159f / BOBS));
  bool isAbove = at.y > ARROW + BOB * 2;
  arrow->object->SetLocalEuler({0, 0, isAbove ? 0 : 180});
  arrow->at = {at.Middle().x - ARROW / 2, isAbove ? at.y - ARROW - bob : at.Bottom() + bob};
}

// At the side that leaves what is pointed at free, with as much room for his words as there is.
void TutorialHelper::PlaceSpeaker(const Area* target) {
  vec2 screen = Ui::Get().Screen().size;
  float atStart = WIDEST, atEnd = WIDEST;
  if (target) atStart = target->x - CHARACTER, atEnd = screen.x - target->Right() - CHARACTER;
  bool isAtStart = atStart >= std::min(atEnd, WIDEST);
  const float FACE = 24, MOUTH = 150;
  HangAtBottom(*character, isAtStart, {-FACE, 16});
  character->object->SetLocalScale({isAtStart ? -1 : 1, 1, 1});
  HangAtBottom(*panel, isAtStart, {CHARACTER, -MOUTH});
  panel->size.x = std::clamp((isAtStart ? atStart : atEnd) - ARROW / 2, NARROWEST, WIDEST);
  vec2 corner(isAtStart ? 0 : 1, 0);
  tail->anchor = {corner, corner, corner};
  tail->at = {isAtStart ? -37 : 37, 24};
  tail->object->SetLocalScale({isAtStart ? 1 : -1, 1, 1});
}

TutorialHelper::Lifted::Lifted() : onlyTarget_(std::exchange(Pointers::Get().onlyTarget, nullptr)) {
  if (current_) current_->Get<Rect>()->touch = Touch::None;
}
TutorialHelper::Lifted::~Lifted() {
  if (current_) current_->Get<Rect>()->touch = Touch::Through;
  Pointers::Get().onlyTarget = onlyTarget_;
}

#include "tutorials/TutorialHelper.h"

#include "engine/base/numbers.h"
#include "engine/files/assets.h"
#include "engine/ui/display.h"
#include "engine/ui/text.h"
#include "engine/ui/ui.h"
#include "rules/city/CityManager.h"
#include "rules/city/view/CameraBehaviour.h"
#include "tutorials/TutorialStep.h"
#include "tutorials/TutorialTarget.h"
#include "windows/city/CityHud.h"
#include "windows/common/VeltrinButton.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/common/thumbnails/Thumbnail.h"
#include "windows/common/tooltips/QevTooltip.h"
#include "windows/fight/playing/FightHud.h"

DESCRIBE(TutorialHelper) {
  type.Base<Component>();
  FIELDS(veil, listener, reader, block, gate, spotlight, arrow, speaker, panel, buttons, tail, nameOfSpeaker, character,
         text, nextButton);
}

namespace {
constexpr float AROUND = 8;          // of the light around what is pointed at
constexpr float LARGEST = 290;       // of the light on a thing of the scene
constexpr float ARROW = 84;          // its picture's side
constexpr float BOB = 50, BOBS = 1;  // canvas units; seconds there and back
constexpr float CLOSING = 14;        // how fast the light closes in
constexpr float CHARACTER = 282;     // that the trainer takes of the screen's side
constexpr float WIDEST = 420, NARROWEST = 240, GAP = 12;
constexpr float SAFE = 24;      // of the screen's sides, where nothing stands
constexpr float EDGE = 16;      // of its bottom
constexpr float MOUTH = 150;    // above that
constexpr float WORDS = 108;    // two lines of them
constexpr float TALL = 150;     // three lines
constexpr float NAME = 17;      // of the sign that looks out above the words
constexpr float GLANCES = .3f;  // seconds between two looks at the rest of the screen

void HangAtBottom(Rect& rect, bool atStart, vec2 at) {
  vec2 corner(atStart ? 0 : 1, 1);
  rect.anchor = {corner, corner, corner};
  rect.at = atStart ? at : at * vec2(-1, 1);
}
float SizeOf(const Area& area) { return area.w * area.h; }
// Where so many words stand: at the speaker's mouth, lower where they would cover what they are about, and narrower
// where there is room beside it, but not below.
Area PlaceOfWords(const Area* about, bool atStart, float height) {
  const vec2 screen = Ui::Get().Screen().size - vec2(0, EDGE);
  const float below = about ? about->Bottom() + GAP + NAME : 0;
  const float from = SAFE + CHARACTER;
  float width = WIDEST;
  if (about && below + TALL > screen.y) {
    const float beside = (atStart ? about->x : screen.x - about->Right()) - from - GAP;
    if (beside >= NARROWEST) width = std::min(beside, WIDEST);
  }
  Area words{atStart ? from : screen.x - from - width, screen.y - MOUTH - height, width, height};
  const Area withName{words.x, words.y - NAME, width, height + NAME};
  if (about && SizeOf(withName.Cut(*about)) > 0 && about->Middle().y < words.Middle().y)
    words.y = std::min(below, screen.y - height);
  return words;
}
Area Both(const Area& a, const Area& b) {
  float x = std::min(a.x, b.x), y = std::min(a.y, b.y);
  return {x, y, std::max(a.Right(), b.Right()) - x, std::max(a.Bottom(), b.Bottom()) - y};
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
  nextButton->OnClickEvent.Add(this, [this](Object&) { BlockAllButtons(); });
  for (Pressable* heard : {listener.Get(), reader.Get()})
    heard->onPress.Add(this, [this](Pressable&) { RestoreButtons(); });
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

void TutorialHelper::Show(const std::string& key, bool hasButton, bool endsByPress) {
  speaker->object->SetActive(FightHud::somebodyExplains = !key.empty());
  buttons->object->SetActive(hasButton);
  panel->touch = hasButton || endsByPress ? Touch::Through : Touch::None;
  for (Pressable* heard : {listener.Get(), reader.Get()}) heard->object->SetActive(endsByPress);
  if (key.empty()) return;
  text->text = Words::Key(key);
  if (QevTooltip* explanation = QevTooltip::Opened()) explanation->Hide(true);  // it would lie over them
  ErrorMessageManager::Instance().RemoveAll();
}

bool TutorialHelper::IsSpeaking() const { return speaker->object->IsActive(); }

float TutorialHelper::SecondsToRead() const {
  constexpr float FIRST = 2, BYTES_A_SECOND = 20;
  return FIRST + float(text->text.Get().size()) / BYTES_A_SECOND;
}

namespace {
// While a house looks for its place only what floats before the city can be pressed beside the land: "OK" and "Cancel".
void HoldCity(bool on) {
  using enum ResourceHud::CanvasLayer;
  if (!CityHud::Instance) return;
  for (auto layer : {FLOATING_BACK, HUD, RESOURCES}) CityHud::Instance->GetHudLayerGroup(layer)->interactable = !on;
}
}  // namespace

void TutorialHelper::RestoreButtons() {
  HoldCity(false);
  target_ = Pointers::Get().onlyTarget = nullptr;
  lit_.reset();
  speaksOf_.reset();
  for (const auto& part : {veil, block, gate, spotlight, arrow}) part->object->SetActive(false);
  Show("", false);
  if (CameraBehaviour::Instance) CameraBehaviour::Instance->TutorialLockDrag(false);
}

void TutorialHelper::BlockAllButtons() {
  RestoreButtons();
  block->object->SetActive(true);
  if (CameraBehaviour::Instance) CameraBehaviour::Instance->TutorialLockDrag(true);
}

void TutorialHelper::ShowTutorialDialog(const std::string& key) {
  RestoreButtons();
  veil->object->SetActive(true);
  Show(key, true);
  PlaceSpeaker(nullptr);
}

void TutorialHelper::ShowTutorialText(const std::string& key, const Object* about) {
  RestoreButtons();
  Show(key, false, true);  // nobody who presses him means what lies unseen behind him
  auto at = about ? TutorialTarget::Where(*about) : std::nullopt;
  if (at) speaksAtStart_ = FindSpeakersSide(ReadOthers(), *at, false);
  speaksOf_ = at;
  PlaceSpeaker(at ? &*at : nullptr);
}

void TutorialHelper::ShowArrow(Object& target, const TutorialStep& step) {
  RestoreButtons();
  target_ = target;
  sinceLook_ = GLANCES;
  lookedFor_ = free_ = {};
  if (!step.isFree) Pointers::Get().onlyTarget = target;
  gate->object->SetActive(!step.isFree);
  spotlight->object->SetActive(!step.isFree && !step.isLit);
  arrow->object->SetActive(true);
  HoldCity(step.isFree && CityManager::Instance && CityManager::Instance->selection.IsPlacing());
  Show(step.key, false);
  if (!step.isFree && CameraBehaviour::Instance) CameraBehaviour::Instance->TutorialLockDrag(true);
  FollowTarget();
}

bool TutorialHelper::PointsAt(vec2 pixel) const {
  auto at = target_ ? TutorialTarget::Where(*target_) : std::nullopt;
  return at && at->Contains(Ui::Get().ToCanvas(pixel));
}

std::optional<vec2> TutorialHelper::WhereToPress() const {
  if (veil->object->IsActive()) return nextButton->Button()->OnCanvas().Middle();
  auto at = target_ ? TutorialTarget::WhereToPress(*target_) : std::nullopt;
  // Where only a part of a building can be seen, that is lit.
  if (at && !target_->Get<Rect>() && SizeOf(free_) > 0 && !free_.Contains(at->Middle())) at = free_;
  return at ? std::optional(at->Middle()) : std::nullopt;
}

void TutorialHelper::OnLateFrame() {
  age_ += Step();
  if (target_) FollowTarget();
  if (speaksOf_) PlaceSpeaker(&*speaksOf_);
}

void TutorialHelper::FollowTarget() {
  auto seen = TutorialTarget::Where(*target_);
  arrow->object->SetActive(seen.has_value());
  if (!seen) return;
  Area at = *seen;
  if (!target_->Get<Rect>()) at = Area::Around(at.Middle(), std::min(at.w, LARGEST), std::min(at.h, LARGEST));
  if (auto* badge = target_->GetInChildren<Badge>(); badge && !badge->text.empty()) at = Both(at, badge->OnCanvas());
  at = at.Inset(-AROUND);
  LookAround(at);
  if (!target_->Get<Rect>() && SizeOf(free_) > 0) at = free_;
  gate->at = {at.x, at.y};
  gate->size = {at.w, at.h};
  vec2 screen = Ui::Get().Screen().size;
  lit_ = Mix(lit_.value_or(Area{0, 0, screen.x, screen.y}), at, std::min(1.f, CLOSING * Step()));
  spotlight->at = {lit_->x, lit_->y};
  spotlight->size = {lit_->w, lit_->h};
  PlaceArrow(at);
  if (!speaker->object->IsActive()) return;
  Area free = Both(at, ArrowAt(side_, at, BOB));
  if (!gate->object->IsActive())  // what stands beside it can be pressed instead
    if (Rect* rect = target_->Get<Rect>(); rect && rect->Parent())
      for (Rect* other : rect->Parent()->Children())
        if (other->object->IsActive() && other->Get<Pressable>()) free = Both(free, other->OnCanvas());
  PlaceSpeaker(&free);
}

Area TutorialHelper::ArrowAt(Side side, const Area& at, float away) {
  vec2 middle = at.Middle() - vec2(ARROW / 2);
  switch (side) {
    case Side::Above:
      return {middle.x, at.y - ARROW - away, ARROW, ARROW};
    case Side::Below:
      return {middle.x, at.Bottom() + away, ARROW, ARROW};
    case Side::Left:
      return {at.x - ARROW - away, middle.y, ARROW, ARROW};
    case Side::Right:
      return {at.Right() + away, middle.y, ARROW, ARROW};
  }
  return at;
}

namespace {
// Words, and small controls without any: bottles, arrows. Large ones are grounds on which others lie.
bool IsWorthSeeing(const Seen& seen) {
  constexpr float SMALL = 120 * 120;
  return !seen.words.empty() || (seen.object->Get<Rect>() && SizeOf(seen.area) < SMALL);
}
}  // namespace

// What the player could read or press but for the lesson, without what he is to press.
std::vector<Seen> TutorialHelper::ReadOthers() const {
  Lifted lifted;
  std::vector<Seen> all = ScreenReader::Read();
  std::erase_if(all, [this](const Seen& seen) {
    return seen.covered || !IsWorthSeeing(seen) || seen.object->IsChildOf(*object) ||
           (target_ && seen.object->IsChildOf(*target_));
  });
  return all;
}

namespace {
float Hidden(const std::vector<Seen>& others, const Area& below) {
  constexpr float CONTROL = 0.3f;  // what a square unit of a control counts against one of words
  float hidden = 0;
  for (const Seen& seen : others) {
    const bool isGreyButton = !seen.enabled && seen.kind == "Button";  // an arrow on it would seem to mean it
    hidden += SizeOf(below.Cut(seen.area)) * (seen.reacts && !isGreyButton ? CONTROL : 1);
  }
  return hidden;
}
}  // namespace

// Where the arrow hides least, rather above than elsewhere. Where it stands it stays unless much speaks against it:
// what it points at may breathe.
TutorialHelper::Side TutorialHelper::FindSide(const std::vector<Seen>& others, const Area& at, bool stands) const {
  constexpr float OUTSIDE = 12;  // what a square unit of the arrow counts that nobody sees
  constexpr float ASIDE = 1500;  // a row is read along, and an arrow in it belongs to it
  constexpr float ROUNDING = 1, MUCH = ARROW * ARROW / 10;
  const vec2 screen = Ui::Get().Screen().size;
  auto hidden = [&](Side side) {
    const Area place = ArrowAt(side, at, BOB);
    const float outside = SizeOf(place) - SizeOf(place.Cut({0, 0, screen.x, screen.y}));
    return Hidden(others, place) + OUTSIDE * outside + (side == Side::Left || side == Side::Right ? ASIDE : 0);
  };
  Side best = stands ? side_ : Side::Above;
  float least = hidden(best) - (stands ? MUCH : ROUNDING);
  for (Side side : {Side::Above, Side::Below, Side::Right, Side::Left})
    if (const float now = hidden(side); now < least) least = now, best = side;
  return best;
}

// At the side that leaves free what is pointed at, and most of the rest. Once he speaks he stays there, unless he
// stands before what he speaks of.
bool TutorialHelper::FindSpeakersSide(const std::vector<Seen>& others, const Area& at, bool speaks) const {
  constexpr float TARGET = 20, HEAD = 270;
  const vec2 screen = Ui::Get().Screen().size;
  auto hidden = [&](bool atStart) {
    const Area words = PlaceOfWords(&at, atStart, WORDS);
    const Area figure{atStart ? 0 : screen.x - CHARACTER, screen.y - HEAD, CHARACTER, HEAD};
    const float target = SizeOf(words.Cut(at)) + SizeOf(figure.Cut(at));
    if (speaks && atStart == speaksAtStart_ && target == 0) return 0.0f;
    return Hidden(others, words) + Hidden(others, figure) + TARGET * target;
  };
  const float atStart = hidden(true), atEnd = hidden(false);
  return atStart < atEnd || (atStart == atEnd && (!speaks || speaksAtStart_));
}

namespace {
// Without the controls that lie over its edges.
Area Beside(const std::vector<Seen>& others, Area at) {
  for (const Seen& seen : others) {
    const Area& o = seen.area;
    if (!seen.reacts || SizeOf(at.Cut(o)) == 0) continue;
    const Area rests[] = {{o.Right(), at.y, at.Right() - o.Right(), at.h},
                          {at.x, at.y, o.x - at.x, at.h},
                          {at.x, o.Bottom(), at.w, at.Bottom() - o.Bottom()},
                          {at.x, at.y, at.w, o.y - at.y}};
    auto size = [](const Area& area) { return std::max(0.f, area.w) * std::max(0.f, area.h); };
    const Area* most = std::max_element(std::begin(rests), std::end(rests),
                                        [size](const Area& a, const Area& b) { return size(a) < size(b); });
    if (size(*most) > 0) at = *most;
  }
  return at;
}
}  // namespace

void TutorialHelper::LookAround(Area at) {
  sinceLook_ += Step();
  if (at == lookedFor_ || sinceLook_ < GLANCES) return;
  sinceLook_ = 0;
  const bool again = std::exchange(lookedFor_, at) != Area();
  const std::vector<Seen> others = ReadOthers();
  if (!target_->Get<Rect>()) at = free_ = Beside(others, at);
  side_ = FindSide(others, at, again);
  speaksAtStart_ = FindSpeakersSide(others, Both(at, ArrowAt(side_, at, BOB)), again);
}

void TutorialHelper::PlaceArrow(const Area& at) {
  constexpr float TURNS[] = {0, 180, 270, 90};
  arrow->object->SetLocalEuler({0, 0, TURNS[size_t(side_)]});
  const Area place = ArrowAt(side_, at, BOB * std::abs(std::sin(age_ * PI / BOBS)));
  arrow->at = {place.x, place.y};
}

// With as much room for his words as there is beside what he speaks of.
void TutorialHelper::PlaceSpeaker(const Area* target) {
  const bool isAtStart = target ? speaksAtStart_ : !Language::IsRightToLeft();  // away from the main door
  const float FACE = 24;
  HangAtBottom(*character, isAtStart, {-FACE, 16});
  character->object->SetLocalScale({isAtStart ? -1 : 1, 1, 1});
  const float height = panel->OnCanvas().h;  // as it was last laid out
  const Area words = PlaceOfWords(target, isAtStart, height > 0 ? height : WORDS);
  const float sunk = words.Bottom() - (Ui::Get().Screen().size.y - EDGE - MOUTH);
  HangAtBottom(*panel, isAtStart, {CHARACTER, sunk - MOUTH});
  panel->size.x = words.w;
  const vec2 corner(isAtStart ? 0 : 1, 0), mouth(corner.x, 1);  // however many lines he speaks
  nameOfSpeaker->anchor = {corner, corner, corner};
  tail->anchor = {mouth, mouth, mouth};
  nameOfSpeaker->at = {isAtStart ? 22 : -22, -17};
  const float tailRoom = std::max(0.f, height - tail->size.y - 2 * GAP);
  tail->at = {isAtStart ? -37 : 37, -GAP - std::min(sunk, tailRoom)};  // still at his mouth
  tail->object->SetLocalScale({isAtStart ? 1 : -1, 1, 1});
}

TutorialHelper::Lifted::Lifted() : onlyTarget_(std::exchange(Pointers::Get().onlyTarget, nullptr)) {
  if (current_) current_->Get<Rect>()->touch = Touch::None;
}
TutorialHelper::Lifted::~Lifted() {
  if (current_) current_->Get<Rect>()->touch = Touch::Through;
  Pointers::Get().onlyTarget = onlyTarget_;
}

#include "tutorials/PlayedStep.h"

#include "core/sound/SoundManager.h"
#include "data/player/CurrentGame.h"
#include "engine/ui/display.h"
#include "engine/ui/tab.h"
#include "engine/world/tween.h"
#include "engine/world/world.h"
#include "rules/city/CityManager.h"
#include "rules/gladiators/FighterSettings.h"
#include "rules/matches/CombatManager.h"
#include "tutorials/TutorialConditions.h"
#include "tutorials/TutorialDeeds.h"
#include "tutorials/TutorialFilm.h"
#include "tutorials/TutorialHelper.h"
#include "tutorials/TutorialSubjects.h"
#include "tutorials/TutorialTarget.h"
#include "windows/city/CityIntro.h"
#include "windows/common/QevWindow.h"
#include "windows/common/tooltips/QevTooltip.h"
#include "windows/fight/placing/CombatFighterInfo.h"
#include "windows/fight/playing/FightHud.h"

namespace {
constexpr float LOOKS = 0.15f;      // seconds between two searches of the screen
constexpr float PATIENCE = 1;       // seconds that the player is held back for what must still appear
constexpr float TURNS_BACK = 2;     // seconds until the lesson begins anew
constexpr float LONGEST_TASK = 60;  // seconds that it waits for what the player was asked for

TutorialHelper& Trainer() { return TutorialHelper::Instance(); }
bool IsPlacing() { return CityManager::Instance && CityManager::Instance->selection.IsPlacing(); }

struct Says : PlayedStep {
  void Begin() override { Trainer().ShowTutorialDialog(step.key); }
  Turn GoOn() override { return Trainer().IsSpeaking() ? Stays : Next; }
};

struct Points : PlayedStep {
  void Begin() override;
  Turn GoOn() override;
  Turn Miss();
  float nextLook = 0;
  Ref<Object> found;  // by the last search
  vec2 foundAt{0};
};

void Points::Begin() {
  TutorialTarget::Unfold(step.what);
  if (TutorialSubjects::StandingBuilding(step.what))
    CityManager::Instance->selection.UnselectBuilding();  // a touch selects it
  TutorialSubjects::FlyTo(step);
}

// A press there would change nothing, or take it back.
bool IsChosen(const Object& control) {
  const auto* tab = control.Get<Tab>();
  const auto* card = control.Get<CombatFighterInfo>();
  return (tab && tab->chosen) || (card && card->GetState() != FighterCardState::NON_PLACED);
}

PlayedStep::Turn Points::GoOn() {
  if (age < nextLook) return Stays;
  nextLook = age + LOOKS;
  const bool endsByPress = step.until.empty();
  if (!endsByPress && TutorialConditions::Holds(step.until)) return Next;
  if (!endsByPress && presses >= MOST_TRIES) return Free;  // whoever reads has all the time
  if (!found) TutorialTarget::ScrollTo(step.what);
  auto seen = TutorialTarget::Find(step.what, step.beside);
  if (!seen) return Miss();
  lacks = 0;
  if (endsByPress && IsChosen(*seen->object)) return Next;
  // Until the window that brings it has opened, or the camera has come there. What never rests is followed.
  constexpr float BREATH = 12;
  const vec2 at = seen->area.Middle();
  const bool rests = found == seen->object && (glm::distance(foundAt, at) < BREATH || age > PATIENCE);
  found = seen->object;
  foundAt = at;
  if (rests && Trainer().Target() != seen->object) Trainer().ShowArrow(*seen->object, step);
  return Stays;
}

// He has closed a window, or has found the way by himself. While another is open he isn't hurried.
PlayedStep::Turn Points::Miss() {
  found = nullptr;
  if (lacks >= PATIENCE) Trainer().RestoreButtons();
  if (lacks > TURNS_BACK && step.word == "maybe") return Next;
  return lacks > TURNS_BACK && QevWindow::IsPlayerFree() && !IsPlacing() ? Later : Lacks;
}

struct Waits : PlayedStep {
  void Begin() override {
    if (step.key.empty()) return;
    LetGoOfChosen();
    Trainer().ShowTutorialText(step.key);
  }
  Turn GoOn() override;
};

// Words would hide what it offers.
bool HasOpenedSomething() {
  return QevWindow::GetOpenedWindows() > 0 || (CityManager::Instance && !CityManager::Instance->selection.IsIdle());
}

// Which takes its time. Whoever still sees the button that begins the fight is placing his team.
bool IsFighting() {
  const CombatManager* combat = CombatManager::Instance;
  return combat && (combat->IsInCombat() || !ScreenReader::Find("toCombatButton"));
}

PlayedStep::Turn Waits::GoOn() {
  if (Trainer().IsSpeaking() && (age > Trainer().SecondsToRead() || HasOpenedSomething())) Trainer().RestoreButtons();
  if (QevTooltip::Opened() || IsPlacing()) return Stays;  // it would be taken out of his hand
  if (TutorialConditions::Holds(step.what)) {
    if (age > 0) SoundManager::PlayUI("tutorial-step");  // he has done it just now
    if (step.word == "wait") LetGoOfChosen();
    return Next;
  }
  if (step.word == "until") return lacks >= TURNS_BACK && !IsFighting() ? Later : Lacks;  // he has changed his mind
  if (step.isFree && !QevWindow::IsPlayerFree()) lacks = 0;                               // he looks at something else
  return lacks > LONGEST_TASK ? Free : Lacks;
}

struct ShowsFilm : PlayedStep {
  void Begin() override { film = TutorialFilm::Play(step.what); }
  Turn GoOn() override { return film ? Stays : Next; }
  Ref<TutorialFilm> film;
};

struct FliesRound : PlayedStep {
  void Begin() override {
    CityIntro::Play([self = Ref(this)] {
      if (self) self->isOver = true;
    });
  }
  Turn GoOn() override { return isOver ? Next : Stays; }
  bool isOver = false;
};

// Shows how training fades: the bar gains a point, and loses it again before the player's eyes.
struct Sinks : PlayedStep {
  ~Sinks() override;
  Turn GoOn() override;
  void Show(Bar& shown);
  Turn ReduceTrainingRoutine();
  Ref<Bar> bar;
  float value = 0, next = 0;  // as they are
  std::optional<float> shownAt;
};

void Sinks::Show(Bar& shown) {
  constexpr float SWELLS = 1.08f, PULSE = 0.4f;
  bar = shown;
  value = bar->value;
  next = bar->next;
  shownAt = age;
  bar->value = bar->next = std::min(1.0f, std::max(value, next) + 1 / float(FighterSettings::Get().maxTraining));
  bar->Jump();
  Tweens::Scale(*bar->object, vec3(SWELLS, SWELLS, 1), PULSE).Loops(-1, true);
  Trainer().ShowTutorialText(step.key, bar->object);
}

PlayedStep::Turn Sinks::GoOn() {
  if (shownAt) return ReduceTrainingRoutine();
  for (const Seen& seen : ScreenReader::Read())
    if (Bar* found = seen.name == step.what ? seen.object->Get<Bar>() : nullptr) return Show(*found), Stays;
  return lacks <= TURNS_BACK ? Stays : Next;  // it may still be on its way
}

PlayedStep::Turn Sinks::ReduceTrainingRoutine() {
  constexpr float FRONT = 1, BACK = 2.5f, END = 3.3f;  // seconds
  const float shown = age - *shownAt;
  if (!bar || !bar->IsActiveAndEnabled() || shown > END) return Next;
  if (shown > FRONT) bar->value = value;
  if (shown > BACK) bar->next = next;
  return Stays;
}

Sinks::~Sinks() {
  if (!bar) return;  // it went with its window
  Tweens::Kill(*bar->object);
  bar->object->SetLocalScale(vec3(1));
  bar->value = value;
  bar->next = next;
}

struct Affords : PlayedStep {
  Turn GoOn() override { return TutorialDeeds::Afford(step) || lacks > PATIENCE ? Next : Stays; }
};

struct DoesDeed : PlayedStep {
  Turn GoOn() override {
    TutorialDeeds::Do(step, lesson);
    return Next;
  }
};

template <class Kind>
std::shared_ptr<PlayedStep> Make() {
  return std::make_shared<Kind>();
}
const std::map<std::string_view, std::shared_ptr<PlayedStep> (*)()> KINDS = {
    {"say", Make<Says>},    {"point", Make<Points>},  {"maybe", Make<Points>},   {"wait", Make<Waits>},
    {"until", Make<Waits>}, {"hold", Make<Waits>},    {"film", Make<ShowsFilm>}, {"fly", Make<FliesRound>},
    {"sink", Make<Sinks>},  {"afford", Make<Affords>}};
}  // namespace

bool PlayedStep::Knows(const std::string& word) { return KINDS.contains(word) || TutorialDeeds::Knows(word); }

std::shared_ptr<PlayedStep> PlayedStep::Of(const TutorialStep& step, const std::string& lesson) {
  auto kind = KINDS.find(step.word);
  auto played = kind == KINDS.end() ? Make<DoesDeed>() : kind->second();
  played->step = step;
  played->lesson = lesson;
  return played;
}

PlayedStep::Turn PlayedStep::Play(float seconds) {
  const Turn turn = GoOn();
  age += seconds;
  lacks += seconds;
  if (CurrentGame::isStartingUp) lacks = std::min(lacks, PATIENCE);  // what it needs lies covered
  return turn;
}

void PlayedStep::Touch(vec2 pixel) {
  presses += Trainer().PointsAt(pixel);
  lacks = std::min(lacks, PATIENCE);  // he is at it
}

bool PlayedStep::EndsBy(Object& pressed) const {
  const Object* wanted = step.until.empty() ? Trainer().Target() : nullptr;
  const bool isPlace = step.what.starts_with('[');  // what lies around it is not meant
  return wanted && (pressed.IsChildOf(*wanted) || (!isPlace && wanted->IsChildOf(pressed)));
}

void PlayedStep::LetGoOfChosen() {
  if (QevTooltip* explanation = QevTooltip::Opened()) explanation->Hide(true);
  if (CityManager::Instance) CityManager::Instance->selection.GoIdle();
  if (auto* fight = World::Get().Find<FightHud>()) fight->LetSkillGo();
}

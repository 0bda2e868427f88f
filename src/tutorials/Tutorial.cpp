#include "tutorials/Tutorial.h"

#include "core/sound/SoundManager.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/storage/SaveSoon.h"
#include "engine/base/log.h"
#include "engine/ui/tab.h"
#include "engine/world/scenes.h"
#include "flow/GameFSM.h"
#include "flow/SceneOperations.h"
#include "rules/achievements/AchievementsManager.h"
#include "rules/analytics/EventTracker.h"
#include "rules/city/CityManager.h"
#include "rules/city/buildings/Merchant.h"
#include "rules/city/view/CameraBehaviour.h"
#include "rules/gladiators/FighterSurroundings.h"
#include "rules/map/MapManager.h"
#include "rules/matches/factory/MatchResults.h"
#include "tutorials/FirstCombatIntro.h"
#include "tutorials/SinkingTraining.h"
#include "tutorials/TutorialConditions.h"
#include "tutorials/TutorialDeeds.h"
#include "tutorials/TutorialFilm.h"
#include "tutorials/TutorialHelper.h"
#include "tutorials/TutorialSubjects.h"
#include "tutorials/TutorialTarget.h"
#include "windows/city/CityIntro.h"
#include "windows/common/QevWindow.h"
#include "windows/common/VeltrinButton.h"
#include "windows/common/tooltips/QevTooltip.h"
#include "windows/fight/placing/CombatFighterInfo.h"
#include "windows/fight/playing/FightHud.h"

DESCRIBE(Tutorial) { type.Base<Component>(); }

namespace {
using Does = TutorialStep::Kind;
constexpr float QUIET = 0.6f;       // seconds before a lesson begins
constexpr float READS = 6;          // seconds, where an explanation is open
constexpr float LOOKS = 0.15f;      // seconds between two searches of the screen
constexpr float PATIENCE = 1;       // seconds that the player is held back for what must still appear
constexpr float ANOTHER_WAY = 2;    // seconds until the lesson looks where else it could go on
constexpr float GIVES_UP = 10;      // seconds
constexpr int MOST_TRIES = 5;       // without getting any further
constexpr float LONGEST_TASK = 60;  // seconds that a lesson waits for what the player was asked for

GameData* Saved() { return CurrentGame::gameData.get(); }

// Whoever has a past in this game, but none in its lessons, knows it already.
bool HasPlayedBefore(const GameData& game) {
  return game.tutorialStages.empty() && (!game.fighters.empty() || game.GetProgressValue() > 0);
}

// What the player has chosen by himself would lie under the words, or take the press that he is asked for.
void LetGoOfChosen() {
  if (QevTooltip* explanation = QevTooltip::Opened()) explanation->Hide(true);
  if (CityManager::Instance) CityManager::Instance->selection.GoIdle();
  if (auto* fight = World::Get().Find<FightHud>()) fight->LetSkillGo();
}

bool IsPlacing() { return CityManager::Instance && CityManager::Instance->selection.IsPlacing(); }

// Words would hide what it offers.
bool HasOpenedSomething() {
  return QevWindow::GetOpenedWindows() > 0 || (CityManager::Instance && !CityManager::Instance->selection.IsIdle());
}

// A press there would change nothing, or take it back.
bool IsChosen(const Object& control) {
  const auto* tab = control.Get<Tab>();
  const auto* card = control.Get<CombatFighterInfo>();
  return (tab && tab->chosen) || (card && card->GetState() != FighterCardState::NON_PLACED);
}
}  // namespace

void Tutorial::OnCreate() {
  Instance = this;
  Merchant::keeperWaits = [] {
    return GameFSM::Instance->enableTutorial && !CurrentGame::isSpectator && !isTutorialDone("MerchantTutorial");
  };
  SceneSignals::SceneInitialized.Add(this, [this](const UserInfo&) { Init(); });
  SceneSignals::SceneExit.Add(this, [this] { LeaveScene(); });
  // Won or lost: whoever has seen his first fight to its end knows the way there.
  MatchResults::OnMatchProcessed.Add(this, [](const MatchResult& result) {
    if (result.surrender) return;
    for (const char* lesson : {"GoToMapTutorial", "MissionOneTutorial"}) Saved()->MarkTutorialStageConsumed(lesson);
  });
  // Buttons refuse presses, such as those that pull the land along, and tell which they take.
  VeltrinButtonDisable::DisableClickEvent.Add(this, [this](Pressable& button) { HandleOnPress(*button.object); });
  Pointers::Get().onClick.Add(this, [this](Object& target) {
    if (!target.Get<VeltrinButton>()) HandleOnPress(target);
  });
  Input::Get().onEvent.Add(this, [this](const InputEvent& event) {
    if (event.what != InputEvent::Press) return;
    tries_ += stage_ && TutorialHelper::Instance().PointsAt(event.at);
    if (IsWaiting()) missing_ = 0;  // he is at it
    missing_ = std::min(missing_, ANOTHER_WAY);
  });
}

bool Tutorial::isTutorialDone(const std::string& stage) { return Saved() && Saved()->IsTutorialCompleted(stage); }

void Tutorial::Init() {
  LeaveScene();
  FighterSurroundings::activeTutorialStage = nullptr;
  if (!GameFSM::Instance->enableTutorial || CurrentGame::isSpectator || !Saved()) return;
  FighterSurroundings::activeTutorialStage = [] {
    return Instance && Instance->stage_ ? Instance->stage_->name : std::string();
  };
  const bool isKnown = HasPlayedBefore(*Saved());
  const size_t known = Saved()->tutorialStages.size();
  for (TutorialConsumableStage* stage : TutorialConsumableStage::All()) {
    if (!Saved()->tutorialStages.contains(stage->name)) Saved()->AddTutorialStage(stage->name, {isKnown, isKnown});
    if (Scenes::Active().find(stage->scene) != std::string::npos) stages_.push_back(stage);
  }
  if (Saved()->tutorialStages.size() > known) SaveSoon();
  // A newcomer is shown round before he sees anything to press.
  TutorialConsumableStage* first = FindDueStage();
  if (first && !first->Steps().empty() && first->Steps().front().kind == Does::Fly) StartNextModule(*first);
}

void Tutorial::LeaveScene() {
  // Whoever leaves while the last words are said has had the lesson.
  if (stage_ && Saved() && step_ + 1 == stage_->Steps().size() && stage_->Steps()[step_].what == "heard") EndModule();
  stages_.clear();
  freed_.clear();
  led_.clear();
  stage_ = nullptr;
  quiet_ = 0;
}

void Tutorial::OnFrame() {
  AchievementsManager::ToggleAchievementsSystem(!FirstCombatIntro::Instance && !IsLeading());
  if (stages_.empty()) return;
  if (stage_ && HasLostServer()) BreakOff();
  if (!stage_) return LookForStage();
  if (step_ >= stage_->Steps().size()) return EndModule();
  Play(stage_->Steps()[step_]);
}

// What it points at would stay closed. The lesson comes again with the connection; a film is seen to its end. Whoever
// returns to the game is only being signed in again.
bool Tutorial::HasLostServer() const {
  if (CurrentGame::isStartingUp) return false;
  const bool isFilm = step_ < stage_->Steps().size() && stage_->Steps()[step_].kind == Does::Film;
  return !isFilm && std::ranges::count(stage_->when, "online") > 0 && !TutorialConditions::Holds("online");
}

bool Tutorial::IsFreeForLessons() const {
  const GameFSM& game = *GameFSM::Instance;
  const FSM::FSMState* state = game.fsm->GetCurrentState();
  if (state == &game.combatState || state == &game.clanWarsState)
    return !SceneOperations::IsTransitionAcitve() && QevWindow::IsPlayerFree();
  return game.IsQuiet() && !MapManager::ShowsNews();
}

void Tutorial::LookForStage() {
  quiet_ = IsFreeForLessons() ? quiet_ + Step() : 0;
  if (quiet_ < (QevTooltip::Opened() ? READS : QUIET)) return;
  quiet_ = 0;
  if (TutorialConsumableStage* stage = FindDueStage()) StartNextModule(*stage);
}

TutorialConsumableStage* Tutorial::FindDueStage() const {
  auto due = std::ranges::find_if(stages_, [this](TutorialConsumableStage* stage) {
    return !isTutorialDone(stage->name) && !freed_.contains(stage) && TutorialConditions::AllHold(stage->when);
  });
  return due == stages_.end() ? nullptr : *due;
}

void Tutorial::StartNextModule(TutorialConsumableStage& stage) {
  Log::Info("Tutorial Started {0}", stage.name);
  stage_ = stage;
  wasFree_ = true;
  LeadTo(AfterLastMilestone());
}

// Nobody is ever stuck: whatever the reason, a lesson begins or turns only so often in a visit without a new milestone.
void Tutorial::LeadTo(size_t step) {
  if (++led_[{stage_, AfterLastMilestone()}] > MOST_TRIES) return GiveFree();
  GoTo(step);
}

// What has come true for good is not asked for again.
size_t Tutorial::AfterLastMilestone() const {
  auto& steps = stage_->Steps();
  for (size_t i = steps.size(); i-- > 0;)
    if (steps[i].kind == Does::Until && TutorialConditions::Holds(steps[i].what)) return i + 1;
  return 0;
}

// He has done what was still to be shown: his finger was quicker than the arrow, or amethysts than the builders.
bool Tutorial::CatchUp() {
  const size_t next = AfterLastMilestone();
  if (next <= step_) return false;
  GoTo(next);
  return true;
}

void Tutorial::GoTo(size_t step) {
  step_ = step;
  found_ = nullptr;
  begun_ = sinks_ = false;
  missing_ = age_ = 0;
  tries_ = 0;
  sinceLook_ = LOOKS;
  EventTracker::TutorialStepEvent(stage_->name + " " + std::to_string(step));
  TutorialHelper::Instance().OnDialogEnd.RemoveAll(this);
}

void Tutorial::EndModule() {
  std::string name = stage_->name;
  if (name == "LevelUpTutorial" && EventTracker::Instance)
    EventTracker::Instance->AnalyticsData.firstActionAfterTutorial = true;
  Saved()->MarkTutorialStageAddedResources(name);
  Saved()->MarkTutorialStageConsumed(name);
  SaveSoon();
  stage_ = nullptr;
  TutorialHelper::Instance().RestoreButtons();
  Log::Info("TUTORIAL ENDED: {0}", name);
  OnTutorialComplete.Raise(name);
}

void Tutorial::GiveFree() {
  Log::Warning("[WARNING] The lesson {0} can't go on at step {1} and lets the player go", stage_->name, step_);
  freed_.insert(stage_);
  BreakOff();
}

void Tutorial::BreakOff() {
  stage_ = nullptr;
  TutorialHelper::Instance().RestoreButtons();
}

bool Tutorial::IsWanted(const TutorialStep& step) {
  return step.onlyIf.empty() || TutorialConditions::Holds(step.onlyIf);
}

void Tutorial::Play(const TutorialStep& step) {
  TutorialHelper& helper = TutorialHelper::Instance();
  bool isFirst = !std::exchange(begun_, true);
  if (std::exchange(wasFree_, false)) LetGoOfChosen();
  if (isFirst && !IsWanted(step)) {
    if (!IsPressAtWork()) return Resume();
    helper.BlockAllButtons();
    begun_ = false;
    age_ += Step();
    return;
  }
  missing_ += Step();
  age_ += Step();
  switch (step.kind) {
    case Does::Say:
      if (!isFirst) return;
      helper.OnDialogEnd.Add(this, [this] { Resume(); });
      return helper.ShowTutorialDialog(step.key);
    case Does::Point:
    case Does::Maybe:
      if (isFirst) {
        step.isFree ? helper.RestoreButtons() : helper.BlockAllButtons();
        FlyTo(step.what);
        TutorialTarget::Unfold(step.what);
      }
      return Point(step);
    case Does::Wait:
    case Does::Until:
      if (isFirst && !step.key.empty()) LetGoOfChosen();
      if (isFirst) helper.ShowTutorialText(step.key);
      return Wait(step, !isFirst);
    case Does::Hold:
      if (isFirst) helper.BlockAllButtons();
      return Wait(step, !isFirst);
    case Does::Film:
      if (isFirst) PlayFilm(step.what);
      return;
    case Does::Sink:
      if (isFirst) helper.BlockAllButtons();
      return Sink(step);
    case Does::Close:
      if (isFirst) helper.BlockAllButtons();
      if (age_ < PATIENCE) return;  // the last press still does its work
      QevWindow::CloseAll();
      return Resume();
    case Does::Fly:
      if (isFirst)
        CityIntro::Play([self = Ref<Tutorial>(this)] {
          if (self) self->Resume();
        });
      return;
    default:
      if (isFirst) helper.BlockAllButtons();
      // Over the window that the last press opens.
      if (step.kind == Does::Open && QevWindow::GetOpenedWindows() == 0 && age_ < PATIENCE) return;
      if (TutorialDeeds::Do(step, stage_->name) || missing_ > PATIENCE) Resume();
  }
}

// Buttons spring back before they act.
bool Tutorial::IsPressAtWork() const {
  constexpr float SPRINGS_BACK = 0.5f;
  const Does before = step_ > 0 ? stage_->Steps()[step_ - 1].kind : Does::Say;
  return age_ < SPRINGS_BACK && (before == Does::Point || before == Does::Maybe);
}

// What he is made to do is no deed of his own.
bool Tutorial::IsLeading() const {
  if (!stage_ || step_ >= stage_->Steps().size()) return false;
  const TutorialStep& step = stage_->Steps()[step_];
  return step.kind != Does::Wait && step.kind != Does::Until && !step.isFree;
}

bool Tutorial::IsWaiting() const {
  return stage_ && step_ < stage_->Steps().size() && stage_->Steps()[step_].kind == Does::Wait;
}

void Tutorial::Wait(const TutorialStep& step, bool hasWaited) {
  TutorialHelper& helper = TutorialHelper::Instance();
  if (helper.IsSpeaking() && (age_ > helper.SecondsToRead() || HasOpenedSomething())) helper.RestoreButtons();
  if (IsPlacing() || IsReading()) return;  // it would be taken out of his hand
  if (TutorialConditions::Holds(step.what)) {
    if (hasWaited) SoundManager::PlayUI("tutorial-step");  // he has done it just now
    wasFree_ = step.kind == Does::Wait;
    return Resume();
  }
  if (CatchUp()) return;
  if (IsUndone() || (step.what.starts_with("placed ") && missing_ >= ANOTHER_WAY)) return BreakOff();
  if (missing_ > LONGEST_TASK) GiveFree();
}

// An explanation has as long as before a lesson.
bool Tutorial::IsReading() {
  reads_ = QevTooltip::Opened() ? reads_ + Step() : 0;
  return reads_ > 0 && reads_ < READS;
}

// The player has stopped the work that he was asked for.
bool Tutorial::IsUndone() const {
  for (size_t i = AfterLastMilestone(); i < step_; ++i)
    if (stage_->Steps()[i].kind == Does::Until) return true;
  return false;
}

void Tutorial::PlayFilm(const std::string& name) {
  TutorialHelper::Instance().RestoreButtons();
  TutorialFilm* film = TutorialFilm::Play(name);
  if (!film) return Resume();
  film->OnEnded.Add(this, [this] { Resume(); });
}

// The bar may still be on its way.
void Tutorial::Sink(const TutorialStep& step) {
  if (sinks_) return SinkingTraining::IsRunning() ? void() : Resume();
  if (Object* bar = SinkingTraining::Show(step.what)) {
    sinks_ = true;
    TutorialHelper::Instance().ShowTutorialText(step.key, bar);
  } else if (missing_ > ANOTHER_WAY) {
    Resume();
  }
}

// To the building or the mission that is meant.
void Tutorial::FlyTo(const std::string& what) {
  constexpr float ZOOM = 0.3f, AT_THE_EDGE = 0, SECONDS = 0.5f;
  const Building* building = TutorialSubjects::StandingBuilding(what);
  const Component* there = building;
  if (there) CityManager::Instance->selection.UnselectBuilding();  // a touch selects it
  // Those that the player has not built stand where only a near camera has them before it.
  const bool isAtEdge =
      building && building->category == BuildingCategories::NO_CONSTRUIBLE && !building->isHeadQuarter;
  if (!there) there = TutorialSubjects::MissionOnMap(what);
  if (there && CameraBehaviour::Instance)
    CameraBehaviour::Instance->GoTo(there->object->Position(), isAtEdge ? AT_THE_EDGE : ZOOM, true, SECONDS);
}

void Tutorial::Point(const TutorialStep& step) {
  TutorialHelper& helper = TutorialHelper::Instance();
  sinceLook_ += Step();
  if (sinceLook_ < LOOKS) return;
  sinceLook_ = 0;
  if (!step.until.empty() && TutorialConditions::Holds(step.until)) return Resume();
  // Whoever reads has all the time; but if it does not come true though he presses there, he is let go.
  if (!step.until.empty() && tries_ >= MOST_TRIES) return GiveFree();
  if (!found_) TutorialTarget::ScrollTo(step.what);
  if (auto seen = TutorialTarget::Find(step.what, step.beside)) {
    missing_ = 0;
    if (step.until.empty() && IsChosen(*seen->object)) return Resume();
    // Until the window that brings it has opened, or the camera has come there. What never rests is followed.
    constexpr float BREATH = 12;
    const vec2 at = seen->area.Middle();
    const bool rests = found_ == seen->object && (glm::distance(foundAt_, at) < BREATH || age_ > PATIENCE);
    found_ = seen->object;
    foundAt_ = at;
    if (rests && helper.Target() != seen->object) helper.ShowArrow(*seen->object, step);
    return;
  }
  found_ = nullptr;
  if (CatchUp()) return;
  if (missing_ > PATIENCE) helper.RestoreButtons();
  // "OK" is gone while he carries the house over places where it can't stand.
  if (step.isFree && IsPlacing()) return void(missing_ = std::min(missing_, PATIENCE));
  if (step.kind == Does::Maybe) {
    if (missing_ > ANOTHER_WAY) Resume();
    return;
  }
  if (missing_ > ANOTHER_WAY && TakeAnotherWay()) return;
  // Whoever looks at something else meanwhile is not hurried.
  if (missing_ > GIVES_UP && QevWindow::IsPlayerFree()) GiveFree();
}

// The player has closed a window, or has found the way by himself.
bool Tutorial::TakeAnotherWay() {
  auto& steps = stage_->Steps();
  size_t first = AfterLastMilestone(), end = step_ + 1;
  while (end < steps.size() && steps[end].kind != Does::Until) ++end;
  for (size_t i = end; i-- > first;) {
    const TutorialStep& step = steps[i];
    if (i == step_ || step.kind != Does::Point || !IsWanted(step) || !TutorialTarget::Find(step.what, step.beside))
      continue;
    LeadTo(i);
    return true;
  }
  return false;
}

void Tutorial::HandleOnPress(Object& target) {
  if (!stage_ || step_ >= stage_->Steps().size()) return;  // it ends in the next frame
  Object* wanted = stage_->Steps()[step_].until.empty() ? TutorialHelper::Instance().Target() : nullptr;
  const bool isPlace = stage_->Steps()[step_].what.starts_with('[');  // what lies around it is not meant
  if (wanted && (target.IsChildOf(*wanted) || (!isPlace && wanted->IsChildOf(target)))) Resume();
}

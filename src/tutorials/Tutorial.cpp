#include "tutorials/Tutorial.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/storage/SaveSoon.h"
#include "engine/base/log.h"
#include "engine/world/scenes.h"
#include "flow/GameFSM.h"
#include "flow/SceneOperations.h"
#include "rules/achievements/AchievementsManager.h"
#include "rules/analytics/EventTracker.h"
#include "rules/city/CityManager.h"
#include "rules/city/buildings/Merchant.h"
#include "rules/gladiators/FighterSurroundings.h"
#include "rules/map/MapManager.h"
#include "rules/matches/factory/MatchResults.h"
#include "tutorials/FirstCombatIntro.h"
#include "tutorials/TutorialConditions.h"
#include "tutorials/TutorialHelper.h"
#include "windows/common/QevWindow.h"
#include "windows/common/VeltrinButton.h"
#include "windows/common/tooltips/QevTooltip.h"
#include "windows/map/MapHud.h"

DESCRIBE(Tutorial) { type.Base<Component>(); }

namespace {
GameData* Saved() { return CurrentGame::gameData.get(); }

bool IsMilestone(const TutorialStep& step) { return step.word == "until"; }
bool IsStory(const TutorialStep& step) { return step.word == "say" || step.word == "film" || step.word == "fly"; }

// The helmets that lead to harder challenges come with the first one that they count, and stay.
void ShowHelmets() {
  MapHud* hud = MapHud::Instance;
  if (!hud) return;
  auto show = [hud](const char* row, const char* lesson, const char* challenge) {
    const bool isKnown =
        Tutorial::isTutorialDone(lesson) ||
        (Tutorial::isTutorialDone("SelectCombatGladiatorTutorial") && TutorialConditions::Holds(challenge));
    hud->object->Find(row)->SetActive(isKnown);
    return isKnown;
  };
  const bool normal = show("progressOfNormalCombats", "FirstChallengeTutorial", "challenge NORMAL");
  const bool hard = show("progressOfHardCombats", "FirstHardChallengeTutorial", "challenge HARD");
  hud->object->Find("progressOfNormalCombats")->Parent()->SetActive(normal || hard);
}
}  // namespace

void Tutorial::OnCreate() {
  Instance = this;
  Merchant::keeperWaits = [] {
    return GameFSM::Instance->enableTutorial && !CurrentGame::isSpectator && Saved() &&
           !isTutorialDone("MerchantTutorial");
  };
  SceneSignals::SceneInitialized.Add(this, [this](const UserInfo&) { Init(); });
  SceneSignals::SceneExit.Add(this, [this] { LeaveScene(); });
  // Won, lost or given up: whoever has been in his first fight knows the way there.
  MatchResults::OnMatchProcessed.Add(this, [this](const MatchResult& result) {
    for (const char* lesson : {"GoToMapTutorial", "MissionOneTutorial", "SelectCombatGladiatorTutorial"})
      Saved()->MarkTutorialStageConsumed(lesson);
    if (stage_ && isTutorialDone(stage_->name)) EndModule();
  });
  // Buttons refuse presses, such as those that pull the land along, and tell which they take. So do buildings.
  VeltrinButtonDisable::DisableClickEvent.Add(this, [this](Pressable& button) { HandleOnPress(*button.object); });
  Pointers::Get().onClick.Add(this, [this](Object& target) {
    if (!target.Get<VeltrinButton>() && !target.Get<Building>()) HandleOnPress(target);
  });
  Input::Get().onEvent.Add(this, [this](const InputEvent& event) {
    if (event.what == InputEvent::Press && played_) played_->Touch(event.at);
  });
}

bool Tutorial::isTutorialDone(const std::string& stage) { return Saved() && Saved()->IsTutorialCompleted(stage); }

void Tutorial::Init() {
  LeaveScene();
  FighterSurroundings::activeTutorialStage = nullptr;
  MapManager::lessonWaits = nullptr;
  if (!GameFSM::Instance->enableTutorial || CurrentGame::isSpectator || !Saved()) return;
  FighterSurroundings::activeTutorialStage = [] {
    return Instance && Instance->stage_ ? Instance->stage_->name : std::string();
  };
  MapManager::lessonWaits = [] { return Instance && Instance->FindDueStage(); };
  if (CityManager* city = CityManager::Instance) {
    city->OnBuildingLevelUp.Add(this, [this](Building& grown) {
      if (firstGrown_.empty()) firstGrown_ = grown.GetOriginalPrefabName();
    });
    city->selection.OnSelectedBuilding.Add(this, [this](Building& chosen) { HandleOnPress(*chosen.object); });
  }
  const size_t known = Saved()->tutorialStages.size();
  for (TutorialConsumableStage* stage : TutorialConsumableStage::All()) {
    if (!Saved()->tutorialStages.contains(stage->name)) Saved()->AddTutorialStage(stage->name, {});
    if (Scenes::Active().find(stage->scene) != std::string::npos) stages_.push_back(stage);
  }
  if (Saved()->tutorialStages.size() > known) SaveSoon();
  ShowHelmets();
  // A newcomer is shown round before he sees anything to press.
  TutorialConsumableStage* first = FindDueStage();
  if (first && !first->Steps().empty() && first->Steps().front().word == "fly") StartNextModule(*first);
}

void Tutorial::LeaveScene() {
  // Whoever leaves while the last words are said, or by the last deed, has had the lesson.
  const TutorialStep* step = Now();
  const bool isLast = Saved() && step && step == &stage_->Steps().back();
  if (isLast && (step->what == "heard" || (step->word == "wait" && TutorialConditions::Holds(step->what)))) EndModule();
  stages_.clear();
  freed_.clear();
  begun_.clear();
  firstGrown_.clear();
  stage_ = nullptr;
  played_ = nullptr;
  quiet_ = 0;
}

const TutorialStep* Tutorial::Now() const {
  return stage_ && step_ < stage_->Steps().size() ? &stage_->Steps()[step_] : nullptr;
}

void Tutorial::OnFrame() {
  // What a player is made to do is no deed of his own.
  AchievementsManager::ToggleAchievementsSystem(!FirstCombatIntro::Instance && !stage_);
  if (stages_.empty()) return;
  if (stage_ && HasLostServer()) BreakOff();
  if (!stage_) return LookForStage();
  if (!Now()) return EndModule();
  if (!played_) Begin(*Now());
  if (!played_) return;
  const std::shared_ptr<PlayedStep> played = played_;
  if (const auto turn = played->Play(Step()); played == played_) TakeTurn(turn);
}

// What it points at would stay closed. The lesson comes again with the connection; a film is seen to its end. Whoever
// returns to the game is only being signed in again.
bool Tutorial::HasLostServer() const {
  const bool isFilm = Now() && Now()->word == "film";
  return !CurrentGame::isStartingUp && !isFilm && std::ranges::count(stage_->when, "online") > 0 &&
         !TutorialConditions::Holds("online");
}

bool Tutorial::IsFreeForLessons() const {
  const GameFSM& game = *GameFSM::Instance;
  const FSM::FSMState* state = game.fsm->GetCurrentState();
  if (state == &game.combatState || state == &game.clanWarsState)
    return !SceneOperations::IsTransitionAcitve() && QevWindow::IsPlayerFree();
  return game.IsQuiet() && !MapManager::ShowsNews();
}

void Tutorial::LookForStage() {
  constexpr float QUIET = 0.6f, READS = 6;  // seconds before a lesson begins; while an explanation is open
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
  PlayedStep::LetGoOfChosen();
  stage_ = stage;
  step_ = AfterLastMilestone();
  // Nobody is ever stuck: whatever the reason, a lesson begins only so often in a visit without a new milestone.
  const int before = begun_[{stage_, step_}]++;
  if (before >= PlayedStep::MOST_TRIES) return GiveFree();
  // What the player has just seen and heard isn't told again.
  while (before > 0 && step_ + 1 < stage.Steps().size() && IsStory(stage.Steps()[step_])) ++step_;
  GoTo(step_);
}

void Tutorial::GoTo(size_t step) {
  step_ = step;
  played_ = nullptr;
  EventTracker::TutorialStepEvent(stage_->name + " " + std::to_string(step));
}

// What has come true for good is not asked for again.
size_t Tutorial::AfterLastMilestone() const {
  auto& steps = stage_->Steps();
  for (size_t i = steps.size(); i-- > 0;)
    if (IsMilestone(steps[i]) && TutorialConditions::Holds(steps[i].what)) return i + 1;
  return 0;
}

void Tutorial::Begin(const TutorialStep& step) {
  TutorialHelper::Instance().BlockAllButtons();
  if (VeltrinButton::IsAnyWorking()) return;  // the last press still acts
  if (!step.onlyIf.empty() && !TutorialConditions::Holds(step.onlyIf)) return Resume();
  if (step.isFree) TutorialHelper::Instance().RestoreButtons();
  played_ = PlayedStep::Of(step, stage_->name);
  played_->Begin();
}

void Tutorial::TakeTurn(PlayedStep::Turn turn) {
  if (turn == PlayedStep::Stays) return;
  if (turn == PlayedStep::Next) return Resume();
  // He has done what was still to be shown: his finger was quicker than the arrow, or amethysts than the builders.
  const size_t reached = AfterLastMilestone();
  if (reached > step_) return GoTo(reached);
  auto& steps = stage_->Steps();
  const bool isUndone = std::any_of(steps.begin() + long(reached), steps.begin() + long(step_), IsMilestone);
  if (isUndone || turn == PlayedStep::Later) return BreakOff();
  if (turn == PlayedStep::Free) GiveFree();
}

void Tutorial::EndModule() {
  std::string name = stage_->name;
  if (name == "LevelUpTutorial" && EventTracker::Instance)
    EventTracker::Instance->AnalyticsData.firstActionAfterTutorial = true;
  Saved()->MarkTutorialStageAddedResources(name);
  Saved()->MarkTutorialStageConsumed(name);
  SaveSoon();
  BreakOff();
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
  played_ = nullptr;
  TutorialHelper::Instance().RestoreButtons();
}

void Tutorial::HandleOnPress(Object& target) {
  if (played_ && played_->EndsBy(target)) Resume();
}

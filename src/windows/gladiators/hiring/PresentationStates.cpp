// The steps that need nothing from the player.
#include "windows/gladiators/hiring/PresentationStates.h"

#include "core/sound/SoundManager.h"
#include "data/gladiators/FighterData.h"
#include "engine/anim/animator.h"
#include "engine/render/particle_view.h"
#include "engine/ui/image.h"
#include "engine/ui/motion.h"
#include "engine/ui/rows.h"
#include "engine/world/world.h"
#include "rules/rewards/StatueSO.h"
#include "windows/common/displays/Lights.h"
#include "windows/gladiators/hiring/GladiatorPresentationWindow.h"
#include "windows/gladiators/skills/SkillsRevealController.h"

namespace {
void Play(const char* sound, SoundMangerAudiomixers mixer = SoundMangerAudiomixers::UI) {
  SoundManager::Instance()->Play2DSound(AssetRef<SoundClip>(std::string(sound)), mixer);
}
}  // namespace

// The cast is not checked, so these states fit only a machine whose owner is a
// GladiatorPresentationWindow. Methods that use myOwner need this to have run.
void PresentationState::Init() { myOwner = static_cast<GladiatorPresentationWindow*>(owner); }
// Steps don't name their successor: they return to the selector, which knows the order.
void PresentationState::GoOn() { ChangeState(&myOwner->nextStateSelector); }

// The step given counts as done. It must be stored before the change of state, since Enter counts
// on from it.
void GladiatorPresentationWindowIdleState::GoAfter(PresentationProgress step) {
  currentProgress = step;
  fsm->ChangeState(this);
}

void GladiatorPresentationWindowIdleState::Enter(const FSMParameters& given) {
  FSMState::Enter(given);
  // Once everything is finished, entering again neither counts further nor closes the window
  // twice.
  if (currentProgress == PresentationProgress::FINISHED) return;
  currentProgress = PresentationProgress(int(currentProgress) + 1);
  // The order must match PresentationProgress, whose values serve as indices. When the first part,
  // at 2, is done, the count becomes 3 and selectSkillState follows.
  FSMState* const steps[] = {nullptr,
                             &myOwner->openStatueState,
                             &myOwner->firstPartState,
                             &myOwner->selectSkillState,
                             &myOwner->addOrRetireState,
                             &myOwner->selectNameState,
                             &myOwner->showOffState};
  // Checked before the table is read, as FINISHED is an end and not a step.
  if (currentProgress == PresentationProgress::FINISHED) return myOwner->Close(true);
  ChangeState(steps[int(currentProgress)]);
}

void GladiatorPresentationWindowOpenStatueState::Enter(const FSMParameters& given) {
  FSMState::Enter(given);
  Object* model = myOwner->statue ? myOwner->statue->InstantiateModel() : nullptr;
  // Without a statue or a model of it there is nothing to break, and the first part follows at
  // once.
  if (!model) return GoOn();
  // Kept so that Exit can remove the model, whether the opening ran to its end or not.
  statueModel_ = model;
  myOwner->MoveStage(1);
  myOwner->PutOnStage(*model, "STATUE");
  Play("sounds/slide");
  opening_ = PlayOpening(*model);
}

Timeline GladiatorPresentationWindowOpenStatueState::PlayOpening(Object& model) {
  constexpr float TURNS = 15 * 360, DARKENS = 0.3f, LIGHT = 0.25f;
  vec3 stands = model.LocalEuler();
  // The angle is counted apart from the model, up to 15 * 360 = 5400 degrees, and added to the way
  // the statue stood. The getter and the setter of the tween share it.
  auto turned = std::make_shared<float>(0.0f);
  auto turn = [alive = Ref(model), stands, turned](float angle) {
    *turned = angle;
    if (alive) alive->SetLocalEuler(stands + vec3(0, angle, 0));
  };
  Timeline line(*myOwner);
  myOwner->darkBackground->alpha = LIGHT;
  line.Append(Motion::Fade(*myOwner->darkBackground, 1, DARKENS));
  line.Append(Tweens::To(
                  *myOwner, [turned] { return *turned; }, turn, TURNS, openStatueRotationLength)
                  .Easing(Ease::InQuad));
  // Placed by time and not appended, so that the shaking ends together with the turning. If
  // turning took 2 seconds and shaking 0.5, it would start at 0.3 + 2 - 0.5 = 1.8 and end at 2.3.
  line.Insert(DARKENS + openStatueRotationLength - statueShakeBreakAnimationLength,
              Tweens::Shake(model, vec3(0.08f, 0.03f, 0), statueShakeBreakAnimationLength, 20, false));
  line.Call([alive = Ref(model)] {
    Play("sounds/heavy-blow");
    if (!alive) return;
    // Only the children and views vanish, while the model itself stays active: the bursts hang on
    // it and would vanish too. They are created after this loop, so it doesn't hide them.
    for (Object* part : alive->Children()) part->SetActive(false);
    for (auto& view : alive->Components())
      if (dynamic_cast<View*>(view.get())) view->SetEnabled(false);
    for (const char* effect : {"dust", "build", "sparks"}) {
      Object& burst = World::Get().Create(effect, alive.Get());
      burst.SetLocalPosition({0, 1.8f, 0});
      burst.SetLocalScale(vec3(0.65f));  // wider, it would end at the edge of the picture
      burst.Add<ParticleView>().effect = effect;
    }
  });
  // Leaves the bursts time to be seen, because Exit destroys them along with the model.
  line.Interval(delayBeforeExit);
  line.Call([this] { GoOn(); });
  return line;
}

void GladiatorPresentationWindowOpenStatueState::Exit(FSMState* nextState) {
  FSMState::Exit(nextState);
  // When the window closes halfway, the timeline must not go on to its last call and change the
  // state.
  opening_.Kill();
  // The opening starts the background at 0.25, so a break in the middle would leave it too light.
  myOwner->darkBackground->alpha = 1;
  if (statueModel_) statueModel_->Destroy();
  statueModel_ = nullptr;
}

void GladiatorPresentationWindowFirstPartState::Enter(const FSMParameters& given) {
  FSMState::Enter(given);
  myOwner->ShowFacts();
  // ShowFacts has just made all of this visible; the reveal needs it to start from nothing.
  for (Rect* part : myOwner->Facts()) part->alpha = 0;
  // The cheer and the confetti wait for the model, while the reveal below runs on without it.
  myOwner->ShowModel([](Object& model) {
    if (auto* animator = model.GetInChildren<Animator>()) animator->SetTrigger("levelUp");
    model.GetOrAdd<ParticleView>().effect = "confetti";
  });
  Play("sounds/horn", SoundMangerAudiomixers::JINGLE);
  PlayReveal();
  MakeRoomForFacts();
}

// The statue stood in the middle; heroes come without one.
void GladiatorPresentationWindowFirstPartState::MakeRoomForFacts() {
  constexpr float MOVES = 0.6f;
  if (!myOwner->statue) return;
  auto move = [this](float share) { myOwner->MoveStage(share); };
  // The getter gives a fixed 1 because the statue's step left the stage in the middle. From there
  // it glides to 0.
  stageMoves_ = Tweens::To(
                    *myOwner, [] { return 1.0f; }, move, 0, MOVES)
                    .Easing(Ease::InOutCubic);
}

void GladiatorPresentationWindowFirstPartState::PlayReveal() {
  constexpr float NAME = 0.75f, STARS = 0.5f, STAR = 0.25f, PAUSE = 0.2f, TO_THEIR_PLACE = 0.3f, PANEL = 0.2f;
  GladiatorPresentationWindow& window = *myOwner;
  Timeline line(window);
  window.nameParent->object->SetLocalScale(vec3(1.5f, 1.5f, 1));
  line.Append(Motion::Fade(*window.nameParent, 1, NAME));
  // Join runs beside the fade before it, Append waits for what came earlier: the name shrinks to
  // its size while it appears.
  line.Join(Tweens::Scale(*window.nameParent->object, vec3(1), NAME));
  window.starsGroupParent->object->SetLocalScale(vec3(1.5f, 1.5f, 1));
  line.Append(Motion::Fade(*window.starsGroupParent, 1, STARS));
  // Rarity 2 gives three stars, one after the other at 0.25 seconds each. With 0.75 for the name
  // and 0.5 for the row, the last one is in place after 2 seconds.
  for (int i = 0; i <= int(window.fighterData->rarity); ++i) {
    Rect& star = window.FilledStar(i);
    // Set while the timeline is being built, not when it gets there, so no star is seen before its
    // turn.
    star.alpha = 0;
    star.object->SetLocalScale(vec3(2, 2, 1));
    line.Call([shown = Ref(star)] {
      Play("sounds/button");
      if (shown) SparkBurst::Over(*shown->object->Parent());
    });
    line.Append(Motion::Fade(star, 1, STAR));
    line.Join(Tweens::Scale(*star.object, vec3(1), STAR).Easing(Ease::OutBounce));
  }
  line.Interval(PAUSE);
  line.Append(Tweens::Scale(*window.starsGroupParent->object, vec3(1), TO_THEIR_PLACE));
  line.Call([] { Play("sounds/window-open"); });
  line.Append(Motion::Fade(*window.rightContent, 1, PANEL));
  for (Rect* block : {static_cast<Rect*>(window.fighterStatsDetails), window.skillsParent.Get()}) {
    line.Call([] { Play("sounds/window-open"); });
    line.Append(Motion::Fade(*block, 1, PANEL));
  }
  if (window.fighterData->type == FighterTypes::HERO) ShowSkillsOneByOne(line);
  line.Interval(extraTimeToExit);
  line.Call([this] {
    // Heroes are owned already and skip the choice of skill, the sale and the naming.
    if (myOwner->fighterData->type == FighterTypes::HERO) return myOwner->nextStateSelector.GoToShowOffState();
    GoOn();
  });
  // Kept so that Exit can stop it.
  reveal_ = line;
}

void GladiatorPresentationWindowFirstPartState::ShowSkillsOneByOne(Timeline& line) {
  constexpr float SKILL = 0.7f;
  for (auto* place : myOwner->skillsRevealController->object->GetAllInChildren<FighterDetailSkill>()) {
    Object& skill = *place->object;
    // All skills shrink at once while the line is built. Each then jumps to double size at its
    // turn and settles to its own.
    skill.SetLocalScale(vec3(0.01f, 0.01f, 1));
    line.Call([alive = Ref(skill)] {
      Play("sounds/button");
      if (alive) alive->SetLocalScale(vec3(2, 2, 1));
    });
    line.Append(Tweens::Scale(skill, vec3(1), SKILL));
  }
}

void GladiatorPresentationWindowFirstPartState::Exit(FSMState* nextState) {
  FSMState::Exit(nextState);
  // Stopped before the values are put right below, or a running tween could change them again.
  reveal_.Kill();
  for (auto* place : myOwner->skillsRevealController->object->GetAllInChildren<FighterDetailSkill>(true))
    place->object->SetLocalScale(vec3(1));
  stageMoves_.Kill();
  myOwner->MoveStage(0);
  myOwner->nameParent->object->SetLocalScale(vec3(1));
  myOwner->starsGroupParent->object->SetLocalScale(vec3(1));
  // Stars caught in the middle of the reveal would stay faint or too large, and the later steps
  // show the same ones.
  for (int i = 0; i < myOwner->starsGroupParent->Get<Rows>()->Count(); ++i) {
    myOwner->FilledStar(i).alpha = 1;
    myOwner->FilledStar(i).object->SetLocalScale(vec3(1));
  }
}

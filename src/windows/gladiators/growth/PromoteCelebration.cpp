// What follows once the gladiator stands in the picture: the feast, its new skill, and the next step.
#include "core/sound/SoundManager.h"
#include "engine/anim/animator.h"
#include "engine/render/particle_view.h"
#include "engine/ui/motion.h"
#include "engine/ui/text.h"
#include "engine/world/world.h"
#include "rules/fight/skills/SkillScriptableObject.h"
#include "rules/gladiators/FighterManager.h"
#include "windows/gladiators/fighter/FighterWindow.h"
#include "windows/gladiators/growth/FighterPromoteView.h"
#include "windows/gladiators/skills/GladiatorSkillChoice.h"
#include "windows/gladiators/skills/SkillSelectionWindow.h"

// The feast goes first. A skill choice that is still open is taken up by a rendering with no feast
// due, as when the player comes back to the page after leaving it.
void FighterPromoteView::OnRendered(Object& model) {
  if (feastIsDue_)
    PromoteAnimation(model);
  else if (GladiatorSkillChoice::IsDue(*fighter))
    OpenSkillSelectionWindow();
}

// Builds one timeline that darkens the background, triggers the model's animation, brightens again
// and hands over to OnCelebrated(). A new fighter gets neither the caption nor the stat rows.
void FighterPromoteView::PromoteAnimation(Object& model) {
  constexpr float BEFORE = 0.25f, DARKENS = 0.35f, HOLDS = 0.2f, BRIGHTENS = 0.8f, AFTER = 0.3f;
  constexpr float CAPTION_RISES = 0.6f, CAPTION_FADES = 0.3f, CAPTION_WAY = 260;
  // From now on the choice of this level stands in the save.
  FighterManager::Instance().skills.GenerateRandomSetOfSkillsToSelect(*fighter, false);
  SoundManager::Instance()->Play2DSound(levelUpClip, SoundMangerAudiomixers::JINGLE);
  SoundManager::PlayUI(levelUpParticlesClip);
  Object& glitter = World::Get().Create("levelUpParticles", &model);
  glitter.Add<ParticleView>().effect = "confetti";

  Timeline line(*this);
  line.Interval(BEFORE);
  line.Append(Motion::Fade(*levelUpDarkBackground, 0.8f, DARKENS));
  line.Interval(HOLDS);
  // The model may be gone by the time this runs, so the call holds a Ref and checks it first.
  line.Call([alive = Ref(model)] {
    if (auto* animator = alive ? alive->GetInChildren<Animator>() : nullptr) animator->SetTrigger("levelUp");
  });
  if (!newFighter) {
    levelUptext->alpha = 0;
    levelUptext->object->SetActive(true);
    levelUptext->object->SetLocalPosition(vec3(0));
    // 0.25 + 0.35 + 0.2 = 0.8 seconds, the moment of the trigger above. The caption fades in until
    // 1.1 and out until 1.4, which is also when its rise of 0.6 seconds ends.
    float at = BEFORE + DARKENS + HOLDS;
    line.Insert(at, Motion::SlideOut(*levelUptext, {0, -CAPTION_WAY}, CAPTION_RISES));
    line.Insert(at, Motion::Fade(*levelUptext, 1, CAPTION_FADES));
    line.Insert(at + CAPTION_FADES, Motion::Fade(*levelUptext, 0, CAPTION_FADES));
  }
  line.Append(Motion::Fade(*levelUpDarkBackground, 0, BRIGHTENS));
  if (!newFighter)
    for (int i = 0; i < rowList.Count(); ++i) line.Append(rowList[i].RowAnimation());
  line.Interval(AFTER);
  line.Call([this, glitter = Ref(glitter)] {
    if (glitter) glitter->Destroy();
    OnCelebrated();
  });
}

// Clears the flags and gives back the ways out before it leads on. A new fighter goes to the
// naming view; for others an open skill choice comes before the next step.
void FighterPromoteView::OnCelebrated() {
  isCelebrating_ = feastIsDue_ = false;
  levelUptext->object->SetActive(false);
  continueButton->object->SetActive(true);
  parent->ToggleClosing(true);
  if (newFighter) return parent->OpenFighterWriteNameView(fighter);
  if (!OpenSkillSelectionWindow()) ReopenForNextStep();
}

// Returns false when no choice is open, which leaves the way on to the caller. Otherwise closing
// stays locked until a skill is taken.
bool FighterPromoteView::OpenSkillSelectionWindow() {
  auto choice = GladiatorSkillChoice::Find(*fighter);
  isCelebrating_ = choice.has_value();  // the next step is for sale once this one is done
  if (!choice) return false;
  ShowOffer();
  parent->ToggleClosing(false);
  // Holds its own copies of the fighter and the choice, so the skill is still taken when this view
  // is gone. The view itself is touched after the check of self.
  auto take = [self = Ref(this), chosenBy = fighter, choice = *choice](SkillScriptableObject& skill, int) {
    GladiatorSkillChoice::Take(*chosenBy, skill, choice, "PromoteFighter");
    if (!self) return;
    self->parent->ToggleClosing(true);
    self->ShowStep();
    // Another place may be open as well; this window closes first. Who has left the page is asked when he is back.
    if (!self->object->IsActive()) return;
    // Looks for a choice again, so several open ones are worked off one after another before the
    // next step is shown.
    self->After(0, [self] {
      if (self && !self->OpenSkillSelectionWindow()) self->ReopenForNextStep();
    });
  };
  QevWindow::Of<SkillSelectionWindow>().Open(choice->level, take, nullptr, choice->skills);
  return true;
}

void FighterPromoteView::ReopenForNextStep() {
  if (GrowthOffer::Of(*fighter).action != GrowthOffer::Action::Nothing)
    parent->OpenPromoteFighter(Gladiator(fighter), false, false);
}

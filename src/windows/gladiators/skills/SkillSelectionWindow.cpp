#include "windows/gladiators/skills/SkillSelectionWindow.h"

#include "core/sound/SoundManager.h"
#include "engine/ui/motion.h"
#include "engine/ui/surface.h"
#include "rules/fight/skills/SkillScriptableObject.h"

DESCRIBE(SkillSelectionWindow) {
  type.Base<QevWindow>();
  FIELDS(skillSelectedSound, skillInfoCopies);
}

SkillSelectionWindow::SkillSelectionWindow() {
  popUpWindow = true;
  closeIfBackgroundIsClicked = false;
}

void SkillSelectionWindow::Show(int level, const Skills& skills, const std::string& titleKey) {
  QevWindow::Open();
  skillLevel = level;
  skillSelected = false;
  Get<Panel>()->title = Words::Key(titleKey);
  bool isPreview = !callback_;
  object->Find("close")->SetActive(isPreview);
  closeIfBackgroundIsClicked = isPreview;
  int before = skillInfoCopies.Count();
  skillInfoCopies.Resize(int(skills.size()));
  for (int i = before; i < skillInfoCopies.Count(); ++i)
    skillInfoCopies[i].selectButton->OnClickEvent.Add(this, [this, i](Object&) { OnSelect(i); });
  for (int i = 0; i < skillInfoCopies.Count(); ++i) {
    SkillInfo& card = skillInfoCopies[i];
    card.Initialize(*skills[size_t(i)], level);
    card.selectButton->object->SetActive(!isPreview);
    card.object->SetLocalPosition(vec3(0));
    card.Get<Rect>()->alpha = 1;
  }
}

void SkillSelectionWindow::Open(int level, SelectedCallback selected, Rect* targetAnchor, const Skills& skills) {
  if (skills.empty()) return;
  callback_ = std::move(selected);
  targetSkillAnchor = targetAnchor;
  Show(level, skills, skills.front()->IsActive() ? "_SELECT_SKILL_ACTIVE" : "_SELECT_SKILL_PASSIVE");
}

void SkillSelectionWindow::OpenForPreview(int level, const Skills& skills) {
  callback_ = nullptr;
  targetSkillAnchor = nullptr;
  Show(level, skills, SKILL_REVEAL_TITLE_KEY);
}

void SkillSelectionWindow::OnSelect(int card) {
  if (std::exchange(skillSelected, true) || !callback_) return;
  SoundManager::Instance()->Play2DSound(skillSelectedSound, SoundMangerAudiomixers::JINGLE);
  Animate(skillInfoCopies[card]);
}

// The others fade, the chosen one comes to the middle and goes where it belongs.
void SkillSelectionWindow::Animate(SkillInfo& chosen) {
  constexpr float OTHERS = 0.25f, TO_MIDDLE = 0.3f, AWAY = 0.3f;
  Rect& card = *chosen.Get<Rect>();
  Timeline line(*this);
  for (int i = 0; i < skillInfoCopies.Count(); ++i)
    if (Rect& other = *skillInfoCopies[i].Get<Rect>(); &other != &card) line.Join(Motion::Fade(other, 0, OTHERS));
  line.Append(Motion::SlideTo(card, {Get<Rect>()->OnCanvas().Middle().x, card.OnCanvas().Middle().y}, TO_MIDDLE));
  if (targetSkillAnchor) {
    line.Append(Motion::SlideTo(card, targetSkillAnchor->OnCanvas().Middle(), AWAY).Easing(Ease::InQuad));
    line.Join(Tweens::Scale(*card.object, vec3(0.3f, 0.3f, 1), AWAY));
  }
  line.Append(Motion::Fade(card, 0, AWAY / 2));
  line.Call([this, &chosen] {
    chosen.object->SetLocalScale(vec3(1));
    if (auto answer = std::exchange(callback_, nullptr)) answer(chosen.Skill(), skillLevel);
    Close(true);
  });
}

void SkillSelectionWindow::Close(bool withAnimation) {
  QevWindow::Close(withAnimation);
  callback_ = nullptr;
}

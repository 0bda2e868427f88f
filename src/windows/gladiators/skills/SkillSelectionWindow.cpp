/*
 * Lets the player choose one of several skills, or merely look at them. Open stores a callback and
 * OpenForPreview clears it before calling Show, which tells the two cases apart by that callback
 * alone. A press runs through OnSelect into the timeline of Animate, whose last step gives the
 * answer and closes the window.
 */
#include "windows/gladiators/skills/SkillSelectionWindow.h"

#include "core/sound/SoundManager.h"
#include "engine/ui/motion.h"
#include "engine/ui/surface.h"
#include "rules/fight/skills/SkillScriptableObject.h"
#include "windows/common/floats/FlyingIcon.h"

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
  for (const char* name : {"close", "preview"}) object->Find(name)->SetActive(isPreview);
  int before = skillInfoCopies.Count();
  skillInfoCopies.Resize(int(skills.size()));
  // Cards that were there before have their handler already: going from 2 to 3 adds one for card 2
  // only.
  for (int i = before; i < skillInfoCopies.Count(); ++i)
    skillInfoCopies[i].selectButton->OnClickEvent.Add(this, [this, i](Object&) { OnSelect(i); });
  for (int i = 0; i < skillInfoCopies.Count(); ++i) {
    SkillInfo& card = skillInfoCopies[i];
    card.Initialize(*skills[size_t(i)], level);
    // An earlier choice hid the button, moved its card and faded the cards, so all of this is set
    // back.
    card.selectButton->object->SetActive(!isPreview);
    card.object->SetLocalPosition(vec3(0));
    card.Get<Rect>()->alpha = 1;
  }
}

void SkillSelectionWindow::Open(int level, SelectedCallback selected, Rect* targetAnchor, const Skills& skills) {
  // An empty list opens nothing and leaves the callback uncalled; the title below needs a first
  // skill.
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
  // The mark is set in the same step that reads it, so a second press during the animation does
  // nothing.
  if (std::exchange(skillSelected, true) || !callback_) return;
  SoundManager::Instance()->Play2DSound(skillSelectedSound, SoundMangerAudiomixers::JINGLE);
  Animate(skillInfoCopies[card]);
}

// The others fade, the chosen one comes to the middle, and its icon goes where it belongs.
void SkillSelectionWindow::Animate(SkillInfo& chosen) {
  constexpr float OTHERS = 0.25f, TO_MIDDLE = 0.3f, CARD = 0.25f, AWAY = 0.3f, LANDED = 0.15f;
  Rect& card = *chosen.Get<Rect>();
  chosen.selectButton->object->SetActive(false);
  // Shared by the steps of the timeline: one step makes the icon, and later ones find it here.
  auto icon = std::make_shared<Ref<Image>>();
  Timeline line(*this);
  for (int i = 0; i < skillInfoCopies.Count(); ++i)
    if (Rect& other = *skillInfoCopies[i].Get<Rect>(); &other != &card) line.Join(Motion::Fade(other, 0, OTHERS));
  // Only x goes to the middle of the window; the card keeps its own height.
  line.Append(Motion::SlideTo(card, {Get<Rect>()->OnCanvas().Middle().x, card.OnCanvas().Middle().y}, TO_MIDDLE));
  if (targetSkillAnchor) {
    line.Call([&chosen, icon] {
      const Image& shown = chosen.Picture();
      Area place = shown.OnCanvas();
      *icon = FlyingIcon::Make(shown, shown.icon, place.w, place.Middle());
    });
    line.Append(Motion::Fade(card, 0, CARD));
  }
  line.Append(Motion::Fade(*Get<Rect>(), 0, AWAY));
  if (targetSkillAnchor) {
    line.Call([this, icon] {
      // Checked when the step runs, as the cards have been moving and fading since the timeline
      // was built.
      if (!*icon || !targetSkillAnchor) return;
      FlyingIcon::Fly(**icon, targetSkillAnchor->OnCanvas().Middle(), AWAY);
      Tweens::Scale(*(*icon)->object, vec3(0.5f, 0.5f, 1), AWAY);
    });
    // The flight and the scaling run beside the timeline, so it waits for as long as they take
    // before it answers.
    line.Interval(AWAY);
  }
  line.Call([this, &chosen, icon] {
    // The callback is taken out before it is called, so it can answer only once. This must come
    // before Close, which drops it.
    if (auto answer = std::exchange(callback_, nullptr)) answer(chosen.Skill(), skillLevel);
    if (*icon) Motion::Fade(**icon, 0, LANDED).OnComplete([icon] { (*icon)->object->Destroy(); });
    Close(true);
  });
}

// Closing without a choice gives no answer; the callback is just forgotten.
void SkillSelectionWindow::Close(bool withAnimation) {
  QevWindow::Close(withAnimation);
  callback_ = nullptr;
}

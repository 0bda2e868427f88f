#include "windows/fight/playing/ActionWorldIcon.h"

#include "engine/ui/image.h"
#include "engine/ui/motion.h"
#include "rules/fight/skills/ActionController.h"
#include "rules/fight/skills/SkillScriptableObject.h"
#include "windows/fight/playing/FighterWidgets.h"

DESCRIBE(ActionWorldIcon) {
  type.Base<Component>();
  FIELDS(yOffset, timeToRemove);
}

void ActionWorldIcon::SetIcon(const std::string& sprite) { Get<Image>()->icon = sprite; }

void ActionWorldIcon::Initialize(const SkillScriptableObject& skill, ActionController& action) {
  constexpr float APPEARS = 0.2f;
  SetIcon(skill.spriteIcon);
  object->SetActive(true);
  object->GetOrAdd<FighterFloatingWidget>().Init(*action.Executer, {0, yOffset, 0});
  Tweens::Scale(*object, vec3(1.8f, 1.8f, 1), APPEARS).From().Easing(Ease::OutQuad);
  if (timeToRemove > 0)
    After(timeToRemove, [this] { FadeAway(); });
  else
    action.OnActionFinishes.Add(this, &ActionWorldIcon::HandleOnSkillFinishes);
}

// Above his life, wherever that gives way to, and the row of what acts on him already.
void ActionWorldIcon::OnLateFrame() {
  auto* place = Get<FighterFloatingWidget>();
  FighterWidgets* widgets = FighterWidgets::Instance();
  if (!place || !place->Target() || !widgets) return;
  if (place->Target()->IsDead()) return object->Destroy();  // what it tells of waits for a step of his
  place->away = widgets->LifeGaveWay(*place->Target());
  if (widgets->ShowsWhatActsOn(*place->Target())) place->away.y -= FighterWidgets::ROW;
}

void ActionWorldIcon::FadeAway() {
  constexpr float STAYS = 0.6f, FADES = 0.25f;  // a short action can be told as well
  Motion::Fade(*Get<Rect>(), 0, FADES).Delay(STAYS).OnComplete([this] { object->Destroy(); });
}

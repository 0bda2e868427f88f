/*
 * Ties tooltips to the controls they explain. A press on the button starts a wait, and if it is
 * neither released nor cancelled in time, the tooltip named by the component opens beside the
 * control's own Rect. The component also carries what the tooltip is to tell, as keys, sprites or
 * references to game data; the Initialize methods set these and must run before the box opens,
 * since an open box is not filled again.
 */
#include "windows/common/tooltips/QevTooltipButton.h"

#include "core/sound/SoundManager.h"
#include "data/resources/QevResourcesManager.h"
#include "engine/base/log.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "rules/fight/skills/SkillScriptableObject.h"
#include "rules/gladiators/heroes/HeroFigtherSO.h"
#include "windows/common/VeltrinButton.h"

DESCRIBE(ToolTipAnchor) {
  type.Base<Component>();
  FIELDS(tooltip, tooltipAnchor, offset);
}
DESCRIBE(QevTooltipButton) {
  type.Base<ToolTipAnchor>();
  FIELDS(tooltipSound, tooltipEnabled, secondsToEnable);
}
DESCRIBE(GeneralTitleAndDescriptionTooltipButton) {
  type.Base<QevTooltipButton>();
  FIELDS(titleKey, descriptionKey, tokenSprite);
}
DESCRIBE(HeroesTokensTooltipButton) { type.Base<GeneralTitleAndDescriptionTooltipButton>(); }
DESCRIBE(MissionTitleAndDescriptionTooltupButton) { type.Base<GeneralTitleAndDescriptionTooltipButton>(); }
DESCRIBE(ResourceTooltipButton) {
  type.Base<QevTooltipButton>();
  FIELDS(type);
}
DESCRIBE(SpecialResourceTooltipButton) {
  type.Base<QevTooltipButton>();
  FIELDS(resourceType, descriptionKey, titleKey);
}
DESCRIBE(SkillTooltipButton) {
  type.Base<QevTooltipButton>();
  FIELDS(skill, skillLvl, isSkill);
}
DESCRIBE(TwoSkillTooltipButton) { type.Base<QevTooltipButton>(); }
DESCRIBE(BuildingTooltipButton) {
  type.Base<QevTooltipButton>();
  FIELDS(nameKey, descriptionKey);
}
DESCRIBE(ChallengeTooltipButton) {
  type.Base<QevTooltipButton>();
  FIELDS(baseDifficulty, quantity);
}
DESCRIBE(ItemTooltipButton) { type.Base<QevTooltipButton>(); }
DESCRIBE(SubscriptionTooltip) { type.Base<QevTooltipButton>(); }
DESCRIBE(FighterTooltipButton) { type.Base<QevTooltipButton>(); }

void QevTooltipButton::OnEnable() {
  auto* btn = Get<VeltrinButton>();
  // Without a button nothing could start the wait, so the missing component is reported and no
  // handler is added.
  if (!btn) return Log::Error("[ERROR] Tooltips need a button component: {0}", object->name);
  btn->OnPointerPressEvent.Add(this, &QevTooltipButton::OnPressButton);
  btn->OnCancelEvent.Add(this, &QevTooltipButton::OnCancelled);
}
void FighterTooltipButton::OnEnable() {
  // Leaves out the base's error message where the missing button is intended. ShowToolTip can
  // still be called directly.
  if (Get<VeltrinButton>()) QevTooltipButton::OnEnable();
}
void QevTooltipButton::OnDisable() {
  auto* btn = Get<VeltrinButton>();
  if (!btn) return;
  btn->OnPointerPressEvent.Remove(this, &QevTooltipButton::OnPressButton);
  btn->OnCancelEvent.Remove(this, &QevTooltipButton::OnCancelled);
}

void QevTooltipButton::OnPressButton(Object&, bool isPressed) {
  if (!tooltipEnabled) return;
  if (tooltip.empty()) return Log::Error("[ERROR] No tooltip prefab assigned in this tooltip {0} ", object->name);
  // Runs for press and release alike: a release before secondsToEnable is over cancels the
  // opening, and a new press starts the wait from zero. A release after that does not close the
  // box.
  waiting_.Stop();
  if (!isPressed) return;
  waiting_ = After(secondsToEnable, [this] {
    // The sound is played only if a tooltip came back, so a control with nothing to tell stays
    // silent.
    if (ShowToolTip()) SoundManager::PlayUI(tooltipSound);
  });
}

void QevTooltipButton::Dismiss() {
  // Stops an opening still to come as well as closing an open box, whichever control that one
  // belongs to.
  waiting_.Stop();
  if (QevTooltip* opened = QevTooltip::Opened()) opened->Hide(true);
}

QevTooltip* ToolTipAnchor::ShowToolTip() {
  // The component must sit on an object with a Rect, which is dereferenced unchecked. That same
  // object is what the tooltip's Fill receives.
  return ToolTipManager::ShowToolTip(tooltip, *Get<Rect>(), offset, tooltipAnchor);
}

void SkillTooltipButton::Initialize(SkillScriptableObject* shown, int level) {
  skill = shown;
  skillLvl = level;
  // Without a skill the icon keeps its former picture, while the level below is still written.
  if (Image* icon = object->GetInChildren<Image>(true); icon && shown) icon->icon = shown->spriteIcon;
  if (Object* label = object->Find("level"))
    if (Text* text = label->Get<Text>()) text->text = std::to_string(level + 1);
}

HeroesTokensTooltipButton::HeroesTokensTooltipButton() {
  // The base constructor has already run and set the general tooltip; this replaces its name.
  tooltip = "HeroesTokensTooltip";
  descriptionKey = "HEROES_TOKENS_TOOLTIP";
}
void HeroesTokensTooltipButton::Initialize(const HeroFigtherSO& shown) {
  // Only the address is kept, so the hero must outlive this component or the next Initialize.
  hero = &shown;
  ResourceTypes token = shown.GetGroup();
  const QevResourcesIcons* icon = QevResourcesManager::Instance->GetResourceIcon(token);
  tokenSprite = icon ? icon->sprite : "";
  // The key is made from the enum's name: "GOLD" would give "_GOLD".
  titleKey = "_" + EnumName(token);
}

void MissionTitleAndDescriptionTooltupButton::Initialize(MatchMode mode) {
  // The chained modes go through the other overload, which picks the icon by type. DEFAULT shares
  // the words and icon of RANDOM, and a value not listed changes nothing.
  switch (mode) {
    case MatchMode::CHAINED:
      return Initialize(ChainedType::CHAINED, "MATCH_MODE_CHAINED", "MATCH_CHAINED_WHAT");
    case MatchMode::ROUNDS_SURVIVAL:
      return Initialize(ChainedType::SURVIVAL, "MATCH_MODE_ROUNDS_SURVIVAL", "MATCH_SURVIVAL_WHAT");
    case MatchMode::ROUNDS_HORDE:
      return Initialize(ChainedType::HORDE, "MATCH_MODE_ROUNDS_HORDE", "MATCH_HORDE_WHAT");
    case MatchMode::ROUNDS:
      titleKey = "MATCH_MODE_ROUNDS", descriptionKey = "MATCH_ROUNDS_WHAT", tokenSprite = "rounds";
      return;
    case MatchMode::DEFAULT:
    case MatchMode::RANDOM:
      titleKey = "MATCH_MODE_RANDOM", descriptionKey = "MATCH_RANDOM_WHAT", tokenSprite = "random";
  }
}
void MissionTitleAndDescriptionTooltupButton::Initialize(ChainedType type, const std::string& title,
                                                         const std::string& info) {
  static constexpr const char* ICONS[] = {"chained", "event", "survival", "horde"};
  // ICONS is indexed by the enum's value, so its order must follow ChainedType. The cast turns a
  // negative value into a huge one, so a single comparison covers both ends; out of range, the
  // former sprite stays.
  if (size_t(type) < std::size(ICONS)) tokenSprite = ICONS[size_t(type)];
  titleKey = title;
  descriptionKey = info;
}

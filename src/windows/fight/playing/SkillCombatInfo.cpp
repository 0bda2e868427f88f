/*
 * Runs one skill button through a fight. Initialize binds it to a fighter and a skill, and Listen
 * then subscribes it to the fighter, the skill points, the skills manager and the other buttons.
 * Handlers update a few flags, which SetColor turns into the button's state: toggled_ tells
 * whether the skill can be used, selected_ whether it is chosen. The static OnSkillStatusChanged
 * links the buttons, so that choosing one makes the others let go.
 */
#include "windows/fight/playing/SkillCombatInfo.h"

#include "core/sound/SoundManager.h"
#include "engine/ui/token.h"
#include "engine/world/tween.h"
#include "rules/fight/skills/ActionController.h"
#include "rules/matches/CombatManager.h"
#include "windows/common/VeltrinButton.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/common/tooltips/QevTooltipButton.h"

Event<SkillCombatInfo&, ActiveSkillSO&, bool> SkillCombatInfo::OnSkillStatusChanged;

DESCRIBE(SkillCombatInfo) {
  type.Base<Component>();
  FIELDS(skillAvailableSound);
}

namespace {
constexpr float EMPTY_ALPHA = 0.16f;
constexpr float FLASH_TIME = 0.3f;  // to red and back

// Whom a skill is for is told by its colour.
const char* FillOf(const ActiveSkillSO& skill) {
  switch (skill.skillTarget) {
    case SkillTarget::ENEMY:
      return "red";
    case SkillTarget::SOME_ALLY:
      return "green";
    case SkillTarget::FLOOR:
      return "bronze";
    default:
      return "teal";
  }
}
}  // namespace

SkillButton& SkillCombatInfo::Button() const { return *Get<SkillButton>(); }
int SkillCombatInfo::Points() const { return CombatManager::Instance->skillPointsManagerPlayer->SkillPoints; }

void SkillCombatInfo::Initialize(AbstractFighter& fighter) {
  StopAll();
  // Without a skill, cost and points updates return early and no drag is taken.
  Skill = nullptr;
  Fighter = fighter;
  Button().state = SkillState::Empty;
  Button().alpha = EMPTY_ALPHA;
  Button().interactable = false;
}

void SkillCombatInfo::Initialize(ActiveSkillSO& skill, AbstractFighter& fighter) {
  // Has to run before Fighter changes, because it unsubscribes from the fighter held at that
  // moment.
  StopAll();
  Skill = &skill;
  Fighter = fighter;
  toggled_ = true;
  // isFlashing_ must be cleared before SetColor below, which does nothing while it is set.
  disabled_ = selected_ = isFlashing_ = initialized_ = false;
  Button().interactable = true;
  Button().alpha = 1;
  Button().icon = skill.spriteIcon;
  Button().fill = FillOf(skill);
  // Conditions that began earlier are read once here; from then on the events keep these flags.
  // RefreshSkillPoints needs them already set.
  conditionStunActive_ = fighter.IsConditionActive(DamageTypes::STUN);
  conditionConfusionActive_ = fighter.IsConditionActive(DamageTypes::CONFUSION);
  UpdateSkillCosts();
  // toggled_ starts out true, so this can only switch it off, when points are short or a condition
  // blocks.
  RefreshSkillPoints(Points());
  Listen();
  if (auto* tooltip = Get<SkillTooltipButton>()) tooltip->Initialize(&skill, SkillsManager::GetLevel(fighter, skill));
  SetColor();
  initialized_ = true;
}

void SkillCombatInfo::Listen() {
  Fighter->MyLifeModule->OnKill.Add(this, &SkillCombatInfo::HandleOnKill);
  Fighter->OnConditionAdded.Add(this, &SkillCombatInfo::HandleOnConditionAdded);
  Fighter->OnConditionRemoved.Add(this, &SkillCombatInfo::HandleOnConditionRemoved);
  CombatManager& combat = *CombatManager::Instance;
  combat.skillPointsManagerPlayer->OnPointsModified.Add(this, &SkillCombatInfo::HandleOnPointsModified);
  combat.Arena.SkillsManager->OnSkillApplied.Add(this, &SkillCombatInfo::HandleOnSkillApplied);
  combat.Arena.SkillsManager->OnSkillCancelled.Add(this, &SkillCombatInfo::HandleOnSkillCancelled);
  combat.OnAutoModeModified.Add(this, &SkillCombatInfo::AutoModeModified);
  combat.Arena.OnLastDeathState.Add(this, &SkillCombatInfo::LastDeath);
  // The event is static and shared, so leaving the fight empties it for all buttons at once.
  combat.OnExit.Add(this, [](EXIT_REASON) { OnSkillStatusChanged.Clear(); });
  Get<VeltrinButton>()->OnClickEvent.Add(this, &SkillCombatInfo::HandleOnClickEvent);
  OnSkillStatusChanged.Add(this, &SkillCombatInfo::HandleOnSkillStatusChanged);
}

// The counterpart of Listen: a subscription added there has to be removed here. The checks let it
// run before the first binding and without a CombatManager.
void SkillCombatInfo::StopAll() {
  Tweens::Kill(*this);
  if (Fighter) {
    Fighter->MyLifeModule->OnKill.RemoveAll(this);
    Fighter->OnConditionAdded.RemoveAll(this);
    Fighter->OnConditionRemoved.RemoveAll(this);
  }
  if (CombatManager* combat = CombatManager::Instance) {
    combat->skillPointsManagerPlayer->OnPointsModified.RemoveAll(this);
    combat->Arena.SkillsManager->OnSkillApplied.RemoveAll(this);
    combat->Arena.SkillsManager->OnSkillCancelled.RemoveAll(this);
    combat->OnAutoModeModified.RemoveAll(this);
    combat->Arena.OnLastDeathState.RemoveAll(this);
    combat->OnExit.RemoveAll(this);
  }
  Get<VeltrinButton>()->OnClickEvent.RemoveAll(this);
  OnSkillStatusChanged.RemoveAll(this);
}

std::string SkillCombatInfo::GetId() const {
  return (Fighter ? Fighter->GetFighterId() : "Generic") + "_" + (Skill ? Skill->name : "");
}

// Needs a skill, as it is dereferenced for the event. The button gets its own event back and
// ignores it, while any other button lets go.
void SkillCombatInfo::SetAsSelected() {
  ErrorMessageManager::Instance().RemoveAll();  // how this one is used is told in their place
  selected_ = true;
  SetColor();
  SkillsManager::OnCardStatusChanged.Raise({this, Skill, Fighter}, true);
  OnSkillStatusChanged.Raise(*this, *Skill, true);
}

void SkillCombatInfo::SetAsUnselected(bool silently) {
  selected_ = false;
  SetColor();
  // Letting go silently is for giving way to another button: listeners then hear only of the new
  // choice.
  if (silently || !Skill) return;
  SkillsManager::OnCardStatusChanged.Raise({this, Skill, Fighter}, false);
  OnSkillStatusChanged.Raise(*this, *Skill, false);
}

// One that is let go, as when its gladiator falls, leaves alone what is being aimed.
void SkillCombatInfo::HandleOnSkillStatusChanged(SkillCombatInfo& other, ActiveSkillSO&, bool selected) {
  if (selected && &other != this) SetAsUnselected(true);
}

void SkillCombatInfo::SetColor() {
  // The flash keeps its look until its callback calls SetColor again, so changes made meanwhile
  // show up then.
  if (isFlashing_) return;
  bool isBlocked = disabled_ || conditionStunActive_ || conditionConfusionActive_;
  // toggled_ is asked first, so a block shows only once it has been switched off. Off without a
  // block means too few points.
  Button().state = toggled_    ? (selected_ ? SkillState::Chosen : SkillState::Ready)
                   : isBlocked ? SkillState::Off
                               : SkillState::TooDear;
}

void SkillCombatInfo::Toggle(bool on) {
  if (toggled_ == on) return;
  // Switching on is refused while blocked, whatever the caller worked out; switching off always
  // goes through.
  if (on && (disabled_ || conditionStunActive_ || conditionConfusionActive_)) return;
  toggled_ = on;
  SetColor();
  if (on && initialized_) SoundManager::PlayUI(skillAvailableSound);
}

void SkillCombatInfo::RefreshSkillPoints(int newQuantity) {
  if (!Fighter || !Skill) return;
  // At a cost of 3, having 2 points switches it off and 3 switches it on, unless a condition
  // blocks.
  Toggle(newQuantity >= CombatManager::Instance->Arena.SkillsManager->GetSkillFinalCost(*Fighter, *Skill) &&
         !conditionStunActive_ && !conditionConfusionActive_);
}

void SkillCombatInfo::UpdateSkillCosts() {
  if (Fighter && Skill)
    Button().cost = std::to_string(CombatManager::Instance->Arena.SkillsManager->GetSkillFinalCost(*Fighter, *Skill));
}

// With disable false the button only lets go and flashes, and toggled_ stays as it was.
void SkillCombatInfo::FighterKilled(bool disable) {
  SetAsUnselected(false);
  disabled_ = disable;
  if (disable) toggled_ = false;  // while it flashes, too
  // The lambda holds the skill's own fill until the flash ends. The state is set directly, since
  // SetColor would choose Off for a fallen fighter.
  std::string fill = std::exchange(Button().fill, "red");
  Button().state = SkillState::Ready;
  isFlashing_ = true;
  Tweens::Wait(*this, FLASH_TIME, [this, fill] {
    isFlashing_ = false;
    Button().fill = fill;
    SetColor();
  });
}

void SkillCombatInfo::HandleOnClickEvent(Object&) {
  // Clicking the chosen button again lets it go.
  if (toggled_) return selected_ ? SetAsUnselected(false) : SetAsSelected();
  TellWhyNot();
}
void SkillCombatInfo::TellWhyNot() const {
  // The first reason that holds is told: a stunned fighter who also lacks points hears of the
  // stun.
  const char* reason = conditionStunActive_            ? "CANT_USE_SKILL_STUNED_ERROR"
                       : conditionConfusionActive_     ? "CANT_USE_SKILL_CONFUSION_ERROR"
                       : !Fighter || Fighter->IsDead() ? "FIGHTER_DEAD_SKILL_ERROR"
                                                       : "NOT_ENOUGH_SKILL_POINTS_ERROR";
  ErrorMessageManager::Tell({reason});
}

void SkillCombatInfo::OnDragBegin(const PointerEvent&) {
  if (auto* tooltip = Get<SkillTooltipButton>()) tooltip->Dismiss();
  if (!toggled_) return TellWhyNot();
  // A skill already chosen by a press stays chosen, without raising the events again.
  if (!selected_) SetAsSelected();
}
void SkillCombatInfo::OnDragEnd(const PointerEvent& e) {
  // Released over the UI, the drag has met no target; released elsewhere, the choice stands.
  if (selected_ && Pointers::Get().IsOverUi(Input::Get().Position(e.finger))) SetAsUnselected(false);
}

// By whichever of the player's gladiators.
bool SkillCombatInfo::IsUseOfThis(SkillScriptableObject& skill, const ActionController& action) const {
  return &skill == Skill && action.Executer && action.Executer->IsPlayer();
}
void SkillCombatInfo::HandleOnSkillApplied(SkillScriptableObject& skill, ActionController& action, bool, bool, bool) {
  if (!IsUseOfThis(skill, action)) return;
  if (selected_) ErrorMessageManager::Instance().RemoveAll();  // said of an earlier try
  SetAsUnselected(false);
  UpdateSkillCosts();
  RefreshSkillPoints(Points());
}
void SkillCombatInfo::HandleOnSkillCancelled(SkillScriptableObject& skill, ActionController& action) {
  if (IsUseOfThis(skill, action)) SetAsUnselected(false);
}

// Gives the flag a condition drives, or null for one that doesn't block skills, which both
// handlers then ignore.
bool* SkillCombatInfo::FlagOf(const ConditionController& condition) {
  switch (condition.GetDamageType()) {
    case DamageTypes::STUN:
      return &conditionStunActive_;
    case DamageTypes::CONFUSION:
      return &conditionConfusionActive_;
    default:
      return nullptr;
  }
}
void SkillCombatInfo::HandleOnConditionAdded(ConditionController& condition, int) {
  bool* flag = FlagOf(condition);
  if (!flag) return;
  *flag = true;
  Toggle(false);
  // Toggle returns early if the button was already off, so this call is what turns TooDear into
  // Off.
  SetColor();
  if (selected_) SetAsUnselected(false);
}
void SkillCombatInfo::HandleOnConditionRemoved(ConditionController& condition, int quantity) {
  bool* flag = FlagOf(condition);
  // The block ends only at a quantity of 0; a removal that reports 1 leaves the flag set.
  if (!flag || quantity != 0) return;
  *flag = false;
  RefreshSkillPoints(Points());
  // If points are still short, the refresh changes nothing and this turns Off into TooDear.
  SetColor();
}

void SkillCombatInfo::AutoModeModified(bool on) {
  if (on && selected_) SetAsUnselected(false);
}
void SkillCombatInfo::LastDeath(bool, bool, bool) {
  if (selected_) SetAsUnselected(false);
}

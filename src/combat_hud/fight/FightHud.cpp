/*
 * Runs the part of the HUD that belongs to the fight itself. OnCreate makes the widgets and the
 * steering and subscribes to the director's state changes and the player's skill points. When
 * combat starts, the cards are built anew and the turn order is shown; at the last death the cards
 * are stopped. Each frame the hint follows what the player is dragging or aiming.
 */
#include "combat_hud/fight/FightHud.h"

#include "combat_hud/fight/FightSteering.h"
#include "combat_hud/fight/FighterWidgets.h"
#include "core/texts/LocalizationManager.h"
#include "engine/ui/display.h"
#include "engine/ui/text.h"
#include "engine/world/world.h"
#include "matches/CombatManager.h"

DESCRIBE(FightHud) {
  type.Base<Component>();
  FIELDS(widgets, skillPointsParent, skillPoints, hint, fighters, turnOrder);
}

namespace {
constexpr float PULSE_SCALE = 1.2f, PULSE_TIME = 0.2f;
}

void FightHud::OnCreate() {
  CombatManager* combat = CombatManager::Instance;
  // Without a combat nothing is made or subscribed, so steering_ can stay null and WhatToDo has to
  // check it.
  if (!combat) return;
  if (const Object* layout = Assets::Template(widgets)) widgets_ = World::Get().Instantiate(*layout);
  stage_ = World::Get().Create("Steering");
  steering_ = stage_->Add<FightSteering>();
  combat->Fsm->OnStateChange.Add(this, &FightHud::ListenCombatStateChanges);
  if (SkillPointsManager* points = combat->skillPointsManagerPlayer)
    points->OnPointsModified.Add(this, &FightHud::HandleOnPointsModified);
}

// Both objects were made in OnCreate, and either may be missing.
void FightHud::OnDestroy() {
  if (widgets_) widgets_->Destroy();
  if (stage_) stage_->Destroy();
}

void FightHud::ListenCombatStateChanges(FSM::FSMState*, FSM::FSMState* now) {
  // Needs no check, as this is called only by the machine of that same manager.
  CombatManager& combat = *CombatManager::Instance;
  if (now == &combat.combatState) {
    CreateSkillCombatInfoCopies();
    turnOrder->Show();
  } else if (now == &combat.lastDeathState) {
    for (int i = 0; i < fighters.Count(); ++i) fighters[i].StopAll();
  }
}

// One card a gladiator, in the order in which they came.
void FightHud::CreateSkillCombatInfoCopies() {
  CombatManager& combat = *CombatManager::Instance;
  auto mine = combat.IsReplayAvailable() ? CombatManager::Fighters() : combat.GetFighters(true);
  // Fighters with an equal AddedIndex keep the order in which the manager lists them.
  std::stable_sort(mine.begin(), mine.end(), [](auto* a, auto* b) { return a->AddedIndex < b->AddedIndex; });
  // Combat can start more than once, and the cards of the last time must not stay beside the new
  // ones.
  fighters.Clear();
  bool someSkill = false;
  // Initialize has to run for every fighter, and |= never skips it, as a short-circuiting || would
  // once a skill was found.
  for (AbstractFighter* fighter : mine) someSkill |= fighters.Add().Initialize(*fighter);
  skillPointsParent->object->SetActive(someSkill);
}

void FightHud::HandleOnPointsModified(int now, int before, bool silently) {
  skillPoints->text = std::to_string(now);
  // The number is right by now even if the change is silent or the HUD is hidden; only the pulse
  // is left out.
  if (silently || !object->IsActive()) return;
  Object& number = *skillPoints->object;
  // Points can change again within a pulse, and two tweens would then pull at the same scale.
  Tweens::Kill(number, true);
  Tweens::Scale(number, vec3(PULSE_SCALE, PULSE_SCALE, 1), PULSE_TIME).Loops(2, true);
}

// An order being dragged goes before a skill being aimed. Empty words mean that there is nothing
// to explain, and OnFrame hides the hint.
Words FightHud::WhatToDo() const {
  if (DragToGiveOrderController::Dragging) return Words::Key("FIGHT_HINT_ORDER");
  if (!steering_ || !steering_->IsAiming() || !steering_->applyingSkillState.Skill()) return "";
  const ActiveSkillSO& skill = *steering_->applyingSkillState.Skill();
  // Indexed by the number of skillTarget, so the order must follow that enum and a new target
  // needs an entry here. Values 0 and 4 share one text.
  constexpr const char* KEYS[] = {"FIGHT_HINT_MYSELF", "FIGHT_HINT_ENEMY", "FIGHT_HINT_FLOOR", "FIGHT_HINT_ALLY",
                                  "FIGHT_HINT_MYSELF"};
  return Words::Key(KEYS[int(skill.skillTarget)], {LocalizationManager::getInstance().GetText(skill.nameKey)});
}

void FightHud::OnFrame() {
  Words words = WhatToDo();
  hint->object->SetActive(!words.IsEmpty());
  // Compared first, so that an unchanged hint is not assigned again in each frame.
  if (!(hint->text == words)) hint->text = words;
}

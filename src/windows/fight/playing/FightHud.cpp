/*
 * Builds the layouts and the steering of a fight, and keeps cards, points and hint in step with
 * it. OnCreate subscribes to the combat's state machine and to the player's points: entering
 * combatState fills the cards, entering lastDeathState stops them. In each frame OnFrame asks
 * WhatToDo for one hint, which comes from a running drag, an aimed skill or the first steps, and
 * hides it while an error message shows. Without a CombatManager, OnCreate builds nothing and
 * steering_ stays empty, which WhatToDo allows for.
 */
#include "windows/fight/playing/FightHud.h"

#include "core/texts/LocalizationManager.h"
#include "engine/ui/display.h"
#include "engine/ui/text.h"
#include "engine/world/world.h"
#include "rules/fight/skills/ActionController.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/definitions/CampaignMatch.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/fight/PointsChange.h"
#include "windows/fight/playing/FightSteering.h"
#include "windows/fight/playing/OrderSystemLinesController.h"
#include "windows/fight/playing/TacticViewController.h"

DESCRIBE(FightHud) {
  type.Base<Component>();
  FIELDS(layers, foot, skillPointsParent, skillPoints, hint, fighters, turnOrder);
}

namespace {
// The limit is inclusive: a totalMissionIndex of 2 still gets hints, 3 does not.
constexpr int LAST_TAUGHT_MISSION = 2;

// Skills for an enemy or a chosen ally are judged by the candidates that the SkillsManager holds
// at this moment; others ask their action at the executer's level. Without a loadable action the
// answer is true, so that the player isn't told of an empty field without grounds.
bool FindsAnybody(const ActiveSkillSO& skill, const AbstractFighter& executer) {
  if (skill.skillTarget == SkillTarget::ENEMY || skill.skillTarget == SkillTarget::SOME_ALLY)
    return !CombatManager::Instance->Arena.SkillsManager->SkillTargetCandidates.empty();
  const auto& action = skill.GetAcion(SkillsManager::GetLevel(executer, skill));
  const ActionController* made = action ? action->LoadAction() : nullptr;
  return !made || made->FindsAnybody(executer, skill);
}
}  // namespace

void FightHud::OnCreate() {
  CombatManager* combat = CombatManager::Instance;
  if (!combat) return;
  // A name without a template is passed over, so layers_ may be shorter than layers.
  for (const std::string& layer : layers)
    if (const Object* layout = Assets::Template(layer)) layers_.push_back(World::Get().Instantiate(*layout));
  stage_ = World::Get().Create("Steering");
  steering_ = stage_->Add<FightSteering>();
  stage_->Add<OrderSystemLinesController>();
  stage_->Add<TacticViewController>();
  ErrorMessageManager::Instance().ground = *foot;  // clear of those who fight
  // Kept before any cards are made, because CreateSkillCombatInfoCopies may set the hint's height
  // to 0 and later has to find the way back.
  aboveFoot_ = hint->at.y;
  CombatFeedback::ShowError.Add(this, [](const std::string& key) { ErrorMessageManager::Tell({key}); });
  combat->Fsm->OnStateChange.Add(this, &FightHud::ListenCombatStateChanges);
  if (SkillPointsManager* points = combat->skillPointsManagerPlayer)
    points->OnPointsModified.Add(this, &FightHud::HandleOnPointsModified);
}

// What OnCreate made through the world is destroyed by hand here. The tests cover an OnCreate that
// returned early.
void FightHud::OnDestroy() {
  for (auto& layer : layers_)
    if (layer) layer->Destroy();
  if (stage_) stage_->Destroy();
}

void FightHud::ListenCombatStateChanges(FSM::FSMState*, FSM::FSMState* now) {
  CombatManager& combat = *CombatManager::Instance;
  if (now == &combat.combatState) {
    CreateSkillCombatInfoCopies();
    turnOrder->Show();
  } else if (now == &combat.lastDeathState) {
    for (int i = 0; i < fighters.Count(); ++i) fighters[i].StopAll();
  }
}

// One card for each gladiator with skills, in the order in which they came.
void FightHud::CreateSkillCombatInfoCopies() {
  CombatManager& combat = *CombatManager::Instance;
  // A replay shows the cards of all fighters, not just those of one side.
  auto mine = combat.IsReplayAvailable() ? CombatManager::Fighters() : combat.GetFighters(true);
  // Stable, so that fighters with the same AddedIndex keep the order of the list.
  std::stable_sort(mine.begin(), mine.end(), [](auto* a, auto* b) { return a->AddedIndex < b->AddedIndex; });
  // Has to come before Show and the tests for emptiness below: if nobody has a skill, foot and
  // points vanish and the hint drops to 0.
  std::erase_if(mine, [](AbstractFighter* f) { return f->activeSkills.empty(); });
  fighters.Show(mine, [](FighterSkillsInfo& card, AbstractFighter* fighter) { card.Initialize(*fighter); });
  for (Rect* part : {foot, skillPointsParent}) part->object->SetActive(!mine.empty());
  hint->at.y = mine.empty() ? 0 : aboveFoot_;
}

// The number is written even when the change is silent or the HUD hidden, so that it is right once
// shown. The floating change is signed: from 5 to 3 it gets -2.
void FightHud::HandleOnPointsModified(int now, int before, bool silently) {
  skillPoints->text = std::to_string(now);
  if (!silently && object->IsActive()) ShowPointsChange(*skillPointsParent, *skillPoints, 0.1f, now - before);
}

void FightHud::LetSkillGo() {
  for (int i = 0; i < fighters.Count(); ++i)
    for (int k = 0; k < fighters[i].skills.Count(); ++k)
      if (SkillCombatInfo& button = fighters[i].skills[k]; button.IsSelected()) button.SetAsUnselected(false);
}

// In the first missions: what nobody has tried yet.
Words FightHud::FirstSteps() const {
  CombatManager* combat = CombatManager::Instance;
  // In a replay or in auto mode the hints would ask for something that the player isn't doing by
  // hand.
  if (!combat || !combat->IsInCombat() || combat->IsReplayAvailable() || combat->IsAutoModeEnabled()) return "";
  auto* mission = dynamic_cast<CampaignMatch*>(combat->Match);
  if (!mission || mission->campaignId.empty() || mission->totalMissionIndex > LAST_TAUGHT_MISSION) return "";
  const SoftOrderSystem& orders = *combat->Arena.SoftOrderSystem;
  // Orders are taught before skills: as long as drags and taps add up to 0, the skill hint below
  // isn't reached. With orders switched off this step is skipped.
  if (orders.GetMode() != OrderSystemMode::None && orders.DragOrders + orders.TapOrders == 0)
    return Words::Key("FIGHT_HINT_FIRST_ORDER");
  if (combat->Stats.skillUsesCounter > 0) return "";
  bool canUse = false;
  for (int i = 0; i < fighters.Count(); ++i)
    for (int k = 0; k < fighters[i].skills.Count(); ++k) {
      const SkillCombatInfo& button = fighters[i].skills[k];
      canUse |= button.Skill && button.Fighter && button.IsAvailable();
    }
  return canUse ? Words::Key("FIGHT_HINT_FIRST_SKILL") : Words();
}

// The order of the tests is the priority: a drag hides the hint for an aimed skill, and the first
// steps get their turn when neither is going on.
Words FightHud::WhatToDo() const {
  if (DragToGiveOrderController::Dragging) return Words::Key("FIGHT_HINT_ORDER");
  if (!steering_ || !steering_->IsAiming() || !steering_->applyingSkillState.Skill()) return FirstSteps();
  const ActiveSkillSO& skill = *steering_->applyingSkillState.Skill();
  const AbstractFighter* executer = CombatManager::Instance->Arena.SkillsManager->SelectedExecuter;
  if (executer && !FindsAnybody(skill, *executer))
    return Words::Key("FIGHT_HINT_NOBODY", {LocalizationManager::getInstance().GetText(skill.nameKey)});
  // Indexed by the number of skillTarget, so the entries must follow the order of that enum: 2
  // gives FIGHT_HINT_FLOOR. A new target needs its entry here, or the index runs past the end.
  constexpr const char* KEYS[] = {"FIGHT_HINT_MYSELF", "FIGHT_HINT_ENEMY", "FIGHT_HINT_FLOOR", "FIGHT_HINT_ALLY",
                                  "FIGHT_HINT_MYSELF"};
  return Words::Key(KEYS[int(skill.skillTarget)], {LocalizationManager::getInstance().GetText(skill.nameKey)});
}

void FightHud::OnFrame() {
  Words words = somebodyExplains ? Words() : WhatToDo();
  hint->object->SetActive(!words.IsEmpty() && !ErrorMessageManager::Instance().IsShowing());
  // Assigned on a change alone, so that the same words don't set the text anew in every frame.
  if (!(hint->text == words)) hint->text = words;
}

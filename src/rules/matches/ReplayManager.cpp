/*
 * Records what the player does in a match and later does it again at the same moments. While
 * recording, handlers turn orders, skills, the automatic mode and surrender into actions, which
 * Write stamps with now_: the tick, the step within it and whether the step was over. StartReplay
 * sorts these actions into coming_, and OnFrame and OnLateFrame run those whose moment has come.
 * TakeMark notes places and lives at certain ticks, CheckMark compares them, and a difference ends
 * the replay. Both modes share combat_, record_, now_ and the ReplayClock, so StartRecording
 * declines while a replay runs.
 */
#include "rules/matches/ReplayManager.h"

#include "engine/base/log.h"
#include "engine/base/plain_text.h"
#include "engine/world/world.h"
#include "rules/fight/ReplayClock.h"
#include "rules/fight/SoftOrderSystem.h"
#include "rules/fight/TurnsManager.h"
#include "rules/fight/skills/SkillsManager.h"
#include "rules/gladiators/skills/FighterSkills.h"
#include "rules/matches/CombatManager.h"

DESCRIBE(ReplayManager) {
  type.Base<Component>();
  FIELDS(ticksToSaveVerificationInfo);
}

namespace {
// Its root is about 0.00001, so places must agree to within that length.
constexpr float SAME_PLACE = 9.9999994e-11f;  // a squared distance
constexpr float MOVED = 0.01f;                // what a fighter must be off for a replay to put it right
constexpr const char *TICK = "tick", *STEPS = "steps", *AFTER = "after";

std::string ToText(float value) { return WriteNumber(value); }
// A missing or unreadable number gives 0, so an action without the AFTER key counts as done before
// the step was over.
float FromText(const ReplayAction& action, const char* key) {
  float value = 0;
  auto found = action.parameters.find(key);
  return found != action.parameters.end() && ReadNumber(found->second, value) ? value : 0;
}
std::string Parameter(const ReplayAction& action, const char* key) {
  auto found = action.parameters.find(key);
  return found == action.parameters.end() ? "" : found->second;
}
vec2 PlaceOf(const AbstractFighter& fighter) { return fighter.GetPoint().Position(); }
float LifeOf(const AbstractFighter& fighter) { return std::floor(fighter.MyLifeModule->GetCurrentLife()); }

// The side that recorded comes first.
template <class Visit>
void EachFighter(const CombatManager& combat, bool recorderIsPlayer, Visit visit) {
  for (bool isRecorder : {true, false})
    for (AbstractFighter* fighter : combat.GetFighters(isRecorder == recorderIsPlayer, nullptr, true, false))
      visit(*fighter, isRecorder);
}
}  // namespace

void ReplayManager::OnDestroy() { ReplayClock::OnTick.RemoveAll(this); }

// Before anything moves in a step.
void ReplayManager::BeginStep() {
  int tick = ReplayClock::GetCurrentTick();
  // Coming from tick 4, steps in the ticks 5, 5, 5 and 6 are numbered 0, 1, 2 and 0. The new value
  // also clears isAfter, which OnLateFrame had set.
  now_ = {tick, tick == now_.tick ? now_.steps + 1 : 0};
}

// Where the player's hand acts too; his buttons do between two steps.
void ReplayManager::OnFrame() { RunWhatIsDue(); }
void ReplayManager::OnLateFrame() {
  // From here until the next BeginStep whatever is written carries AFTER, which sets a button
  // pressed between two steps apart from a hand that acted during the frame.
  now_.isAfter = true;
  if (IsSomethingDue()) StartRoutine(ActAfterStep());
}
Routine ReplayManager::ActAfterStep() {
  co_await EndOfFrame();  // before the clock goes on: giving up takes its time
  RunWhatIsDue();
}

// A moment that has been passed counts too, so an action is run late rather than left out.
bool ReplayManager::IsSomethingDue() const { return isPlaying_ && !coming_.empty() && coming_.front().first <= now_; }
void ReplayManager::RunWhatIsDue() {
  while (IsSomethingDue()) {
    // Taken out before it runs, so that whatever Run sets off finds it gone from coming_ and can't
    // run it twice. IsSomethingDue is asked anew each time, so a replay that stops in between runs
    // nothing more.
    ReplayAction action = std::move(coming_.front().second);
    coming_.erase(coming_.begin());
    Run(action);
  }
}

std::string ReplayManager::GetFighterId(const AbstractFighter& fighter) {
  // Whoever has no data goes by the name of the object, which must then be the same in the replay
  // as it was in the recording.
  return fighter.HasData() ? fighter.Data->id : fighter.object->name;
}

AbstractFighter* ReplayManager::SearchFighter(const std::string& id) const {
  AbstractFighter* found = combat_ ? combat_->GetFighter(id, false) : nullptr;
  if (found && !found->IsDead()) return found;
  for (AbstractFighter* fighter : World::Get().FindAll<AbstractFighter>())
    if (fighter->object->name == id) return fighter;
  Log::Error("[ReplayManager] SearchFighter: Fighter with id \"{0}\" not found.", id);
  return nullptr;
}

void ReplayManager::StartRecording(CombatManager& combat) {
  if (isPlaying_) return Log::Warning("[WARNING] You can't start recording if a replay is running");
  if (isRecording_) return;  // the next round of the same match
  combat_ = combat;
  isRecording_ = true;
  auto_ = combat.IsAutoModeEnabled();
  record_ = std::make_shared<ReplayMatchInfo>();
  ReplayClock::Reset();
  ReplayClock::OnTick.Add(this, &ReplayManager::OnTick);
  now_ = {};
  World::Get().onContacts.Add(this, &ReplayManager::BeginStep);
  SoftOrderSystem::RegisterNewOrder.Add(this, &ReplayManager::OnOrder);
  SoftOrderSystem::OrderCancelled.Add(this, &ReplayManager::OnOrderCancelled);
  if (combat.Arena.SkillsManager) combat.Arena.SkillsManager->OnSkillUsed.Add(this, &ReplayManager::RecordSkill);
  combat.OnAutoModeModified.Add(this, &ReplayManager::OnAutoMode);
  combat.Arena.OnLastDeathState.Add(this, [this](bool, bool surrender, bool) {
    if (surrender) Write(ReplayClock::GetCurrentTick() + 1, {.actionType = ActionTypes::SURRENDER});
  });
  // Orders given before the recording began would otherwise be missing from it. They are written
  // as if given now, so record_ and now_ must be set before.
  if (SoftOrderSystem* orders = combat.Arena.SoftOrderSystem)
    for (const OrderPtr& order : orders->GetAllOrders())
      if (order->Fighter) OnOrder(*order->Fighter, order);
  // Written at the starting moment, where StartReplay looks for it before the fight begins.
  if (auto_) OnAutoMode(true);
}

void ReplayManager::StopRecording(MatchResult& result) {
  if (!isRecording_) return Log::Warning("[WARNING] StopRecording ignored because StartRecording wasn't called.");
  isRecording_ = false;
  ReplayClock::OnTick.RemoveAll(this);
  SoftOrderSystem::RegisterNewOrder.RemoveAll(this);
  SoftOrderSystem::OrderCancelled.RemoveAll(this);
  if (combat_->Arena.SkillsManager) combat_->Arena.SkillsManager->OnSkillUsed.RemoveAll(this);
  combat_->OnAutoModeModified.RemoveAll(this);
  combat_->Arena.OnLastDeathState.RemoveAll(this);
  // The last mark lies one tick ahead: a clock at 340 gives 341, the same tick that StopReplay
  // checks. The fighters are read here, so combat_ must still have them.
  TakeMark(ReplayClock::GetCurrentTick() + 1);
  result.SetReplayInfo(record_);
}

void ReplayManager::Write(int tick, ReplayAction action) {
  // The key of the dictionary is only a rough place: something done in tick 12 is filed under 13
  // but carries 12 in its parameters, and StartReplay goes by these.
  action.parameters[TICK] = std::to_string(now_.tick);
  action.parameters[STEPS] = std::to_string(now_.steps);
  if (now_.isAfter) action.parameters[AFTER] = "1";
  record_->replayActionsDictionary[std::max(tick, 1)].push_back(std::move(action));
}

// Also one that repeats the last: it counts the blows anew.
void ReplayManager::OnOrder(AbstractFighter& fighter, const OrderPtr& given) {
  if (!fighter.IsPlayer() || given->OrderType != OrderTargetType::Enemy || !given->Enemy) return;
  ReplayAction order{.actionType = ActionTypes::ORDER};
  order.parameters["executerID"] = GetFighterId(fighter);
  order.parameters["targetID"] = GetFighterId(*given->Enemy);
  Write(ReplayClock::GetCurrentTick() + 1, std::move(order));
}

void ReplayManager::OnOrderCancelled(AbstractFighter& fighter) {
  if (!fighter.IsPlayer()) return;
  // An order without a targetID stands for a cancellation, and Run reads it so.
  ReplayAction order{.actionType = ActionTypes::ORDER};
  order.parameters["executerID"] = GetFighterId(fighter);
  Write(ReplayClock::GetCurrentTick() + 1, std::move(order));
}

void ReplayManager::OnAutoMode(bool on) {
  auto_ = on;
  Write(ReplayClock::GetCurrentTick() + 1, {.actionType = on ? ActionTypes::AUTO_ON : ActionTypes::AUTO_OFF});
}

// As it was aimed, before it has begun: the rest a replay does again by itself.
void ReplayManager::RecordSkill(const ActiveSkillSO& skill, AbstractFighter& executer, AbstractFighter* target,
                                vec3 position) {
  // In automatic mode no skills are written, since the replay switches to the same mode by the
  // AUTO_ON action.
  if (!isRecording_ || auto_ || !executer.IsPlayer()) return;
  ReplayAction action{.actionType = ActionTypes::SKILL};
  action.parameters["skillID"] = skill.ID();
  action.parameters["executerID"] = GetFighterId(executer);
  action.parameters["targetID"] = target ? GetFighterId(*target) : "";
  action.parameters["positionX"] = ToText(position.x);
  action.parameters["positionY"] = ToText(position.y);
  action.parameters["positionZ"] = ToText(position.z);
  // All places and turns are kept with the skill, so that PutInPlace can move strayed fighters
  // back before it is applied. The recording player's side is stored as attackers.
  EachFighter(*combat_, true, [&](AbstractFighter& fighter, bool isRecorder) {
    std::string id = GetFighterId(fighter);
    (isRecorder ? action.attackerPositions : action.defenderPositions)[id] = fighter.object->Position();
    (isRecorder ? action.attackerRotations : action.defenderRotations)[id] = ToEuler(fighter.object->Rotation());
  });
  Write(ReplayClock::GetCurrentTick() + 1, std::move(action));
}

void ReplayManager::TakeMark(int tick) {
  if (record_->replayVerificationsMarks.contains(tick)) return;
  ReplayVerificationInfo& mark = record_->replayVerificationsMarks[tick];
  EachFighter(*combat_, true, [&](AbstractFighter& fighter, bool isRecorder) {
    std::string id = GetFighterId(fighter);
    (isRecorder ? mark.attackersFinalPosition : mark.defendersFinalPosition)[id] = PlaceOf(fighter);
    (isRecorder ? mark.attackersFinalLife : mark.defendersFinalLife)[id] = LifeOf(fighter);
  });
}

void ReplayManager::OnTick(int tick) {
  // With 50, marks are taken at ticks 50, 100 and so on. The test for more than 0 also keeps the
  // modulo from dividing by zero; then only the final mark is left.
  if (isRecording_ && ticksToSaveVerificationInfo > 0 && tick % ticksToSaveVerificationInfo == 0) TakeMark(tick);
  if (isPlaying_) CheckMark(tick);
}

void ReplayManager::StartReplay(CombatManager& combat, std::shared_ptr<ReplayMatchInfo> record) {
  combat_ = combat;
  record_ = record ? std::move(record) : std::make_shared<ReplayMatchInfo>();
  ReplayClock::Reset();
  isPlaying_ = true;
  replayInvalidDetected_ = false;
  ReplayClock::OnTick.Add(this, &ReplayManager::OnTick);
  now_ = {};
  World::Get().onContacts.Add(this, &ReplayManager::BeginStep);
  coming_.clear();
  for (auto& [tick, actions] : record_->replayActionsDictionary)
    for (const ReplayAction& action : actions)
      coming_.push_back(
          {{int(FromText(action, TICK)), int(FromText(action, STEPS)), FromText(action, AFTER) > 0}, action});
  // Being stable, the sort keeps actions of the same moment in the order in which they were read.
  // The loop that follows leaves its actions in coming_, so they run once more when due.
  std::stable_sort(coming_.begin(), coming_.end(), [](auto& a, auto& b) { return a.first < b.first; });
  // Who decides from the start on is known before the fight begins.
  for (auto action = coming_.begin(); action != coming_.end() && action->first == Moment(); ++action)
    if (action->second.actionType == ActionTypes::AUTO_ON) combat.ToggleAutoMode(true);
}

void ReplayManager::StopReplay() {
  if (!isPlaying_) return;
  // Cleared first, because a failing CheckMark calls StopReplay again; that call then returns at
  // once and OnReplayFinished is raised only once.
  isPlaying_ = false;
  ReplayClock::OnTick.RemoveAll(this);
  if (!replayInvalidDetected_) CheckMark(ReplayClock::GetCurrentTick() + 1);
  OnReplayFinished.Raise();
}

void ReplayManager::CheckMark(int tick) {
  auto found = record_->replayVerificationsMarks.find(tick);
  if (found == record_->replayVerificationsMarks.end()) return;
  const ReplayVerificationInfo& mark = found->second;
  bool passed = true;
  // The record calls the recorder's side attackers. When the player is the defender here, the
  // first pass therefore takes his opponents and compares them with the attackers' values.
  EachFighter(*combat_, combat_->PlayerIsAttacker(), [&](AbstractFighter& fighter, bool isRecorder) {
    std::string id = GetFighterId(fighter);
    auto& places = isRecorder ? mark.attackersFinalPosition : mark.defendersFinalPosition;
    auto& lives = isRecorder ? mark.attackersFinalLife : mark.defendersFinalLife;
    auto place = places.find(id);
    auto life = lives.find(id);
    // This ends only the visit of one fighter; the others are still compared, so the log shows
    // what else differs at this tick.
    if (place == places.end() || life == lives.end()) {
      passed = false;
      return Log::Error("[ERROR] Fighter {0} isn't taking part in this match", id);
    }
    vec2 way = place->second - PlaceOf(fighter);
    if (glm::dot(way, way) >= SAME_PLACE) {
      passed = false;
      Log::Error("[ERROR] Fighter {0} has a different position than in replay. ({1}, {2}) vs ({3}, {4}) Tick: {5}", id,
                 place->second.x, place->second.y, PlaceOf(fighter).x, PlaceOf(fighter).y, tick);
    }
    if (life->second != LifeOf(fighter)) {
      passed = false;
      Log::Error("[ERROR] Fighter {0} has a different life than in replay. {1} vs {2} Tick: {3}", id, life->second,
                 LifeOf(fighter), tick);
    }
  });
  if (passed) return Log::Info("<color=green> Replay Verification Success </color>");
  // Set before StopReplay, which would otherwise check a final mark as well.
  replayInvalidDetected_ = true;
  Log::Error("[ERROR] Replay has different values that the original match.");
  OnReplayVerificationFailed.Raise();
  StopReplay();
}

void ReplayManager::Run(const ReplayAction& action) {
  switch (action.actionType) {
    case ActionTypes::AUTO_ON:
    case ActionTypes::AUTO_OFF:
      auto_ = action.actionType == ActionTypes::AUTO_ON;
      return combat_->ToggleAutoMode(auto_);
    case ActionTypes::SURRENDER:
      return combat_->Surrender();
    case ActionTypes::ORDER: {
      std::string targetId = Parameter(action, "targetID");
      AbstractFighter* executer = SearchFighter(Parameter(action, "executerID"));
      if (!executer || !combat_->Arena.SoftOrderSystem) return;
      if (targetId.empty()) return combat_->Arena.SoftOrderSystem->CancelOrder(*executer);
      // It was taken then, however short the time since the last one is here.
      if (OrderPtr previous = combat_->Arena.SoftOrderSystem->GetOrder(*executer))
        previous->TimeStampInSecondsWhenAdded = std::numeric_limits<double>::lowest();
      // The target is attacked where it stands now, not where it stood in the recording. If it
      // isn't found, no new order is given.
      if (AbstractFighter* target = SearchFighter(targetId))
        combat_->Arena.SoftOrderSystem->RegisterOrder(OrderTargetType::Enemy, *executer, target->GetPoint(),
                                                      combat_->Arena.TurnsManager->StepCount, false);
      return;
    }
    case ActionTypes::SKILL:
      return RunSkill(action);
    case ActionTypes::NONE:
      return Log::Info("[ReplayManager] ReplayNone: A null action was fired");
  }
  Log::Error("[ReplayManager] No case defined for ActioNType: {0}", int(action.actionType));
}

void ReplayManager::RunSkill(const ReplayAction& action) {
  std::string targetId = Parameter(action, "targetID");
  AbstractFighter* executer = SearchFighter(Parameter(action, "executerID"));
  AbstractFighter* target = targetId.empty() ? nullptr : SearchFighter(targetId);
  auto* skill = dynamic_cast<ActiveSkillSO*>(FighterSkills::LoadSkill(Parameter(action, "skillID"), false));
  // An empty targetID means that the skill was used without a target and is let through; a target
  // that was named but isn't found stops it.
  if (!executer || !skill || (!targetId.empty() && !target)) return;
  if (action.HasSyncData()) PutInPlace(action);
  vec3 position(FromText(action, "positionX"), FromText(action, "positionY"), FromText(action, "positionZ"));
  combat_->Arena.SkillsManager->ApplyActiveSkill(*skill, *executer, target, position, false, false);
}

void ReplayManager::PutInPlace(const ReplayAction& action) const {
  EachFighter(*combat_, combat_->PlayerIsAttacker(), [&](AbstractFighter& fighter, bool isRecorder) {
    std::string id = GetFighterId(fighter);
    auto& places = isRecorder ? action.attackerPositions : action.defenderPositions;
    auto& turns = isRecorder ? action.attackerRotations : action.defenderRotations;
    auto place = places.find(id);
    if (place == places.end()) return Log::Error("[ERROR] No position found in sync data for the fighter: {0}", id);
    // Within 0.01 the fighter is left as he is, his rotation too; from there on his place is set,
    // and his rotation if one was recorded.
    if (glm::distance(fighter.object->Position(), place->second) < MOVED) return;
    fighter.object->SetPosition(place->second);
    if (auto turn = turns.find(id); turn != turns.end()) fighter.object->SetRotation(FromEuler(turn->second));
  });
}

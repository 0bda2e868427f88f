/*
 * Sets a fighter up, changes its state, answers questions about it and moves its body frame by
 * frame. Initialize or InitializeAsBanner comes first, since both run ManualAwake, which finds the
 * components and builds the state machine that the rest relies on. Changes of state only pack
 * their arguments and hand them to that machine. Skills are gathered in lists without repeats, and
 * a skill's place in the active list decides which animator slot it plays in. Root motion and the
 * snap to a fixed position both write the object's position, in that order, in OnLateFrame.
 */
#include "rules/fight/AbstractFighter.h"

#include "core/texts/GladiatorName.h"
#include "engine/base/log.h"
#include "engine/render/figure_view.h"
#include "rules/fight/Arena.h"
#include "rules/fight/TurnsManager.h"
#include "rules/fight/skills/MovementActionController.h"
#include "rules/fight/skills/NewFighterAI.h"
#include "rules/fight/skills/SkillScriptableObject.h"

// Static, so a listener hears about all fighters at once and has to tell them apart by the
// argument.
Event<AbstractFighter&> AbstractFighter::OnKilled;
Event<AbstractFighter&> AbstractFighter::OnEquip;
Event<AbstractFighter&, bool> AbstractFighter::OnSkillStarted;

DESCRIBE(AbstractFighter) {
  type.Base<Component>();
  // Inside this block the name type means the descriptor, so the member of the same name is added
  // through a qualified pointer.
  type.Add("type", &AbstractFighter::type);
  FIELDS(pushCurve, pushWithDodgeCurve, passiveSkills, activeSkills, resetAttackerAttackPointsWhenBlock,
         hitAnimatorParameter, animationSelectorParameter, animationSelectionIdleParamater,
         animationSelectorDeathParameter, animationMemorableDeathParameter, m_isBanner);
  FIELDS(fightingState, movingState, showingResultsState, selectingTarget, endStepState, fleeState, groundedState,
         surrenderState);
}

// Defined here because the header only declares several member types, such as Arena and the skill
// classes, without their contents.
AbstractFighter::AbstractFighter() = default;
AbstractFighter::~AbstractFighter() = default;

// Has to run before anything that touches the components or the state machine. The life module is
// used without a check, so the object must carry one.
void AbstractFighter::ManualAwake() {
  MyLifeModule = Get<LifeModule>();
  MyAnimator = Get<Animator>();
  FighterMovementRotation = Get<::FighterRotationMovement>();
  MyAI = Get<NewFighterAI>();
  AnimationNotifier = Get<::AnimationNotifier>();
  Fx = Get<FighterFeedback>();
  MyIk = Get<FighterGaze>();
  Shadow = Get<FighterShadow>();
  // Without the wrapper MyStats isn't set here, and while it is null GetStatValue answers 0 for
  // each stat.
  if (auto* wrapper = Get<FighterStatsMonobehaviourWrapper>()) MyStats = wrapper->fighterStats;
  MyLifeModule->OnKill.Add(this, &AbstractFighter::HandleOnKill);
  // A banner has no head to look for and stands in for it with its whole object. For others a
  // missing head is only logged, as GetHead then falls back on the object.
  head_ = m_isBanner ? object : object->Find("Head", false);
  if (!head_) Log::Error("[ERROR] No 'Head' Transform found in {0}", object->name);
  // The machine gets the addresses of this fighter's own state members, so the fighter must stay
  // in place in memory while the machine is in use. IsIn relies on the same addresses.
  Fsm = FSM::CreateFSM(*this);
  Fsm->AddFSMState({&idleState, &fightingState, &movingState, &deathState, &showingResultsState, &stunnedState,
                    &selectingTarget, &endStepState, &pushedState, &fleeState, &executeManualAction, &groundedState,
                    &dissapearingState, &introState, &surrenderState});
}

// The order matters: maximum life before the share of it, skills and equipment before clips and
// power, and the first state last, when all that it may ask for is there. Only a fighter with Data
// gets its life progress and stored skills here.
void AbstractFighter::Initialize(QevGrid& grid, float lifeProgress, bool clampMaxHealth) {
  static int initialized[2] = {};
  ManualAwake();
  MyGrid = grid;
  MyArena = grid.MyArena;
  // Each side has its own counter, starting at 1: two player fighters and then one enemy get 1, 2
  // and 1. The counters are static and keep growing for as long as the program runs.
  AddedIndex = ++initialized[IsPlayer()];

  MyStats->SetInitiative();
  QevGrid::Snap(*object);
  // Taken after the snap to the grid, so that the fixed position is the snapped one and not where
  // the object was put.
  desiredFixedPosition = object->Position();
  MyAI->Initialize(grid);

  MyLifeModule->SetMaxLife(GetStatValue(StatType::HEALTH));
  if (Data) {
    if (clampMaxHealth) MyLifeModule->ClampMaxLife(Data->normalizedHealth);
    MyLifeModule->SetLifeProgress(lifeProgress);
    // An id for which no asset loads is passed over without a message.
    for (auto& [id, level] : Data->passiveSkills)
      if (auto* skill = Assets::Load<PassiveSkillSO>("Skills/Passive/" + id)) AddSkill(*skill, true);
    for (auto& [id, level] : Data->activeSkills)
      if (auto* skill = Assets::Load<ActiveSkillSO>("Skills/Active/" + id)) AddSkill(*skill, false);
  }
  // Listeners may add skills to this fighter, so this comes after its own skills and before the
  // clips are assigned and the power is measured.
  OnEquip.Raise(*this);
  if (Shadow) Shadow->Initialize();
  LoadAndConfigureSkillsAnimations();
  InitialPower = MyStats->GetPower(false);
  Fsm->ChangeState(&idleState);
}

// A short set-up: the state machine is built but put into no state, and initiative, AI, skills and
// equipment are left out. AddedIndex stays 0.
void AbstractFighter::InitializeAsBanner(QevGrid& grid) {
  ManualAwake();
  MyGrid = grid;
  MyArena = grid.MyArena;
  MyLifeModule->SetMaxLife(GetStatValue(StatType::HEALTH));
}

// The flag must agree with the real class of the skill, as a cast of a reference throws
// std::bad_cast when it doesn't. A skill counts as known when it is the same object, so one that
// both the template and Data name is listed once.
void AbstractFighter::AddSkill(SkillScriptableObject& skill, bool passive) {
  auto add = [](auto& list, auto* added) {
    for (auto& known : list)
      if (known.Get() == added) return;
    list.push_back(added);
  };
  if (passive)
    add(passiveSkills, &dynamic_cast<PassiveSkillSO&>(skill));
  else
    add(activeSkills, &dynamic_cast<ActiveSkillSO&>(skill));
}

// Each active skill plays its own clip in the place of the animator's "Skill0" to "Skill3".
void AbstractFighter::LoadAndConfigureSkillsAnimations() {
  // Skills past the fourth stay in the list but get no clip.
  for (size_t i = 0; i < activeSkills.size() && i < MAX_ACTIVE_SKILLS; ++i) {
    const ActiveSkillSO& skill = *activeSkills[i];
    const ActiveSkillSO::AnimationByFighterClass* found = nullptr;
    // Without a break the last entry for ALL wins. It is only the fallback for the search below.
    for (auto& a : skill.animationByClass)
      if (a.fighterType == FighterTypes::ALL) found = &a;
    // Walking backwards without a break leaves the first entry of the fighter's own class, which
    // replaces the one for ALL. With ALL a, own b, own c in the list, b is taken.
    for (auto a = skill.animationByClass.rbegin(); a != skill.animationByClass.rend(); ++a)
      if (a->fighterType == type) found = &*a;
    std::string file = "Sword_Habilities_Animations", name = "TacticInvoke";
    // An entry of the own class with an empty clip name leads to the default clip too, even if the
    // one for ALL has a name.
    if (found && !found->skillClipName.empty()) {
      file = found->skillAnimationsFile;
      name = found->skillClipName;
    } else {
      Log::Error(
          "[ERROR] You have not defined the animation file for AlL in the skill {0} . Loading default Animation File",
          skill.ID());
    }
    const Clip* clip = Clip::Load("clips/" + file + "/" + name);
    if (clip)
      MyAnimator->OverrideClip("Skill" + std::to_string(i), clip);
    else
      Log::Error("[ERROR] No clip found for the skill: {0} with name: {1} in file: {2}", skill.ID(), name, file);
  }
}

// Answers a slot that the animator has: the skill at index 2 gives 2, the one at index 5 gives 3
// with a warning. An unknown skill gives -1, which a caller must check before using it as an
// index.
int AbstractFighter::GetActiveSkillIndex(const ActiveSkillSO& skill) const {
  for (size_t i = 0; i < activeSkills.size(); ++i) {
    if (activeSkills[i].Get() != &skill) continue;
    if (i < MAX_ACTIVE_SKILLS) return int(i);
    Log::Warning(
        "[WARNING] Only {0} skills are supported. Add more states to the animator and modify the constant "
        "MAX_ACTIVE_SKILLS",
        MAX_ACTIVE_SKILLS);
    return MAX_ACTIVE_SKILLS - 1;
  }
  Log::Error("[ERROR] Skill {0} not found in fighter {1} active skills list.", skill.ID(), object->name);
  return -1;
}

// Each of these four states keeps its own copy of the mode, so they are set together.
void AbstractFighter::SetAutoMode(AUTO_MODE mode) {
  selectingTarget.autoMode = fightingState.autoMode = fleeState.autoMode = endStepState.autoMode = mode;
}

float AbstractFighter::GetStatValue(StatType stat) const {
  auto* entry = MyStats ? MyStats->GetStat(stat) : nullptr;
  return entry ? entry->GetTotalValue() : 0;
}

// The range loses its fraction: 2.9 reaches as far as 2.
QevGrid::Fighters AbstractFighter::GetEnemiesInRange(bool includeBanners) const {
  return MyGrid->InAttackRange(*this, int(GetStatValue(StatType::ATTACK_RANGE)), IsPlayer(), includeBanners);
}

// A dead target's point is far off the board, which puts it out of reach of a living attacker
// without a check of its own.
bool AbstractFighter::CanAttackTo(const AbstractFighter& target) const {
  return !IsGrounded() && !SkipMyTurn() &&
         HexCoord::Distance(GetPoint(), target.GetPoint()) <= int(GetStatValue(StatType::ATTACK_RANGE));
}

// The cell and its neighbours are worked out again only when the position has changed at all. A
// dead fighter answers a point far off the board, so that it holds no cell.
HexCoord AbstractFighter::GetPoint() const {
  if (!IsAlive()) return {-999, -999};
  vec3 position = object->Position();
  if (position != cachedPosition_) {
    cachedPosition_ = position;
    cachedPoint_ = QevGrid::GetPoint(position);
    cachedNeighbourghs_ = cachedPoint_.Neighbors();
  }
  return cachedPoint_;
}
const std::array<HexCoord, 6>& AbstractFighter::GetNeighbours() const {
  // Called only to refresh the cache. For a dead fighter it returns early, and the neighbours last
  // worked out remain.
  GetPoint();
  return cachedNeighbourghs_;
}

vec3 AbstractFighter::GetHeadPoint(bool local) const {
  vec3 head = GetHead()->Position();
  return local ? object->PointToLocal(head) : head;
}
Object* AbstractFighter::GetHips() const {
  if (!hips_) hips_ = object->Find("Hip");
  return hips_;
}

std::string AbstractFighter::GetFighterName() const { return Data ? ReadableName(*Data) : object->name; }

bool AbstractFighter::IsGrounded() const {
  if (IsIn(groundedState)) return true;
  // Looks at the next clip as well, so a fighter still blending into or out of lying down counts
  // as grounded.
  return MyAnimator && (MyAnimator->Current().name == "IdleGround" || MyAnimator->Next().name == "IdleGround");
}
bool AbstractFighter::IsInIdleAnimation() const {
  return MyAnimator && MyAnimator->Current().tag == "IdleAnimationStateTag";
}
// The first that applies wins: ground, then stun, then blindness. A fighter both stunned and blind
// shows the stunned clip.
AbstractFighter::IDLE_ANIMATIONS AbstractFighter::GetIdleAnimation(bool ignoreGrounded) const {
  if (!ignoreGrounded && IsGrounded()) return IDLE_ANIMATIONS::Ground;
  if (IsConditionActive(DamageTypes::STUN)) return IDLE_ANIMATIONS::Stunned;
  return IsConditionActive(DamageTypes::BLIND) ? IDLE_ANIMATIONS::Blind : IDLE_ANIMATIONS::Normal;
}

// Stunned fighters can wait, unless nothing else is left of their side or somebody is after them.
bool AbstractFighter::Ignore() const {
  // At 0.1 or less of GetPercentage even a stunned fighter is not ignored.
  if (!SkipMyTurn() || MyLifeModule->GetPercentage() <= 0.1f) return false;
  Arena& arena = *MyArena;
  auto mine = arena.GetFighters(IsPlayer());
  if (std::all_of(mine.begin(), mine.end(), [](auto* f) { return f->SkipMyTurn(); })) return false;
  auto others = arena.GetFighters(!IsPlayer());
  return std::none_of(others.begin(), others.end(), [this](AbstractFighter* f) {
    return !f->m_isBanner && f->MyAI && f->MyAI->GetPriorityEnemyIfSet() == this;
  });
}

// For enemies only; a player's fighter gets -1 and an error. In multiplayer a recorded power other
// than 0 is used as it is, and without one the calculation goes on to the share of the round.
float AbstractFighter::GetEnemyMissionPower() const {
  if (IsPlayer()) {
    Log::Error("[ERROR] You can't use this method for player's fighters, use Stats.GetPower() instead");
    return -1;
  }
  if (!MyStats) return 0;
  Arena& arena = *MyArena;
  const MatchSnapshot& match = *arena.MatchSnapshot;
  if (match.type == MatchTypes::MULTIPLAYER) {
    if (!Data) return float(MyStats->GetPower(false));
    auto record = match.enemyInfo ? match.enemyInfo->GetFighter(GetFighterId()) : nullptr;
    if (record && record->power != 0) return float(record->power);
  }
  RoundSnapshot* round = arena.MatchSnapshot->GetRoundSnapshot(arena.RoundIndex, false);
  float mine = float(MyStats->GetPower(false));  // the real one would make light classes look like nobody
  if (!round || round->roundPower == 0) return mine;
  float sum = 0;  // with those who have fallen: nobody inherits their share
  for (const std::string& id : round->fightersIds)
    if (AbstractFighter* f = arena.GetFighter(id, true)) sum += f->MyStats->GetPower(false);
  // The round's power is split in proportion to the fighters' own. With powers 30 and 10 and a
  // round power of 200, the first gets 30 / 40 * 200 = 150. A sum of 0 would divide by zero, hence
  // the fallback.
  return sum > 0 ? mine / sum * round->roundPower : mine;
}

// Keeps the gaze on the same enemy as the rules; null takes the target from both.
void AbstractFighter::SetSelectedEnemy(AbstractFighter* enemy) {
  selectedEnemy_ = enemy;
  if (MyIk) MyIk->SetTarget(enemy ? enemy->object : nullptr, false);
}

// Turning it on is refused during a memorable death or while results are shown, and an earlier
// snap is then switched off as well. A new start sets the curve back to its beginning.
void AbstractFighter::ToggleSnapToDesiredPosition(bool on, vec3 newDesiredPosition) {
  bool staged = MemorableDeathExecuter != MEMORABLE_DEATHS::None || MemorableDeathReceiver != MEMORABLE_DEATHS::None;
  snapToDesiredFixedPosition_ = on && !staged && !IsIn(showingResultsState);
  if (!snapToDesiredFixedPosition_) return;
  desiredFixedPosition = newDesiredPosition;
  snapCurveEvaluationtime_ = 0;
}

namespace {
// Turns only the figure below the fighter, so the direction of the fighter's own object is
// untouched. The angle is absolute and doesn't add up over frames.
void TurnBody(Object& fighter, float degrees) {
  if (auto* figure = fighter.GetInChildren<FigureView>())
    figure->object->SetLocalRotation(glm::angleAxis(glm::radians(degrees), vec3(0, 1, 0)));
}
}  // namespace

void AbstractFighter::SkillToggleRootMotionRotation(bool on) {
  // The body is straightened only on the change from on to off. If the other root motion flag is
  // still on, the next late frame turns it again.
  if (std::exchange(applyRootMotionRotation_, on) && !on) TurnBody(*object, 0);
}
void AbstractFighter::SkillToggleRootMotion(bool on) {
  if (std::exchange(applyRootMotion_, on) && !on) TurnBody(*object, 0);
}

void AbstractFighter::OnLateFrame() {
  if (MyAnimator && (applyRootMotionRotation_ || applyRootMotion_)) TurnBody(*object, MyAnimator->CurveAt("turn"));
  if (MyAnimator && applyRootMotion_) object->SetPosition(object->Position() + MyAnimator->RootVelocity() * Step());
  if (!snapToDesiredFixedPosition_) return;
  snapCurveEvaluationtime_ += Step();
  // An empty curve means the whole way at once. The clamp keeps a curve that swings past 1 from
  // carrying the fighter beyond its goal.
  float k = pushCurve.keys.empty() ? 1 : std::clamp(pushCurve.At(snapCurveEvaluationtime_), 0.0f, 1.0f);
  vec3 position = object->Position();
  // The share is of the way still left, not of the whole: at 0.5 with 4 units to go it moves 2,
  // then 1 in the next frame. Only a share of 1 is sure to land exactly. Arriving doesn't end the
  // snap, which goes on pulling the fighter back.
  if (position != desiredFixedPosition) object->SetPosition(position + (desiredFixedPosition - position) * k);
}

// The callback isn't run here but handed to the notifier, which must be present.
void AbstractFighter::ArenaEnterAnimation(std::function<void()> callback, bool doTaunt) {
  MyAnimator->SetBool("enterarenaTaunt", doTaunt);
  MyAnimator->Play("EnterArena");
  if (Shadow) Shadow->FadeInShadows();
  AnimationNotifier->RegistreHitGroundCallback(*this, std::move(callback));
}
void AbstractFighter::AddedToArenaCelebration() { MyAnimator->SetTrigger("taunt"); }

// Either mark also keeps ToggleSnapToDesiredPosition from starting a snap.
void AbstractFighter::MarkForMemorableDeath(bool attacker) {
  (attacker ? MemorableDeathExecuter : MemorableDeathReceiver) = MEMORABLE_DEATHS::FromCounter;
}

void AbstractFighter::OnPointerDownDelegate() {
  if (!IsDead()) OnClickedDown.Raise(*this);
}
void AbstractFighter::OnPointerUpDelegate() {
  if (!IsDead()) OnClickedUp.Raise(*this);
}

// The check keeps a late call from bringing a dead fighter back to idle. The other changes of
// state here have no such check, so their callers must look first.
void AbstractFighter::ChangeStateToIdle() {
  if (!IsIn(deathState)) Fsm->ChangeState(&idleState);
}
// Leaves the target cell and the rotation flag at their defaults; the longer form sets both.
void AbstractFighter::ChangeStateToPush(AttackResultPtr result, float pushAngle) {
  Fsm->ChangeState(&pushedState, {.attackResult = std::move(result), .pushAngle = pushAngle});
}
void AbstractFighter::ChangeStateToPush(AttackResultPtr result, HexCoord targetCell, float pushAngle,
                                        bool avoidRotation) {
  Fsm->ChangeState(&pushedState, {.attackResult = std::move(result),
                                  .pushAngle = pushAngle,
                                  .avoidRotation = avoidRotation,
                                  .targetCell = targetCell});
}
void AbstractFighter::ChangeStateSelectingTarget(HexCoord selectedPoint) {
  Fsm->ChangeState(&selectingTarget, {.selectedPoint = selectedPoint});
}
void AbstractFighter::ChangeStateToFlee(AttackResultPtr result) {
  Fsm->ChangeState(&fleeState, {.attackResult = std::move(result)});
}
void AbstractFighter::ChangeStatusToMoving(HexCoord point, bool force) {
  Fsm->ChangeState(&movingState, {.selectedPoint = point, .force = force});
}
void AbstractFighter::ToDissapearState(bool inmediate) {
  Fsm->ChangeState(&dissapearingState, {.inmediate = inmediate});
}
void AbstractFighter::ToShowingResults(bool win, vec3 position, quat rotation) {
  Fsm->ChangeState(&showingResultsState, {.win = win, .position = position, .rotation = rotation});
}

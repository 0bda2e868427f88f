/*
 * Stages a scripted fight and sees to it that it ends. InitializeIntro saves the camera's view,
 * brings the gladiator and starts Play, which waits for the opening flight, runs the Script of the
 * derived class and then lets the fight go on by itself. Until FightOn, steps are started one at a
 * time by TakeStep, and fixed successes decide the blows. The last death leads through End and the
 * logo to GoHome; OnFrame goes there too when the fight lasts too long.
 */
#include "tutorials/FirstCombatIntro.h"

#include "core/scenes/SceneTransition.h"
#include "core/sound/SoundManager.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "engine/world/tween.h"
#include "flow/SceneOperations.h"
#include "rules/fight/SoftOrderSystem.h"
#include "rules/fight/TurnsManager.h"
#include "rules/fight/skills/SkillPointsManager.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/matches/definitions/BaseMatch.h"
#include "tutorials/IntroEndsLogo.h"
#include "tutorials/Tutorial.h"
#include "windows/common/tooltips/QevTooltip.h"
#include "windows/fight/NewCombatHud.h"
#include "windows/fight/stage/AnimationCameraListener.h"
#include "windows/fight/stage/AnimationFXListener.h"
#include "windows/fight/stage/camera/CombatDebugCamera.h"

DESCRIBE(FirstCombatIntro) {
  type.Base<MatchIntro>();
  FIELDS(skill, secondSkill, power, firstWound);
}

namespace {
constexpr float LONGEST_FIGHT = 120;  // seconds in which nobody waits for the player; then the city opens anyway
constexpr float LONGEST_COVER = 20;   // seconds before the scene is shown
constexpr float LONGEST_STEP = 8;     // seconds
constexpr float NO_LESSON = 5;        // seconds in which the lesson that was asked for could begin, and does not
constexpr double AS_LONG_AS_HE_LIKES = std::numeric_limits<double>::infinity();  // somebody reads, and thinks
constexpr float CHEERS = 1.8f;  // seconds of the crowd before the game's name
constexpr float FIELD_CHANGE = 0.2f;
constexpr int PLAIN_HIT = 1, WIDE_MISS = -3;  // successes
constexpr HexCoord PLACE{0, 1};
constexpr int MANY_SKILL_POINTS = 12;

bool IsCovered() {
  auto* cover = World::Get().Find<SceneTransition>();
  return cover && !cover->IsLeaving();
}
}  // namespace

void FirstCombatIntro::OnCreate() {
  Instance = this;
  combat_ = CombatManager::Instance;
  // This hears orders from the very start; HandleOnOrder drops them until TakeOrders has been
  // called.
  SoftOrderSystem::NewOrderRegistered.Add(this, [this](AbstractFighter& who, const OrderPtr&) { HandleOnOrder(who); });
  combat_->Arena.OnLastDeathState.Add(this, [this](bool, bool surrender, bool) { StartRoutine(End(!surrender)); });
}

AbstractFighter* FirstCombatIntro::Player() const {
  auto own = combat_ ? combat_->GetFighters(true) : CombatManager::Fighters();
  return own.empty() ? nullptr : own.front();
}

// Enemies enter in the order in which the match lists them.
AbstractFighter* FirstCombatIntro::FindEnemy(const std::string& fighterName) const {
  // The preset knows the names and the snapshot the ids, so the index links them: a name at index
  // 2 belongs to the third id of the first round. The result is null if either list is missing or
  // the name isn't found, so callers have to check it.
  auto* mode = combat_->Match ? combat_->Match->GetCombatModeSO<DefaultCombatMode>() : nullptr;
  auto& enemies = combat_->Arena.MatchSnapshot->enemyInfo;
  if (!mode || !mode->enemiesPreset || !enemies || enemies->rounds.empty()) return nullptr;
  auto& places = mode->enemiesPreset->fighterPositions;
  auto& ids = enemies->rounds[0].fightersIds;
  for (size_t i = 0; i < std::min(places.size(), ids.size()); ++i)
    if (places[i].fighterPreset && places[i].fighterPreset->name == fighterName)
      return combat_->GetFighter(ids[i], false);
  return nullptr;
}

int FirstCombatIntro::Enemies() const {
  int count = 0;
  if (combat_)
    for (AbstractFighter* enemy : combat_->GetFighters(false)) count += !enemy->IsDead();
  return count;
}

void FirstCombatIntro::InitializeIntro() {
  MatchIntro::InitializeIntro();
  camera_ = CombatDebugCamera::Main();
  if (camera_) {
    // This has to happen before the opening flight moves the camera, because IntroEnds puts back
    // exactly this view.
    before_ = {camera_->object->Position(), camera_->object->Rotation(), camera_->View().field};
    WatchCamera();
  }
  BringGladiator();
  if (AbstractFighter* spear = FindEnemy(SPEAR))
    spear->object->GetOrAdd<AnimationFXListener>().OnDieEvent.Add(this, &FirstCombatIntro::EnemyDies);
  if (NewCombatHud::Instance) NewCombatHud::Instance->DisableAutoButton();
  combat_->Arena.EveryDeathIsMemorable = true;
  // While this is off, no step follows another by itself, which leaves the script in charge.
  // FightOn switches it on.
  combat_->Arena.TurnsManager->autoStepsIncrease = false;
  combat_->Arena.TurnsManager->automaticRecoverFromError = false;  // waiting is no error here
  Initialized();
  StartRoutine(Play());
}

// The clip that moves the camera says how far it looks.
void FirstCombatIntro::WatchCamera() {
  auto& listener = camera_->object->GetOrAdd<AnimationCameraListener>();
  listener.OnChangeFovEvent.Add(this, [this](float field) {
    if (!camera_) return;
    CameraView& view = camera_->View();
    // The field of view glides to the clip's value instead of jumping. The tween belongs to the
    // view, which is how IntroEnds can stop it.
    Tweens::To(
        view, [&view] { return view.field; }, [&view](float now) { view.field = now; }, field, FIELD_CHANGE);
  });
}

void FirstCombatIntro::IntroEnds() {
  if (camera_) {
    Object& eye = *camera_->object;
    // The listener goes before the tween is killed, so that no further event starts another. A
    // tween still at work would overwrite the field that is restored below.
    if (auto* listener = eye.Get<AnimationCameraListener>()) listener->Remove();
    Tweens::Kill(camera_->View());
    eye.SetPosition(before_.position);
    eye.SetRotation(before_.rotation);
    camera_->View().field = before_.field;
  }
  MatchIntro::IntroEnds();
}

void FirstCombatIntro::BringGladiator() {
  auto gladiator = FighterManager::Instance().bots.GenerateAIFighterData(FighterTypes::SWORD_SHIELD, 0,
                                                                         {.value = power}, nullptr, false);
  if (!gladiator) return GoHome();
  // His own skills are dropped, so that he has just the ones named in the fields; an empty name
  // adds none.
  gladiator->activeSkills = {};
  for (const std::string& name : {skill, secondSkill})
    if (!name.empty()) gladiator->AddNewSkill(name, false, 3);
  combat_->AddPlayerFighterManually(*gladiator, QevGrid::GetPosition(PLACE), LookAlong({1, 0, -1}), true, nullptr,
                                    false);
  // Each blow decides, and nobody hits him unless the script wants it.
  for (AbstractFighter* enemy : combat_->GetFighters(false)) {
    enemy->MyLifeModule->SetMaxLife(1);
    FixSuccesses(enemy, WIDE_MISS);
  }
  FixSuccesses(Player(), PLAIN_HIT);
  if (Player()) Player()->object->GetOrAdd<AnimationFXListener>();
}

// Replaces whatever decided the successes before, so the last call counts. That lets a script turn
// a fighter from missing to hitting and back; the number that was calculated is ignored.
void FirstCombatIntro::FixSuccesses(AbstractFighter* fighter, int successes) {
  if (!fighter) return;
  fighter->OnSuccesesCalculated.Clear();
  fighter->OnSuccesesCalculated.Add(fighter, [successes](int, AbstractFighter&) { return successes; });
}

Routine FirstCombatIntro::Play() {
  Animator* flight = camera_ ? camera_->object->Get<Animator>() : nullptr;
  const Clip* opening = flight ? Clip::Load(cameraController) : nullptr;
  // Starting anew in each frame holds the flight at its beginning until the cover leaves. The
  // limit lets the fight begin even if it never does.
  for (float covered = 0; flight && IsCovered() && covered < LONGEST_COVER; covered += Step()) {
    flight->Restart();  // it is for those who see it
    co_await NextFrame();
  }
  for (AbstractFighter* fighter : {FindEnemy(SPEAR), Player()})
    if (fighter) fighter->AddedToArenaCelebration();
  if (opening) co_await Seconds(opening->length);
  combat_->Arena.SoftOrderSystem->ChangeMode(OrderSystemMode::None);  // until he is asked for one
  // The camera has to be back in its place before the script begins, since the player watches the
  // fight from there.
  IntroEnds();
  standing_ = Enemies();
  co_await Script();
  // This has no effect if an order has already set the fight going, or if it is over.
  FightOn(Player());  // whatever the player has left undone
}

bool FirstCombatIntro::IsCalm() const {
  auto& all = combat_->GetFighters();
  return std::all_of(all.begin(), all.end(), [](AbstractFighter* f) { return f->IsDead() || f->IsIn(f->idleState); });
}

// Plays one step of one fighter and returns when its end is announced. Both waits have a limit of
// 8 seconds, so a fighter who gets stuck delays the script by 16 at most instead of stopping it.
Routine FirstCombatIntro::TakeStep(AbstractFighter* fighter, StatType without) {
  if (!fighter || !combat_->IsInCombat()) co_return;
  // A skill may still be at work, and has broken into somebody's step.
  Wait calm = Until([this] { return IsCalm(); }, LONGEST_STEP);
  co_await calm;
  // A skill that broke into a step may have left this set, and the new step has to begin without
  // it.
  combat_->Arena.TurnsManager->Interrupted = false;
  bool hasEnded = false;
  Scope scope;
  // Subscribed before the step starts, or an end announced at once would be missed. Steps of
  // others may end too, so only this fighter's counts.
  TurnsManager::OnTurnStepEnds.Add(&scope, [&](ITurnTarget* who) { hasEnded |= who == fighter; });
  combat_->Arena.TurnsManager->StartNextStep(fighter);
  fighter->ResetConsumableStatPoints(without);
  Wait end = Until([&hasEnded] { return hasEnded; }, LONGEST_STEP);
  co_await end;
}

Routine FirstCombatIntro::MoveEnemyTowardsPlayer(std::string fighterName, HexCoord location) {
  AbstractFighter* enemy = FindEnemy(fighterName);
  if (!enemy || enemy->IsDead()) co_return;
  // The place has to be chosen before the step starts, because that step is the one that walks
  // there.
  enemy->selectingTarget.SetManualPosition(location);
  co_await TakeStep(enemy, StatType::ATTACK_POINTS);  // it comes, and strikes nobody yet
}

// Lets the spear hit once, with damage scaled so that the blow takes the share firstWound of the
// player's life, whatever the strength of the two. Afterwards the spear misses again.
Routine FirstCombatIntro::FirstBlow() {
  AbstractFighter *spear = FindEnemy(SPEAR), *player = Player();
  if (!spear || !player) co_return;
  float plain = player->CalculateDamage(*spear, AttackTypes::NORMAL, false, 1);
  // With a life of 200, a share of 0.55 and a plain blow of 40, this gives 110 / 40 = 2.75. If a
  // plain blow does no damage, 1 avoids the division by zero and changes nothing.
  float harder = plain > 0 ? player->MyLifeModule->GetMaxLife() * firstWound / plain : 1;
  player->ModifyDamageMultiplier(harder);
  FixSuccesses(spear, PLAIN_HIT);
  co_await TakeStep(spear, StatType::MOVEMENT_POINTS);
  // Undoes the change above: 2.75 has added 1.75 to the multiplier, and 2 - 2.75 = -0.75 takes the
  // same 1.75 off again.
  player->ModifyDamageMultiplier(2 - harder);  // they add up
  FixSuccesses(spear, WIDE_MISS);
}

Routine FirstCombatIntro::KillSpear() {
  FixSuccesses(Player(), PLAIN_HIT);
  // Without movement points he can only strike from where he stands.
  co_await TakeStep(Player(), StatType::MOVEMENT_POINTS);
}

// The others have seen it, and come.
void FirstCombatIntro::EnemyDies() {
  for (AbstractFighter* enemy : combat_->GetFighters(false))
    if (!enemy->IsDead()) enemy->AddedToArenaCelebration();
}

// Holds the script until the lesson is done, the fight is over or the lesson fails to begin. While
// lesson_ is set, IsTeaching answers to its name and OnFrame stops its clock, so it has to be
// cleared at the end.
Routine FirstCombatIntro::Teach(std::string lesson) {
  lesson_ = lesson;
  combat_->skillPointsManagerPlayer->ModifySkillPoints(MANY_SKILL_POINTS, true);
  float alone = 0;
  Wait over = Until(
      [this, &alone] {
        const Tutorial* tutorial = Tutorial::Instance;
        bool isTaught = tutorial && tutorial->ActiveStage() && tutorial->ActiveStage()->name == lesson_;
        const bool isBusy = QevTooltip::Opened() || (tutorial && !tutorial->IsFreeForLessons());  // lessons wait, too
        // Only an unbroken stretch counts: 4 idle seconds, a tooltip and 4 more don't give the
        // lesson up, but more than 5 in a row do.
        alone = isTaught || isBusy ? 0 : alone + Step();
        return !combat_ || !combat_->IsInCombat() || alone > NO_LESSON || Tutorial::isTutorialDone(lesson_);
      },
      AS_LONG_AS_HE_LIKES);
  co_await over;
  lesson_.clear();
}

// Play has switched orders off before the script, so this must come before a lesson that asks for
// one. Nothing takes it back later.
void FirstCombatIntro::TakeOrders() {
  takesOrders_ = true;
  combat_->Arena.SoftOrderSystem->ChangeMode(OrderSystemMode::DragAndTap);
}

void FirstCombatIntro::HandleOnOrder(AbstractFighter& fighter) {
  if (!takesOrders_ || !combat_ || !combat_->IsInCombat()) return;
  ++orders_;  // also while the fight goes on: no gladiator takes the same one again
  FightOn(&fighter);
}

// The flag autoStepsIncrease also tells that the fight is already running, so a further call can't
// start a second step on top of the current one. The given fighter has the first step.
void FirstCombatIntro::FightOn(AbstractFighter* first) {
  if (!combat_ || !combat_->IsInCombat() || combat_->Arena.TurnsManager->autoStepsIncrease) return;
  combat_->Arena.TurnsManager->autoStepsIncrease = true;
  combat_->Arena.TurnsManager->StartNextStep(first);
}

void FirstCombatIntro::OnFrame() {
  if (!combat_) return;
  if (lesson_.empty()) seconds_ += Step();  // he may think as long as he likes
  // True in each frame from then on, but GoHome acts only once.
  if (seconds_ > LONGEST_FIGHT) GoHome();
  if (!combat_->IsInCombat()) return;
  // Kept up to date in each frame, so that a fall shows as the difference from the frame before.
  int standing = std::exchange(standing_, Enemies());
  // When two enemies become one during the lesson, the steps stop until the next order calls
  // FightOn. The fall of the last one doesn't stop them, since it ends the fight.
  if (takesOrders_ && !lesson_.empty() && standing_ < standing && standing_ > 0)
    combat_->Arena.TurnsManager->autoStepsIncrease = false;
}

Routine FirstCombatIntro::End(bool hasWon) {
  co_await Seconds(CHEERS);
  if (combat_) combat_->StopRoutines();  // there are no results of this fight
  IntroEndsLogo& logo = IntroEndsLogo::Make();
  SoundManager::Instance()->Play2DSound(AssetRef<SoundClip>("sounds/horn"), SoundMangerAudiomixers::JINGLE);
  logo.Open(hasWon);
  logo.OnTouched.Add(this, [this] { GoHome(); });
}

void FirstCombatIntro::GoHome() {
  // A touch on the logo and the clock in OnFrame can both lead here, and only the first may leave
  // the fight.
  if (std::exchange(isLeaving_, true)) return;
  // The next start owes no fight.
  CurrentGame::gameData->MarkTutorialStageAddedResources("FirstCombatTapOrderTutorial");
  if (combat_)
    combat_->Exit(EXIT_REASON::MATCH_ENDED);
  else
    SceneOperations::GoToCityScene();
}

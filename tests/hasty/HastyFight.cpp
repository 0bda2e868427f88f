/*
 * Plays one fight in a process of its own, led by chance or by given steps, and returns what went
 * wrong as text, empty for nothing. Play loads the common things first, then starts the process,
 * where Fight builds the match from the seed and hangs a HastyHand on its CombatManager. The hand
 * writes each step with its frame into a file, and such lines can be given back to be done again
 * at their frames. After a faultless fight without rounds, ShowFilm runs its record and asks
 * whether it went the same way. The seed decides match, temper and choices, so the order in which
 * chance is drawn matters.
 */
#include "HastyFight.h"

#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <sstream>

#include "data/gladiators/FighterData.h"
#include "engine/base/random.h"
#include "engine/files/files.h"
#include "rules/fight/SoftOrderSystem.h"
#include "rules/fight/TurnsManager.h"
#include "rules/fight/skills/ActionController.h"
#include "rules/fight/skills/SkillPointsManager.h"
#include "rules/fight/skills/SkillsManager.h"
#include "rules/matches/ArenaFight.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/FightWatch.h"
#include "rules/matches/MatchBook.h"
#include "rules/matches/TeamFights.h"
#include "rules/matches/definitions/CampaignMatch.h"

namespace {
struct Temper {
  float shortest, longest;  // seconds between two steps
  bool fightsRounds;
};
constexpr Temper TEMPERS[] = {{1.5f, 8, false}, {0.05f, 3, false}, {0.3f, 3.5f, true}};  // by turns, a seed each
constexpr const char* ROUNDS[] = {"0_6", "1_6", "2_2", "3_2", "4_3", "5_3", "6_3", "7_3"};
constexpr int MOST_TURNS = 40;    // of a round
constexpr unsigned LONGEST = 60;  // seconds of real time; then it hangs

// Seed 3 gives the first temper, 4 the second and 5 the third, which alone fights rounds.
const Temper& TemperOf(uint32_t seed) { return TEMPERS[seed % std::size(TEMPERS)]; }

// A hand beside the fight's director. A step is a line: the frame, what is done, and by numbers who and whom.
class HastyHand : public Component {
 public:
  DESCRIBED_CLASS(HastyHand)
  // `given`: steps to do again; else it thinks of its own.
  void Begin(uint32_t seed, const Steps* given, const std::string& noted);

 protected:
  void OnFrame() override;

 private:
  void GiveFirstOrders();
  void DoGiven();
  void TellChanges();
  std::vector<int> Living(bool isPlayer) const;
  std::string Think();
  std::string ThinkOfSkill(int who);
  void Do(const std::string& step);
  // Whoever is stunned has no skills to choose from, nor has a player while the computer plays for him.
  bool HasCards(const AbstractFighter& who) const { return !who.SkipMyTurn() && !Combat().IsAutoModeEnabled(); }
  void Use(ActiveSkillSO& skill, AbstractFighter& executer, AbstractFighter* target, size_t cell);
  CombatManager& Combat() const { return *Get<CombatManager>(); }
  const Steps* given_ = nullptr;
  std::ofstream noted_;
  Random chance_;
  Temper temper_{};
  bool isRich_ = false;  // pays with points that he hasn't
  int frame_ = 0, next_ = 0;
  size_t done_ = 0;  // of those given
  std::map<const AbstractFighter*, std::string> told_;
};
DESCRIBE(HastyHand) { type.Base<Component>(); }

void HastyHand::Begin(uint32_t seed, const Steps* given, const std::string& noted) {
  // Only the pointer is kept, so the steps must live as long as the hand.
  given_ = given;
  noted_.open(noted);
  chance_.Seed(seed);
  temper_ = TemperOf(seed);
  // Divided by the three tempers first, so that each of them comes both ways: seeds 0 to 2 are not
  // rich, 3 to 5 are, 6 to 8 are not.
  isRich_ = seed / std::size(TEMPERS) % 2;
  Combat().OnPreparingCombat.Add(this, [this](CombatManager&) { GiveFirstOrders(); });
}

// Some are drawn long before the fight begins.
void HastyHand::GiveFirstOrders() {
  // Called by the event, since OnFrame does nothing until combat is on. Given steps that are due
  // are done here; otherwise about half of the fights begin with one order.
  std::vector<int> mine = Living(true), theirs = Living(false);
  if (given_) {
    DoGiven();
  } else if (!mine.empty() && !theirs.empty() && chance_.Chance(0.5f)) {
    int who = chance_.Pick(mine), whom = chance_.Pick(theirs);
    Do(std::to_string(frame_) + " order " + std::to_string(who) + " " + std::to_string(whom));
  }
}

void HastyHand::OnFrame() {
  // Counted outside combat too, so that the number in a step means the same frame when it is done
  // again.
  ++frame_;
  if (!Combat().IsInCombat()) return;
  if (given_) {
    TellChanges();
    DoGiven();
  } else if (frame_ >= next_) {
    float patience = std::pow(chance_.Value(), 3.0f);  // rarely much
    // The cube keeps most waits short: for the first temper a draw of 0.5 gives 0.125, which is
    // 1.5 + 6.5 * 0.125 = 2.31 seconds or 138 frames. The next moment is set before he thinks, so
    // he also waits when nothing comes to his mind.
    next_ = frame_ + int(60 * (temper_.shortest + (temper_.longest - temper_.shortest) * patience));
    if (std::string step = Think(); !step.empty()) Do(std::to_string(frame_) + " " + step);
  }
}

void HastyHand::DoGiven() {
  // Each line must begin with its frame, which stoi reads up to the blank. Whatever is due by now
  // is done, not only what fits this very frame, so steps are caught up with in their order. done_
  // is shared by both callers, and no step is done twice.
  for (; done_ < given_->size() && std::stoi((*given_)[done_]) <= frame_; ++done_) Do((*given_)[done_]);
}

// For whoever looks for the cause of a fault.
void HastyHand::TellChanges() {
  std::map<const AbstractFighter*, std::string> now;
  for (const AbstractFighter* f : Combat().GetFighters())
    now[f] = f->Fsm->GetCurrentState()->GetName() + (f->IsMyTurn() ? "* " : " ") + f->GetPoint().ToString() + " " +
             std::string(f->MyAnimator->Current().name);
  for (const ActionController* action : World::Get().FindAll<ActionController>())
    if (action->AlreadyStarted && !action->HasFinished() && !dynamic_cast<const PassiveActionController*>(action))
      now[action->Executer] += " " + action->object->name;
  // The exchange keeps the new text and hands back the old, so a fighter is logged only when
  // something about him has changed. An action without an executer lands under null and is passed
  // over.
  for (auto& [fighter, text] : now)
    if (fighter && std::exchange(told_[fighter], text) != text)
      Log::Info("{0} {1}: {2}", frame_, fighter->object->name, text);
}

std::vector<int> HastyHand::Living(bool isPlayer) const {
  // Places in GetFighters and not pointers, because steps name fighters by number and Do looks
  // them up in the same list.
  std::vector<int> found;
  auto& all = Combat().GetFighters();
  for (int i = 0; i < int(all.size()); ++i)
    if (!all[i]->IsDead() && !all[i]->m_isBanner && all[i]->IsPlayer() == isPlayer) found.push_back(i);
  return found;
}

std::string HastyHand::Think() {
  std::vector<int> mine = Living(true), theirs = Living(false);
  if (mine.empty() || theirs.empty()) return "";
  int who = chance_.Pick(mine), whom = chance_.Pick(theirs), what = chance_.Range(0, 4000);
  // Each call takes its share off the same draw: 0 to 499 is an order, up to 999 a tap, up to 1199
  // a cancel, up to 1319 auto, and 1320 alone a surrender. The rest, about two thirds, goes to a
  // skill, so a new row takes its share from there.
  auto comes = [&](int often) { return (what -= often) < 0; };
  std::string both = std::to_string(who) + " " + std::to_string(whom);
  if (comes(500)) return "order " + both;
  if (comes(500)) return "tap " + both;
  if (comes(200)) return "cancel " + std::to_string(who);
  if (comes(120)) return "auto";
  if (comes(1)) return "surrender";
  return ThinkOfSkill(who);
}

std::string HastyHand::ThinkOfSkill(int who) {
  CombatManager& combat = Combat();
  AbstractFighter& executer = *combat.GetFighters()[who];
  if (executer.activeSkills.empty() || !HasCards(executer)) return "";
  SkillsManager& skills = *combat.Arena.SkillsManager;
  ActiveSkillSO& skill = *chance_.Pick(executer.activeSkills);
  bool canPay = skills.GetSkillFinalCost(executer, skill) <= combat.skillPointsManagerPlayer->SkillPoints;
  // One who is rich also tries what he can't pay for, as long as GetSkillUses gives less than 2
  // for it.
  if (!canPay && !(isRich_ && skills.GetSkillUses(executer, skill) < 2)) return "";
  // A cell for a skill on the floor, else replaced below by a fighter's number. It is drawn in
  // both cases, so leaving it out would shift all later choices of that seed.
  int goal = chance_.Range(0, int(combat.Arena.Grid->Cells().size()));
  if (skill.skillTarget != SkillTarget::FLOOR) {
    auto targets = skills.GetAvailableTargets(skill, executer, skill.skillTarget);
    if (targets.empty()) return "";
    goal = int(std::ranges::find(combat.GetFighters(), chance_.Pick(targets)) - combat.GetFighters().begin());
  }
  return "use " + std::to_string(who) + " " + std::to_string(goal) + " " + skill.ID();
}

void HastyHand::Do(const std::string& step) {
  // Written and flushed before it is done: if the step brings the process down, it is the last
  // line in the file.
  noted_ << step << std::endl;
  std::istringstream words(step);
  int frame = 0;
  size_t who = 0, goal = 0;
  std::string what, skill;
  // `120 use 2 5 ID` gives who 2 and goal 5, and the rest of the line is the skill. Numbers that a
  // step lacks, as in `auto` or `cancel 3`, stay 0.
  std::getline(words >> frame >> what >> who >> goal >> std::ws, skill);
  CombatManager& combat = Combat();
  if (what == "auto") return combat.SwitchAutoMode();
  if (what == "surrender") return combat.Surrender();
  SoftOrderSystem& orders = *combat.Arena.SoftOrderSystem;
  auto& all = combat.GetFighters();
  // Somebody may have fallen, when steps before it were left out.
  auto living = [&all](size_t i) { return i < all.size() && !all[i]->IsDead() ? all[i] : nullptr; };
  // For a skill on the floor `goal` is a cell, so `target` is then whoever happens to have that
  // number, or null. Use puts him aside.
  AbstractFighter *doer = living(who), *target = living(goal);
  if (!doer) return;
  if (what == "cancel")
    orders.CancelOrder(*doer);
  else if (what == "use")
    Use(*Assets::Load<ActiveSkillSO>("Skills/Active/" + skill), *doer, target, goal);
  else if (what == "tap" && target)
    orders.RegisterTapOrder(OrderTargetType::Enemy, target->GetPoint());
  else if (target)
    orders.RegisterOrder(OrderTargetType::Enemy, *doer, target->GetPoint(), combat.Arena.TurnsManager->StepCount,
                         false);
}

void HastyHand::Use(ActiveSkillSO& skill, AbstractFighter& executer, AbstractFighter* target, size_t cell) {
  Arena& arena = Combat().Arena;
  bool isOnFloor = skill.skillTarget == SkillTarget::FLOOR;
  // Asked again although ThinkOfSkill has done so: a given step may meet a fighter who is stunned
  // this time, or a computer that plays for him.
  if (!HasCards(executer) || (!isOnFloor && !target)) return;
  vec3 place = isOnFloor ? arena.Grid->Cells()[cell]->Position() : target->object->Position();
  if (isOnFloor) target = nullptr;
  // An empty answer means that nothing speaks against it. Otherwise the step passes without
  // effect.
  if (arena.SkillsManager->CanApplySkill(skill, place, &executer, target, false).empty())
    arena.SkillsManager->ApplyActiveSkill(skill, executer, target, place, false, false);
}

ArenaFight::Snapshot PrepareRounds(uint32_t seed) {
  static const auto missions = [] {
    auto all = CampaignMatch::All();
    std::erase_if(all, [](auto* mission) { return mission->mode != MatchMode::ROUNDS; });
    return all;
  }();
  // Seeds go through all missions before the difficulty changes. With 5 missions, seed 7 is the
  // one at index 2 with difficulty 1, and after three difficulties it begins anew.
  auto difficulty = MatchDifficulties(seed / missions.size() % 3);
  auto match = ArenaFight::Prepare(*missions[seed % missions.size()], difficulty, seed);
  for (auto& [id, fighter] : match->playerInfo->fighters) TeamFights::GiveSkills(*fighter);
  return match;
}

// What every fight loads, the processes have from here.
void LoadOnce() {
  // The first call does the work, later ones find it done. Rounds are only prepared here, while a
  // team fight is run to its end; how it ends does not matter.
  static const bool isLoaded = [] {
    World world;
    Log::Silence silence;
    PrepareRounds(1);
    return ArenaFight(TeamFights::Prepare(1)).Run();
  }();
  (void)isLoaded;
}

std::string FirstError(const Log::Capture& log) {
  for (auto& line : log.Lines())
    if (line.level == LogLevel::Error) return line.text;
  return "";
}
}  // namespace

bool HastyFight::HasRounds() const { return TemperOf(seed_).fightsRounds; }

std::string HastyFight::Play(const Steps* steps) {
  LoadOnce();
  Clear();
  std::string fault = folder_ + "/fault";
  auto [code, death] = Live([&] {
    alarm(LONGEST);
    Files::SetDataFolder(folder_ + "/data");
    std::ofstream out(fault);
    out << Fight(steps);
    // Nothing written means that Fight found no fault. Only then is the film worth a run, and
    // fights with rounds record none. Both runs share the one alarm.
    if (out.tellp() == 0 && !HasRounds()) out << ShowFilm();
    return 0;
  });
  // A process that died may have left the file empty or half written, so its death is told
  // instead.
  return death.empty() ? *Files::Read(fault) : death;
}

std::string HastyFight::Fight(const Steps* steps) const {
  World world;
  // Captures from before the match is prepared, so that errors logged there count as well.
  Log::Capture log;
  auto match = HasRounds() ? PrepareRounds(seed_) : TeamFights::Prepare(seed_);
  if (!HasRounds()) MatchBook::recordFile = Film();
  int power = match->playerInfo->fighters.begin()->second->power;
  ArenaFight fight(match);
  // One gladiator in reserve for each round, the four types by turns, as strong as the first of
  // the player's own.
  for (int i = 0; i < match->maxRounds; ++i) {
    fight.reserve.push_back(ArenaFight::MakeGladiator(FighterTypes(i % 4), power, match->lootMetaLevel));
    TeamFights::GiveSkills(*fight.reserve.back());
  }
  FightWatch watch(fight.Combat());
  fight.Combat().object->Add<HastyHand>().Begin(seed_, steps, folder_ + "/steps");
  if (!fight.Run()) return "nobody wins";
  // Three rounds may take 120 turns; a match with maxRounds 0 still has 40.
  if (fight.Turns() > MOST_TURNS * std::max(1, match->maxRounds))
    return "it takes " + std::to_string(fight.Turns()) + " turns";
  return FirstError(log);
}

// As it is written down, so that it can be looked at with --from.
std::string HastyFight::ShowFilm() const {
  World world;
  Log::Capture log;
  // No hand is added here: what happens must come from the record alone. FightWatch looks on
  // again, and an error in the log is a fault even if the film goes as recorded.
  ArenaFight film(ArenaFight::ReadRecord(Film()));
  FightWatch watch(film.Combat());
  if (!film.Run() || !film.WentAsRecorded()) return "its film goes another way: " + FirstError(log);
  return FirstError(log);
}

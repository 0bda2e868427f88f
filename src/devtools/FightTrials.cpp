// Trying things out in the fight that runs: blows, skills, ways across the grid, and how it would end.
#include "data/matches/MatchSnapshot.h"
#include "devtools/DeveloperMenu.h"
#include "devtools/Panel.h"
#include "devtools/TheFight.h"
#include "devtools/ThePlayer.h"
#include "engine/base/guid.h"
#include "engine/base/log.h"
#include "engine/render/cloud_view.h"
#include "engine/ui/canvas.h"
#include "engine/ui/follow.h"
#include "engine/ui/text.h"
#include "engine/world/world.h"
#include "flow/SceneOperations.h"
#include "rules/fight/LifeModule.h"
#include "rules/fight/QevGrid.h"
#include "rules/fight/hex/HexKit.h"
#include "rules/fight/hex/HexSearch.h"
#include "rules/fight/skills/SkillsManager.h"
#include "rules/matches/simulation/CombatSimulator.h"
#include "windows/fight/ArenaFloor.h"
#include "windows/fight/ArenaTaps.h"
#include "windows/fight/playing/ArenaPointer.h"

// Shows the arena's cells in the colours that the grid gives them, and words on some. Takes taps on them from the
// beginning of the fight on, also while it stands still.
class ArenaCells : public Component {
 public:
  static constexpr Colour PLAIN{0.1f, 0.5f, 0.55f, 0.5f};
  static constexpr int ORDER = -1;  // below what players see
  static ArenaCells& OfTheFight();
  DESCRIBED_CLASS(ArenaCells)

  void Write(const QevGridCell& cell, const std::string& words);
  void Erase() {
    // Walks over a copy, since destroying the children can change the list they are in.
    for (Object* words : std::vector(object->Children())) words->Destroy();
  }

 protected:
  void OnCreate() override { taps_ = object->GetOrAdd<ArenaTaps>(); }
  void OnLateFrame() override;

 private:
  Ref<ArenaTaps> taps_;
  // Whether the cells were painted in the last frame. It lets the floor be wiped once more after
  // the grid has been hidden.
  bool isShown_ = false;
};
DESCRIBE(ArenaCells) { type.Base<Component>(); }

// Reuses the component that the world already has, so it can be called at any time without a
// second canvas appearing.
ArenaCells& ArenaCells::OfTheFight() {
  if (auto* cells = World::Get().Find<ArenaCells>()) return *cells;
  return Canvas::Make("Cells", ORDER).object->Add<ArenaCells>();
}

// The words are children of this component's object, which is how Erase finds them all. They
// follow the grid's object at the cell's distance from it, with the text centred on that point.
void ArenaCells::Write(const QevGridCell& cell, const std::string& words) {
  Object& place = World::Get().Create("cell", object);
  auto& text = place.Add<Text>();
  text.text = words;
  text.style = "inScene";
  text.anchor.pivot = vec2(0.5f);
  auto& follow = place.Add<Follow>();
  follow.target = TheFight::Running().Arena.Grid->object;
  follow.offset = cell.Position() - follow.target->Position();
}

void ArenaCells::OnLateFrame() {
  CombatManager* fight = CombatManager::Instance;
  QevGrid* grid = fight ? fight->Arena.Grid : nullptr;
  ArenaFloor* floor = ArenaFloor::Instance;
  // Without a running fight or a floor there is nothing to paint, and taps are not looked at.
  if (!grid || !floor) return;
  // Taps before the fight has begun are left alone, and one that gives no point on the floor
  // clicks nothing.
  auto tapped = taps_->WasTapped() && fight->IsInCombat() ? ArenaPointer::Floor() : std::nullopt;
  if (tapped) grid->Click(HexCoord::AtPosition(*tapped));  // which may stop the fight: its colours are shown first
  // Wipes before each new painting, and one last time in the frame after hiding. From then on the
  // floor is left to others.
  if (grid->showGrid || isShown_) floor->Wipe();
  isShown_ = grid->showGrid;
  if (!isShown_) Erase();
  if (isShown_)
    for (const QevGridCell* cell : grid->Cells()) {
      // A cell counts as coloured only if it is more opaque than the grid's default; the others
      // get PLAIN, so that the whole grid can be seen.
      bool hasColour = cell->GetColor().a > grid->defaultColor.a;
      floor->Paint(cell->hexCoord, hasColour ? cell->GetColor() : PLAIN);
    }
}

namespace {
// Turning the grid on only sets its state. The component has to exist as well, since it does the
// painting.
void ShowCells(bool on) {
  TheFight::Running().Arena.Grid->ToggleGrid(on);
  ArenaCells::OfTheFight();
}
// Always turns the present state round; the "Grid" switch of the fight's page relies on that.
CHEAT("Cells", "") { ShowCells(!TheFight::Running().Arena.Grid->showGrid); }

// What the next taps on the arena's cells are for; another use of them ends the one before.
std::unique_ptr<Scope> taps;
void OnTaps(std::function<void(HexCoord)> use) {
  // Replacing the scope drops the former one with its listener, so this must come before the new
  // use is added.
  taps = std::make_unique<Scope>();
  TheFight::Running().Arena.Grid->OnCellClicked.Add(taps.get(), std::move(use));
}

constexpr Colour GREEN{0, 1, 0, 0.7f}, BLUE{0.2f, 0.4f, 1, 0.7f}, BLACK{0, 0, 0, 0.7f}, WHITE{1, 1, 1, 0.9f};

// The straight line from a fighter to a cell, as charges and throws see it.
class RectLineTester {
 public:
  // The constructor does all the work and the object is not needed afterwards: what stays is the
  // paint, the words, the log and a line that fades from the world after its seconds. Old colours
  // and words go first, or they would mix with the new ones.
  RectLineTester(AbstractFighter& fighter, HexCoord target, bool superCover)
      : grid_(*TheFight::Running().Arena.Grid), fighter_(fighter), start_(fighter.GetPoint()), target_(target) {
    grid_.ClearColor();
    ArenaCells::OfTheFight().Erase();
    Draw();
    line_ = HexKit::Line(start_, target_, superCover);
    // With the target added the line has at least one cell, whatever HexKit returns.
    line_.push_back(target_);
    Paint(target_, GREEN);
    Log::Info("RECT LINE NODES: (WITH TARGET ADDED){0}", line_.size());
    ShowCandidates();
    // A target outside the grid still shows the candidates, but no path or approach is looked for.
    if (!grid_.GetCell(target_)) return;
    // Has to run before ShowApproaches, which works on the line as this may have shortened it.
    FindPath();
    ShowApproaches();
    grid_.ResetForNewRound();
  }

 private:
  void Draw() const {
    constexpr float SECONDS = 8;
    const vec3 above{0, 0.1f, 0};
    Object& drawn = World::Get().Create("line");
    auto& line = drawn.Add<LineView>();
    line.points = {QevGrid::GetPosition(start_) + above, QevGrid::GetPosition(target_) + above};
    line.from = line.to = GREEN;
    drawn.Destroy(SECONDS);
  }
  void Paint(HexCoord at, Colour colour) {
    // Cells of the line that lie outside the grid are passed over.
    if (QevGridCell* cell = grid_.GetCell(at)) cell->SetColor(colour);
  }
  // A place outside the grid is not free. "ignored" goes on to IsAccessible; FindPath names the
  // enemy on the target there, while the other callers ignore nobody.
  bool IsFree(HexCoord at, const AbstractFighter* ignored = nullptr) const {
    const QevGridCell* cell = grid_.GetCell(at);
    return cell && !cell->IsATrap() && cell->CanStay && cell->IsAccessible(ignored);
  }
  AbstractFighter* EnemyAt(HexCoord at) const {
    // Looks for the side opposite to the fighter, so for an enemy's line this finds the player's
    // gladiators.
    const QevGridCell* cell = grid_.GetCell(at);
    return cell ? cell->GetFighterIfAny(!fighter_.IsPlayer(), nullptr, false) : nullptr;
  }
  // Numbered along the line.
  void ShowCandidates() {
    int candidates = 0;
    for (size_t i = 0; i < line_.size(); ++i) {
      bool isFree = IsFree(line_[i]);
      Paint(line_[i], isFree ? BLUE : BLACK);
      // The number is the index on the line and not a count of free cells: if the second cell is
      // taken, the words read L0, L2 and so on.
      if (isFree) ArenaCells::OfTheFight().Write(*grid_.GetCell(line_[i]), "L" + std::to_string(i));
      candidates += isFree;
    }
    Log::Info("CANDIDATE START POINTS: {0}", candidates);
  }
  void FindPath() {
    const AbstractFighter* enemy = EnemyAt(target_);
    auto path = HexSearch().Path(
        start_, target_,
        [&](const HexPathNode&, HexCoord to) -> uint32_t {
          // Yields 1 for a free cell of the line and 0 for any other, which keeps the search from
          // leaving the line.
          return std::find(line_.begin(), line_.end(), to) != line_.end() && IsFree(to, enemy);
        },
        true);
    Log::Info("PATH: {0}", path.has_value());
    if (path) return Log::Info("PATH LENGTH: {0}", path->size());
    // Reached only without a path: the line ends before its first cell that is not free. Of five
    // cells with the third one taken, two remain.
    line_.erase(std::find_if(line_.begin(), line_.end(), [&](HexCoord at) { return !IsFree(at); }), line_.end());
    Log::Info("HEX COORDS AFTER PRUNE: {0}", line_.size());
  }
  void ShowApproaches() {
    std::vector<HexCoord> ends{start_};
    // The last two cells of what is left of the line; with one cell or none, the fighter's own
    // place stands in for them.
    if (line_.size() > 1) ends = {line_.back(), line_[line_.size() - 2]};
    Log::Info("FINAL POINTS: {0}", ends.size());
    for (HexCoord end : ends) {
      auto around = end.Neighbors();
      // An end matters only if an enemy stands next to it; the others are neither logged nor
      // painted white.
      if (std::none_of(around.begin(), around.end(), [&](HexCoord at) { return EnemyAt(at); })) continue;
      Log::Info("{0}", end.ToString());
      Paint(end, WHITE);
    }
  }

  QevGrid& grid_;
  AbstractFighter& fighter_;
  HexCoord start_, target_;
  std::vector<HexCoord> line_;
};

// To each cell that is tapped while the cells are shown; the fight stands still from then on, so that it can be read.
CHEAT("Lines from", "NAME [wide]") {
  // Kept as a reference that can be tested, because the fighter may be gone by the time a cell is
  // tapped.
  Ref<AbstractFighter> who = TheFight::Find(words.Text("name"));
  bool superCover = words.Text("", "") == "wide";
  ShowCells(true);
  OnTaps([=](HexCoord target) {
    // Hiding the cells only suspends this: the listener stays and works again once they are shown.
    if (!who || !TheFight::Running().Arena.Grid->showGrid) return;
    RectLineTester(*who, target, superCover);
    TheFight::Running().TogglePause(true);
  });
}

struct InterrumptionTester {
  static constexpr float DAMAGE = 10;

  static void InterruptWithAttack(AbstractFighter& fighter, bool killOnHit) {
    // The fighter is named as his own attacker. A deadly hit deals exactly the life he has left,
    // any other one DAMAGE.
    fighter.ApplyDamage({.attacker = &fighter, .damage = killOnHit ? fighter.MyLifeModule->GetCurrentLife() : DAMAGE});
  }
  // As if its player had ordered it.
  static void InterruptWithSkill(AbstractFighter& skillExecuter, size_t executerSkillIndex,
                                 AbstractFighter& skillTarget, bool checkForErrorsBeforeApply) {
    // The index counts from 0, and at() throws if there is no such skill. The cheat below keeps
    // the number in range beforehand.
    ActiveSkillSO& skill = *skillExecuter.activeSkills.at(executerSkillIndex);
    SkillsManager& skills = *TheFight::Running().Arena.SkillsManager;
    vec3 place = skillTarget.object->Position();
    // An empty text means that the skill can be applied. It is aimed at the place where the target
    // stands now.
    std::string why = skills.CanApplySkill(skill, place, &skillExecuter, &skillTarget, false);
    if (!why.empty() && checkForErrorsBeforeApply) throw Cheats::Fault{why};
    skills.ApplyActiveSkill(skill, skillExecuter, &skillTarget, place, false, false);
  }
};

CHEAT("Hit", "NAME [dead]") {
  AbstractFighter& who = TheFight::Find(words.Text("name"));
  InterrumptionTester::InterruptWithAttack(who, words.Text("", "") == "dead");
}

// How his next attacks come out, in turn and again from the first; without numbers the dice decide again.
CHEAT("Successes", "NAME [NUMBERS]") {
  AbstractFighter& who = TheFight::Find(words.Text("name"));
  std::vector<int> successes;
  while (words.Any()) successes.push_back(words.Number("number", -6, 5));
  // Static, so that a later call knows the listener of an earlier one and can remove it. The
  // removal concerns this fighter only; numbers given to others stay in force.
  static Scope listener;
  who.OnSuccesesCalculated.RemoveAll(&listener);
  if (successes.empty()) return;
  who.OnSuccesesCalculated.Add(&listener, [successes, next = size_t(0)](int, AbstractFighter&) mutable {
    Log::Warning("Using succes value from debug array");
    // Goes round the list: with 3 and -1 the attacks get 3, -1, 3, -1. The position lives in the
    // listener, so new numbers start from the first.
    return successes[next++ % successes.size()];
  });
}

// What speaks against it is told, unless it is to be done anyway.
CHEAT("Use skill", "NAME NUMBER [TARGET] [anyway]") {
  AbstractFighter& who = TheFight::Find(words.Text("name"));
  // Comes before the number is read, as the range from 1 to 0 would admit none.
  if (who.activeSkills.empty()) throw Cheats::Fault{"there is no active skill"};
  int number = words.Number("number", 1, int(who.activeSkills.size()));
  // Without a further word he is his own target. To use "anyway", the target has to be named
  // first.
  AbstractFighter& target = words.Any() ? TheFight::Find(words.Text("target")) : who;
  InterrumptionTester::InterruptWithSkill(who, size_t(number) - 1, target, words.Text("", "") != "anyway");
}

// The fight stands still meanwhile.
CHEAT("How it ends", "") {
  CombatManager& fight = TheFight::Running();
  // The simulation works on data generated from the fight as it stands, so the answer holds for
  // this moment only.
  auto result = CombatSimulator::SimulateMatch(CombatSimulator::GenerateSimulationData(fight));
  if (!result) throw Cheats::Fault{"one side has nobody"};
  CombatSimulator::PrintCombatSimulationResult(*result);
  fight.TogglePause(true);
  // The rows carry copies of the results and no link to the fight, so the page keeps showing what
  // was foretold when it opened.
  std::vector<Panel::Row> rows{
      {"Advantage", [advantage = result->attackerDefenderRelation] { return Log::ToText(advantage); }}};
  for (bool isPlayer : {true, false}) {
    auto& side = isPlayer ? result->attackerFighterResults : result->defenderFighterResults;
    auto fighters = fight.GetFighters(isPlayer);  // those of now: some may die while the page is open
    // Results and fighters are matched by position; the shorter of the two lists sets the end, so
    // neither is read beyond its last entry.
    for (size_t i = 0; i < std::min(side.size(), fighters.size()); ++i)
      rows.push_back({.label = TheFight::NameOf(*fighters[i]) + (isPlayer ? "" : ", enemy"),
                      .value =
                          [health = side[i].healthRemaining] {
                            // Rounded to the nearest whole: 0.456 shows as 46%.
                            return std::to_string(int(std::lround(health * 100))) + "% of its life";
                          },
                      .progress = [health = side[i].healthRemaining] { return health; }});
  }
  Panel::Open({result->attackerWon ? "You win" : "You lose", [rows] { return rows; }});
}

// From before the first round, and for nothing.
CHEAT("Fight again", "") {
  TheFight::Running();
  auto match = DeveloperMenu::FightAsItBegan();
  if (!match) throw Cheats::Fault{"a replay is not fought again"};
  if (!SceneOperations::GoToCombatScene(match)) throw Cheats::Fault{"another scene is on its way"};
  // Closed only once the scene change has been accepted, so a refusal leaves the panels where they
  // were.
  Panel::CloseAll();
}
}  // namespace

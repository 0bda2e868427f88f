/*
 * Keeps one record per fighter, holding its ring, name, feedback group and how far its life bar
 * has moved aside, and changes them as the fight goes on. Arena events create and remove these
 * things, the director's state changes decide whether names or life bars are seen, and turn steps
 * decide whose ring is bright. Records are reached through Of, which makes one when there is none.
 * After the frame's other work, names and then bars are pushed apart, using sides and shifts
 * remembered from the frame before.
 */
#include "windows/fight/playing/FighterWidgets.h"

#include "engine/render/model_view.h"
#include "engine/ui/ui.h"
#include "engine/world/tween.h"
#include "engine/world/world.h"
#include "rules/fight/TargetBanner.h"
#include "rules/fight/TurnsManager.h"
#include "rules/matches/CombatManager.h"
#include "windows/common/tooltips/QevTooltip.h"
#include "windows/fight/NewCombatHud.h"
#include "windows/fight/playing/FightHud.h"
#include "windows/fight/playing/TurnOrder.h"

DESCRIBE(FighterWidgets) {
  type.Base<Component>();
  FIELDS(lifeBar, fighterNameInfo, skillsUiFeedbackGroup, actionWorldIcon, floorParts);
}

using ColorScheme = FighterWorldMarker::ColorScheme;

namespace {
constexpr vec2 BAR{86, 18};            // with some air
constexpr float GIVES_WAY = 12;        // of its way a second
constexpr float FOOT = 220, TOP = 56;  // of the screen while gladiators are placed
constexpr float BANNER_AREA = 2, BANNER_LANDS = 0.3f, BANNER_FADES = 0.3f;
}  // namespace

void FighterWidgets::OnCreate() {
  instance_ = *this;
  floor_ = World::Get().Create("Marks of the fight");
  CombatManager* combat = CombatManager::Instance;
  // Without a combat none of the subscriptions below are made; only the instance and the floor
  // object exist.
  if (!combat) return;
  combat->Arena.OnFighterAdded.Add(this, &FighterWidgets::HandleOnFighterAdded);
  combat->Arena.OnFighterRemoved.Add(this, &FighterWidgets::HandleOnFighterRemoved);
  combat->Fsm->OnStateChange.Add(this, &FighterWidgets::ListenCombatStateChanges);
  TurnsManager::OnTurnStepStarts.Add(this, &FighterWidgets::TurnsManager_OnTurnStepStarts);
  TurnsManager::OnTurnStepEnds.Add(this, &FighterWidgets::TurnsManager_OnTurnStepEnds);
  TargetBanner::Planted.Add(this, &FighterWidgets::BannerPlanted);
  ListenToSkills();
}

void FighterWidgets::OnDestroy() {
  // The floor object was created apart from this component's own object, so it has to be destroyed
  // here by hand.
  if (floor_) floor_->Destroy();
}

// Collects the names on show with the side each had last time, lets PlaceNames choose their
// places, then writes back the side and the distance from the tag's own place. Entry i of owners
// and names must mean the same fighter, so skip a fighter before either push, not between them.
void FighterWidgets::SetNamesApart() {
  std::vector<Carried*> owners;
  std::vector<NamePlace> names;
  for (Carried& c : fighters_)
    if (c.fighter && c.ShowsName()) {
      auto* tag = c.name->Get<FighterFloatingWidget>();
      Area body = tag->Body();
      if (body.h <= 0) continue;  // behind the camera
      owners.push_back(&c);
      names.push_back({body, c.name->Get<Rect>()->Size(), tag->Place().y, c.nameSide});
    }
  vec2 screen = Ui::Get().Screen().size;
  std::vector<Area> covered;
  if (NewCombatHud* hud = NewCombatHud::Instance) covered = hud->Taken();
  // The head and foot of the screen are closed to names: at a height of 1080 the foot begins at
  // 860, and the head ends at 56.
  covered.insert(covered.end(), {{0, screen.y - FOOT, screen.x, FOOT}, {0, 0, screen.x, TOP}});
  PlaceNames(names, screen, covered);
  for (size_t i = 0; i < names.size(); ++i) {
    auto* tag = owners[i]->name->Get<FighterFloatingWidget>();
    owners[i]->nameSide = names[i].side;
    tag->away = names[i].middle - tag->Place();
  }
}

// Works like the names, but PlaceBars also gets the last shift, the time waited and the length of
// this step. Only active bars take part, so a hidden one keeps its old shift until it is seen
// again.
void FighterWidgets::SetBarsApart() {
  std::vector<std::pair<Carried*, FighterFloatingWidget*>> owners;
  std::vector<BarPlace> bars;
  for (Carried& c : fighters_)
    if (LifeBar* bar = c.fighter && c.marker ? c.marker->GetLifeBar() : nullptr; bar && bar->object->IsActive()) {
      auto* widget = bar->Get<FighterFloatingWidget>();
      owners.push_back({&c, widget});
      bars.push_back({Area::Around(widget->Place(), BAR.x, BAR.y), widget->Head(), c.barShift, c.barWaited});
    }
  std::vector<Area> covered;
  if (NewCombatHud* hud = NewCombatHud::Instance) {
    covered = hud->TakenAbove();
    if (TurnOrder* order = hud->fight->Get<FightHud>()->turnOrder; order->object->IsActive())
      covered.push_back(order->Get<Rect>()->OnCanvas());
  }
  PlaceBars(bars, covered, Step());
  // The part of the remaining way covered in this frame: at 60 frames a second 12 / 60 = 0.2. The
  // cap at 1 keeps a frame longer than a twelfth of a second from carrying the bar past its goal.
  float share = std::min(1.0f, Step() * GIVES_WAY);
  for (size_t i = 0; i < bars.size(); ++i) {
    auto& [carried, widget] = owners[i];
    carried->barShift = bars[i].shift;
    carried->barWaited = bars[i].waited;
    widget->away = glm::mix(widget->away, bars[i].shift, share);
    // What acts on the fighter takes the eased offset too, not the goal, so that it moves in step
    // with the bar.
    if (SkillsUiFeedbackGroup* group = carried->feedback) group->away = widget->away;
  }
}

bool FighterWidgets::ShowsWhatActsOn(const AbstractFighter& fighter) const {
  return std::ranges::any_of(
      fighters_, [&](const Carried& c) { return c.fighter == &fighter && c.feedback && c.feedback->IsAnyShown(); });
}

// Gives the eased offset as it is now on the bar, and zero for a fighter without a marker or bar.
vec2 FighterWidgets::LifeGaveWay(const AbstractFighter& fighter) const {
  for (const Carried& c : fighters_)
    if (LifeBar* bar = c.fighter == &fighter && c.marker ? c.marker->GetLifeBar() : nullptr)
      return bar->Get<FighterFloatingWidget>()->away;
  return vec2(0);
}

void FighterWidgets::OnLateFrame() {
  SetNamesApart();
  SetBarsApart();
}

// Asking is enough to add an empty record. Records of fighters that no longer exist are dropped
// only just before a new one is added. Both steps can move the others in the vector, so a Carried&
// must not be kept across a call that may meet a new fighter.
FighterWidgets::Carried& FighterWidgets::Of(AbstractFighter& fighter) {
  for (Carried& c : fighters_)
    if (c.fighter == &fighter) return c;
  std::erase_if(fighters_, [](auto& c) { return !c.fighter; });
  return fighters_.emplace_back(Carried{.fighter = fighter});
}

Object& FighterWidgets::CreateOnFloor(const char* part) {
  Object& made = World::Get().Instantiate(*Assets::Template(floorParts)->Find(part), floor_);
  made.SetActive(true);
  return made;
}

// Belongs to no fighter and has no record, so GetMarkers does not list it. It starts switched off,
// and whoever asked for it has to activate it.
FighterWorldMarker& FighterWidgets::CreateFreeMarker(const std::string& name) {
  auto& marker = *CreateOnFloor("Marker").Get<FighterWorldMarker>();
  marker.object->name = name;
  marker.Initialize(ColorScheme::Neutral, nullptr);
  marker.object->SetActive(false);
  return marker;
}

SkillLineController& FighterWidgets::CreateLine() {
  auto& line = *CreateOnFloor("Line").Get<SkillLineController>();
  line.Disable();
  return line;
}

// Null in gives null out. A marker made here starts with its life bar hidden.
FighterWorldMarker* FighterWidgets::GetFighterMarker(AbstractFighter* who, bool createIfDontExist) {
  if (!who) return nullptr;
  FighterWorldMarker* marker = Of(*who).marker;
  return marker || !createIfDontExist ? marker : &CreateOrInitializeMarker(*who, true, false);
}

// With create, the old marker and its bar are destroyed and new ones made. Without it, a standing
// marker is only set up again and keeps its bar, because Initialize ignores a null bar; a missing
// one is still made.
FighterWorldMarker& FighterWidgets::CreateOrInitializeMarker(AbstractFighter& fighter, bool create, bool toggleLife) {
  Ref<FighterWorldMarker> marker = Of(fighter).marker;
  if (create) RemoveMarker(&fighter);
  LifeBar* bar = nullptr;
  if (create || !marker) {
    marker = CreateOnFloor("Marker").Get<FighterWorldMarker>();
    // Looked up again instead of holding a reference from above, since RemoveMarker goes through
    // Of as well.
    Of(fighter).marker = marker;
    // A banner has a ring but no life to show.
    if (!fighter.m_isBanner) {
      bar = &World::Get().Instantiate(*lifeBar, object);
      bar->object->SetSiblingIndex(0);
      bar->object->SetActive(true);
      bar->Initialize(fighter);
    }
  }
  marker->Initialize(fighter.IsPlayer() ? ColorScheme::Friend : ColorScheme::Enemy, &fighter, bar);
  // Has to come after Initialize, which gives the marker the fighter and bar that ToggleLifeBar
  // needs.
  marker->ToggleLifeBar(toggleLife);
  return *marker;
}

void FighterWidgets::RemoveMarker(AbstractFighter* who) {
  if (!who) return;
  // The record is cleared before anything is destroyed, so nobody finds a dying marker through it.
  Ref<FighterWorldMarker> marker = std::exchange(Of(*who).marker, nullptr);
  if (!marker) return;
  // The bar hangs under this component's object and not under the marker, so it needs a Destroy of
  // its own.
  if (LifeBar* bar = marker->GetLifeBar()) bar->object->Destroy();
  marker->object->Destroy();
}

std::vector<FighterWorldMarker*> FighterWidgets::GetMarkers() const {
  std::vector<FighterWorldMarker*> all;
  for (const Carried& c : fighters_)
    if (c.fighter && c.marker) all.push_back(c.marker);
  return all;
}

// Leaves alone the dead and markers under custom management, such as a planted banner's, whose
// opacity is driven by a tween. Otherwise the ring gets 1 for the acting fighter while nobody
// aims, and 0.5 in other cases.
void FighterWidgets::ResetMarker(AbstractFighter& fighter) {
  FighterWorldMarker* marker = GetFighterMarker(&fighter, false);
  if (!marker || fighter.IsDead() || marker->HasCustommanagement()) return;
  marker->SetScheme(fighter.IsPlayer() ? ColorScheme::Friend : ColorScheme::Enemy);
  marker->DefaultMarker(acting_ == &fighter && !somebodyAims ? 1 : 0.5f);
}

void FighterWidgets::TurnsManager_OnTurnStepStarts(ITurnTarget* target) {
  // A turn target that is no fighter leaves acting_ empty.
  acting_ = dynamic_cast<AbstractFighter*>(target);
  if (acting_) ResetMarker(*acting_);
}
void FighterWidgets::TurnsManager_OnTurnStepEnds(ITurnTarget* target) {
  // Cleared before the reset, or ResetMarker would still take him for the acting one and leave his
  // ring bright.
  acting_ = nullptr;
  if (auto* fighter = dynamic_cast<AbstractFighter*>(target); fighter && fighter->IsAlive()) ResetMarker(*fighter);
}

// In its side's colour; how far it reaches lights up when it touches the ground.
void FighterWidgets::BannerPlanted(TargetBanner& banner, int) {
  if (auto* cloth = banner.object->GetInChildren<ModelView>()) cloth->swaps = "team:" + banner.ClothColour();
  Ref<FighterWorldMarker> marker = CreateOrInitializeMarker(banner.Fighter(), true, false);
  // Keeps ResetMarker from overwriting the opacity while the tween runs.
  marker->SetCustomManagement();
  marker->SetArea(BANNER_AREA, ColorScheme::NoChange);
  // Takes away the resting ring that SetArea has switched on, so only the circle of reach remains.
  marker->ToggleDefaultMarker(false);
  // SetArea leaves the opacity at 0.5, so this must follow it, or the circle would be seen before
  // the banner lands.
  marker->SetOpacity(0);
  auto set = [marker](float opacity) { marker->SetOpacity(opacity); };
  Tweens::To(
      *marker, [] { return 0.0f; }, set, 1, BANNER_FADES)
      .Delay(BANNER_LANDS)
      .Loops(2, true)
      .OnComplete([marker] { marker->object->Destroy(); });
}

// Names.

void FighterWidgets::CreateFighterNameInfoCopy(AbstractFighter& target) {
  // A fighter has at most one name, so an earlier copy goes first.
  RemoveName(Of(target));
  FighterNameInfo& info = World::Get().Instantiate(*fighterNameInfo, object);
  info.Initialize(target);
  Of(target).name = info;
  // The name stands where the feedback group would be.
  if (auto& feedback = Of(target).feedback) feedback->object->SetActive(false);
}

bool FighterWidgets::Carried::ShowsName() const { return name && name->object->IsActive(); }

void FighterWidgets::RemoveName(Carried& carried) {
  if (carried.name) carried.name->object->Destroy();
  carried.name = nullptr;
}

// Later everybody knows the names, and wants to see who is hurt.
bool FighterWidgets::IsFirstPlacement() {
  const CombatManager& combat = *CombatManager::Instance;
  // A first round fought again does not count here, though HandleOnFighterAdded still makes names
  // for it; the idle state then does not switch them on.
  return combat.Arena.RoundIndex == 0 && !combat.IsRoundRetry;
}

// The flags player and enemy choose whose names change. Life bars go off in both directions, so
// after hiding names the caller has to bring them back, through ToggleMarkers or
// CreateOrInitializeMarker.
void FighterWidgets::ToggleNames(bool toggle, bool player, bool enemy) {
  for (Carried& c : fighters_) {
    if (!c.fighter || !c.name || c.fighter->IsDead() || !(c.fighter->IsPlayer() ? player : enemy)) continue;
    c.name->object->SetActive(toggle);
    if (c.marker) c.marker->ToggleLifeBar(false);
    if (c.feedback) c.feedback->object->SetActive(!toggle);
  }
}

void FighterWidgets::ToggleMarkers(bool on) {
  for (Carried& c : fighters_) {
    // Where a name is shown the ring still comes on, but the life bar and feedback stay hidden
    // beneath it.
    bool isSeen = on && !c.ShowsName();
    if (c.feedback) c.feedback->object->SetActive(isSeen);
    if (!c.fighter || !c.marker) continue;
    // ResetMarker looks the fighter up through Of, which finds this very record and adds none, so
    // the loop's reference stays good.
    if (on)
      ResetMarker(*c.fighter);
    else
      c.marker->ToggleOff();
    c.marker->ToggleLifeBar(isSeen && !c.fighter->IsDead());
  }
}

// Fighters and the director's states.

void FighterWidgets::HandleOnFighterAdded(AbstractFighter& fighter, bool isPlayer) {
  bool isFirstRound = CombatManager::Instance->Arena.RoundIndex == 0;  // also when it is fought again
  // In later rounds no name is made, so the life bar is on from the start.
  CreateOrInitializeMarker(fighter, true, !isFirstRound);
  if (isFirstRound) CreateFighterNameInfoCopy(fighter);
  if (!isPlayer) fighter.OnClickedUp.Add(this, &FighterWidgets::FighterClicked);
  // Whoever joins during the intro has missed the hiding done when that state began, so it is
  // repeated.
  if (!CombatManager::Instance->IsIn(CombatManager::Instance->introState)) return;
  ToggleNames(false);
  ToggleMarkers(false);
}

// Empties the record but does not erase it; Of drops it once the fighter is gone.
void FighterWidgets::HandleOnFighterRemoved(AbstractFighter& fighter, bool) {
  RemoveName(Of(fighter));
  RemoveMarker(&fighter);
  RemoveUiSkillsFeedbackGroup(fighter);
}

void FighterWidgets::FighterClicked(AbstractFighter& fighter) {
  CombatManager& combat = *CombatManager::Instance;
  if (!combat.IsIn(combat.idleState) && !combat.IsIn(combat.placeFighterState)) return;
  const Carried& carried = Of(fighter);
  if (!carried.marker) return;  // he has fallen
  // The tooltip hangs on whichever of the two now stands over the fighter.
  Object& anchor = carried.ShowsName() ? *carried.name->object : *carried.marker->GetLifeBar()->object;
  FighterNameInfo::Explain(fighter, anchor);
  ToolTipManager::ShowToolTip("FighterTooltip", *anchor.Get<Rect>(), {}, TOOLTIP_POSITION::MiddleLeft);
}

void FighterWidgets::ListenCombatStateChanges(FSM::FSMState*, FSM::FSMState* now) {
  CombatManager& combat = *CombatManager::Instance;
  if (now == &combat.introState) {
    ToggleNames(false);
    ToggleMarkers(false);
  } else if (now == &combat.idleState) {
    // The order matters: ToggleMarkers lights the bars of fighters whose names are still hidden,
    // and ToggleNames then puts those bars out again as it shows the names.
    ToggleMarkers(true);
    if (IsFirstPlacement()) ToggleNames(true);
  } else if (now == &combat.combatState) {
    SetupFightersUIWhenCombatStarts();
  } else if (now == &combat.lastDeathState) {
    SetupFightersUIWhenCombatEnds();
  }
}

void FighterWidgets::SetupFightersUIWhenCombatStarts() {
  ToggleNames(false);
  for (AbstractFighter* fighter : CombatManager::Instance->GetFighters()) {
    // Names are hidden by now, so life bars can be shown; markers that exist are kept.
    CreateOrInitializeMarker(*fighter, false, true);
    fighter->MyLifeModule->OnKill.Add(this, &FighterWidgets::HandleFighterKilled);
    fighter->OnConditionAdded.Add(this, &FighterWidgets::Fighter_OnConditionAdded);
  }
  // Setting the markers up again has put the rings at 0.5, so the acting fighter's has to be
  // brightened once more.
  if (acting_) ResetMarker(*acting_);  // his step has begun already
}

// Takes back the two subscriptions made when combat started; keep both lists alike.
void FighterWidgets::SetupFightersUIWhenCombatEnds() {
  for (Carried& c : fighters_) {
    if (!c.fighter) continue;
    c.fighter->MyLifeModule->OnKill.Remove(this, &FighterWidgets::HandleFighterKilled);
    c.fighter->OnConditionAdded.Remove(this, &FighterWidgets::Fighter_OnConditionAdded);
  }
  for (auto* icon : World::Get().FindAll<ActionWorldIcon>()) icon->FadeAway();  // what is being done may never end
}

// The record stays behind without a marker, which is how FighterClicked knows not to answer for
// him.
void FighterWidgets::HandleFighterKilled(Object* who) {
  auto* fighter = who->Get<AbstractFighter>();
  if (!fighter) return;
  RemoveUiSkillsFeedbackGroup(*fighter);
  RemoveMarker(fighter);
  RemoveName(Of(*fighter));
}

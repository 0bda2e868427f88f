/*
 * Drives one gladiator's card in the placement list as a small state machine. Initialize ties the
 * card to a gladiator and to the limits of the match, and Refresh then works out the state from
 * tasks, health and the arena. Presses and drags move it between free, waiting and placed, while
 * events from the match report what became of the gladiator. State changes go through SetState,
 * which repaints the card. The static CurrentSelected is shared by the cards, so that one at a
 * time waits for a cell.
 */
#include "windows/fight/placing/CombatFighterInfo.h"

#include "core/texts/GladiatorName.h"
#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "engine/base/figures.h"
#include "engine/ui/display.h"
#include "engine/ui/surface.h"
#include "engine/world/tween.h"
#include "rules/city/QuickFinish.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/gladiators/classes/FighterClasses.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/PlayersReserve.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/common/prices/QevBuyHardButton.h"
#include "windows/common/thumbnails/Thumbnail.h"
#include "windows/common/tooltips/QevTooltip.h"
#include "windows/common/tooltips/QevTooltipButton.h"
#include "windows/fight/placing/FighterStatusUI.h"
#include "windows/fight/playing/ArenaPointer.h"

using Veltrin::TaskManaging::TaskManager;

DESCRIBE(CombatFighterInfo) {
  type.Base<Component>();
  FIELDS(classIcon, maxCapacityColor, fighterName, power, fighterThumbnail, life, skillPreviewSlot1, skillPreviewSlot2,
         status, hardButton, alreadyPlacedMarker, lockIcon, deadIcon, guestSign, healthAndPower);
}

namespace {
// Dereferences the instance unchecked, so callers need a running match. OnEnable and OnDisable
// test the instance themselves first.
CombatManager& Combat() { return *CombatManager::Instance; }

// Null means that the match has no entry for this class, and callers have to allow for that.
FighterClassRestrictionsSV* RestrictionOf(FighterTypes type) {
  for (auto& restriction : Combat().ClassRestrictions)
    if (restriction->fighterType == type) return restriction.get();
  return nullptr;
}

void ShowError(const std::string& text) { ErrorMessageManager::Instance().ShowError(text); }
}  // namespace

void CombatFighterInfo::OnCreate() {
  Get<VeltrinButton>()->OnClickEvent.Add(this, &CombatFighterInfo::HandleOnClickEvent);
  status->OnTaskDone.Add(this, &CombatFighterInfo::OnTaskDone);
}

void CombatFighterInfo::OnEnable() {
  if (!CombatManager::Instance) return;  // shown alone
  Combat().placeFighterState.OnFighterPlaced.Add(this, &CombatFighterInfo::OnFighterPlaced);
  Combat().Arena.OnFighterAdded.Add(this, &CombatFighterInfo::OnFighterAdded);
}
void CombatFighterInfo::OnDisable() {
  // The fighter's event is released before the check for a match, so the card lets go of him even
  // when the CombatManager is already gone.
  if (alreadyAddedFighter) alreadyAddedFighter->OnClickedUp.Remove(this, &CombatFighterInfo::OnFighterClicked);
  if (!CombatManager::Instance) return;
  Combat().placeFighterState.OnFighterPlaced.Remove(this, &CombatFighterInfo::OnFighterPlaced);
  Combat().Arena.OnFighterAdded.Remove(this, &CombatFighterInfo::OnFighterAdded);
}

// While a defence is configured, Refresh skips the checks for tasks and death, so busy or fallen
// gladiators can be placed too.
bool CombatFighterInfo::IsConfiguringDefence() const {
  return Combat().Arena.MatchSnapshot->type == MatchTypes::MULTIPLAYER_EVENT_CONFIG;
}

// Needs a running match. The restrictions are looked up before Refresh, because Refresh ends in
// OnQuantityRestrictionRefresh, which does nothing without them.
void CombatFighterInfo::Initialize(Fighter fighter) {
  fighterData = std::move(fighter);
  const FighterData& data = *fighterData;
  quantityRestriction = RestrictionOf(data.type);
  generalQuantityRestriction = RestrictionOf(FighterTypes::ALL);
  for (FighterClassRestrictionsSV* restriction : {quantityRestriction.Get(), generalQuantityRestriction.Get()})
    if (restriction) restriction->OnRefresh.Add(this, &CombatFighterInfo::OnQuantityRestrictionRefresh);
  // A quantity of 0 locks the class, while a class without a restriction stays unlocked. WhyFull
  // later reads this icon to choose its message.
  lockIcon->SetActive(quantityRestriction && quantityRestriction->quantity == 0);
  classIcon->icon = FighterClasses::GetClassSprite(data.type);
  fighterName->text = ReadableName(data);
  ShowLife(PlayersReserve::HealthOf(Combat(), data));
  life->Jump();
  ShowSkills();
  UpdateToolTip();
  Refresh(false);
}

void CombatFighterInfo::ShowLife(float health) {
  life->value = health;
  life->fill = PlayersReserve::IsFit(health) ? "green" : "red";
}

// As strong as in this match, with the bonuses of city and clan.
void CombatFighterInfo::UpdateToolTip() {
  const FighterStats* ofClass = fighterData->type == FighterTypes::HERO
                                    ? FighterManager::GetHeroStats(fighterData->name)
                                    : FighterClasses::GetFighterStats(fighterData->type);
  auto* tooltip = Get<FighterTooltipButton>();
  // Without stats or a tooltip button the shown power stays as it was.
  if (!ofClass || !tooltip) return;
  const auto& side = Combat().Arena.MatchSnapshot->playerInfo;
  tooltip->fighterData = fighterData;
  // Works on a clone, since InitializeFighterStats fills in this gladiator's values and the
  // class's own stats must not change with them.
  tooltip->fighterStats = ofClass->Clone();
  if (side) tooltip->fighterStatBonus = side->fighterStatBonus;
  FighterStatsSetUp::InitializeFighterStats(*tooltip->fighterStats, *fighterData,
                                            side ? &side->fighterStatBonus : nullptr);
  // A positive power stored with the gladiator wins; otherwise it is computed from the stats just
  // set up.
  tooltip->power = fighterData->power > 0 ? fighterData->power : tooltip->fighterStats->GetPower(false);
  power->text = Grouped(tooltip->power);
}

void CombatFighterInfo::ShowSkills() {
  Chip* slots[] = {skillPreviewSlot1, skillPreviewSlot2};
  // Both slots are emptied first, so a gladiator with fewer skills doesn't keep the icons of an
  // earlier call.
  for (Chip* slot : slots) slot->icon = slot->text = "";
  size_t shown = 0;
  for (auto& [id, level] : fighterData->activeSkills) {
    const SkillScriptableObject* skill = FighterSkills::LoadSkill(id, false);
    // Skills that can't be loaded take up no slot. With three skills of which the first is
    // unknown, the second and third fill the two slots.
    if (!skill || shown == std::size(slots)) continue;
    slots[shown]->icon = skill->spriteIcon;
    slots[shown++]->text = std::to_string(skill->GetSkillPoints(level));
  }
}

// Reads anew what the gladiator is up to.
void CombatFighterInfo::Refresh(bool healthModified) {
  // The first case that fits decides: busy with a task, fallen, standing in the arena, picked, and
  // last simply free.
  const FighterData& data = *fighterData;
  // A change of health alone doesn't need a new portrait.
  if (!healthModified)
    FighterThumbnailsDrawerHelper::DrawThumbnail(*fighterThumbnail, fighterData, "CombatFighterInfo" + data.id);
  ShowLife(PlayersReserve::HealthOf(Combat(), data));
  AbstractFighter* present = Combat().GetFighter(data.id, true);
  bool isDead = data.IsDead() || (present && present->IsDead());
  // Initialize does more than answer: it hides the hard button, looks for a running task and, if
  // there is one, sets up the status and button for it.
  if (!IsConfiguringDefence() && status->Initialize(fighterData, *hardButton)) return SetState(STATE::NOT_AVAILABLE);
  if (isDead && !IsConfiguringDefence()) return CheckLife();
  if (present) {
    // The fighter in the arena has his own health, which replaces the value shown above.
    ShowLife(present->MyLifeModule->GetPercentage());
    return AlreadyPlaced(*present);
  }
  // Refreshing the picked card gives up the choice and sends the match back to idle.
  if (CurrentSelected == this) return PlacingCancelled();
  // The card has to be NON_PLACED before the restrictions are asked, because only from there can
  // it turn into MAXIMUM_REACHED.
  SetState(STATE::NON_PLACED);
  OnQuantityRestrictionRefresh();
}

// A fallen one can be healed where there is an infirmary, but not in the middle of a match.
void CombatFighterInfo::CheckLife() {
  SetState(STATE::DEAD);
  // This offer only decides what is shown now. The button gets a function instead, so it can ask
  // for a fresh offer later.
  Offer healing = QuickFinish::OfferHealing(*fighterData);
  bool canBeHealed = !healing.refusal;
  status->SetDeadType(canBeHealed ? std::optional(healing.seconds) : std::nullopt);
  hardButton->object->SetActive(canBeHealed);
  if (canBeHealed)
    hardButton->Initialize(
        "", [fighter = fighterData] { return QuickFinish::OfferHealing(*fighter); }, [this] { StandUp(); },
        "Infirmary");
}

void CombatFighterInfo::StandUp() {
  // If the healing fails, the card stays as it is, with its button.
  if (!QuickFinish::Heal(*fighterData)) return;
  hardButton->object->SetActive(false);
  Refresh(true);
}

void CombatFighterInfo::OnTaskDone() {
  // Training or a promotion can change the stats, so the power is worked out again as well.
  UpdateToolTip();
  Refresh(true);
}

void CombatFighterInfo::HandleOnClickEvent(Object&) {
  if (state == STATE::BEING_PLACED) return;
  // Whichever card was waiting is released first. If A waits and B is pressed, A becomes free and
  // B goes on to its own case below; if A is pressed again, it is only released.
  if (CombatFighterInfo* picked = CurrentSelected) {
    picked->PlacingCancelled();
    if (picked == this) return;
  }
  switch (state) {
    case STATE::NON_PLACED:
      return WaitingTobePlaced();
    case STATE::WAITING_TO_BE_PLACED:
      return PlacingCancelled();
    case STATE::ALREADY_PLACED:
      return RemoveFighter();
    case STATE::NOT_AVAILABLE:
      return ShowError(VeltrinLocalization::Get("FIGHTER_NOT_AVAILABLE"));
    case STATE::MAXIMUM_REACHED:
      return ShowError(WhyFull());
    case STATE::BEING_PLACED:
    case STATE::DEAD:
      return;
  }
}

// Called in MAXIMUM_REACHED, which OnQuantityRestrictionRefresh sets only where
// quantityRestriction exists; hence no null check here.
std::string CombatFighterInfo::WhyFull() const {
  if (lockIcon->IsActiveSelf()) return VeltrinLocalization::Get("FIGHTER_TYPE_LOCKED");
  if (fighterData->type == FighterTypes::HERO && !quantityRestriction->IsMeetingRestriction())
    return VeltrinLocalization::Get("MAX_HEROES_CAPACITY");
  return VeltrinLocalization::Get("MAX_FIGHTERS_CAPACITY", {VeltrinLocalization::Get(EnumName(fighterData->type))});
}

void CombatFighterInfo::WaitingTobePlaced() {
  // Selected before the match changes state, so a restriction refresh in between leaves this card
  // alone.
  CurrentSelected = *this;
  SetState(STATE::WAITING_TO_BE_PLACED);
  Combat().Fsm->ChangeState(&Combat().placeFighterState, {.fighterData = fighterData});
}
void CombatFighterInfo::PlacingCancelled() {
  // Cleared first, because OnQuantityRestrictionRefresh at the end skips the selected card and
  // would leave it NON_PLACED even when the team is full.
  if (CurrentSelected == this) CurrentSelected = nullptr;
  SetState(STATE::NON_PLACED);
  Combat().Fsm->ChangeState(&Combat().idleState);
  OnQuantityRestrictionRefresh();
}

void CombatFighterInfo::AlreadyPlaced(AbstractFighter& fighter) {
  if (CurrentSelected == this) CurrentSelected = nullptr;
  alreadyAddedFighter = fighter;
  // From now on a click on the fighter in the arena takes him back, just as a press on the card
  // does.
  fighter.OnClickedUp.Add(this, &CombatFighterInfo::OnFighterClicked);
  SetState(STATE::ALREADY_PLACED);
}
void CombatFighterInfo::RemoveFighter() {
  if (alreadyAddedFighter) alreadyAddedFighter->OnClickedUp.Remove(this, &CombatFighterInfo::OnFighterClicked);
  alreadyAddedFighter = nullptr;
  // The card is free before the match drops the fighter, so a restriction refresh during the
  // removal would find a state it can judge.
  SetState(STATE::NON_PLACED);
  Combat().RemoveFighterFromTempList(fighterData->id);
}

void CombatFighterInfo::OnFighterPlaced(const FighterData& fighter, bool isPlayer) {
  // The event is not meant for one card alone, so each picks out its own gladiator by id and
  // ignores the other side.
  if (!isPlayer || fighter.id != fighterData->id) return;
  if (CurrentSelected == this) CurrentSelected = nullptr;
  SetState(STATE::BEING_PLACED);
}
void CombatFighterInfo::OnFighterAdded(AbstractFighter& fighter, bool isPlayer) {
  if (isPlayer && fighter.GetFighterId() == fighterData->id) AlreadyPlaced(fighter);
}
void CombatFighterInfo::OnFighterClicked(AbstractFighter&) {
  // While a card waits for its cell, a click on a standing fighter must not remove him.
  if (object->IsActive() && !CurrentSelected) RemoveFighter();
}

void CombatFighterInfo::OnQuantityRestrictionRefresh() {
  if (!quantityRestriction || CurrentSelected == this) return;
  // Both the class and the whole team need room. With one of two places of the class taken but the
  // team full, a free card becomes MAXIMUM_REACHED, and returns to NON_PLACED once somebody
  // leaves. Other states are not touched.
  bool hasRoom = quantityRestriction->IsMeetingRestriction() &&
                 (!generalQuantityRestriction || generalQuantityRestriction->IsMeetingRestriction());
  if (hasRoom && state == STATE::MAXIMUM_REACHED) SetState(STATE::NON_PLACED);
  if (!hasRoom && state == STATE::NON_PLACED) SetState(STATE::MAXIMUM_REACHED);
}

void CombatFighterInfo::SetState(STATE now) {
  state = now;
  ShowState();
}

void CombatFighterInfo::ShowState() {
  auto is = [this](std::initializer_list<STATE> states) {
    return std::find(states.begin(), states.end(), state) != states.end();
  };
  bool isGrey = is({STATE::NOT_AVAILABLE, STATE::MAXIMUM_REACHED, STATE::DEAD});
  // The first match wins, so the look for a test hero appears only while his card is free.
  Get<SurfaceButton>()->look = is({STATE::WAITING_TO_BE_PLACED})                  ? SurfaceLook::Picked
                               : is({STATE::BEING_PLACED, STATE::ALREADY_PLACED}) ? SurfaceLook::Placed
                               : isGrey                                           ? SurfaceLook::Locked
                               : fighterData->isHeroTestFigther                   ? SurfaceLook::New
                                                                                  : SurfaceLook::Card;
  constexpr float RAISED = 14, SECONDS = 0.12f;
  raising_.Kill();  // alone: a press that still swells the card has to let it shrink again
  raising_ = Tweens::MoveLocal(*object, {0, is({STATE::WAITING_TO_BE_PLACED}) ? -RAISED : 0, 0}, SECONDS);
  fighterThumbnail->grey = isGrey;
  classIcon->tint = is({STATE::MAXIMUM_REACHED}) ? maxCapacityColor : Colour(1, 1, 1);
  alreadyPlacedMarker->SetActive(is({STATE::ALREADY_PLACED}));
  deadIcon->SetActive(is({STATE::DEAD}));
  guestSign->SetActive(fighterData->isHeroTestFigther && !is({STATE::DEAD}));
  for (Object* part : {healthAndPower.Get(), power->object}) part->SetActive(!is({STATE::NOT_AVAILABLE, STATE::DEAD}));
  status->object->SetActive(is({STATE::NOT_AVAILABLE, STATE::DEAD}));
  life->object->SetActive(!IsConfiguringDefence());  // all who defend are sound
  // Only hides the button. In the two states left out, FighterStatusUI or CheckLife decides
  // whether it is seen.
  if (!is({STATE::NOT_AVAILABLE, STATE::DEAD})) hardButton->object->SetActive(false);
}

// Sideways the list scrolls. Upwards the gladiator comes along, also to the far side of the arena.
bool CombatFighterInfo::TakesDrag(const PointerEvent& e) {
  constexpr float FLATTEST = 0.3f;
  vec2 way = e.at - e.pressedAt;
  // Y grows downwards, so upwards is negative. Moving 10 sideways and 4 up counts as up, since 4
  // exceeds 3; 10 sideways and 2 up doesn't, unless the pointer is already above the card.
  bool goesUp = -way.y > std::abs(way.x) * FLATTEST || e.at.y < Get<Rect>()->OnCanvas().y;
  return goesUp && (state == STATE::NON_PLACED || state == STATE::WAITING_TO_BE_PLACED);
}
void CombatFighterInfo::OnDragBegin(const PointerEvent&) {
  Get<FighterTooltipButton>()->StopRoutines();  // nothing is told of it now
  if (QevTooltip* open = QevTooltip::Opened()) open->Hide(false);
  // A card picked by a press before the drag keeps its choice and needn't enter the state again.
  if (CurrentSelected == this) return;
  if (CurrentSelected) CurrentSelected->PlacingCancelled();
  WaitingTobePlaced();
}
void CombatFighterInfo::OnDragEnd(const PointerEvent&) {
  if (state != STATE::WAITING_TO_BE_PLACED) return;
  auto at = ArenaPointer::IsOverInterface() ? std::nullopt : ArenaPointer::Ground();
  // Dropping the card acts like a press on the cell below the pointer.
  if (at) Combat().Arena.Grid->Click(HexCoord::AtPosition(*at));
  // Still waiting means that nothing was placed: the pointer was over the interface, off the
  // ground or on a cell that didn't take him.
  if (state == STATE::WAITING_TO_BE_PLACED) PlacingCancelled();
}

/*
 * Drives one gladiator's card in the list from which fighters are placed. A click or an upward
 * drag picks the card and sends the director into placeFighterState with the fighter's data; the
 * director's events then report the placing, and the card ends as ALREADY_PLACED. Another click,
 * or one on the fighter in the arena, takes it back. The cards share CurrentSelected, so at most
 * one is picked at a time, and count restrictions lock or unlock those not placed.
 */
#include "combat_hud/placing/CombatFighterInfo.h"

#include "combat_hud/ArenaTaps.h"
#include "combat_hud/NewCombatHud.h"
#include "core/texts/VeltrinLocalization.h"
#include "engine/ui/display.h"
#include "engine/ui/surface.h"
#include "engine/ui/text.h"
#include "gladiators/FighterManager.h"
#include "matches/CombatManager.h"
#include "ui/VeltrinButton.h"
#include "ui/popups/ErrorMessageManager.h"
#include "ui/thumbnails/Thumbnail.h"

DESCRIBE(CombatFighterInfo) {
  type.Base<Component>();
  FIELDS(classIcon, fighterName, power, fighterThumbnail, life, alreadyPlacedMarker);
}

namespace {
CombatManager& Combat() { return *CombatManager::Instance; }

// Null means that this type has no limit of its own.
FighterClassRestrictionsSV* RestrictionOf(FighterTypes type) {
  for (auto& restriction : Combat().ClassRestrictions)
    if (restriction->fighterType == type) return restriction.get();
  return nullptr;
}
}  // namespace

void CombatFighterInfo::OnCreate() {
  Get<VeltrinButton>()->OnClickEvent.Add(this, &CombatFighterInfo::HandleOnClickEvent);
}

void CombatFighterInfo::OnEnable() {
  Combat().placeFighterState.OnFighterPlaced.Add(this, &CombatFighterInfo::OnFighterPlaced);
  Combat().OnFighterAdded.Add(this, &CombatFighterInfo::OnFighterAdded);
}
void CombatFighterInfo::OnDisable() {
  // Comes before the check below, since it needs only the fighter and not the manager, which may
  // already be gone.
  if (alreadyAddedFighter) alreadyAddedFighter->OnClickedUp.Remove(this, &CombatFighterInfo::OnFighterClicked);
  if (!CombatManager::Instance) return;
  Combat().placeFighterState.OnFighterPlaced.Remove(this, &CombatFighterInfo::OnFighterPlaced);
  Combat().OnFighterAdded.Remove(this, &CombatFighterInfo::OnFighterAdded);
}

void CombatFighterInfo::Initialize(Fighter fighter) {
  fighterData = std::move(fighter);
  const FighterData& data = *fighterData;
  quantityRestriction = RestrictionOf(data.type);
  // Two limits apply at once: that of the fighter's class and that of all classes together.
  generalQuantityRestriction = RestrictionOf(FighterTypes::ALL);
  for (FighterClassRestrictionsSV* restriction : {quantityRestriction.Get(), generalQuantityRestriction.Get()})
    if (restriction) restriction->OnRefresh.Add(this, &CombatFighterInfo::OnQuantityRestrictionRefresh);
  classIcon->icon = FighterManager::GetClassSprite(data.type);
  // A hero's name is a key to be translated, while other gladiators carry theirs as plain text.
  fighterName->text = data.type == FighterTypes::HERO ? VeltrinLocalization::Get(data.name) : data.name;
  power->text = std::to_string(data.power);
  life->value = data.normalizedHealth;
  life->Jump();
  FighterThumbnailsDrawerHelper::DrawThumbnail(*fighterThumbnail, fighterData, "CombatFighterInfo" + data.id);
  ShowState();
  // The fighter may be in the arena before its card is made, and then no OnFighterAdded will come
  // for it.
  if (AbstractFighter* present = Combat().GetFighter(data.id, false)) AlreadyPlaced(*present);
  OnQuantityRestrictionRefresh();
}

// Takes the state from who is in the arena now. MAXIMUM_REACHED is left as it is, because
// OnQuantityRestrictionRefresh decides at the end whether there is room again.
void CombatFighterInfo::Refresh(bool) {
  life->value = fighterData->normalizedHealth;
  if (AbstractFighter* present = Combat().GetFighter(fighterData->id, false))
    AlreadyPlaced(*present);
  else if (state != STATE::MAXIMUM_REACHED)
    SetState(STATE::NON_PLACED);
  OnQuantityRestrictionRefresh();
}

void CombatFighterInfo::HandleOnClickEvent(Object&) {
  // A fighter on its way into the arena can be neither cancelled nor removed, and this click
  // leaves another card's pick alone too.
  if (state == STATE::BEING_PLACED) return;
  // An earlier pick is given up first, which brings the director back to idle. If it was this
  // card, the click only undid the pick; otherwise it goes on to do what this card's state asks
  // for.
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
      return ErrorMessageManager::Instance().ShowError(VeltrinLocalization::Get("FIGHTER_NOT_AVAILABLE"));
    case STATE::MAXIMUM_REACHED:
      return ErrorMessageManager::Instance().ShowError(WhyFull());
    case STATE::BEING_PLACED:
    case STATE::DEAD:
      return;
  }
}

std::string CombatFighterInfo::WhyFull() const {
  // A limit of 0 means that the type is locked, not full, so it is asked about before the messages
  // on capacity.
  if (quantityRestriction && quantityRestriction->quantity == 0) return VeltrinLocalization::Get("FIGHTER_TYPE_LOCKED");
  if (fighterData->type == FighterTypes::HERO) return VeltrinLocalization::Get("MAX_HEROES_CAPACITY");
  return VeltrinLocalization::Get("MAX_FIGHTERS_CAPACITY", {VeltrinLocalization::Get(EnumName(fighterData->type))});
}

void CombatFighterInfo::WaitingTobePlaced() {
  // Set before the director changes, because ChangeState runs at once and its listeners may
  // already ask which card is picked.
  CurrentSelected = *this;
  SetState(STATE::WAITING_TO_BE_PLACED);
  Combat().Fsm->ChangeState(&Combat().placeFighterState, {{"FighterData", fighterData}});
}
// Also called on another card when a new one is picked, so the selection is cleared only if it is
// this one.
void CombatFighterInfo::PlacingCancelled() {
  if (CurrentSelected == this) CurrentSelected = nullptr;
  SetState(STATE::NON_PLACED);
  Combat().Fsm->ChangeState(&Combat().idleState);
}

void CombatFighterInfo::AlreadyPlaced(AbstractFighter& fighter) {
  // The pick has done its work. While it stood, OnFighterClicked would ignore clicks on the
  // fighters.
  if (CurrentSelected == this) CurrentSelected = nullptr;
  alreadyAddedFighter = fighter;
  // From here on the fighter in the arena can be clicked to take it back; RemoveFighter and
  // OnDisable end that.
  fighter.OnClickedUp.Add(this, &CombatFighterInfo::OnFighterClicked);
  SetState(STATE::ALREADY_PLACED);
}
void CombatFighterInfo::RemoveFighter() {
  // Must come before the pointer is cleared, or the fighter would go on calling this card. The
  // removal below therefore goes by the id in fighterData.
  if (alreadyAddedFighter) alreadyAddedFighter->OnClickedUp.Remove(this, &CombatFighterInfo::OnFighterClicked);
  alreadyAddedFighter = nullptr;
  SetState(STATE::NON_PLACED);
  Combat().RemoveFighterFromTempList(fighterData->id);
}

// The director tells all cards of each fighter, so a card picks out its own by id and ignores
// those that are not the player's.
void CombatFighterInfo::OnFighterPlaced(const FighterData& fighter, bool isPlayer) {
  if (isPlayer && fighter.id == fighterData->id) BeingPlaced();
}
void CombatFighterInfo::OnFighterAdded(AbstractFighter& fighter, bool isPlayer) {
  if (isPlayer && fighter.GetFighterId() == fighterData->id) AlreadyPlaced(fighter);
}
void CombatFighterInfo::OnFighterClicked(AbstractFighter&) {
  // While a card is picked, a tap in the arena is about placing that one and must not remove
  // somebody else.
  if (object->IsActive() && !CurrentSelected) RemoveFighter();
}

void CombatFighterInfo::OnQuantityRestrictionRefresh() {
  // A type without a limit of its own is not locked here, whatever the limit for all says.
  if (!quantityRestriction || CurrentSelected == this) return;
  // Both limits must have room: with one place left for the class but none for all, a NON_PLACED
  // card becomes MAXIMUM_REACHED. Cards in other states, such as those already placed, keep
  // theirs.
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
  using Look = SurfaceLook;
  auto look = [this] {
    switch (state) {
      case STATE::WAITING_TO_BE_PLACED:
        return Look::Picked;
      case STATE::BEING_PLACED:
      case STATE::ALREADY_PLACED:
        return Look::Placed;
      case STATE::NON_PLACED:
        return Look::Card;
      // NOT_AVAILABLE, MAXIMUM_REACHED and DEAD, the same three that turn the picture grey below.
      default:
        return Look::Locked;
    }
  };
  Get<SurfaceButton>()->look = look();
  // Narrower than the look: a fighter still BEING_PLACED has the placed surface but no marker yet.
  bool isPlaced = state == STATE::ALREADY_PLACED;
  alreadyPlacedMarker->SetActive(isPlaced);
  bool isGrey = state == STATE::NOT_AVAILABLE || state == STATE::MAXIMUM_REACHED || state == STATE::DEAD;
  fighterThumbnail->grey = isGrey;
}

// Sideways the list scrolls, upwards the gladiator comes along.
bool CombatFighterInfo::TakesDrag(const PointerEvent& e) {
  // Downwards is positive, so a way of (10, -30) is a drag out of the list, and (30, -10) is left
  // to scrolling.
  vec2 way = e.at - e.pressedAt;
  return -way.y > std::abs(way.x) && (state == STATE::NON_PLACED || state == STATE::WAITING_TO_BE_PLACED);
}
void CombatFighterInfo::OnDragBegin(const PointerEvent&) {
  if (CurrentSelected == this) return;
  // Has to happen before this card takes over CurrentSelected, or the other would stay waiting
  // with nobody to cancel it.
  if (CurrentSelected) CurrentSelected->PlacingCancelled();
  WaitingTobePlaced();
}
void CombatFighterInfo::OnDragEnd(const PointerEvent&) {
  if (state != STATE::WAITING_TO_BE_PLACED) return;
  const ArenaTaps& taps = NewCombatHud::Instance->Taps();
  // Letting go over a control, such as the list itself, counts as no place.
  auto at = taps.IsOverUi() ? std::nullopt : taps.OnFloor();
  // The drop goes the same way as a click on that hex of the grid.
  if (at) Combat().Grid->Click(HexCoord::AtPosition(*at));
  // A click that placed the fighter has changed the state by now. Still waiting means that the
  // drop found no place, and the pick is given up.
  if (state == STATE::WAITING_TO_BE_PLACED) PlacingCancelled();
}

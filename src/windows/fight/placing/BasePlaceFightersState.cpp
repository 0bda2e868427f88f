/*
 * Runs the HUD while the player places gladiators before a round. Entering shows the panel,
 * subscribes to the arena and the class restrictions, and builds the cards once; later entries
 * only refresh them. Each frame passes a tap on to a fighter or a grid cell, then updates the hint
 * and repaints the cells. Leaving undoes the subscriptions and hides what was shown. The panel is
 * looked up in Init, which must therefore come before Enter.
 */
#include "windows/fight/placing/BasePlaceFightersState.h"

#include "core/texts/GladiatorName.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "engine/ui/display.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/gladiators/classes/FighterClasses.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/PlayersReserve.h"
#include "rules/matches/definitions/BaseMatch.h"
#include "windows/common/prices/ResourceFollower.h"
#include "windows/fight/ArenaFloor.h"
#include "windows/fight/ArenaTaps.h"
#include "windows/fight/NewCombatHud.h"
#include "windows/fight/placing/PlacementPanel.h"
#include "windows/fight/playing/ArenaPointer.h"
#include "windows/fight/playing/DragToGiveOrderController.h"
#include "windows/fight/playing/FightHud.h"

namespace {
// Before a later round the fallen may fill all that is seen of the row.
void ShowWhoCanBePlaced(PlacementPanel& panel) {
  // Scrolls to the first card not yet placed and stops there; if every card is placed, the row
  // stays where it is.
  for (int i = 0; i < panel.fighters.Count(); ++i)
    if (CombatFighterInfo& card = panel.fighters[i]; card.GetState() == FighterCardState::NON_PLACED)
      return card.object->GetInParents<ScrollView>()->Show(*card.Get<Rect>(), 0);
}
}  // namespace

namespace HudStates {

void BasePlaceFightersState::Init() {
  HudState::Init();
  panel = myOwner->placing->Get<PlacementPanel>();
}

void BasePlaceFightersState::Enter(const FSMParameters& parameters) {
  HudState::Enter(parameters);
  CombatManager& combat = myOwner->Combat();
  // Each subscription made in Enter has its removal in Exit. Without it a second entry would add
  // the handlers again, and they would also run outside this state.
  combat.Arena.OnFighterAdded.Add(this, &BasePlaceFightersState::OnFighterAdded);
  combat.Arena.OnFighterRemoved.Add(this, &BasePlaceFightersState::OnFighterRemoved);
  myOwner->placing->SetActive(true);
  // Without a match definition the button is shown; otherwise the match decides. The label depends
  // on whether leaving already counts as giving up.
  myOwner->ToggleSurrenderButton(!combat.Match || combat.Match->canSurrender,
                                 myOwner->HasMatchBegun() ? "_SURRENDER" : "LEAVE_FIGHT");
  myOwner->ToggleHardCoins(true);
  panel->title->text = myOwner->GetMatchTitle();
  for (auto& restriction : combat.ClassRestrictions)
    restriction->OnRefresh.Add(this, &BasePlaceFightersState::ShowCounters);
  // The cards and their order are made on the first entry only, so a later round keeps the row the
  // player knows.
  if (std::exchange(firstTime, false)) {
    CreateCards();
  } else {
    for (int i = 0; i < panel->fighters.Count(); ++i) panel->fighters[i].Refresh(false);
    ShowWhoCanBePlaced(*panel);
  }
  // Called by hand as well, since the restrictions report only their refreshes, not how they stand
  // on entry.
  ShowCounters();
  ShowHint();
}

void BasePlaceFightersState::Exit(FSMState* nextState) {
  HudState::Exit(nextState);
  CombatManager& combat = myOwner->Combat();
  combat.Arena.OnFighterAdded.Remove(this, &BasePlaceFightersState::OnFighterAdded);
  combat.Arena.OnFighterRemoved.Remove(this, &BasePlaceFightersState::OnFighterRemoved);
  for (auto& restriction : combat.ClassRestrictions) restriction->OnRefresh.RemoveAll(this);
  // Painted cells stay until wiped, and the floor may be gone by now.
  if (ArenaFloor* floor = ArenaFloor::Instance) floor->Wipe();
  myOwner->placing->SetActive(false);
  myOwner->ToggleSurrenderButton(false);
  myOwner->ToggleHardCoins(false);
}

void BasePlaceFightersState::CreateCards() {
  ShowStatBonuses();
  // Order first, then add the lent hero: his place depends on whether he can fight, and sorting
  // afterwards would lose a place at the front.
  Fighters fighters = GetOrderedFighters(GetFighters(), [this](const FighterData& f) { return IsReadyToFight(f); });
  AddRentHeroIfNeccessary(fighters);
  panel->fighters.Show(fighters, [](CombatFighterInfo& card, auto& fighter) { card.Initialize(fighter); });
  // Pads a short row: with a quantity of 10, 7 fighters get 3 empty slots and 12 get none.
  panel->emptySlots->Resize(std::max(0, fillWithEmptySlotsQuantity - int(fighters.size())));
}

// Without gladiators of the player's own, some are lent for the match.
BasePlaceFightersState::Fighters BasePlaceFightersState::GetFighters() const {
  const GameData* game = CurrentGame::gameData.get();
  // The list is returned by value, so sorting it for the cards leaves the player's own order
  // alone.
  if (game && !game->fighters.empty()) return game->fighters;
  constexpr int LENT = 9, TEAM = 3;
  const MatchSnapshot& match = *myOwner->Combat().Arena.MatchSnapshot;
  // Each lent gladiator is asked for at a third of the match's total power: 900 in total gives 300
  // for each of the nine.
  return FighterManager::Instance().bots.GenerateBunchOfAIFighterData(FighterTypes::ALL, match.totalPower / TEAM, LENT,
                                                                      match.lootMetaLevel);
}

// Strongest first, but those who are ready stand before those who are not. Equal power keeps the
// given order.
BasePlaceFightersState::Fighters BasePlaceFightersState::GetOrderedFighters(Fighters fighters, const IsReady& isReady) {
  std::stable_sort(fighters.begin(), fighters.end(), [](auto& a, auto& b) { return a->power > b->power; });
  for (size_t i = 0; i < fighters.size(); ++i) {
    if (isReady(*fighters[i])) continue;
    // The loop goes on after the first swap on purpose, as this keeps the ready ones sorted. With
    // 90 not ready and 80 and 70 ready, the first swap gives 70, 80, 90 and the second 80, 70, 90;
    // stopping early would leave 70 in front.
    for (size_t j = fighters.size() - 1; j > i; --j)
      if (isReady(*fighters[j])) std::swap(fighters[i], fighters[j]);
  }
  return fighters;
}

// Ready means free of other duties and allowed by the match's class restriction. Without game data
// or a match definition, that part of the test is passed over.
bool BasePlaceFightersState::IsReadyToFight(const FighterData& fighter) const {
  const GameData* game = CurrentGame::gameData.get();
  if (game && !game->IsFreeToFight(fighter)) return false;
  const BaseMatch* match = myOwner->Combat().Match;
  return !match || match->GetFighterClassRestriction(fighter.type, true)->IsMeetingRestriction();
}

void BasePlaceFightersState::AddRentHeroIfNeccessary(Fighters& fighters) const {
  auto hero = PlayersReserve::LentHero(*myOwner->Combat().Arena.MatchSnapshot, fighters);
  if (!hero) return;
  bool hasRoom = IsReadyToFight(*hero);
  // A hero who can fight goes to the very front whatever his power. One who can't is appended, and
  // the whole list is ordered again, which puts him behind the ready ones.
  fighters.insert(hasRoom ? fighters.begin() : fighters.end(), hero);
  if (!hasRoom)
    fighters = GetOrderedFighters(std::move(fighters), [this](const FighterData& f) { return IsReadyToFight(f); });
}

void BasePlaceFightersState::ShowStatBonuses() {
  std::vector<PlacementPanel::Bonus> bonuses;
  const auto& side = myOwner->Combat().Arena.MatchSnapshot->playerInfo;
  // This class only supplies the list of stats to ask about; the values are the side's own
  // bonuses.
  const FighterStats* stats = FighterClasses::GetFighterStats(FighterTypes::SWORD_SHIELD);
  if (!side || !stats) return;
  for (auto& base : stats->baseStats)
    if (float bonus = base.stat ? side->GetStatBonus(base.stat->statType) : 0; bonus != 0)
      bonuses.push_back({base.stat->sprite, bonus});
  panel->ShowBonuses(bonuses);
  // Orb donations get no icon here, even while active.
  bool isOrb = side->clanDonationResource == ResourceTypes::CLAN_BLUE_ORB ||
               side->clanDonationResource == ResourceTypes::CLAN_PINK_ORB;
  bool isShown = side->HasClanDonationActive() && !isOrb;
  panel->clanDonationActive->object->SetActive(isShown);
  if (isShown) panel->clanDonationActive->icon = ResourceFollower::IconOf(side->clanDonationResource);
}

// Not any more when the fight begins, or while the server is told of the team.
bool BasePlaceFightersState::IsChoosing() const {
  return myOwner->placing->IsActive() && myOwner->placing->Get<Rect>()->interactable;
}

void BasePlaceFightersState::OnFrame() {
  // Painting is still called when there is nothing to choose: it wipes the floor before it stops,
  // so no cells stay lit.
  if (!IsChoosing()) return PaintCells();
  // The tap comes before the hint and the cells, so both show its result in the same frame.
  if (myOwner->Taps().WasTapped()) Tap();
  ShowHint();
  PaintCells();
}

void BasePlaceFightersState::Tap() {
  // With no card picked, a fighter under the pointer takes the tap, the player's own before the
  // enemy's. With one picked, fighters are passed over and the tap goes to the cell beneath.
  if (!CombatFighterInfo::CurrentSelected)
    for (bool isPlayer : {true, false})
      if (AbstractFighter* fighter = ArenaPointer::FighterUnder(isPlayer)) return fighter->OnPointerUpDelegate();
  if (auto at = ArenaPointer::Ground()) myOwner->Combat().Arena.Grid->Click(HexCoord::AtPosition(*at));
}

void BasePlaceFightersState::ShowCounters() { panel->ShowCounters(myOwner->Combat().ClassRestrictions); }

// Pale where gladiators may stand, brighter where the picked one would.
void BasePlaceFightersState::PaintCells() {
  ArenaFloor* floor = ArenaFloor::Instance;
  if (!floor) return;
  floor->Wipe();
  if (!IsChoosing()) return;
  const Colour free = Colour::Hex(0x8fe3d8).Faded(0.75f), meant = Colour::Hex(0xffd75f);
  CombatManager& combat = myOwner->Combat();
  // The pointer matters only while the director is placing a picked fighter; in its other states
  // free cells are all painted alike.
  auto under = combat.IsIn(combat.placeFighterState) ? ArenaPointer::Ground() : std::nullopt;
  // The fallback must lie outside the grid, or that cell would be lit with no pointer on it.
  HexCoord pointed = under ? HexCoord::AtPosition(*under) : HexCoord(99, 99);
  for (const QevGridCell* cell : combat.Arena.Grid->Cells())
    if (combat.placeFighterState.WhyNotHere(cell->hexCoord).empty())
      floor->Paint(cell->hexCoord, cell->hexCoord == pointed ? meant : free);
}

// One hint at a time, by rank: an order being dragged, a picked card, an empty team, then the
// wounded. All of them give way while somebody explains.
void BasePlaceFightersState::ShowHint() {
  const CombatFighterInfo* picked = CombatFighterInfo::CurrentSelected;
  bool isOrder = DragToGiveOrderController::Dragging;  // whoever is dragged stays where he is
  bool isFirst = !picked && myOwner->Combat().GetFighters(true).empty();
  // Counted only when no higher hint applies. A number above 0 thus means that the wounded hint is
  // the one to show, and the icon can go by it alone.
  int wounded = picked || isFirst || isOrder ? 0 : CountWounded();
  panel->hint->object->SetActive(!FightHud::somebodyExplains && (isOrder || picked || isFirst || wounded > 0));
  panel->hint->icon = wounded > 0 ? "heal" : "info";
  if (isOrder)
    panel->hint->text = Words::Key("FIGHT_HINT_ORDER");
  else if (picked)
    panel->hint->text = Words::Key("TAP_CELL_TO_PLACE", {ReadableName(*picked->GetFighter())});
  else if (isFirst)
    panel->hint->text = Words::Key(myOwner->Combat().IsRoundRetry ? "ROUND_LOST_CHOOSE_OTHERS" : "TAP_CARD_FIRST");
  else if (wounded > 0)
    panel->hint->text = Words::Key("MISSION_WOUNDED", {std::to_string(wounded)});
}

int BasePlaceFightersState::CountWounded() const {
  const CombatManager& combat = myOwner->Combat();
  if (combat.Arena.MatchSnapshot->type == MatchTypes::MULTIPLAYER_EVENT_CONFIG) return 0;  // wounds don't count there
  // Only the player's team in the fight is counted, not the cards still in the row.
  auto team = combat.GetFighters(true);
  return int(std::count_if(team.begin(), team.end(), [](AbstractFighter* f) {
    return !PlayersReserve::IsFit(f->MyLifeModule->GetPercentage());
  }));
}

}  // namespace HudStates

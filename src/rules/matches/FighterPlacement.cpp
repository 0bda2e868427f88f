// How fighters come into the arena: those of the scene, both sides of the snapshot, and those that the player drops.
#include "engine/base/log.h"
#include "engine/world/world.h"
#include "rules/fight/AbstractFighter.h"
#include "rules/fight/FighterScaling.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/PlayersReserve.h"
#include "rules/matches/definitions/BaseMatch.h"

namespace {
// Whoever has survived a round stays where he stands: those who would enter there come in beside him.
void KeepOffSurvivors(const QevGrid& grid, std::vector<vec3>& places) {
  // A cell also counts as taken when another entry of places lies on it. Entries are compared by
  // cell, not by exact position, and include those already moved, so two newcomers are not sent to
  // the same neighbour.
  auto isFree = [&](HexCoord point) {
    const QevGridCell* cell = grid.GetCell(point);
    return cell && cell->CanStay && !cell->IsATrap() && cell->IsAccessible(nullptr) &&
           std::ranges::count(places, point, &QevGrid::GetPoint) == 0;
  };
  for (vec3& place : places) {
    const QevGridCell* cell = grid.GetCell(place);
    // Places off the grid and places that are free stay as they are.
    if (!cell || cell->IsAccessible(nullptr)) continue;
    auto around = cell->hexCoord.Neighbors();
    // Only the six direct neighbours are tried, in their given order. If none is free, the place
    // is left unchanged.
    if (auto free = std::ranges::find_if(around, isFree); free != around.end()) place = QevGrid::GetPosition(*free);
  }
}
}  // namespace

bool CombatManager::IsConfiguringDefence() const {
  return Arena.MatchSnapshot->type == MatchTypes::MULTIPLAYER_EVENT_CONFIG;
}

// The local user defends only if he is the enemy side and not the player side as well. Whoever is
// on neither side, or on both, counts as the attacker.
bool CombatManager::PlayerIsAttacker() const {
  const ::MatchSnapshot& match = *Arena.MatchSnapshot;
  bool defends = match.enemyInfo && match.enemyInfo->ItsMe(localUserId);
  return !defends || (match.playerInfo && match.playerInfo->ItsMe(localUserId));
}

// Fills the arena for the first round: fighters of the scene first, then the enemy side, then the
// player's. The fight's intro starts only after the end of that frame, and listeners hear of the
// enemies when Initialized is already set.
Routine CombatManager::FightersInitialization() {
  auto present = World::Get().FindAll<AbstractFighter>();
  // Sorting by name makes the order in which they are gathered independent of the order in which
  // the world finds them.
  std::stable_sort(present.begin(), present.end(), [](auto* a, auto* b) { return a->object->name < b->object->name; });
  for (AbstractFighter* f : present) {
    // Banners are set up on the grid but not gathered, so they don't join the arena's fighters
    // here.
    if (f->m_isBanner) {
      f->InitializeAsBanner(*Arena.Grid);
      continue;
    }
    Arena.Gather(*f);
    f->Initialize(*Arena.Grid, 1, false);
  }
  // Exactly one of the two sides is local: the enemy side gets the opposite of what the player's
  // side gets.
  bool attacking = PlayerIsAttacker();
  if (Arena.MatchSnapshot->enemyInfo) InitializeFighters(*Arena.MatchSnapshot->enemyInfo, !attacking);
  if (Arena.MatchSnapshot->playerInfo) InitializeFighters(*Arena.MatchSnapshot->playerInfo, attacking);
  co_await EndOfFrame();
  Fsm->ChangeState(&introState);
  Arena.Initialized = true;
  OnAllEnemiesInitialized.Raise(*this);
}

void CombatManager::InitializeFighters(const MatchPlayerInfo& side, bool isLocal) {
  // A side may have fewer rounds than the match; then it brings nobody and that is no error.
  if (Arena.RoundIndex >= int(side.rounds.size())) return;
  // A copy, because KeepOffSurvivors moves positions that the snapshot must keep. Positions,
  // rotations and scales are read by the index of the id, so each list needs an entry for every
  // fighter.
  RoundSnapshot round = side.rounds[Arena.RoundIndex];
  if (Arena.RoundIndex > 0) KeepOffSurvivors(*Arena.Grid, round.positions);
  for (size_t i = 0; i < round.fightersIds.size(); ++i) {
    auto data = side.GetFighter(round.fightersIds[i]);
    if (!data) {
      Log::Error("[ERROR] The match lists a fighter without a record: {0}", round.fightersIds[i]);
      // One missing record costs only that fighter; the others of the side still come in.
      continue;
    }
    if (!isLocal) data->m_eloModifier = Arena.MatchSnapshot->m_eloModifier;
    // A defence is arranged with fighters in full health, whatever wounds their records show.
    float life = IsConfiguringDefence() ? 1 : data->normalizedHealth;
    AbstractFighter* fighter = InstantiateAndInitializeFighter(*data, round.positions[i], round.rotations[i],
                                                               round.scales[i], isLocal, life, !IsConfiguringDefence());
    if (!fighter) continue;
    // In the first round they belong to the arena at once. Later ones are gathered when their
    // entrance ends, so GetFighters does not count them right after this method;
    // FightersInitializationForNewRound waits for that.
    if (Arena.RoundIndex == 0)
      AddToArena(*fighter);
    else
      fighter->ArenaEnterAnimation(
          [this, f = Ref(fighter)] {
            // The fighter may be gone by the end of his entrance, so he is held by a Ref and
            // checked.
            if (f) AddToArena(*f);
          },
          false);
  }
}

void CombatManager::AddToArena(AbstractFighter& fighter) {
  Arena.Gather(fighter);
  Arena.OnFighterAdded.Raise(fighter, fighter.IsPlayer());
}

AbstractFighter* CombatManager::InstantiateAndInitializeFighter(const FighterData& data, vec3 position,
                                                                quat orientation, float scale, bool isAttacker,
                                                                float lifeProgress, bool clampMaxHealth) {
  // The bonus comes from the side on which he fights. A side without info gets the empty bonus,
  // which is static so that the reference stays valid.
  auto& side = Arena.MatchSnapshot->Side(isAttacker);
  static const MatchPlayerInfo::StatBonus none;
  AbstractFighter* fighter =
      Arena.BuildFighter ? Arena.BuildFighter({&data, side ? &side->fighterStatBonus : &none}) : nullptr;
  if (!fighter) {
    Log::Error("[ERROR] Fighters in combat must have the component AbstractFighter attached");
    return nullptr;
  }
  Object& body = *fighter->object;
  // Place and tag are set before the fighter is initialised on the grid, so that he doesn't start
  // from where he was built.
  body.SetPosition(position);
  body.SetRotation(orientation);
  body.tag = isAttacker ? playerTag : enemyTag;
  if (fighter->m_isBanner)
    fighter->InitializeAsBanner(*Arena.Grid);
  else
    fighter->Initialize(*Arena.Grid, lifeProgress, clampMaxHealth);
  // Only enemies are scaled. A scale of 1 gives way to the fighter's default if the match uses
  // combat scales; another value, such as 1.5, is kept either way.
  if (auto* scaling = isAttacker ? nullptr : body.Get<FighterScaling>())
    scaling->Initialize(*fighter,
                        scale == 1 && Match && Match->useCombatFighterScales ? scaling->DefaultScale() : scale);
  return fighter;
}

void CombatManager::AddPlayerFighterManually(const FighterData& data, vec3 position, quat orientation, bool isPlayer,
                                             std::function<void(AbstractFighter&)> added, bool celebration) {
  float life = PlayersReserve::HealthOf(*this, data);
  // Marks that a fighter of the player is on his way in. Each way out of this method has to clear
  // it: failure, the plain entrance, and the end of the celebrated one.
  instantiatingPlayerFighter_ = true;
  // The fight works on a copy: the saved record stays as it is.
  AbstractFighter* fighter = InstantiateAndInitializeFighter(*data.CreateCopy(), position, orientation, 1, isPlayer,
                                                             life, !IsConfiguringDefence());
  if (!fighter) {
    instantiatingPlayerFighter_ = false;
    return;
  }
  // The caller gets the fighter before the arena gathers him, and also before OnFighterAdded,
  // which is raised only after a celebrated entrance.
  if (added) added(*fighter);
  Arena.Gather(*fighter);
  if (!celebration) {
    instantiatingPlayerFighter_ = false;
    return;
  }
  if (fighter->Fx) fighter->Fx->PlayEnterArenaFX();
  fighter->ArenaEnterAnimation(
      [this, f = Ref(fighter)] {
        // Cleared even if the fighter has vanished in the meantime, or the mark would stay set for
        // good.
        instantiatingPlayerFighter_ = false;
        if (f) Arena.OnFighterAdded.Raise(*f, f->IsPlayer());
      },
      true);
}

// An id that the arena doesn't know changes nothing. Otherwise he leaves the arena's list first,
// then the listeners are told while his object still exists, and the delayed destruction leaves
// time for the exit animation.
void CombatManager::RemoveFighterFromTempList(const std::string& id) {
  AbstractFighter* found = Arena.SendAway(id);
  if (!found) return;
  AbstractFighter& fighter = *found;
  Arena.OnFighterRemoved.Raise(fighter, fighter.IsPlayer());
  fighter.MyAnimator->CrossFade("ExitArena", 0.2f);
  if (fighter.Shadow) fighter.Shadow->FadeOutShadows();
  fighter.object->Destroy(0.9f);
}

// Carries the survivors into the next round and, if asked, brings in its enemies. The dead and the
// banners are not gathered again.
Routine CombatManager::FightersInitializationForNewRound(bool createNewEnemies) {
  auto present = World::Get().FindAll<AbstractFighter>();
  std::stable_sort(present.begin(), present.end(), [](auto* a, auto* b) { return a->object->name < b->object->name; });
  std::erase_if(present, [](auto* f) { return f->IsDead() || f->m_isBanner; });
  for (AbstractFighter* f : present) {
    f->ResetForNextRound();
    Arena.Gather(*f);
  }
  if (createNewEnemies && Arena.MatchSnapshot->enemyInfo) {
    // Counted before the newcomers are created: with 4 survivors and 3 ids in the round, 7 are
    // expected. Those who join at the end of their entrance are missing until then.
    size_t expected = GetFighters().size();
    if (Arena.RoundIndex < int(Arena.MatchSnapshot->enemyInfo->rounds.size()))
      expected += Arena.MatchSnapshot->enemyInfo->rounds[Arena.RoundIndex].fightersIds.size();
    InitializeFighters(*Arena.MatchSnapshot->enemyInfo, !PlayerIsAttacker());
    auto arrived = [this, expected] { return GetFighters().size() >= expected; };
    // The limit keeps the round from hanging: an id without a record is counted in expected but
    // never arrives.
    co_await Until(arrived, 10);
    for (AbstractFighter* f : Fighters(GetFighters()))
      if (AbstractFighter* enemy = Arena.Grid->GetNearestEnemy(*f)) {
        // Whoever was not among the survivors came in with this round; the turn towards the
        // nearest enemy is told which of the two he is.
        bool isNew = std::ranges::count(present, f) == 0;
        f->FighterMovementRotation->LookAtPoint(enemy->object->Position(), isNew);
        if (f->MyIk) f->MyIk->SetTarget(enemy->object, false);
      }
  }
  OnAllEnemiesInitialized.Raise(*this);
}

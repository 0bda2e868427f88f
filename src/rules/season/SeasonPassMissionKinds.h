#pragma once
#include "data/enums/ConsumableType.h"
#include "data/enums/FighterTypes.h"
#include "data/enums/OrbColor.h"
#include "data/resources/QevResourcesCollection.h"
#include "engine/files/assets.h"
#include "rules/fight/CombatFeedback.h"
#include "rules/season/SeasonPassMission.h"

struct MatchResult;
class ResourceReward;
class SculptorStatue;
struct StatueContents;
class StatueSO;

// What the missions of a season ask for, and the deeds that count for them. Where several of a kind are open, some
// deeds count for the first that they fit, others for all.

struct OpenStatueMission : SeasonPassMission {
  AssetRef<StatueSO> m_statue;
  bool m_allStatuesAreValid = false;
  DESCRIBED_CLASS(OpenStatueMission)
  std::string GetLocalizedText() const override;
  static void RegisterOpenStatueMission(const StatueContents& opened);
};

struct SculptorCreateStatueMission : SeasonPassMission {
  OrbColor m_orbColor = OrbColor::NONE;
  DESCRIBED_CLASS(SculptorCreateStatueMission)
  std::string GetLocalizedText() const override;
  static void SculptureBuilt(const SculptorStatue& statue);
};

ENUM(CombatActionType, int32_t, None, Stun, Push, EnemyDamageFromObstacle)

struct CombatGladiatorActionMission : SeasonPassMission {
  CombatActionType m_combatActionType = CombatActionType::None;
  DESCRIBED_CLASS(CombatGladiatorActionMission)
  std::string GetLocalizedText() const override;
  static void CombatAction(CombatFeedback::Quest action);
};

struct UseConsumableMission : SeasonPassMission {
  ConsumableType m_consumableType = ConsumableType::XP;
  DESCRIBED_CLASS(UseConsumableMission)
  std::string GetLocalizedText() const override;
  static void ConsumableUsed(ConsumableType type);
};

// Paid at the forge.
struct UseResourceMission : SeasonPassMission {
  AssetRef<ResourceReward> m_rewardSo;
  DESCRIBED_CLASS(UseResourceMission)
  static void ResourceConsumed(const QevResourcesCollection::List& paid);
};

struct KillGladiatorMission : SeasonPassMission {
  FighterTypes m_fighterType = FighterTypes::ALL;
  DESCRIBED_CLASS(KillGladiatorMission)
  std::string GetLocalizedText() const override;
  static void GladiatorKilled(const AbstractFighter& dead);
};

ENUM(SeasonCombatTypes, int32_t, All, MultiPlayer, Challenge, ChallengeNormal, ChallengeHard, ChallengeEpic)
ENUM(SeasonQuantityRestrictions, int32_t, One = 1, Two, Three)

struct WinBattleMission : SeasonPassMission {
  using CombatTypes = SeasonCombatTypes;
  using QuantityRestrictions = SeasonQuantityRestrictions;
  CombatTypes m_combatType = CombatTypes::All;
  FighterTypes m_classRestriction = FighterTypes::ALL;
  // Of all classes: no more than so many take part. Of one class: exactly so many.
  QuantityRestrictions m_quantityRestriction = QuantityRestrictions::Three;
  DESCRIBED_CLASS(WinBattleMission)
  std::string GetLocalizedText() const override;
  static void RegisterBattleWinMission(const MatchResult& won);
};

// Those without a kind of their own.
namespace PlainSeasonMissions {
void FullHealth(const MatchResult& won);
void WeaponForged(int levels);
void GladiatorTrained();
void CustomizationApplied();
}  // namespace PlainSeasonMissions

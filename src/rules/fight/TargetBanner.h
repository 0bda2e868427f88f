#pragma once
#include "data/enums/AttackTypes.h"
#include "engine/world/component.h"
#include "rules/fight/hex/HexCoord.h"

class AbstractFighter;

// A standard planted on a cell: it strengthens the allies around it, draws the enemies, and falls at the first blow.
class TargetBanner : public Component {
 public:
  std::string m_areaSkillForAllies;  // path of the passive skill around it
  std::string m_bannerDestroyedParticles;
  std::string m_bannerTouchGroundParticles;
  std::string m_bannerTouchGroundSound;
  std::string m_bannerDestroyedSound;
  std::string m_colorForPlayer = "azure", m_colorForEnemy = "crimson";  // of its cloth
  DESCRIBED_CLASS(TargetBanner)

  static Event<TargetBanner&> Destroyed;
  // The skill of the area is attached by whoever knows skills.
  static Event<TargetBanner&, int> Planted;

  void Initialize(int skillLevel, bool isPlayer);
  AbstractFighter& Fighter() const { return *fighter_; }
  const std::string& ClothColour() const { return isPlayer_ ? m_colorForPlayer : m_colorForEnemy; }
  HexCoord GetPoint() const;
  static std::vector<TargetBanner*> GetBanners(bool isPlayer);
  static bool IsPositionOccupied(HexCoord location);
  static void ClearBanners();

 protected:
  void OnCreate() override;
  void OnStart() override;
  void OnDestroy() override { CleanUp(); }

 private:
  void OnAttackReceived(AbstractFighter* attacker, AttackTypes type, float damage);
  void CleanUp();
  Ref<AbstractFighter> fighter_;
  bool isPlayer_ = false;
  bool initialized_ = false;
};

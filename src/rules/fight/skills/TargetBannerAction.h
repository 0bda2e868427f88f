#pragma once
#include "rules/fight/skills/AIWeightsTableSO.h"
#include "rules/fight/skills/ActionController.h"

class QevGridCell;
class TargetBanner;

// Plants a banner that every enemy goes for first, until it falls. It lives as long as its banner, through rounds too;
// each side has one at a time.
class TargetBannerAction : public ActionController {
 public:
  static constexpr float AI_HEALTH_UMBRAL = 0.25f;
  static constexpr const char* POSITION_ERROR_KEY = "SKILL_POSITION_ERROR";
  static constexpr int MAX_BANNERS = 1;
  static inline const vec3 AI_INVALID_POSITION{-999};
  std::string m_targetBannerPrefab;  // path of the banner's template
  AssetRef<AIWeightsTableSO> m_fleeWeightTable;
  DESCRIBED_CLASS(TargetBannerAction)

  void StartExecutingAction(Callback callback) override;
  void EndAction() override;
  std::string DoErrorsCheckBeforeApply() override;
  int EvaluateWeightForAI(const ConsideredUse& use) const override;
  vec3 GetAISkillPositionForFloorSkills(const ConsideredUse& use, std::string& error) const override;
  // How much a banner there would do; the average is less the more fighters it would touch.
  static int GetPositionWeight(const QevGridCell& cell, int bannerArea, const std::vector<AbstractFighter*>& allies,
                               const std::vector<AbstractFighter*>& enemies, float& averageDistance);

 private:
  TargetBanner* InstantiateBanner();
  void SetPriorityTargetOnEnemies(Arena& arena);
  void ExecuterKilled(Object*) { End(); }
  void BannerDestroyed(TargetBanner& banner);
  void LastDeath(bool gameOver, bool surrender, bool moreRounds);
  void SkillApplied(SkillScriptableObject& skill, ActionController& action, bool, bool, bool);
  void End() {
    if (!hasFinished_) EndAction();
  }
  int BannerArea(const AbstractFighter& executer, const ActiveSkillSO& skill) const;
  Ref<TargetBanner> targetBannerInstance_;
  bool destroyBecauseOfAttack_ = false;
};

#pragma once
#include "engine/render/cloud_view.h"
#include "engine/render/floor_marks.h"
#include "engine/render/model_view.h"
#include "engine/render/particle_view.h"
#include "rules/clan_wars/ClanWarsManager.h"

// An arena on the map of a war, where the player's clan sees it, in the colours of who holds it.
class ClanWarsCapturePointVisual : public Component {
 public:
  int combatIndex = 0;
  DESCRIBED_CLASS(ClanWarsCapturePointVisual)
  ClanWarsCapturePoint* GetCapturePoint() const;  // none without a war
  void RefreshVisual();
  float GetRadius() const { return radius_; }

 private:
  void Build(const ClanWarsCapturePoint& point);
  Ref<ModelView> model_;
  Ref<FloorRing> ring_;
  float radius_ = 2.5f;
};

// The road between two arenas: whose it is, or that it leads on.
class ClanWarsCapturePointPath : public Component {
 public:
  Ref<ClanWarsCapturePointVisual> pointA, pointB;
  DESCRIBED_CLASS(ClanWarsCapturePointPath)
  void ConfigurePath();
};

// Sets those arenas on fire for which both clans fight most.
class ClanWarsCombatHeat : public Component {
 public:
  static constexpr float TEAM_HEAT_SUM_UMBRAL = 4;
  static constexpr size_t MAX_CAPTURE_POINTS_ON_FIRE = 4;
  DESCRIBED_CLASS(ClanWarsCombatHeat)
  void Refresh(const class ClanWarsMap& map);

 private:
  std::vector<Ref<ParticleView>> arenaFightParticlesPool;
};

// The arenas of a war on their land.
class ClanWarsMap : public Component {
 public:
  static inline Ref<ClanWarsMap> Instance;
  DESCRIBED_CLASS(ClanWarsMap)
  const std::vector<Ref<ClanWarsCapturePointVisual>>& VisualCapturePoints() const { return visualCapturePoints; }
  ClanWarsCapturePointVisual* GetCapturePointAtIndex(int combatIndex) const;
  // Glides until that arena stands in the part of the screen that the arena's window leaves free; none: back.
  void LookAt(const ClanWarsCapturePointVisual* visual);

 protected:
  void OnStart() override;

 private:
  void Initialize();
  void Refresh();
  void MakePaths();
  void ShowLatestScores();
  std::vector<Ref<ClanWarsCapturePointVisual>> visualCapturePoints;
  std::vector<Ref<ClanWarsCapturePointPath>> paths;
  vec3 home_{0};  // from where the camera sees all of them
};

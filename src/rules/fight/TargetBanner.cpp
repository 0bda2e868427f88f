/*
 * Plants a banner on the grid as a fighter of one side and keeps two static lists, shared by all
 * banners, of those standing for each side. Initialize enters a banner in its list; CleanUp takes
 * it out, either at the first blow received or when the component is destroyed. The static queries
 * read those lists, so a falling banner stops counting before its object is gone.
 */
#include "rules/fight/TargetBanner.h"

#include "engine/world/tween.h"
#include "engine/world/world.h"
#include "rules/fight/AbstractFighter.h"

Event<TargetBanner&> TargetBanner::Destroyed;
Event<TargetBanner&, int> TargetBanner::Planted;

DESCRIBE(TargetBanner) {
  type.Base<Component>();
  FIELDS(m_areaSkillForAllies, m_bannerDestroyedParticles, m_bannerTouchGroundParticles, m_bannerTouchGroundSound,
         m_bannerDestroyedSound, m_colorForPlayer, m_colorForEnemy);
}

namespace {
// Indexed by the flag itself: false gives list 0, the enemies, and true gives list 1, the players.
std::vector<Ref<TargetBanner>>& List(bool isPlayer) {
  static std::vector<Ref<TargetBanner>> lists[2];
  return lists[isPlayer];
}
}  // namespace

void TargetBanner::OnCreate() {
  fighter_ = Get<AbstractFighter>();
  fighter_->OnAttackReceived.Add(this, &TargetBanner::OnAttackReceived);
}
void TargetBanner::OnStart() { Initialize(0, object->tag == "Player"); }

void TargetBanner::Initialize(int skillLevel, bool isPlayer) {
  // Only the first call counts. After Initialize(3, true), the call from OnStart with level 0
  // changes nothing and the banner isn't listed twice.
  if (std::exchange(initialized_, true)) return;
  isPlayer_ = isPlayer;
  object->tag = isPlayer ? "Player" : "Enemy";
  fighter_->InitializeAsBanner(*World::Get().Find<QevGrid>());
  List(isPlayer).push_back(*this);
  object->name = "TargetBanner " + std::to_string(List(isPlayer).size());
  Planted.Raise(*this, skillLevel);
  After(0.3f, [this] {
    CombatFeedback::Effect.Raise(m_bannerTouchGroundParticles, object->Position());
    CombatFeedback::SoundAt.Raise(m_bannerTouchGroundSound, object->Position());
  });
}

HexCoord TargetBanner::GetPoint() const { return fighter_->GetPoint(); }

std::vector<TargetBanner*> TargetBanner::GetBanners(bool isPlayer) {
  std::vector<TargetBanner*> banners;
  // A reference whose banner has ended tests false and is skipped, so callers get usable pointers.
  for (auto& b : List(isPlayer))
    if (b) banners.push_back(b);
  return banners;
}

bool TargetBanner::IsPositionOccupied(HexCoord location) {
  for (bool side : {true, false})
    for (TargetBanner* b : GetBanners(side))
      if (b->GetPoint() == location) return true;
  return false;
}

void TargetBanner::ClearBanners() {
  List(true).clear();
  List(false).clear();
}

void TargetBanner::OnAttackReceived(AbstractFighter*, AttackTypes, float) {
  Destroyed.Raise(*this);
  CombatFeedback::Effect.Raise(m_bannerDestroyedParticles, object->Position() + vec3(0, 0.6f, 0));
  CombatFeedback::SoundAt.Raise(m_bannerDestroyedSound, object->Position());
  if (Animator* animator = Get<Animator>()) animator->SetTrigger("Destroy");
  // Done before the sinking starts, so the cell is free at once and a second blow isn't announced,
  // though the object stays visible during the 0.8 second delay and the 0.6 second slide.
  CleanUp();
  Tweens::Move(*object, object->Position() - vec3(0, 2, 0), 0.6f).Delay(0.8f).OnComplete([o = Ref(object)] {
    if (o) o->Destroy(1);
  });
}

void TargetBanner::CleanUp() {
  if (fighter_) fighter_->OnAttackReceived.Remove(this, &TargetBanner::OnAttackReceived);
  // Compares the raw pointer because the reference may already count as ended when this runs from
  // OnDestroy. A second run finds nothing to erase.
  std::erase_if(List(isPlayer_), [this](auto& b) { return b.GetEvenIfEnded() == this; });
  StopRoutines();
}

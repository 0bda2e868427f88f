/*
 * Moves the people of the city between wandering, standing about and hammering. WhatToDo picks a
 * goal, HeadTo finds the way there, Walk follows it frame by frame, and on arrival Enter draws how
 * long they stay before WhatToDo is asked again. While a building is set, they look for a place
 * beside it each time and so change sides; if none is found they wander for that turn. The sound
 * and sparks of a blow come from an animation event, not from the frame.
 */
#include "rules/city/people/CityNPC.h"

#include "core/effects/ParticleSystemManager.h"
#include "core/sound/SoundManager.h"
#include "engine/anim/animator.h"
#include "engine/base/random.h"
#include "engine/render/figure_view.h"
#include "engine/world/world.h"
#include "rules/city/Building.h"
#include "rules/city/people/CityNPCsManager.h"
#include "rules/city/people/CityPaths.h"
#include "rules/fight/CombatFeedback.h"

DESCRIBE(CityNPC) {
  type.Base<Component>();
  type.Operation("AttackDummyHitAnimationEvent", &CityNPC::ConstructionSound);
  FIELDS(timeToBeIdle, timeToChangePosition, speed, hammer, hammerHit, particlesOnConstruction);
}

namespace {
constexpr int TRIES = 22;  // to find a place

vec3 Direction() {
  float turn = Random::Looks().Range(0.0f, glm::two_pi<float>());
  return {std::cos(turn), 0, std::sin(turn)};
}
}  // namespace

void CityNPC::OnStart() {
  if (auto* marks = Get<FighterShadow>()) marks->Initialize();
}

void CityNPC::GoToBuild(Building* building) {
  buildingToBuild = building;
  WhatToDo();
}

void CityNPC::WhatToDo() {
  if (buildingToBuild) {
    if (auto place = PlaceAt(*buildingToBuild)) return HeadTo(*place);
  }
  HeadTo(PlaceAround());
  isFirstTimeWhatToDo = false;
}

// Before one of its sides, where there is room to swing a hammer.
std::optional<vec3> CityNPC::PlaceAt(const Building& building) const {
  constexpr float SQUARE = 2, ROOM = 0.8f;
  // Half the footprint and the room around it, in world units: 3 squares give 3 * 2 / 2 + 0.8 =
  // 3.8.
  vec3 half = vec3(building.xSize, 0, building.ySize) * SQUARE / 2.0f + ROOM;
  for (int i = 0; i < TRIES; ++i) {
    vec3 way = Direction();
    // Goes along the direction until it meets the nearer edge. With 3.8 on both axes and the
    // direction (0.8, 0.6), the reaches are 4.75 and 6.33; 4.75 leads to (3.8, 2.85), on the edge.
    // The 0.01 keeps a direction along an axis from dividing by zero.
    float reach = std::min(half.x / std::max(std::abs(way.x), 0.01f), half.z / std::max(std::abs(way.z), 0.01f));
    vec3 place = building.object->Position() + way * reach;
    place.y = 0;
    // Tries 0 to 11 insist on it, 12 to 21 take any free place.
    bool isLast = i > TRIES / 2;  // a place for himself if there is one
    if (CityPaths::IsFree(place) && (isLast || !IsTaken(place))) return place;
  }
  return std::nullopt;
}

bool CityNPC::IsTaken(vec3 place) const {
  constexpr float ELBOW_ROOM = 1.5f;
  if (!CityNPCsManager::Instance) return false;
  return std::ranges::any_of(CityNPCsManager::Instance->NpcInstances(), [&](CityNPC* other) {
    // Goals are compared, not positions, so a place counts as taken while its owner is still
    // walking there.
    return other && other != this && glm::distance(other->goal_, place) < ELBOW_ROOM;
  });
}

vec3 CityNPC::PlaceAround() const {
  // The first stroll stays near the starting place; later ones may cross the city.
  const float FAR = isFirstTimeWhatToDo ? 10 : 100;
  vec3 from = object->Position();
  for (int i = 0; i < TRIES; ++i) {
    vec3 place = from + Direction() * Random::Looks().Range(0.0f, FAR);
    bool isLast = i > TRIES / 2;  // a road if there is one
    if (CityPaths::IsFree(place) && (isLast || !CityPaths::IsGreen({place.x, place.z}))) return place;
  }
  return from;
}

void CityNPC::HeadTo(vec3 place) {
  goal_ = place;
  way_ = CityPaths::Find(object->Position(), place);
  Enter(State::Moving);
}

void CityNPC::Enter(State state) {
  state_ = state;
  vec2 range = state == State::Building ? timeToChangePosition : timeToBeIdle;
  // Drawn for walkers too, but not looked at until they arrive, as OnFrame returns earlier for
  // them.
  until_ = World::Get().stage.time + Random::Looks().Range(range.x, range.y);
  if (auto* figure = Get<FigureView>()) figure->right = state == State::Building ? hammer : "";
  if (auto* animator = Get<Animator>())
    animator->SetTrigger(state == State::Moving ? "walking" : state == State::Building ? "building" : "idle");
}

void CityNPC::OnFrame() {
  if (state_ == State::Moving) return Walk();
  if (state_ == State::Building && buildingToBuild) Face(buildingToBuild->object->Position(), 1);
  if (World::Get().stage.time >= until_) WhatToDo();
}

void CityNPC::Walk() {
  constexpr float TURNING = 8;  // of the way round, in a second
  vec3 at = object->Position();
  float step = speed * World::Get().stage.step;
  while (!way_.empty()) {
    vec3 left = way_.front() - at;
    left.y = 0;
    float distance = glm::length(left);
    if (distance > step) {
      Face(way_.front(), std::min(TURNING * World::Get().stage.step, 1.0f));
      return object->SetPosition(at + left / distance * step);
    }
    // What is left of the step is spent on the next corner, so speed doesn't drop at corners: of a
    // step of 0.5, a corner 0.2 away leaves 0.3.
    step -= distance;
    at += left;
    way_.erase(way_.begin());
  }
  object->SetPosition(at);
  Enter(buildingToBuild ? State::Building : State::Idle);
}

void CityNPC::Face(vec3 place, float share) {
  vec3 way = place - object->Position();
  if (glm::length(vec2(way.x, way.z)) < 0.01f) return;
  float wanted = glm::degrees(std::atan2(way.x, way.z)), now = object->LocalEuler().y;
  // Takes the shorter way round: from -170 to 170 the difference of 340 becomes -20.
  float turn = std::remainder(wanted - now, 360.0f);
  object->SetLocalEuler({0, now + turn * share, 0});
}

void CityNPC::ConstructionSound() {
  // A blow whose event arrives after he has left off building makes no sound.
  if (state_ != State::Building) return;
  auto* figure = Get<FigureView>();
  vec3 place = figure ? figure->PlaceOf("R_Hand") : object->Position();
  SoundManager::Instance()->Play3DSound(hammerHit, place, SoundMangerAudiomixers::CONSTRUCTION,
                                        Random::Looks().Range(0.8f, 1.2f));
  if (!particlesOnConstruction.empty()) ParticleSystemManager::Instance()->Emit(particlesOnConstruction, place);
}

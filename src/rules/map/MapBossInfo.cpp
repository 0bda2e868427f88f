/*
 * Reads the boss from a campaign match's enemy preset and brings his model to an anchor on the
 * map. CreateBoss makes his data at once but only asks for the model; request_ holds the name of
 * that request until Arrive or OnDisable clears it. ShowDialog and CloseDialog keep the speaking
 * state, and listeners learn of a dialog through OnSpeaks.
 */
#include "rules/map/MapBossInfo.h"

#include "engine/anim/animator.h"
#include "engine/base/log.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/matches/definitions/BaseMatch.h"

DESCRIBE(MapBossInfo) {
  type.Base<Component>();
  FIELDS(bossAnchor, bossDialogKey);
}

Event<MapBossInfo&> MapBossInfo::OnSpeaks;

bool MapBossInfo::CreateBoss(BaseMatch& match) {
  if (match.type != MatchTypes::CAMPAIGN) {
    Log::Error("[ERROR] Unsopported match type {0} to generate a boss in the map", EnumName(match.type));
    return false;
  }
  match_ = &match;
  auto* mode = match.mode == MatchMode::DEFAULT ? match.GetCombatModeSO<DefaultCombatMode>() : nullptr;
  const CombatLevelPreset* enemies = mode ? mode->enemiesPreset.Get() : nullptr;
  if (!enemies) return false;
  const auto& all = enemies->fighterPositions;
  auto entry = std::find_if(all.begin(), all.end(), [](auto& place) { return place.isBoss; });
  if (entry == all.end()) return false;
  FighterManager& fighters = FighterManager::Instance();
  auto overrides = entry->Overrides();
  boss_ = fighters.bots.GenerateAIFighterData(entry->type, 0, {}, entry->fighterPreset.Get(), true, 0, &overrides);
  if (!boss_) return false;
  FighterModels::Kinds kinds{FIGHTER_PREFABS::VISUAL, FIGHTER_PREFABS::CITY};
  request_ = "map boss " + boss_->id;
  // The component may be gone when the model comes. The Ref tells, and a model that nobody would
  // own any more is destroyed.
  auto ready = [self = Ref<MapBossInfo>(this)](Object& model, const std::shared_ptr<FighterData>&) {
    self ? self->Arrive(model) : model.Destroy();
  };
  fighters.models.InstantiateAsyncFighter(request_, boss_, true, ready, {}, kinds);
  return true;
}

void MapBossInfo::Arrive(Object& model) {
  request_.clear();
  model_ = model;
  model.SetParent(bossAnchor, false);
  // With its own place and turn at zero, the model stands as the anchor does.
  model.SetLocalPosition(vec3(0));
  model.SetLocalEuler(vec3(0));
  if (auto* animator = model.GetInChildren<Animator>()) animator->Play("Idle");
}

void MapBossInfo::ShowDialog() {
  isSpeaking_ = true;
  OnSpeaks.Raise(*this);
}

void MapBossInfo::CloseDialog() {
  // A second close, or one without a dialog, ends here and sets no trigger.
  if (!std::exchange(isSpeaking_, false)) return;
  if (Animator* animator = model_ ? model_->GetInChildren<Animator>() : nullptr) animator->SetTrigger("levelUp");
}

void MapBossInfo::OnDisable() {
  // A model still on its way is called off by the name of its request; one that has arrived is
  // destroyed below.
  if (!request_.empty()) FighterManager::Instance().models.RemoveAsyncRequest(request_);
  request_.clear();
  if (model_) model_->Destroy();
}

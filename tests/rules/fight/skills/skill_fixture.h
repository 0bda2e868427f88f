/*
 * Sets up a small fight for tests and drives it by hand. Fighters are put into the match first;
 * Start then builds the combat from it and opens it; after that a test uses skills, lays
 * conditions on fighters and lets time pass with Run. Fighters are looked up by id in the combat,
 * so Who and the helpers built on it belong after Start.
 */
#pragma once
#include "engine/base/log.h"
#include "rules/fight/conditions/ConditionController.h"
#include "rules/fight/fight_fixture.h"
#include "rules/fight/skills/ActionController.h"
#include "rules/fight/skills/NewFighterAI.h"
#include "rules/fight/skills/SkillsAIDirector.h"

// One gladiator with one skill, an ally behind it and enemies before it; nobody moves by himself.
class SkillTest : public FightTest {
 public:
  // Takes a generated fighter and replaces its id and skills, so it has the one skill given or
  // none. The result is null: the fighter is fetched with Who once the combat runs. The player's
  // side looks along +x, the other along -x.
  AbstractFighter* Add(const char* id, FighterTypes type, HexCoord cell, bool isPlayer, const char* skill = nullptr,
                       bool passive = false, int level = 0) {
    auto data = gladiators.bots.GenerateAIFighterData(type, 0, {.value = 300}, nullptr, !isPlayer);
    data->id = id;
    data->activeSkills.clear();
    data->passiveSkills.clear();
    if (skill) data->AddNewSkill(skill, passive, level);
    match->AddFighter(*data, QevGrid::GetPosition(cell), LookAlong(isPlayer ? vec3(1, 0, 0) : vec3(-1, 0, 0)), 1, 0,
                      isPlayer);
    return nullptr;
  }
  // Time has to pass between Initialize and StartCombat, until the combat is in its idle state.
  void Start() {
    combat->autoMode = AUTO_MODE::MANUAL;
    combat->Initialize(match);
    Run(1);
    ASSERT_TRUE(combat->IsIn(combat->idleState));
    combat->skillsAIDirector->skillsAIDifficultyForEnemy = 0;
    combat->StartCombat();
    Run(3);
  }
  void Run(float seconds) {
    // Goes in whole frames, so even the shortest span plays one, and the end may be overshot by
    // part of a frame.
    for (double end = world.stage.time + seconds; world.stage.time < end;) world.Frame(1.0 / 60);
  }
  AbstractFighter& Who(const char* id) { return *combat->GetFighter(id, true); }
  // The user is the fighter with the id "me", so others have to go through SkillsManager
  // themselves.
  bool Use(const char* skill, const char* target) {
    return combat->Arena.SkillsManager->ApplyActiveSkill(Skill(skill), Who("me"), &Who(target),
                                                         Who(target).object->Position(), false, false);
  }
  bool UseOnFloor(const char* skill, HexCoord cell) {
    return combat->Arena.SkillsManager->ApplyActiveSkill(Skill(skill), Who("me"), nullptr, QevGrid::GetPosition(cell),
                                                         false, false);
  }
  static ActiveSkillSO& Skill(const std::string& name) { return *Assets::Load<ActiveSkillSO>("Skills/Active/" + name); }
  static float Life(AbstractFighter& f) { return f.MyLifeModule->GetPercentage(); }
  void Suffer(const char* who, const char* condition) {
    DamageConditionEntry entry;
    entry.damageCondition = AssetRef<DamageCondition>("Damage Conditions/" + std::string(condition));
    entry.time = 2;
    ConditionController::NewCondition(nullptr, Who(who), entry);
  }
  // TestBody is pure virtual in gtest; an empty one lets a test create a SkillTest as a local
  // object, several in a row if need be.
  void TestBody() override {}
};

/*
 * Spoils one thing about a standing fighter and checks that FightLooks puts the fault into words.
 * Each case builds a new arena with two fighters, brings both to idle, looks once while all is
 * well, spoils, and then goes on looking with the same FightLooks, because a fault is told after
 * repeated looks and not at the first.
 */
#include "engine/render/figure_view.h"
#include "rules/fight/skills/skill_fixture.h"
#include "rules/fight/skills/who.h"
#include "rules/matches/FightLooks.h"

namespace {
TEST(FightLooksTest, WhateverLooksWrongForSecondsIsTold) {
  using Fighter = AbstractFighter;
  // The text is how the message must begin. The first case spoils nothing and must stay silent.
  const std::pair<const char*, void (*)(Fighter&)> faults[] = {
      {"", [](Fighter&) {}},
      {"stands beside", [](Fighter& f) { f.object->SetPosition(f.object->Position() + vec3(0.5f, 0, 0)); }},
      {"does not stand upright",
       [](Fighter& f) {
         f.object->SetEuler({20, 0, 0});
       }},
      {"is posed as IdleBlind", [](Fighter& f) { f.MyAnimator->Play("IdleBlind"); }},
      {"stands inside",
       [](Fighter& f) { f.MyArena->GetFighters(false)[0]->object->SetPosition(f.object->Position()); }},
      {"wears", [](Fighter& f) { f.object->GetInChildren<FigureView>()->left = "items/hook"; }},
      {"is still confused", [](Fighter& f) { f.m_canAttackAllies = true; }},
      {"is still invulnerable", [](Fighter& f) { f.MyLifeModule->invulnerable = true; }},
      {"still avoids traps", [](Fighter& f) { f.AvoidTraps = true; }},
      {"is dead and does not lie", [](Fighter& f) { f.MyLifeModule->SetLife(0); }},
  };
  for (auto [fault, spoil] : faults) {
    SkillTest arena;
    arena.Add(ME, FighterTypes::SPEAR, {0, 0}, true);
    arena.Add(ENEMY, FighterTypes::SPEAR, {4, 0}, false);
    arena.Start();
    for (const char* who : {ME, ENEMY}) arena.Who(who).ChangeStateToIdle();
    AbstractFighter& me = arena.Who(ME);
    FightLooks looks;
    auto look = [&] { return looks.FaultOf(me, arena.combat->GetFighters()); };
    EXPECT_EQ(look(), "");
    spoil(me);
    EXPECT_EQ(look(), "") << "at once";
    std::string told;
    for (int i = 0; i < 20; ++i) told = look();
    // Every string starts with an empty one, so the case without a fault has to ask for silence
    // instead.
    EXPECT_TRUE(*fault ? told.starts_with(fault) : told.empty()) << fault << ": " << told;
  }
}
}  // namespace

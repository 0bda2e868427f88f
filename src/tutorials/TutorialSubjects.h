#pragma once
#include "data/gladiators/FighterData.h"
#include "engine/standard.h"

class Building;
class MapMission;
struct TutorialStep;

// Whom and what a lesson is about, where only the game can tell.
namespace TutorialSubjects {
using Gladiator = std::shared_ptr<FighterData>;
// The first of each, or none; heroes count only among the wounded.
Gladiator Wounded(float health = 1);  // idle, with a smaller share of it
Gladiator ReadyForLevelUp();
Gladiator Trainee();         // idle, with sword and shield, and better a sound one
Gladiator LosingTraining();  // idle, and no longer fully trained
// Whom one of the player's supplies would help now.
Gladiator WhomSuppliesHelp();
// The first weapon of the armory, shields left out, that anybody can take.
struct Fitting {
  Gladiator who;
  std::string slot, weapon;  // the control of that hand; the item's id
};
Fitting FirstToWear();
// One that stands in the city, by its kind; also those that stand in every city.
Building* StandingBuilding(const std::string& kind);
// By its name; RandomMatch~ is any that begins so.
MapMission* MissionOnMap(const std::string& name);
void FlyTo(const TutorialStep& step);  // the camera, to one of the two

// "#wounded", "#ready", "#trainee", "#fading", "#supplied", "#wearer": a gladiator's name; "#slot", "#weapon": what he
// could wear, and where.
std::string Named(const std::string& subject);
}  // namespace TutorialSubjects

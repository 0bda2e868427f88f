/*
 * Fills an enemy's slot with the class icon and portrait of a given fighter, or shows the locked
 * state in place of both.
 */
#include "windows/matches/MultiplayerResultEnemyInfo.h"

#include "data/gladiators/FighterData.h"
#include "rules/gladiators/classes/FighterClasses.h"

DESCRIBE(MultiplayerResultEnemyInfo) {
  type.Base<Component>();
  FIELDS(classIcon, lockedState, thumbnail);
}

void MultiplayerResultEnemyInfo::Initialize(std::shared_ptr<FighterData> fighter, const std::string& asyncIdDetail) {
  // The pointer is moved into the member first, so the lines below read Fighter; the parameter is
  // empty by then.
  Fighter = std::move(fighter);
  Toggle(true);
  classIcon->icon = FighterClasses::GetClassSprite(Fighter->type);
  FighterThumbnailsDrawerHelper::DrawThumbnail(*thumbnail, Fighter, Fighter->id + "_RESULT" + asyncIdDetail);
}

void MultiplayerResultEnemyInfo::Toggle(bool on) {
  lockedState->object->SetActive(!on);
  classIcon->object->SetActive(on);
  thumbnail->object->SetActive(on);
}

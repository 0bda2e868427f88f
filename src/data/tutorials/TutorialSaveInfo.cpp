/*
 * Names the two saved fields of a tutorial stage under a qualified type name.
 */
#include "data/tutorials/TutorialSaveInfo.h"

DESCRIBE(TutorialSaveInfo) {
  type.Name("Tutorial.TutorialSaveInfo");
  FIELDS(consumed, hasAddedResources);
}

/*
 * Names and draws a trainee in a float that it opens over the given building.
 */
#include "windows/city/GladiatorThumbnail.h"

#include "core/texts/GladiatorName.h"
#include "rules/city/Building.h"
#include "windows/common/thumbnails/Thumbnail.h"

DESCRIBE(GladiatorThumbnail) {
  type.Base<QevUIFloat>();
  FIELDS(thumbnail, gladiatorName);
}

void GladiatorThumbnail::Setup(const Building& building, const std::shared_ptr<FighterData>& fighter) {
  // The fighter is read at once, so the pointer must not be null.
  gladiatorName->text = ReadableName(*fighter);
  offset = building.selectedButtonsTopOffset * 0.6f;
  Open(building.object);
  FighterThumbnailsDrawerHelper::DrawThumbnail(*thumbnail, fighter, "trainee " + fighter->id);
}

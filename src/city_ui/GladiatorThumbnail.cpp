/*
 * Fills a label with a gladiator's name and picture and opens it at a building, with 0.6 of that
 * building's selectedButtonsTopOffset as its own offset.
 */
#include "city_ui/GladiatorThumbnail.h"

#include "city/Building.h"
#include "gladiators/FighterManager.h"
#include "ui/thumbnails/Thumbnail.h"

DESCRIBE(GladiatorThumbnail) {
  type.Base<QevUIFloat>();
  FIELDS(thumbnail, gladiatorName);
}

void GladiatorThumbnail::Setup(const Building& building, const std::shared_ptr<FighterData>& fighter) {
  gladiatorName->text = fighter->name;
  offset = building.selectedButtonsTopOffset * 0.6f;
  Open(building.object);
  FighterThumbnailsDrawerHelper::DrawThumbnail(*thumbnail, fighter, "trainee " + fighter->id);
}

/*
 * Declares a float with a fighter's name and picture; one call to Setup fills it and opens it over
 * a building.
 */
#pragma once
#include "data/gladiators/FighterData.h"
#include "engine/ui/text.h"
#include "windows/common/floats/QevUIFloat.h"

class Building;
class Thumbnail;

// Over a house that trains: who trains there.
class GladiatorThumbnail : public QevUIFloat {
 public:
  DESCRIBED_CLASS(GladiatorThumbnail)
  void Setup(const Building& building, const std::shared_ptr<FighterData>& fighter);

 private:
  Ref<Thumbnail> thumbnail;
  Ref<Text> gladiatorName;
};

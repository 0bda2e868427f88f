/*
 * Fills one window with the name, description and picture of a building, and with the words for
 * its bonus. The words start empty: a statue replaces them all, a decoration with a bonus sets
 * just the bonus line. For another building they stay empty, which hides the icon and the list of
 * helped buildings.
 */
#include "windows/city/statues/QevSculptorStatueSelectedWindow.h"

#include "core/texts/VeltrinLocalization.h"
#include "engine/ui/surface.h"
#include "rules/city/buildings/DecorationBuilding.h"
#include "windows/city/BuildingPictures.h"
#include "windows/city/statues/StatueWords.h"

DESCRIBE(QevSculptorStatueSelectedWindow) {
  type.Base<QevWindow>();
  FIELDS(description, bonus, specialProperty, compatibleBuildings, picture, specialPropertyIcon,
         compatibleBuildingsParent);
}

void QevSculptorStatueSelectedWindow::OpenFor(Building& building) {
  Open();
  Get<Panel>()->title = building.GetLocalizedName();
  description->text = Words::Key(building.descriptionKey);
  BuildingThumbnail::Open(*picture, building, 1);
  StatueWords words;
  auto* statue = dynamic_cast<SculptorStatue*>(&building);
  auto* decoration = dynamic_cast<DecorationBuilding*>(&building);
  if (statue) words = StatueWords::Of(*statue, statue->GetStatueBonusData().get());
  if (decoration && decoration->m_hasBonus) {
    // For these two a lower value is better, so the gain is what is missing from 1: a value of 0.8
    // is shown as a strength of 0.2, while other bonuses are passed on unchanged.
    bool saves = decoration->m_bonusType == BonusTypes::HEALING_TRAINING_COST ||
                 decoration->m_bonusType == BonusTypes::HEALING_TRAINING_TIME;
    float gain = saves ? 1 - decoration->m_bonusValue : decoration->m_bonusValue;
    words.bonus = VeltrinLocalization::Get("_BONUS", {StatueWords::Strength(gain)});
  }
  bonus->text = words.bonus;
  specialProperty->text = words.property;
  specialPropertyIcon->object->SetActive(!words.icon.empty());
  specialPropertyIcon->icon = words.icon;
  compatibleBuildings->text = words.ListHelped();
  compatibleBuildingsParent->SetActive(!words.helps.empty());
}

void QevSculptorStatueSelectedWindow::Close(bool withAnimation) {
  // Closing twice does no harm: the second call ends here.
  if (!IsOpened()) return;
  QevWindow::Close(withAnimation);
  ObjectRenderer::Instance().CloseIn(*object);
}

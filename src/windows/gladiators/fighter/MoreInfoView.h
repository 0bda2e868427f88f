#pragma once
#include "data/gladiators/FighterData.h"
#include "engine/ui/rows.h"
#include "windows/common/VeltrinButton.h"

class FighterDetailRow;
class FighterWindow;
class Image;
class RarityStars;
class StatDetail;
class Text;

// Everything about a gladiator in figures, and what it is like.
class MoreInfoView : public Component {
 public:
  using Gladiator = std::shared_ptr<FighterData>;
  DESCRIBED_CLASS(MoreInfoView)
  void Setup(FighterWindow& window) { parent = window; }
  void Open(const Gladiator& shown);
  void ReOpen() { ShowGladiator(); }
  void Close() { object->SetActive(false); }
  // The key of what its look, or the hero, is like.
  static std::string GetDescriptionKey(const FighterData& fighter);

 protected:
  void OnCreate() override;

 private:
  void ShowGladiator();
  Ref<FighterWindow> parent;
  Ref<Image> fighterImg;
  Ref<Text> fighterNameTxt, rankTxt, powerText, fighterDescriptionText;
  Ref<RarityStars> rarityStars;
  RowList<StatDetail> mainStats;
  RowList<FighterDetailRow> detailRowsList;  // of the other stats
  Ref<VeltrinButton> evolutionBtn;
  Gladiator fighter;
};

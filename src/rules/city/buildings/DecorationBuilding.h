#pragma once
#include "rules/city/Building.h"

// The one step of a decoration, from a row of assets/Buildings/Decorations.csv.
class DecorationTaskProperty : public BuildingTaskProperty {
 public:
  DESCRIBED_CLASS(DecorationTaskProperty)
  DecorationTaskProperty() { audioClipWhenCompleted = AssetRef<SoundClip>("sounds/build-done"); }

 protected:
  void OnLoaded() override;
};

// Stands for its looks, as often as the player likes. It turns by a quarter; some improve the whole city while they
// stand.
class DecorationBuilding : public Building {
 public:
  bool m_canRotate = true;
  bool m_isGodStatue = false;
  bool m_hasBonus = false;
  BonusTypes m_bonusType = BonusTypes::BUILD_TIME;
  float m_bonusValue = 0;
  int m_sortOrder = 0;
  AssetRef<SoundClip> m_errorSound, m_movedSound;
  DESCRIBED_CLASS(DecorationBuilding)

  void InitializeBuilding(std::shared_ptr<::BuildingData> record) override;
  void Turn(int rotation) override;
  void Rotate();  // as the player asks; refused where it would not fit
  int RotationIndex() const { return m_rotationIndex; }
  void RegisterDecorationBonusIfNeeded();  // from its first level on
  void RemoveBonus() override;

 private:
  int m_rotationIndex = 0;
};

/*
 * Declares the page that shows a gladiator's gains and looks by level, with the two kinds of rows
 * it is made of. The page hands each row its part of an EvolutionTrack, and the rows keep no
 * fighter themselves.
 */
#pragma once
#include "engine/ui/rows.h"
#include "windows/gladiators/growth/EvolutionTrack.h"

class Bar;
class FighterDetailSkillsReveal;
class FighterWindow;
class Image;
class Text;
class Thumbnail;

// One gain on a gladiator's way up.
class UIFighterUnlockItemComponent : public Component {
 public:
  DESCRIBED_CLASS(UIFighterUnlockItemComponent)
  void ConfigureComponent(const EvolutionTrack::Item& item, FighterData& fighter);

 private:
  Ref<Image> UnlockeableImage;
  Ref<Text> LevelText, RankText, badgeTxt;
  Ref<Bar> ProgressSlider;
  Ref<Object> Indicator;
  // Shown in place of UnlockeableImage when the skills of a coming gain are already revealed.
  Ref<FighterDetailSkillsReveal> m_skillRevealSlot;
};

// How the gladiator looks from some level on.
class UIFighterThumbnailEvolutionComponent : public Component {
 public:
  DESCRIBED_CLASS(UIFighterThumbnailEvolutionComponent)
  void ConfigureComponent(const EvolutionTrack::ArmourStage& stage, const FighterData& fighter);

 private:
  Ref<Text> LevelText;
  Ref<Thumbnail> FighterThumbnail;
};

// The whole way up of a gladiator.
class FighterEvolutionView : public Component {
 public:
  using Gladiator = std::shared_ptr<FighterData>;
  DESCRIBED_CLASS(FighterEvolutionView)
  void Setup(FighterWindow& window) { parent = window; }
  // The fighter is not kept, so after a change the page has to be opened again.
  void Open(const Gladiator& fighter);
  void Close() { object->SetActive(false); }

 private:
  Ref<FighterWindow> parent;
  RowList<UIFighterUnlockItemComponent> SliderElements;
  RowList<UIFighterThumbnailEvolutionComponent> thumbnailsComponents;
};

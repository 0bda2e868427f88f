#pragma once
#include "data/gladiators/FighterData.h"
#include "data/matches/FighterResult.h"
#include "engine/sound/clip.h"
#include "engine/ui/display.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "engine/world/tween.h"

// The card of one gladiator after a fight: how his experience changes, then his health, then both as they are now.
class EndGameFighterInfo : public Component {
 public:
  static constexpr float DELAY_BETWEEN_PARTS = 1.2f;
  static constexpr float INTERVAL_TO_WATCH_BAR = 0.1f;
  static Event<const std::string&> OnLevelUp;  // the gladiator's id

  // What the card does; it shows the end at once when that is completed.
  Timeline Initialize(std::shared_ptr<FighterData> data, const FighterResult& change);
  // Only the name: of whoever takes nothing home, such as a lent hero.
  Timeline InitializeForReplay(std::shared_ptr<FighterData> data);
  const std::string& FighterId() const { return fighter->id; }
  DESCRIBED_CLASS(EndGameFighterInfo)

 private:
  void ShowName(std::shared_ptr<FighterData> data);
  void Appear(Rect& part, Timeline& line);
  void Hide(Rect& part, Timeline& line);
  void XpAnimation(Timeline& line);
  void HealthAnimation(Timeline& line);
  void SummaryAnimation();
  void LevelUp();
  Tween AnimateSlider(Bar& slider, float from, float to, float seconds);
  Tween PunchText(Text& text, float seconds, bool positive);

  std::shared_ptr<FighterData> fighter;
  FighterResult result;
  Ref<Text> fighterName, xpText, healthText, summaryXP, summaryHealth;
  Ref<Rect> xpParent, healthParent, summaryParent, levelUpParent;
  Ref<Bar> xpSlider, healthSlider;
  Ref<Image> xpBoosterArrow, hpBoosterArrow, summaryXPArrow, summaryHPArrow, trainingRefreshed;
  AssetRef<SoundClip> positiveSound, negativeSound, appearSound, levelUpSound;
};

#pragma once
#include "engine/sound/clip.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "engine/world/tween.h"
#include "windows/common/QevWindow.h"
#include "windows/common/displays/Lights.h"

// Fame has led to another division: its medal takes the place of the old one.
class DivisionChangeWindow : public QevWindow {
 public:
  AssetRef<SoundClip> gainDivisionJingle, loseDivisionJingle, punchClipPromote, punchClipDemote;
  Colour promoteRaysColor, demoteRaysColor;
  DESCRIBED_CLASS(DivisionChangeWindow)
  DivisionChangeWindow();
  void Open(int currentDivision, int newDivision);
  void Close(bool withAnimation) override;
  // The division that the player's fame asks for is his from now on. Whether the window tells of a new one.
  static bool OpenIfDivisionHasChanged();

 protected:
  void OnCreate() override;

 private:
  void Celebrate(bool promoting, int newDivision);
  void Reset();
  Ref<Rect> medalAndTitle;
  Ref<Glow> glow;
  Ref<Image> yellowRays, divisionImage;
  Ref<Text> mainTitle, leagueLevelTitle, msg, defenceNeeded;
  Ref<VeltrinButton> touchToClaim;
  std::optional<Timeline> mySequence;
};

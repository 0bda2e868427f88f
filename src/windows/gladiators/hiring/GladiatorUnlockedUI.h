#pragma once
#include "engine/world/component.h"
#include "windows/gladiators/hiring/ClassOffer.h"

class Image;
class Text;
class Thumbnail;
class VeltrinButton;

// A group of gladiators with a face, and whether statues give them already. Pressed, it tells more.
class GladiatorUnlockedUI : public Component {
 public:
  using Group = FighterTypeUnlockSO::Group;
  DESCRIBED_CLASS(GladiatorUnlockedUI)
  void Initialize(const Group& group);

 protected:
  void OnCreate() override;

 private:
  const Group* UnlockGroup = nullptr;
  Ref<Thumbnail> fighterImage;
  Ref<Image> classIcon;
  Ref<Object> lockedImage;
  Ref<Text> hqLevel;
  Ref<VeltrinButton> unlockButton;
};

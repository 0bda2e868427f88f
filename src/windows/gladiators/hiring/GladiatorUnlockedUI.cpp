/*
 * Fills one card for a group of gladiators and leads on from it. Initialize must come first: it
 * remembers the group, asks ClassOffer for its state and sets lock, texts and picture by it. The
 * two click handlers read that same group later, one for the preview and one for the unlock
 * window.
 */
#include "windows/gladiators/hiring/GladiatorUnlockedUI.h"

#include "engine/ui/surface.h"
#include "engine/ui/text.h"
#include "rules/gladiators/classes/FighterClasses.h"
#include "windows/common/thumbnails/Thumbnail.h"
#include "windows/gladiators/hiring/PreviewGladiatorWindow.h"
#include "windows/shop/UnlockGladiatorClassWindow.h"

DESCRIBE(GladiatorUnlockedUI) {
  type.Base<Component>();
  FIELDS(fighterImage, classIcon, lockedImage, hqLevel, unlockButton);
}

void GladiatorUnlockedUI::OnCreate() {
  Get<VeltrinButton>()->OnClickEvent.Add(this, [this](Object&) {
    // Until Initialize has given a group, a press does nothing.
    if (UnlockGroup) QevWindow::Of<PreviewGladiatorWindow>().Open(*UnlockGroup);
  });
  unlockButton->OnClickEvent.Add(this,
                                 [this](Object&) { QevWindow::Of<UnlockGladiatorClassWindow>().Open(*UnlockGroup); });
}

void GladiatorUnlockedUI::Initialize(const Group& group) {
  // Only the address is kept, so the group has to outlive the card or be replaced by another
  // Initialize.
  UnlockGroup = &group;
  ClassOffer offer = ClassOffer::Of(group);
  bool isOpen = offer.state == ClassOffer::State::Unlocked, isSoon = offer.state == ClassOffer::State::ComingSoon;
  classIcon->icon = FighterClasses::GetClassSprite(group.fighterType);
  lockedImage->SetActive(!isOpen);
  const bool isForSale = UnlockGladiatorClassWindow::IsForSale(group);
  unlockButton->object->SetActive(isForSale);
  hqLevel->text =
      isSoon ? Words::Key("COMING_SOON") : Words::Key("HQ_LEVEL_REQUIRED_SMALL", {std::to_string(offer.hqLevel)});
  Get<SurfaceButton>()->look = isOpen ? SurfaceLook::Card : SurfaceLook::Locked;
  // A locked group can still be pressed for its preview; one that is coming soon can't.
  Get<VeltrinButton>()->SetInteractable(!isSoon);
  // A locked group that is for sale keeps its colours but is drawn at 0.75 like other locked ones.
  fighterImage->grey = isOpen || isForSale ? 0 : 1;
  fighterImage->tint.a = isOpen ? 1 : 0.75f;
  if (auto fighter = PreviewGladiatorWindow::MakeExample(group))
    PreviewGladiatorWindow::DrawExample(*fighterImage, fighter, "COMBAT");
}

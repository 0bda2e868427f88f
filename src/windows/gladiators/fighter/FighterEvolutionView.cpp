/*
 * Draws a gladiator's way up as two rows of elements: the stages of his armour and the single
 * gains by level. Open computes one EvolutionTrack from the fighter and gives each stage and item
 * to a row, which fills itself. It then scrolls so that the current gain is in view with some of
 * the coming ones. The previews are drawn from changed copies, so the fighter himself keeps his
 * armour and health.
 */
#include "windows/gladiators/fighter/FighterEvolutionView.h"

#include "engine/ui/display.h"
#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/surface.h"
#include "engine/ui/text.h"
#include "rules/gladiators/classes/FighterClasses.h"
#include "rules/gladiators/levels/FighterLevels.h"
#include "windows/common/thumbnails/Thumbnail.h"
#include "windows/gladiators/fighter/FighterWindow.h"
#include "windows/gladiators/fighter/GladiatorPage.h"
#include "windows/gladiators/growth/PromoteRows.h"
#include "windows/gladiators/hiring/PreviewGladiatorWindow.h"
#include "windows/gladiators/skills/SkillsRevealController.h"

DESCRIBE(UIFighterUnlockItemComponent) {
  type.Base<Component>();
  FIELDS(UnlockeableImage, LevelText, RankText, badgeTxt, ProgressSlider, Indicator, m_skillRevealSlot);
}
DESCRIBE(UIFighterThumbnailEvolutionComponent) {
  type.Base<Component>();
  FIELDS(LevelText, FighterThumbnail);
}
DESCRIBE(FighterEvolutionView) {
  type.Base<Component>();
  FIELDS(SliderElements, thumbnailsComponents);
}

namespace {
std::string Named(const char* key, int number) { return Words::Key(key).Get() + " " + std::to_string(number); }
}  // namespace

// Ranks count from 0 and are shown from 1, so rank 2 reads as 3. Gains other than a rank show rank
// and level together.
void UIFighterUnlockItemComponent::ConfigureComponent(const EvolutionTrack::Item& item, FighterData& fighter) {
  UnlockTypes type = item.entry.unlockType;
  bool isRank = type == UnlockTypes::RankUp;
  LevelText->text = isRank ? Named("_RANK", FighterLevels::GetLevelDataFromMetaLevel(item.metaLevel).rank + 1)
                           : FighterLevels::GetReadableRankAndMetaLevel(item.metaLevel);
  RankText->text = Words::Key(PromoteUnlockInfo::NameKey(fighter, type));
  UnlockeableImage->icon =
      isRank ? FighterClasses::GetClassSprite(fighter.type) : PromoteUnlockInfo::GetIcon(fighter, type);
  UnlockeableImage->grey = item.isReached ? 0 : 1;
  // The parent is switched, so the badge's frame goes along with its number. The value also counts
  // from 0: 0 is shown as 1.
  badgeTxt->Parent()->object->SetActive(PromoteUnlockInfo::KnownSkill(fighter, type));
  badgeTxt->text = std::to_string(item.entry.value + 1);
  // The first match wins: the current gain is Picked whatever it is, and a rank not yet reached is
  // Locked, not Chosen.
  Get<Surface>()->look = item.isCurrent    ? SurfaceLook::Picked
                         : !item.isReached ? SurfaceLook::Locked
                         : isRank          ? SurfaceLook::Chosen
                                           : SurfaceLook::Card;
  Indicator->SetActive(item.isCurrent);
  ProgressSlider->value = item.progress;
  ProgressSlider->Jump();
  // Only for gains still ahead is it asked whether their skills are revealed. If so, the pair
  // takes the place of the icon; an empty pair leaves the icon. A pair that is not empty must hold
  // two skills, as both are read below.
  auto revealed = item.isReached ? std::nullopt : SkillsRevealController::IsSkillUnlockRevealeded(fighter, type);
  auto pair = revealed ? SkillsRevealController::GetPair(fighter, *revealed) : FighterSkills::Skills();
  UnlockeableImage->object->SetActive(pair.empty());
  if (pair.empty())
    m_skillRevealSlot->ToggleOff();
  else
    m_skillRevealSlot->Initalize(*pair[0], *pair[1], item.entry.value);
}

// The division drops the rest, so all levels of a rank give the same number: with 5 levels to a
// rank, 10 to 14 would read as rank 3.
void UIFighterThumbnailEvolutionComponent::ConfigureComponent(const EvolutionTrack::ArmourStage& stage,
                                                              const FighterData& fighter) {
  bool isHero = fighter.type == FighterTypes::HERO;
  LevelText->text = isHero ? GladiatorWords::GetGladiatorName(fighter)
                           : Named("_RANK", stage.metaLevel / FighterData::LEVELS_PER_RANK + 1);
  auto copy = fighter.CreateCopy();
  // Full health, so that present wounds do not show on a future look.
  copy->normalizedHealth = 1;
  // Added only if missing, since the call would otherwise upgrade a part he already has.
  if (!copy->HasUnlock(UnlockTypes::ArmorPart, stage.armour))
    copy->AddOrUpgradeUnlock(UnlockTypes::ArmorPart, stage.armour);
  copy->id += fighter.GetCacheThumbnailHash();  // he may have changed since he was last shown here
  PreviewGladiatorWindow::DrawExample(*FighterThumbnail, copy,
                                      "GLADIATOR_EVOLUTION_STATE" + std::to_string(stage.armour));
}

void FighterEvolutionView::Open(const Gladiator& fighter) {
  object->SetActive(true);
  Get<Panel>()->icon = FighterClasses::GetClassSprite(fighter->type);
  EvolutionTrack track = EvolutionTrack::Of(*fighter);
  // A hero is labelled with his name and not with a rank, so one stage is enough.
  if (fighter->type == FighterTypes::HERO) track.stages.resize(1);
  thumbnailsComponents.Show(track.stages, [&](auto& row, auto& stage) { row.ConfigureComponent(stage, *fighter); });
  SliderElements.Show(track.items, [&](auto& row, auto& item) { row.ConfigureComponent(item, *fighter); });
  auto* view = object->GetInChildren<ScrollView>();
  // The rows have just been filled, so they are laid out before anything is scrolled by their
  // positions.
  view->LayOut();
  view->SetOffset(0);
  constexpr size_t SEEN_AHEAD = 3;
  // Aims three rows past the current one, but not past the end: of 10 items, current 2 shows row 5
  // and current 8 shows row 9. With none current the list stays at its start.
  for (size_t i = 0; i < track.items.size(); ++i)
    if (track.items[i].isCurrent)
      view->Show(*SliderElements[int(std::min(i + SEEN_AHEAD, track.items.size() - 1))].Get<Rect>(), 0);
}

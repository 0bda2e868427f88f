/*
 * Presents one reward as a card that starts face down and is revealed in steps. Initialize must
 * come first: it fills the card, picks the effects for the reward's rarity and hides everything.
 * HideElements(false) then turns the card up, SpecialAnimation gives it a tremble with growing
 * shine, and AppearEndsFxs adds the closing sparks and sounds. The last two use the effects and
 * the reward that Initialize stored.
 */
#include "windows/rewards/ChestRewardInfo.h"

#include "core/sound/SoundManager.h"
#include "engine/base/figures.h"
#include "engine/base/log.h"
#include "engine/ui/display.h"
#include "engine/world/tween.h"
#include "rules/items/QevEquipableItemManager.h"

DESCRIBE(ChestRewardInfo::FxsOptionsForRarities) {
  type.Name("ChestRewardInfo.FxsOptionsForRarities");
  FIELDS(rarity, particles, specialParticles, appearAnimation, animationBeforeOpen);
}
DESCRIBE(ChestRewardInfo) {
  type.Base<Component>();
  FIELDS(thumbnail, sparks, appearSound, specialAppearSound, fxsForRarities);
}

namespace {
constexpr float TREMBLES = 0.7f;  // seconds
}  // namespace

// All turn over; the rarer, the more there is to it.
ChestRewardInfo::ChestRewardInfo() {
  // In each row the rarity is followed by the sparks at the end, the sparks of the special
  // animation, and whether there is an appear animation and one before opening. R4 has 26 and 12
  // sparks and both animations.
  fxsForRarities = {{Rarity::NONE, 0, 0, true, false}, {Rarity::R1, 0, 0, true, false},
                    {Rarity::R2, 8, 0, true, false},   {Rarity::R3, 16, 0, true, false},
                    {Rarity::R4, 26, 12, true, true},  {Rarity::R5, 40, 20, true, true}};
}

void ChestRewardInfo::Initialize(Line reward, bool showThumbnailOnInitialize, bool checkForErrors) {
  Reward = std::move(reward);
  selectedFxsOptions = SearchFxsOptions(Reward->rarity);
  // A reward with its own clip replaces the sound that was set; an empty name keeps it.
  if (std::string clip = Reward->kind->GetAudioClip(); !clip.empty()) appearSound = AssetRef<SoundClip>(clip);
  RewardCard& card = Card();
  // Rarities above R5 are held at R5. The card counts from one higher than the enum, so 2 becomes
  // 3 and the key below RARITY_R3.
  card.rarity = std::min(int(Reward->rarity), int(Rarity::R5)) + 1;
  card.rarityName = Words::Key("RARITY_R" + std::to_string(card.rarity));
  card.label = Reward->kind->GetLocalizedName();
  card.amount = Amount();
  card.icon = Reward->kind->GetSprite();
  HideElements(true);
  // Without the check the error stays empty, so the reward counts as having room and the card
  // isn't greyed.
  std::string error = checkForErrors ? Reward->CanApplyReward(false) : "";
  hasRoom = error.empty();
  if (!hasRoom) RewardError(error);
  if (showThumbnailOnInitialize) SetThumbnail();
  initialized = true;
}

std::string ChestRewardInfo::Amount() const { return "+" + Grouped(Reward->quantity); }

ChestRewardInfo::FxsOptionsForRarities ChestRewardInfo::SearchFxsOptions(Rarity rarity) const {
  for (auto& options : fxsForRarities)
    if (options.rarity == rarity) return options;
  // A rarity missing from the table is logged and gets default options instead of stopping the
  // reveal.
  Log::Error("[ERROR] No fxs options found for rarity: {0}", EnumName(rarity));
  return {};
}

void ChestRewardInfo::SetThumbnail() { thumbnail->DestroyThumbnail(); }
void ChestRewardInfo::RewardError(const std::string&) { Card().grey = 1; }

void ChestRewardInfo::HideElements(bool hide) {
  Card().faceUp = !hide;
  // The thumbnail is hidden by its alpha and not switched off like the other children. The sparks
  // are left out as well. On a brief card, children that hold a Chip stay hidden even when the
  // rest is shown.
  thumbnail->alpha = hide ? 0 : 1;  // its picture is taken meanwhile
  for (Object* child : object->Children())
    if (child != sparks->object && child != thumbnail->object)
      child->SetActive(!hide && !(Card().brief && child->GetInChildren<Chip>(true)));
}

void ChestRewardInfo::SpecialAnimation() {
  Tweens::Shake(*object, vec3(9, 5, 0), TREMBLES, 14, false);
  // The shine rises to 1 in the same 0.7 seconds as the shake, which is also the length that
  // GetSpecialAnimationLength reports.
  Tweens::To(
      *this, [this] { return Card().shine; }, [this](float v) { Card().shine = v; }, 1, TREMBLES);
  PrepareAndPlayParticles(selectedFxsOptions.specialParticles);
  SoundManager::PlayUI(specialAppearSound);
}
float ChestRewardInfo::GetSpecialAnimationLength() const { return TREMBLES; }

void ChestRewardInfo::AppearEndsFxs(bool playRaritySound, bool playRewardSound, bool playParticles) {
  if (playParticles && selectedFxsOptions.HasParticleFx()) PrepareAndPlayParticles(selectedFxsOptions.particles);
  if (playRewardSound) SoundManager::PlayUI(appearSound);
  if (playRaritySound) SoundManager::PlayUI(QevEquipableItemManager::GetSoundForRarity(Reward->rarity));
}

void ChestRewardInfo::PrepareAndPlayParticles(int particles) {
  sparks->count = particles;
  sparks->colour = QevEquipableItemManager::GetColorForRarity(Reward->rarity);
  sparks->Play();
}

void ChestRewardInfo::Refresh() {
  if (initialized) return SetThumbnail();
  Log::Error("[ERROR] Can't refresh a thumbnail that hasn't been initialized: {0}", object->name);
}

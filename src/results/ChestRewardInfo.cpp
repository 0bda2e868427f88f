/*
 * Fills the card of one reward and plays the effects of its entrance. Initialize comes first: it
 * picks the effects by rarity, writes the card and leaves it face down. Whoever shows it then asks
 * HasAppearAnimation and IsSpecial, turns it with HideElements(false) and ends with AppearEndsFxs.
 */
#include "results/ChestRewardInfo.h"

#include "core/sound/SoundManager.h"
#include "core/texts/Figures.h"
#include "engine/base/log.h"
#include "engine/world/tween.h"

DESCRIBE(ChestRewardInfo::FxsOptionsForRarities) {
  type.Name("ChestRewardInfo.FxsOptionsForRarities");
  FIELDS(rarity, particles, sound, appearAnimation, animationBeforeOpen);
}
DESCRIBE(ChestRewardInfo) {
  type.Base<Component>();
  FIELDS(thumbnail, sparks, appearSound, specialAppearSound, fxsForRarities);
}

namespace {
constexpr float TREMBLES = 0.7f;  // seconds

void PlaySound(const AssetRef<SoundClip>& clip) {
  if (clip) SoundManager::Instance()->Play2DSound(clip, SoundMangerAudiomixers::UI);
}
}  // namespace

// All turn over; the rarer, the more there is to it.
ChestRewardInfo::ChestRewardInfo() {
  AssetRef<SoundClip> shine(std::string("sounds/level-up"));
  // Rows that name no particles keep the default colour with alpha 0, which AppearEndsFxs takes as
  // no sparks. NONE needs a row too, or SearchFxsOptions would log an error for it.
  fxsForRarities = {
      {.rarity = Rarity::R1, .appearAnimation = true},        {.rarity = Rarity::R2, .appearAnimation = true},
      {Rarity::R3, Colour::Hex(0x7cd0c8), {}, true, false},   {Rarity::R4, Colour::Hex(0xcf98f2), shine, true, true},
      {Rarity::R5, Colour::Hex(0xffd75f), shine, true, true}, {.rarity = Rarity::NONE, .appearAnimation = true}};
}

void ChestRewardInfo::Initialize(Line reward, bool showThumbnailOnInitialize, bool checkForErrors) {
  Reward = std::move(reward);
  selectedFxsOptions = SearchFxsOptions(Reward->rarity);
  // A kind without a clip of its own keeps the sound that was set before.
  if (std::string clip = Reward->kind->GetAudioClip(); !clip.empty()) appearSound = AssetRef<SoundClip>(clip);
  RewardCard& card = Card();
  // The cap comes before the step up by one, so a rarity beyond R5 in the enum gets the same
  // number and word as R5.
  card.rarity = std::min(int(Reward->rarity), int(Rarity::R5)) + 1;
  card.rarityName = Words::Key("RARITY_R" + std::to_string(card.rarity));
  card.label = Reward->kind->GetLocalizedName();
  card.amount = Amount();
  card.icon = Reward->kind->GetSprite();
  HideElements(true);
  // Has to follow the lines above, because RewardError replaces the rarity's name with the note
  // that there is no room.
  if (checkForErrors)
    if (std::string error = Reward->CanApplyReward(false); !error.empty()) RewardError(error);
  if (showThumbnailOnInitialize) SetThumbnail();
  initialized = true;
}

std::string ChestRewardInfo::Amount() const { return "+" + Grouped(Reward->quantity); }

ChestRewardInfo::FxsOptionsForRarities ChestRewardInfo::SearchFxsOptions(Rarity rarity) const {
  for (auto& options : fxsForRarities)
    if (options.rarity == rarity) return options;
  Log::Error("[ERROR] No fxs options found for rarity: {0}", EnumName(rarity));
  return {};
}

// The card's icon already shows the reward here, so the thumbnail is put away.
void ChestRewardInfo::SetThumbnail() { thumbnail->Hide(); }
void ChestRewardInfo::RewardError(const std::string&) {
  Card().alpha = 0.7f;
  Card().rarityName = Words::Key("NO_ROOM");
}

// The object of the sparks stays active either way; all other children follow the card's face.
void ChestRewardInfo::HideElements(bool hide) {
  Card().faceUp = !hide;
  for (Object* child : object->Children()) child->SetActive(!hide || child == sparks->object);
}

void ChestRewardInfo::SpecialAnimation() {
  Tweens::Shake(*object, vec3(9, 5, 0), TREMBLES, 14, false);
  PlaySound(specialAppearSound);
}
// As long as the shake in SpecialAnimation, so that a caller can wait for its end.
float ChestRewardInfo::GetSpecialAnimationLength() const { return TREMBLES; }

void ChestRewardInfo::AppearEndsFxs(bool playRaritySound, bool playRewardSound, bool playParticles) {
  if (playParticles && selectedFxsOptions.particles.a > 0) {
    sparks->colour = selectedFxsOptions.particles;
    sparks->Play();
  }
  if (playRewardSound) PlaySound(appearSound);
  if (playRaritySound) PlaySound(selectedFxsOptions.sound);
}

void ChestRewardInfo::Refresh() {
  if (initialized) return SetThumbnail();
  Log::Error("[ERROR] Can't refresh a thumbnail that hasn't been initialized: {0}", object->name);
}

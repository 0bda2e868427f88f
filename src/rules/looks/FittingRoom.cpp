/*
 * Lets a gladiator try on colours, hair, beard, tattoo and skin before they are paid for. The
 * constructor copies the owner; the setters change the config of the copy, reached through Look,
 * while that of the owner, reached through Own, stays as it was. Changes and their cost aren't
 * recorded but worked out by comparing the two, and a tint is found again by its colour. Apply
 * takes the cost and gives the owner the copy's config, after which both are alike and nothing
 * more is to be paid.
 */
#include "rules/looks/FittingRoom.h"

#include "core/utils/TarskMaths.h"
#include "data/player/BelongingsRecords.h"
#include "data/player/CurrentGame.h"
#include "rules/gladiators/classes/CharacterInfo.h"
#include "rules/gladiators/classes/FighterClasses.h"
#include "rules/gladiators/models/FighterVisualAspectConfigurator.h"
#include "rules/rewards/TintsRewardManager.h"

Event<const FighterData&> FittingRoom::OnApplied;

namespace {
using Worn = SavableSkinConfig;
constexpr float SAME = 1e-10f;

bool AreSame(vec4 a, vec4 b) { return glm::dot(a - b, a - b) < SAME; }
bool AreSame(const SkinHSLConfig& a, const SkinHSLConfig& b) {
  return a.skinHue == b.skinHue && a.skinSaturation == b.skinSaturation && a.skinLight == b.skinLight;
}
SkinHSLConfig ToneOf(const TintReward& tint) { return {tint.m_h, tint.m_s, tint.m_l}; }

// The config keeps a colour and not the tint it came from, so the first tint in the catalogue with
// that colour answers for it. Skin tints are left out here because they are matched by tone.
const TintReward* FindTint(vec4 colour) {
  for (const TintReward* tint : TintsRewardManager::Get().TintsReward())
    if (tint->m_tintType != TintType::Skin && AreSame(tint->m_color.Vec(), colour)) return tint;
  return nullptr;
}
const TintReward* FindTint(const SkinHSLConfig& tone) {
  for (const TintReward* tint : TintsRewardManager::Get().TintsReward())
    if (tint->m_tintType == TintType::Skin && AreSame(ToneOf(*tint), tone)) return tint;
  return nullptr;
}
}  // namespace

FittingRoom::FittingRoom(Gladiator owner, bool isFree)
    : owner_(std::move(owner)), isFemale_(IsFemale(*owner_)), isFree_(isFree) {
  // The owner's config is completed and made to exist before he is copied: Look and Own
  // dereference it without asking, and completing one of the two later could look like a change.
  if (auto* body = FighterVisualAspectConfigurator::BodyOf(*owner_)) body->CompleteSkinConfig(*owner_);
  if (!owner_->savableSkinConfig) owner_->savableSkinConfig.emplace();
  worn_ = owner_->CreateCopy();
}

bool FittingRoom::IsFemale(const FighterData& fighter) {
  const CharacterInfo* info = FighterClasses::GetFighterInfo(fighter);
  return info && info->isFemale;
}

std::vector<BodyPartType> FittingRoom::GetParts() const {
  using enum BodyPartType;
  if (isFemale_) return {Armor, Hair, Tattoo, Skin};
  return {Armor, Hair, Beard, Tattoo, Skin};
}

// A helmet takes the colours of the clothes, a woman's eyebrows that of her hair.
std::vector<FittingRoom::Field> FittingRoom::FieldsOf(BodyPartType part, int slot, bool isFemale) {
  // Fields of one slot are written together, and the first is the one that is shown and matched
  // with a tint. An empty list means that there is no such slot; CountColours counts until it
  // meets one, so slots must be numbered without gaps.
  static const std::vector<Field> ARMOUR[] = {{&Worn::colorMask1, &Worn::helmetColor1},
                                              {&Worn::colorMask2, &Worn::helmetColor2},
                                              {&Worn::colorMask3, &Worn::helmetColor3},
                                              {&Worn::colorMask4, &Worn::helmetColor4},
                                              {&Worn::colorMask5},
                                              {&Worn::colorBandage}};
  if (slot < 0) return {};
  if (part == BodyPartType::Armor) return slot < int(std::size(ARMOUR)) ? ARMOUR[slot] : std::vector<Field>();
  if (part == BodyPartType::Tattoo && slot == 0) return {&Worn::colorDetail};
  if (part == BodyPartType::Hair && slot == 0 && isFemale)
    return {&Worn::hairColor1, &Worn::beardColor1, &Worn::beardColor2};
  // Slot 1 gets here for both sexes, slot 0 only for a man, whose beard has colours of its own.
  if (part == BodyPartType::Hair && slot < 2) return {slot ? &Worn::hairColor2 : &Worn::hairColor1};
  if (part == BodyPartType::Beard && slot < 2 && !isFemale) return {slot ? &Worn::beardColor2 : &Worn::beardColor1};
  return {};
}

int FittingRoom::CountColours(BodyPartType part) const {
  if (part == BodyPartType::Skin) return 1;
  int count = 0;
  while (!FieldsOf(part, count, isFemale_).empty()) ++count;
  return count;
}

Colour FittingRoom::GetColour(BodyPartType part, int slot) const {
  if (part == BodyPartType::Skin) return SkinManager::SkinColour(Look().skinHSLConfig);
  auto fields = FieldsOf(part, slot, isFemale_);
  if (fields.empty()) return {};
  vec4 colour = Look().*fields.front();
  return {colour.r, colour.g, colour.b};
}

const TintReward* FittingRoom::GetTint(BodyPartType part, int slot) const {
  if (part == BodyPartType::Skin) return HasOtherSkin() ? FindTint(Look().skinHSLConfig) : nullptr;
  auto fields = FieldsOf(part, slot, isFemale_);
  // An unchanged place yields nullptr even if some tint has just that colour.
  if (fields.empty() || AreSame(Look().*fields.front(), Own().*fields.front())) return nullptr;
  return FindTint(Look().*fields.front());
}

void FittingRoom::SetTint(BodyPartType part, int slot, const TintReward& tint) {
  if ((part == BodyPartType::Skin) != (tint.m_tintType == TintType::Skin)) return;
  if (part == BodyPartType::Skin) Look().skinHSLConfig = ToneOf(tint);
  // FieldsOf gives nothing for skin, so this loop passes it over; its tone is set above.
  for (Field field : FieldsOf(part, slot, isFemale_)) Look().*field = tint.m_color.Vec();
}

void FittingRoom::ResetSlot(BodyPartType part, int slot) {
  if (part == BodyPartType::Skin) Look().skinHSLConfig = Own().skinHSLConfig;
  for (Field field : FieldsOf(part, slot, isFemale_)) Look().*field = Own().*field;
}

std::vector<std::string> FittingRoom::Models(BodyPartType part) const {
  const FighterVisualAspectConfigurator* body = FighterVisualAspectConfigurator::BodyOf(*worn_);
  // The empty name stands first, so that style 0 means none, also when there is no configurator.
  std::vector<std::string> models{""};
  if (body && part == BodyPartType::Hair) models.insert(models.end(), body->hairs.begin(), body->hairs.end());
  if (body && part == BodyPartType::Beard) models.insert(models.end(), body->beards.begin(), body->beards.end());
  return models;
}

int FittingRoom::CountStyles(BodyPartType part) const {
  if (part == BodyPartType::Tattoo) return TATTOO_COUNT;
  bool hasStyles = part == BodyPartType::Hair || (part == BodyPartType::Beard && !isFemale_);
  return hasStyles ? int(Models(part).size()) : 0;
}

int FittingRoom::GetStyle(BodyPartType part) const {
  if (part == BodyPartType::Tattoo) return Look().detailIndex;
  auto models = Models(part);
  auto found = std::find(models.begin(), models.end(), part == BodyPartType::Hair ? Look().hairName : Look().beardName);
  return found == models.end() ? 0 : int(found - models.begin());
}

void FittingRoom::SetStyle(BodyPartType part, int index) {
  int count = CountStyles(part);
  // Parts without styles must leave here, before the index is wrapped by a count of 0. With five
  // tattoos, index 5 becomes 0 again.
  if (!count) return;
  index = TarskMaths::Mod(index, count);
  if (part == BodyPartType::Tattoo) Look().detailIndex = index;
  if (part == BodyPartType::Hair) Look().hairName = Models(part)[size_t(index)];
  if (part == BodyPartType::Beard) Look().beardName = Models(part)[size_t(index)];
}

std::string FittingRoom::GetStyleKey(BodyPartType part) const {
  auto inCapitals = [](std::string name) {
    // Without a slash, find gives npos, and npos + 1 is 0, so nothing is cut off. A model
    // "hair/short" would become STYLE_SHORT.
    name.erase(0, name.find('/') + 1);
    std::transform(name.begin(), name.end(), name.begin(), [](unsigned char c) { return char(std::toupper(c)); });
    return name;
  };
  int style = GetStyle(part);
  if (part == BodyPartType::Tattoo) return "STYLE_TATTOO_" + std::to_string(style);
  if (!style) return part == BodyPartType::Hair ? "STYLE_BALD" : "STYLE_SHAVEN";
  return "STYLE_" + inCapitals(Models(part)[size_t(style)]);
}

bool FittingRoom::HasOtherSkin() const { return !AreSame(Look().skinHSLConfig, Own().skinHSLConfig); }

bool FittingRoom::HasChanges(BodyPartType part) const {
  if (part == BodyPartType::Skin) return HasOtherSkin();
  for (int slot = 0; slot < CountColours(part); ++slot)
    for (Field field : FieldsOf(part, slot, isFemale_))
      if (!AreSame(Look().*field, Own().*field)) return true;
  if (part == BodyPartType::Hair) return Look().hairName != Own().hairName;
  if (part == BodyPartType::Beard) return Look().beardName != Own().beardName;
  return part == BodyPartType::Tattoo && Look().detailIndex != Own().detailIndex;
}
bool FittingRoom::HasAnyChanges() const {
  auto parts = GetParts();
  return std::any_of(parts.begin(), parts.end(), [this](BodyPartType part) { return HasChanges(part); });
}

void FittingRoom::ResetPart(BodyPartType part) {
  for (int slot = 0; slot < CountColours(part); ++slot) ResetSlot(part, slot);
  if (part == BodyPartType::Hair) Look().hairName = Own().hairName;
  if (part == BodyPartType::Beard) Look().beardName = Own().beardName;
  if (part == BodyPartType::Tattoo) Look().detailIndex = Own().detailIndex;
}
void FittingRoom::ResetAll() { worn_->savableSkinConfig = owner_->savableSkinConfig; }

LooksCost FittingRoom::CalculateCost() const {
  LooksCost cost;
  if (isFree_) return cost;
  auto addColours = [&](std::initializer_list<Field> fields) {
    for (Field field : fields)
      if (!AreSame(Look().*field, Own().*field))
        if (const TintReward* tint = FindTint(Look().*field)) cost.AddTint(*tint);
  };
  // The order matters: wildcards go to what is added first, so these colours use them up before
  // skin and styles do. Helmet colours aren't listed, since SetTint writes them along with the
  // clothes and one use covers both.
  addColours({&Worn::hairColor1, &Worn::hairColor2, &Worn::colorDetail, &Worn::colorBandage, &Worn::colorMask1,
              &Worn::colorMask2, &Worn::colorMask3, &Worn::colorMask4, &Worn::colorMask5});
  if (HasOtherSkin())
    if (const TintReward* tint = FindTint(Look().skinHSLConfig)) cost.AddTint(*tint);
  addColours({&Worn::beardColor1});
  if (!isFemale_) addColours({&Worn::beardColor2});
  const TintsRewardManager& prices = TintsRewardManager::Get();
  if (Look().hairName != Own().hairName) cost.AddStyle(prices.GetCost(BodyPartType::Hair));
  if (Look().detailIndex != Own().detailIndex) cost.AddStyle(prices.GetCost(BodyPartType::Tattoo));
  if (!isFemale_ && Look().beardName != Own().beardName) cost.AddStyle(prices.GetCost(BodyPartType::Beard));
  return cost;
}

// Unless looks are free, changes that come to no cost can't be applied, such as a colour that no
// tint in the catalogue has.
bool FittingRoom::CanApply() const { return HasAnyChanges() && (isFree_ || !CalculateCost().IsNothing()); }

bool FittingRoom::Apply() {
  // Worked out before the owner changes: afterwards the two configs are equal and the cost would
  // be empty.
  LooksCost cost = CalculateCost();
  return CanApply() && cost.ToOffer().Take("Customize Gladiator", [&] {
    // Uses that a wildcard stood in for aren't in this list; they are part of the offer's cost.
    for (const LooksCost::Tint& entry : cost.tints)
      CurrentGame::Belongings().AddTintToInventory(entry.tint->key, -entry.uses, entry.tint->m_tintType);
    owner_->savableSkinConfig = worn_->savableSkinConfig;
    // Raised after the owner has changed, so listeners find him in his new looks.
    OnApplied.Raise(*owner_);
  });
}

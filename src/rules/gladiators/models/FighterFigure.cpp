/*
 * Turns a gladiator's data into the look of the figure below this object. InitializeFighter
 * settles body size and skin first, then picks weapons and helmet through ModelOf, and finally
 * adds armour, face and wounds. The template's own look and scale are remembered at the first
 * dressing, so later ones start from them and not from the previous result. Heroes keep their own
 * look and receive only the aura and wounds.
 */
#include "rules/gladiators/models/FighterFigure.h"

#include "engine/render/figure_view.h"
#include "engine/world/world.h"
#include "rules/fight/AbstractFighter.h"
#include "rules/gladiators/FighterSettings.h"
#include "rules/gladiators/classes/FighterClasses.h"
#include "rules/gladiators/models/FighterVisualAspectConfigurator.h"
#include "rules/items/QevEquipableItemManager.h"

DESCRIBE(FighterFigure) {
  type.Base<Component>();
  FIELDS(voice);
}

namespace {
// A worn item wins over the default one of the class, and without either the model is empty. The
// model fitted to this body is preferred to the general one, and the material follows after a
// space.
std::string ModelOf(const FighterData& fighter, SlotType slot, bool showDefaultItems) {
  auto worn = fighter.GetItem(slot);
  std::string path = worn ? worn->objPath : showDefaultItems ? FighterClasses::GetDefaultItem(fighter.type, slot) : "";
  auto* item = path.empty() ? nullptr : QevEquipableItemManager::Instance().GetItemPrefabObjectData(path);
  if (!item) return "";
  std::string fitted = item->GetModel(fighter.visualPrefab);
  std::string material = ItemLooks::Get().GetMaterial(item->equipmentInfo);
  std::string model = (fitted.empty() ? item->equipmentInfo.model : fitted) + (material.empty() ? "" : " " + material);
  // Only a helmet with the normal skin takes its colours from the gladiator's skin; other slots
  // and special helmets bring their own.
  bool hasOwnColours = slot != SlotType::Head || item->equipmentInfo.skin != Skin::NORMAL;
  return hasOwnColours || !fighter.savableSkinConfig ? model
                                                     : model + SkinManager::HelmetSwapsOf(*fighter.savableSkinConfig);
}
}  // namespace

void FighterFigure::InitializeFighter(const std::shared_ptr<FighterData>& fighter, bool showDefaultItems) {
  auto* figure = object->GetInChildren<FigureView>(true);
  // Comes before the checks for figure and hero, so that those cases get the aura too. The test of
  // aura_ prevents a second one when the gladiator is dressed again.
  if (!aura_ && fighter->HasUnlock(UnlockTypes::Aura)) {
    aura_ = World::Get().Create("Aura", object).Add<ParticleView>();
    aura_->effect = "champion";
  }
  if (!figure) return;
  if (fighter->type == FighterTypes::HERO)
    return ShowWounds(*figure, fighter->normalizedHealth);  // all else is his own
  const SkinManager& skins = SkinManager::Instance();
  int number = fighter->GetSkillGenerationSeed();
  // Scaling the current size again would add up: a build of 1.1 applied twice would give 1.21.
  if (!ownScale_) ownScale_ = figure->object->LocalScale();
  figure->object->SetLocalScale(*ownScale_ * skins.BuildOf(number));
  auto* aspect = object->GetInChildren<FighterVisualAspectConfigurator>(true);
  // Has to happen before the models are chosen, since ModelOf reads the skin for the helmet, and
  // ApplySkinConfig needs it below.
  if (aspect) aspect->CompleteSkinConfig(*fighter);
  auto modelOf = [&](SlotType slot) { return ModelOf(*fighter, slot, showDefaultItems); };
  figure->right = modelOf(SlotType::RightWeapon);
  figure->left = fighter->type == FighterTypes::DUAL_WEAPON ? figure->right : modelOf(SlotType::LeftWeapon);
  // Taken before the helmet and swaps are overwritten, because both are needed again as the
  // template had them.
  if (!own_) own_ = figure->GetFigure();
  std::string helmet = modelOf(SlotType::Head);
  // A helmet laid down leaves the head bare; otherwise a gladiator without one falls back to the
  // helmet of the template.
  figure->helmet = !showsHelmet ? "" : helmet.empty() ? own_->helmet : helmet;
  auto& armour = FighterSettings::Get().armourLooks;
  // Armour above the last look keeps that look: with four looks, level 6 uses index 3. For an
  // empty list the subtraction wraps around, but the index is then not used.
  size_t level = std::min(size_t(fighter->ArmorLevel()), armour.size() - 1);
  figure->swaps = own_->swaps + (armour.empty() ? "" : " " + armour[level]);
  if (aspect) {
    aspect->ApplySkinConfig(*figure, *fighter->savableSkinConfig);
    bool fights = object->GetInParents<AbstractFighter>();
    if (!fights) figure->swaps += SkinManager::OutsideFights(*fighter->savableSkinConfig);
  }
  for (std::string& feature : skins.FaceOf(number, !own_->form.empty())) figure->marks.push_back(std::move(feature));
  ShowWounds(*figure, fighter->normalizedHealth);
  auto pieces = FighterSettings::Get().armourPieces.find(fighter->type);
  if (pieces == FighterSettings::Get().armourPieces.end()) return;
  auto& all = pieces->second;
  // The armour level is the number of pieces shown, counted from the front of the list: level 2 of
  // five shows the first two.
  figure->marks.insert(figure->marks.end(), all.begin(),
                       all.begin() + std::min(fighter->ArmorLevel(), int(all.size())));
}

void FighterFigure::StopParticles() {
  if (aura_) aura_->Stop();
}
void FighterFigure::HideParticles() {
  if (aura_) aura_->object->SetActive(false);
}

// Health of 0.4 shows the first mark, 0.2 shows both, and exactly 0.5 shows none. Marks are added
// or removed only when they change, so repeated calls do not double them and healing takes them
// away.
void FighterFigure::ShowWounds(FigureView& figure, float health) {
  constexpr std::pair<const char*, float> WOUNDS[] = {{"marks/wounds", 0.5f}, {"marks/wounds_deep", 0.25f}};
  for (auto [wounds, below] : WOUNDS) {
    bool isHurt = health < below, wasHurt = std::ranges::count(figure.marks, wounds);
    if (isHurt && !wasHurt) figure.marks.push_back(wounds);
    if (!isHurt && wasHurt) std::erase(figure.marks, wounds);
  }
}

void FighterFigure::OnStart() {
  bool isEnemy = false;
  // The tag may sit on the object itself or on any ancestor, so the whole chain is searched.
  for (const Object* o = object; o; o = o->Parent()) isEnemy |= o->tag == "Enemy";
  if (auto* figure = object->GetInChildren<FigureView>(true); figure && isEnemy) figure->swaps += " team:crimson";
}

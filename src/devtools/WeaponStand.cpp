// Weapons as the arena shows them: turning beside a gladiator who holds them, in any material.
#include "data/player/PlayersOwn.h"
#include "devtools/Cheats.h"
#include "devtools/Panel.h"
#include "devtools/Stand.h"
#include "engine/anim/animator.h"
#include "engine/base/log.h"
#include "engine/render/figure_view.h"
#include "engine/render/model_view.h"
#include "engine/world/world.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/items/QevEquipableItemManager.h"
#include "windows/fight/stage/fighter/FXHitContainerCombat.h"

namespace {
// Holds what the panel has chosen: a weapon, its material and perhaps a gladiator with something
// in his hands. The buttons change these fields, and Show builds the models from them.
class WeaponVisualizerTest {
 public:
  static WeaponVisualizerTest& Get() {
    // Optional because the constructor is private: the holder can start out empty, and Get, being
    // a member, may fill it.
    static PlayersOwn<std::optional<WeaponVisualizerTest>> bench;
    if (!bench) bench = WeaponVisualizerTest();
    return *bench;
  }
  bool autoEquipOnWeaponChange = true;
  std::string weaponName;
  std::string fault;  // what CheckWeapon found

  void ChangeWeaponCategory(EquipableType type);
  void ChangeWeapon(int direction);
  // Changes the weapon that stands alone. The gladiator keeps the material he was equipped with
  // until EquipWeapon runs again.
  void ChangeMaterialTo(const std::string& swaps) { material_ = swaps; }
  void ChangeMaterialWood() { ChangeMaterialTo(ItemLooks::Get().woodMaterial); }
  void ChangeMaterialRust() { ChangeMaterialTo(ItemLooks::Get().rustMaterial); }
  void ChangeMaterialGold() { ChangeMaterialTo(ItemLooks::Get().goldMaterial); }
  void ChangeMaterialSilver() { ChangeMaterialTo(ItemLooks::Get().helmetSilverMaterial); }
  void NextWeapon() { ChangeWeapon(1); }
  void PreviousWeapon() { ChangeWeapon(-1); }
  void ChangeMaterialOriginal() { ChangeMaterialTo(originalMaterialPreset_); }
  void InstanitateFighter();
  void EquipWeapon();
  void Attack();
  void Show(Image& in);

 private:
  WeaponVisualizerTest() { ChangeWeaponCategory(EquipableType::DUAL); }
  std::string CheckWeapon() const;
  // Relies on currentWeapon_ being a valid place in weapons_, which the constructor sees to by
  // choosing a category.
  const EquipableItemDefinition& Weapon() const { return weapons_[size_t(currentWeapon_)]->equipmentInfo; }
  Object& MakeModel();

  QevEquipableItemManager::Items weapons_;
  int currentWeapon_ = -1;
  // The material on show, and the weapon's own one, to which Original returns.
  std::string material_, originalMaterialPreset_;
  std::shared_ptr<FighterData> fighter_;  // none until he is placed
  // The kind he was last equipped with. It can differ from the chosen weapon's when weapons change
  // without being equipped.
  EquipableType held_ = EquipableType::NONE;
  std::string inHand_;    // the model in its material
  bool attacks_ = false;  // as soon as he is seen
};

// Collects the weapons of one type and starts at the first. The step of 0 moves nowhere but renews
// the name, the material and the check. The type needs at least one weapon, as ChangeWeapon
// divides by their number.
void WeaponVisualizerTest::ChangeWeaponCategory(EquipableType type) {
  weapons_.clear();
  for (auto* item : QevEquipableItemManager::Instance().WeaponsList())
    if (item->equipmentInfo.type == type) weapons_.push_back(item);
  currentWeapon_ = 0;
  ChangeWeapon(0);
}

// Past the last one comes the first again.
void WeaponVisualizerTest::ChangeWeapon(int direction) {
  int count = int(weapons_.size());
  // Adding count keeps the sum from going below zero. With 4 weapons, a step of -1 from 0 gives 3
  // % 4 = 3, and a step of 1 from 3 gives 8 % 4 = 0.
  currentWeapon_ = (currentWeapon_ + direction + count) % count;
  originalMaterialPreset_ = ItemLooks::Get().GetMaterial(Weapon());
  // Comes before EquipWeapon, so that the gladiator gets the new weapon in its own material and
  // not in the one chosen for the last.
  ChangeMaterialOriginal();
  weaponName = weapons_[size_t(currentWeapon_)]->name;
  fault = CheckWeapon();
  if (!fault.empty()) Log::Error("[ERROR] {0}", fault);
  // EquipWeapon throws when no gladiator is placed. The constructor passes here before there can
  // be one, so this has to be asked first.
  if (autoEquipOnWeaponChange && fighter_) EquipWeapon();
}

// Fights draw the trail of a blade, and find the point that hits, by the length that weapons of its class have.
std::string WeaponVisualizerTest::CheckWeapon() const {
  if (!ModelFile::Load(Weapon().model)) return "Missing Weapon script";
  // Shields have no container to be measured against, so having a model is enough for them.
  if (Weapon().type == EquipableType::SHIELD) return "";
  constexpr float OFF = 0.25f;  // of the length, that nobody sees
  // Shields have left already, so whatever isn't named here takes the container for dual weapons.
  const char* container = Weapon().type == EquipableType::ONEHAND    ? "Sword"
                          : Weapon().type == EquipableType::TWOHANDS ? "TwoHanded"
                          : Weapon().type == EquipableType::SPEAR    ? "Spear"
                                                                     : "Dual";
  auto* fx = Assets::Load<FXHitContainerCombat>(std::string("SoundAndFXContainers/Combat/") + container);
  if (!fx) return "Missing WeaponTrailEffect";
  // The model is built just to be measured and destroyed at once, so that it isn't left in the
  // world.
  Object& model = World::Get().Create("measured");
  model.Add<ModelView>().model = Weapon().model;
  // The upper end on the y axis, which makes it the length from the model's origin and not from
  // its lowest point.
  float length = BoundsOf(model).high.y;
  model.DestroyNow();
  // With a weaponLength of 2 the model may reach from 1.5 to 2.5; 2.6 is reported.
  return std::abs(length - fx->weaponLength) > OFF * fx->weaponLength ? "Missing HitPoint" : "";
}

// Of the class that fights with such weapons.
void WeaponVisualizerTest::InstanitateFighter() {
  auto type = EquipableItemDefinition::ClassOfWeapon(Weapon().type).value_or(FighterTypes::SWORD_SHIELD);
  // A gladiator of the right class stays, so going through weapons of one class doesn't replace
  // him. For another class a new one is generated.
  if (fighter_ && fighter_->type == type) return;
  fighter_ = FighterManager::Instance().bots.GenerateAIFighterData(type, 0, {1});
  fighter_->InitializeInventory();
}

// Equipping needs a gladiator placed before, but he may be of the wrong class by now, so
// InstanitateFighter gets the chance to exchange him. The hands are filled later, in MakeModel.
void WeaponVisualizerTest::EquipWeapon() {
  if (!fighter_) throw Cheats::Fault{"[ERROR] You have to instatiate first a model"};
  InstanitateFighter();
  held_ = Weapon().type;
  // Model and material are joined by a blank, which is left out when there is no material.
  inHand_ = Weapon().model + (material_.empty() ? "" : " " + material_);
}

// Just notes the wish, because the model that shall attack is made later, when Show calls
// MakeModel.
void WeaponVisualizerTest::Attack() {
  if (!fighter_) throw Cheats::Fault{"[ERROR] You have to instatiate first a model"};
  attacks_ = true;
}

Object& WeaponVisualizerTest::MakeModel() {
  Object& model =
      FighterModels::InstantiateFighter(fighter_, false, nullptr, {FIGHTER_PREFABS::VISUAL, FIGHTER_PREFABS::CITY});
  auto& figure = *model.GetInChildren<FigureView>(true);
  // A shield goes into the left hand alone, dual weapons into both, and the others into the right
  // hand alone.
  figure.right = held_ == EquipableType::SHIELD ? "" : inHand_;
  figure.left = held_ == EquipableType::SHIELD || held_ == EquipableType::DUAL ? inHand_ : "";
  // The exchange clears the wish as it reads it, so one press gives one attack even if the model
  // is made again.
  if (std::exchange(attacks_, false)) model.GetInChildren<Animator>(true)->SetTrigger("attack");
  return model;
}

// The weapon is shown in any case, the gladiator as a second object once he is placed.
void WeaponVisualizerTest::Show(Image& in) {
  Object& weapon = World::Get().Create("weapon");
  auto& view = weapon.Add<ModelView>();
  view.model = Weapon().model;
  view.swaps = material_;
  std::vector<Object*> shown{&weapon};
  if (fighter_) shown.push_back(&MakeModel());
  Stand::Show(in, shown);
}

std::vector<Panel::Row> WeaponRows() {
  auto& bench = WeaponVisualizerTest::Get();
  Panel::Row kinds{"Kind"}, materials{"Material"};
  for (auto [label, type] : {std::pair("One hand", EquipableType::ONEHAND), std::pair("Shield", EquipableType::SHIELD),
                             std::pair("Two hands", EquipableType::TWOHANDS), std::pair("Dual", EquipableType::DUAL),
                             std::pair("Spear", EquipableType::SPEAR)})
    kinds.buttons.push_back({label, [&bench, type = type] { bench.ChangeWeaponCategory(type); }});
  using Bench = WeaponVisualizerTest;
  // Pointers to the member functions let one loop make the buttons for all five materials.
  for (auto [label, change] :
       {std::pair("Wood", &Bench::ChangeMaterialWood), std::pair("Rust", &Bench::ChangeMaterialRust),
        std::pair("Gold", &Bench::ChangeMaterialGold), std::pair("Silver", &Bench::ChangeMaterialSilver),
        std::pair("Original", &Bench::ChangeMaterialOriginal)})
    materials.buttons.push_back({label, [&bench, change = change] { (bench.*change)(); }});
  return {kinds,
          {bench.weaponName,
           [&bench] { return bench.fault.empty() ? "✓" : "✗ " + bench.fault; },
           {{"Previous", [&bench] { bench.PreviousWeapon(); }}, {"Next", [&bench] { bench.NextWeapon(); }}}},
          materials,
          {"Gladiator",
           {},
           {{"Place", [&bench] { bench.InstanitateFighter(); }},
            {"Equip", [&bench] { bench.EquipWeapon(); }},
            {"Attack", [&bench] { bench.Attack(); }}}},
          Panel::Switch(
              "Equips each weapon", "", [&bench] { return bench.autoEquipOnWeaponChange; },
              [&bench](bool on) { bench.autoEquipOnWeaponChange = on; })};
}

const Panel::Entry weapons{"Weapons", WeaponRows, [](Image& in) { WeaponVisualizerTest::Get().Show(in); }};
}  // namespace

/*
 * Dresses gladiators through FighterModels and compares the resulting FigureLook, from which the
 * mesh is loaded. Somebody makes a sword and shield fighter with a chosen visual prefab, and Dress
 * builds the visual body and reads the look from the FigureView inside it. Several tests dress the
 * same fighter repeatedly, because what was drawn by chance must come out the same, while health,
 * armour and helmet may alter it.
 */
#include <gtest/gtest.h>

#include <set>

#include "engine/render/figure_view.h"
#include "engine/world/world.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/gladiators/models/FighterFigure.h"
#include "rules/gladiators/models/FighterVisualAspectConfigurator.h"
#include "rules/gladiators/models/StandAloneVisualFighterConfiguration.h"
#include "rules/items/QevEquipableItemManager.h"

namespace {
class LooksTest : public testing::Test {
 protected:
  std::shared_ptr<FighterData> Somebody(const std::string& visual) {
    auto fighter = std::make_shared<FighterData>();
    fighter->type = FighterTypes::SWORD_SHIELD;
    fighter->visualPrefab = visual;
    return fighter;
  }
  FigureLook Dress(const std::shared_ptr<FighterData>& fighter) {
    Object& made = FighterModels::InstantiateFighter(fighter, false, nullptr, {FIGHTER_PREFABS::VISUAL});
    return made.GetInChildren<FigureView>(true)->GetFigure();
  }
  World world;
};

TEST_F(LooksTest, SixOfOneClassAreSixPeopleAndStaySo) {
  std::set<FigureLook> looks;
  for (int i = 0; i < 6; ++i) {
    auto fighter = Somebody(i % 2 ? "OneHand_Female_Visual_0" : "Normal_Visual_1");
    FigureLook look = Dress(fighter);
    looks.insert(look);
    EXPECT_EQ(look.form, i % 2 ? "parts/woman" : "");
    EXPECT_TRUE(look.beard.empty() || i % 2 == 0);
    EXPECT_EQ(Dress(fighter), look) << "whoever is made again looks as before";
    // Without the saved configuration the look has to be worked out anew, and must still come out
    // the same.
    fighter->savableSkinConfig.reset();
    EXPECT_EQ(Dress(fighter), look) << "also when that was never saved";
    EXPECT_GT(LoadMesh(look)->Triangles(), 1000);
  }
  // A set keeps equal looks once, so six entries mean that no two of them match.
  EXPECT_EQ(looks.size(), 6u);
}

TEST_F(LooksTest, LegendsWearWhatIsKnownAndHaveTheirOwnFaces) {
  std::set<FigureLook> looks;
  std::set<std::vector<float>> clothes;
  for (int i = 0; i < 12; ++i) {
    auto fighter = Somebody("Normal_Visual_1");
    fighter->cityPrefab = "Normal_1_SS_City", fighter->combatPrefab = "Normal_0_SS_Combat";
    fighter->rarity = Rarity::R5;
    looks.insert(Dress(fighter));
    // Just red, green and blue of the first mask are compared: twelve legends share at most five
    // such colours while their whole looks differ.
    vec4 colour = fighter->savableSkinConfig->colorMask1;
    clothes.insert({colour.r, colour.g, colour.b});
    EXPECT_GT(fighter->savableSkinConfig->hairColor1.a, 0);
  }
  EXPECT_EQ(looks.size(), 12u);
  EXPECT_LE(clothes.size(), 5u);
}

TEST_F(LooksTest, TheBossOfARoadHasTheSameFaceOnTheMapAndInTheArena) {
  for (const char* name : {"Innkeeper", "Toll Keeper", "The Widow", "The Foreman", "The Harbour Master",
                           "The Winter King", "The Legate", "The Undefeated"}) {
    auto* preset = Assets::Load<FighterPresetSO>(std::string("Fighter Presets/") + name);
    ASSERT_TRUE(preset) << name;
    // A new fighter is generated at each meeting, so the likeness has to come from the preset and
    // not from a kept object.
    auto meet = [&] {
      auto boss = FighterManager::Instance().bots.GenerateAIFighterData(FighterTypes::ALL, 0, {}, preset);
      FigureLook look = Dress(boss);
      return std::tuple(look.form, look.beard, boss->GetSkillGenerationSeed());
    };
    EXPECT_EQ(meet(), meet()) << name;
  }
}

TEST_F(LooksTest, ColoursThatAreGivenStayWhenTheRestIsDrawn) {
  auto fighter = Somebody("Normal_Visual_1");
  SavableSkinConfig given;
  given.colorMask1 = {1, 0, 0, 1};
  // The flag asks for the missing parts to be filled in; dressing does that, keeps the red of {1,
  // 0, 0, 1} as #ff0000 and clears the flag.
  fighter->savableSkinConfig.emplace().ToggleConfigurationNeeded();
  fighter->savableSkinConfig->PartialConfiguration(given);
  EXPECT_NE(Dress(fighter).swaps.find("tunic:#ff0000"), std::string::npos);
  EXPECT_FALSE(fighter->savableSkinConfig->endConfigurationNeeded);
  EXPECT_GT(fighter->savableSkinConfig->hairColor1.a, 0);
}

TEST_F(LooksTest, ABodyThatBelongsToNobodyWearsTheLookItIsGivenOrOneOfChance) {
  auto dressed = [&](const char* fixed) {
    // Somebody is needed here just for the prefab path; the body is made without a fighter.
    Object& made =
        world.Instantiate(*Assets::Template(FighterModels::GetVisualPrefabPath(*Somebody("Normal_Visual_1"))));
    auto& dresser = made.Add<StandAloneVisualFighterConfiguration>();
    if (fixed) dresser.fixedConfig = Assets::Load<SkinConfigScriptableObject>(fixed);
    // The fixed configuration must be set before this frame, as the look is put on while it runs.
    world.Frame(1 / 60.0);
    return made.GetInChildren<FigureView>(true)->swaps;
  };
  EXPECT_NE(dressed("Fighters/Skins/Ash").find("tunic:#6a6a72"), std::string::npos);
  std::set<std::string> chance;
  for (int i = 0; i < 5; ++i) chance.insert(dressed(nullptr));
  // Draws may coincide, so more than one distinct result in five is enough.
  EXPECT_GT(chance.size(), 1u);
}

TEST_F(LooksTest, AHelmetThatWasLaidDownComesBack) {
  auto fighter = Somebody("Normal_Visual_0");
  Object& made = FighterModels::InstantiateFighter(fighter, true, nullptr, {FIGHTER_PREFABS::VISUAL});
  auto& figure = *made.GetInChildren<FigureView>(true);
  auto& dresser = *made.GetInChildren<FighterFigure>(true);
  FigureLook dressed = figure.GetFigure();
  // The same body is dressed again in place; armour and weapons must survive while the helmet goes
  // and returns.
  dresser.showsHelmet = false;
  dresser.InitializeFighter(fighter, true);
  EXPECT_EQ(figure.body, dressed.body);
  EXPECT_EQ(figure.helmet, "");
  EXPECT_EQ(figure.right + figure.left, dressed.right + dressed.left);
  dresser.showsHelmet = true;
  dresser.InitializeFighter(fighter, true);
  EXPECT_EQ(figure.GetFigure(), dressed);
}

TEST_F(LooksTest, EachLevelOfArmourIsSeen) {
  for (FighterTypes type :
       {FighterTypes::SWORD_SHIELD, FighterTypes::DUAL_WEAPON, FighterTypes::SPEAR, FighterTypes::TWO_HANDED}) {
    auto fighter = Somebody("Commoner_Visual_0");
    fighter->type = type;
    int before = 0;
    for (int level = 0; level < 5; ++level) {
      // The same fighter is kept through the levels, so that armour alone changes the triangle
      // count, which has to grow at each step from 0 to 4.
      fighter->unlocks[UnlockTypes::ArmorPart] = level;
      int triangles = LoadMesh(Dress(fighter))->Triangles();
      EXPECT_GT(triangles, before) << EnumName(type) << " at level " << level;
      before = triangles;
    }
  }
}

TEST_F(LooksTest, WoundsCanBeSeenUntilTheyAreHealed) {
  auto fighter = Somebody("Normal_Visual_1");
  FigureLook healthy = Dress(fighter);
  fighter->normalizedHealth = 0.3f;
  Object& made = FighterModels::InstantiateFighter(fighter, false, nullptr, {FIGHTER_PREFABS::VISUAL});
  auto& figure = *made.GetInChildren<FigureView>(true);
  int hurt = LoadMesh(figure.GetFigure())->Triangles();
  EXPECT_GT(hurt, LoadMesh(healthy)->Triangles());
  // Wounds are shown twice on purpose: if they piled up, a leftover from one call would spoil the
  // comparison with the healthy look at the end.
  for (int hit = 0; hit < 2; ++hit) FighterFigure::ShowWounds(figure, 0.1f);
  EXPECT_GT(LoadMesh(figure.GetFigure())->Triangles(), hurt);
  FighterFigure::ShowWounds(figure, 1);
  EXPECT_EQ(figure.GetFigure(), healthy);
}

TEST_F(LooksTest, OnlyAHelmetWithoutALookOfItsOwnTakesItsWearersColours) {
  std::set<Skin> seen;
  for (auto* helmet : QevEquipableItemManager::Instance().HelmetsList()) {
    const EquipableItemDefinition& kind = helmet->equipmentInfo;
    // The class is tested first; otherwise a helmet of another class would use up its skin in seen
    // and that skin would go unchecked.
    if (kind.canBeUsedBy != FighterTypes::SWORD_SHIELD || !seen.insert(kind.skin).second) continue;
    auto fighter = Somebody("Normal_Visual_1");
    fighter->InitializeInventory();
    fighter->AddItem(std::make_shared<EquipableItemData>(helmet->InfoPrefabPath()), SlotType::Head);
    FigureLook look = Dress(fighter);
    // A # in the name stands for the wearer's colours and is expected for the NORMAL skin alone.
    EXPECT_EQ(look.helmet.find('#') != std::string::npos, kind.skin == Skin::NORMAL) << look.helmet;
    EXPECT_EQ(look.hair, "") << "a helmet covers it";
  }
  EXPECT_GT(seen.size(), 2u);
}

TEST_F(LooksTest, NobodyChangesHisBuildWithHisClothes) {
  auto scaleOf = [](const std::shared_ptr<FighterData>& fighter) {
    Object& made = FighterModels::InstantiateFighter(fighter, false, nullptr, {FIGHTER_PREFABS::VISUAL});
    auto& dresser = *made.GetInChildren<FighterFigure>(true);
    dresser.InitializeFighter(fighter, true);  // once more, as after a change of weapons
    return made.GetInChildren<FigureView>(true)->object->LocalScale();
  };
  std::set<float> heights;
  for (int i = 0; i < 20; ++i) {
    auto fighter = Somebody("Normal_Visual_1");
    vec3 scale = scaleOf(fighter);
    heights.insert(scale.y);
    // The build must not depend on the saved configuration, so that is thrown away before the
    // second measurement.
    fighter->savableSkinConfig.reset();
    EXPECT_EQ(scaleOf(fighter), scale);
  }
  // Guards against one build for everybody, which would pass the comparison above.
  EXPECT_GT(heights.size(), 2u);
}
}  // namespace

/*
 * Tries tints and styles on a fighter in a FittingRoom and checks their price, what is saved and
 * what the figure shows. SetTint and SetStyle change a trial look that room.Fighter() wears, and
 * CalculateCost prices how it differs from the saved one. Apply pays and writes the look to the
 * real fighter, or returns false and leaves both his look and the player's stock as they were. The
 * last test needs no payment: it builds the figure from the trial look and compares meshes.
 */
#include <gtest/gtest.h>

#include <set>

#include "core/texts/LocalizationManager.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/resources/QevResourcesManager.h"
#include "engine/render/figure_view.h"
#include "engine/ui/words.h"
#include "engine/world/world.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/gladiators/models/FighterFigure.h"
#include "rules/looks/FittingRoom.h"
#include "rules/rewards/TintsRewardManager.h"

namespace {
using R = ResourceTypes;
using enum BodyPartType;

class FittingRoomTest : public testing::Test {
 protected:
  FittingRoomTest() {
    LocalizationManager::getInstance().LoadLanguageV2("EN");  // the names of looks
    CurrentGame::gameData = game;
    CurrentGame::serverClock = [] { return DateTime(2026, 5, 1); };
    resources.Initialize(game);
  }
  // The game and the clock are static and would outlive the fixture, so they are taken back for
  // the tests that follow.
  ~FittingRoomTest() override {
    CurrentGame::gameData = nullptr;
    CurrentGame::serverClock = nullptr;
  }
  std::shared_ptr<FighterData> Somebody(bool isFemale = false) {
    auto fighter = std::make_shared<FighterData>();
    fighter->visualPrefab = isFemale ? "OneHand_Female_Visual_0" : "Normal_Visual_1";
    fighter->cityPrefab = isFemale ? "OneHand_Female_0_SS_City" : "Normal_1_SS_City";
    fighter->combatPrefab = isFemale ? "OneHand_Female_0_SS_Combat" : "Normal_0_SS_Combat";
    game->fighters.push_back(fighter);
    return fighter;
  }
  // The key has to exist, as the result of Find is dereferenced at once. The reference points to
  // the manager's own tint, which lets tests compare addresses.
  static const TintReward& Tint(const char* key) { return *TintsRewardManager::Get().Find(key); }
  static std::vector<std::array<uint8_t, 4>> ColoursOf(const FigureLook& look) {
    std::vector<std::array<uint8_t, 4>> colours;
    for (const Vertex& vertex : LoadMesh(look)->vertices) colours.push_back(vertex.colour);
    return colours;
  }
  void Give(const char* key, int uses) { game->AddTintToInventory(key, uses, Tint(key).m_tintType); }

  // The order of these members counts: resources is created inside world, and the constructor then
  // initializes it with game.
  World world;
  std::shared_ptr<GameData> game = std::make_shared<GameData>();
  QevResourcesManager& resources = world.Create("Resources").Add<QevResourcesManager>();
};

TEST_F(FittingRoomTest, WhatIsTriedOnIsWornOnlyOnceItIsPaid) {
  auto fighter = Somebody();
  FittingRoom room(fighter);
  vec4 before = fighter->savableSkinConfig->colorMask3;
  room.SetTint(Armor, 2, Tint("GOLD_0"));
  EXPECT_EQ(fighter->savableSkinConfig->colorMask3, before);
  EXPECT_EQ(room.GetTint(Armor, 2), &Tint("GOLD_0"));
  EXPECT_FALSE(room.Apply()) << "he has no gold paint";
  EXPECT_EQ(fighter->savableSkinConfig->colorMask3, before);

  // Slots count from 0, so slot 2 is colorMask3, and the helmet's third colour follows it. Both
  // together take one use, which leaves one of the two.
  Give("GOLD_0", 2);
  ASSERT_TRUE(room.Apply());
  EXPECT_EQ(fighter->savableSkinConfig->colorMask3, Tint("GOLD_0").m_color.Vec());
  EXPECT_EQ(fighter->savableSkinConfig->helmetColor3, Tint("GOLD_0").m_color.Vec());
  EXPECT_EQ(LooksCost::Owned(Tint("GOLD_0")), 1);
  EXPECT_FALSE(room.HasAnyChanges());
  EXPECT_FALSE(room.Apply()) << "twice";
}

TEST_F(FittingRoomTest, WildcardsStandInForMissingTintsAndForOtherStyles) {
  auto fighter = Somebody();
  FittingRoom room(fighter);
  // Three slots want a use each, but there is one tint and one wildcard, so one slot stays
  // uncovered and the offer is refused. Taking slot 2 back leaves two slots, which the two can pay
  // for.
  for (int slot : {0, 1, 2}) room.SetTint(Armor, slot, Tint("RED_0"));
  Give("RED_0", 1);
  resources.SetResource(R::CUSTOMIZATION_WILDCARD, 1);
  LooksCost cost = room.CalculateCost();
  ASSERT_EQ(cost.tints.size(), 1u);
  EXPECT_EQ(cost.tints[0].uses, 2);
  EXPECT_EQ(cost.tints[0].missing, 1);
  EXPECT_EQ(cost.wildcards, 1);
  EXPECT_TRUE(cost.ToOffer().refusal);
  room.ResetSlot(Armor, 2);
  EXPECT_FALSE(room.CalculateCost().ToOffer().refusal) << "a tint for one, the wildcard for the other";

  // Nothing has been applied yet, so the wildcard is still unspent and now goes to a style. The
  // other two styles cost 300 and 100, so 399 coins are one too few and 400 leave nothing over.
  room.ResetAll();
  for (BodyPartType part : {Hair, Beard, Tattoo}) room.SetStyle(part, room.GetStyle(part) + 1);
  cost = room.CalculateCost();
  EXPECT_EQ(cost.wildcards, 1);
  EXPECT_EQ(cost.hardCoins, 300 + 100) << "the first is free";
  resources.SetResource(R::HARD_COIN, 399);
  EXPECT_FALSE(room.Apply());
  EXPECT_EQ(resources.GetResource(R::CUSTOMIZATION_WILDCARD), 1) << "all or nothing";
  resources.SetResource(R::HARD_COIN, 400);
  EXPECT_TRUE(room.Apply());
  EXPECT_EQ(resources.GetResource(R::CUSTOMIZATION_WILDCARD), 0);
  EXPECT_EQ(resources.GetResource(R::HARD_COIN), 0);
}

TEST_F(FittingRoomTest, AWomansEyebrowsFollowHerHair) {
  FittingRoom room(Somebody(true));
  EXPECT_EQ(std::ranges::count(room.GetParts(), Beard), 0);
  // One call colours hair and eyebrows, the latter kept in the beard's colour, so it costs two
  // uses. Resetting the hair has to take both back, or HasAnyChanges would stay true.
  room.SetTint(Hair, 0, Tint("BLUE_0"));
  EXPECT_EQ(room.Fighter()->savableSkinConfig->beardColor2, Tint("BLUE_0").m_color.Vec());
  Give("BLUE_0", 2);
  EXPECT_EQ(room.CalculateCost().tints.at(0).uses, 2);
  room.ResetSlot(Hair, 0);
  EXPECT_FALSE(room.HasAnyChanges());
}

// Whatever can be bought can be seen.
TEST_F(FittingRoomTest, EveryTintAndEveryStyleChangesTheFigure) {
  for (bool isFemale : {false, true}) {
    FittingRoom room(Somebody(isFemale));
    // Builds the figure anew from the trial look at each call. The helmet is switched off before
    // the second InitializeFighter so that the look is made without it, and the look is copied out
    // before the object is destroyed.
    auto figure = [&] {
      Object& made = FighterModels::InstantiateFighter(room.Fighter(), false, nullptr, {FIGHTER_PREFABS::VISUAL});
      auto* dressed = made.GetInChildren<FighterFigure>(true);
      dressed->showsHelmet = false;
      dressed->InitializeFighter(room.Fighter(), false);
      FigureLook look = made.GetInChildren<FigureView>(true)->GetFigure();
      made.Destroy();
      return look;
    };
    // Tints are then tried on styles picked here rather than on whatever the fighter came with.
    // The beard is set for a woman too, although GetParts does not list it for her.
    room.SetStyle(Hair, 2);
    room.SetStyle(Beard, 2);
    room.SetStyle(Tattoo, 1);
    for (BodyPartType part : room.GetParts()) {
      for (int slot = 0; slot < room.CountColours(part); ++slot) {
        // Tints of earlier slots stay on, so each slot has to change at least one vertex colour by
        // itself.
        auto before = ColoursOf(figure());
        room.SetTint(part, slot, part == Skin ? Tint("BLUE_SKIN_0") : Tint("PINK_1"));
        EXPECT_TRUE(ColoursOf(figure()) != before) << EnumName(part) << " " << slot << " of a woman: " << isFemale;
      }
      // Styles that look alike fall together in the set, which then holds fewer looks than
      // CountStyles promises.
      std::set<FigureLook> looks;
      for (int style = 0; style < room.CountStyles(part); ++style) {
        room.SetStyle(part, style);
        looks.insert(figure());
        EXPECT_NE(Words::Key(room.GetStyleKey(part)).Get(), room.GetStyleKey(part)) << "has no name";
      }
      EXPECT_EQ(int(looks.size()), room.CountStyles(part)) << EnumName(part);
    }
  }
}
}  // namespace

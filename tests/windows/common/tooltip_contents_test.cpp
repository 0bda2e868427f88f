/*
 * Opens tooltips of many kinds over buttons, in a game with experience, boosters and a fighter,
 * and checks their words and their layout. The fixture fills the global CurrentGame and clears it
 * afterwards, Beside makes a control with its tooltip, and All gathers one set of them to be shown
 * in turn. The language is loaded before the controls are made, so that their texts belong to it.
 * Two more tests look at single lines of text: the price of a skill and the end of the city
 * levels.
 */
#include "core/TimeManager.h"
#include "core/texts/VeltrinLocalization.h"
#include "data/gladiators/FighterData.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserLocalData.h"
#include "data/resources/QevResourcesManager.h"
#include "engine/base/log.h"
#include "engine/ui/button.h"
#include "engine/ui/check.h"
#include "engine/ui/text.h"
#include "rules/fight/skills/SkillScriptableObject.h"
#include "rules/gladiators/heroes/HeroFigtherSO.h"
#include "rules/items/consumables/BoosterManager.h"
#include "support/at_windows.h"
#include "windows/common/tooltips/QevTooltipButton.h"

namespace {
// Controls that tell something, in a game that has it all.
class TooltipContentsTest : public AtWindows {
 protected:
  // The members game and fighter are made before this body runs, so it can use them at once. The
  // save has to be in CurrentGame before experience is set through User().
  TooltipContentsTest() {
    CurrentGame::gameData = game;
    CurrentGame::userSaveGame = std::make_shared<UserLocalData>();
    CurrentGame::User()->OverrideXp(100);
    world.Create("Resources").Add<QevResourcesManager>().Initialize(game);
    for (const char* kind : {"Healing High", "XP Low", "Training Low"})
      BoosterManager::ActivateBooster(
          *BoosterManager::GetBoosterPrefab("EquipableItems/Consumables/BOOSTER/Boost " + std::string(kind)));
    fighter->name = "Marcus the Long-Winded";
    fighter->activeSkills = {{"AddHealthAreaSkill", 0}, {"DashPushSkill", 1}, {"HookSkill", 0}};
  }
  // CurrentGame and the LocalizationManager outlive the fixture, so what was put there is taken
  // out again. The language test ends with AR, and without the last line the tests after it would
  // start in that language.
  ~TooltipContentsTest() override {
    CurrentGame::gameData = nullptr;
    CurrentGame::userSaveGame = nullptr;
    LocalizationManager::getInstance().LoadLanguageV2("EN");
  }
  // Controls made here lie in the middle of the canvas, so several of them cover one another. The
  // reference holds only until the object is destroyed.
  template <class T>
  T& Beside(const char* tooltip = "") {
    Button& button = world.Create("held", canvas.object).Add<Button>();
    button.anchor = {vec2(0.5f), vec2(0.5f), vec2(0.5f)};
    button.size = {200, 64};
    button.object->Add<VeltrinButton>();
    T& about = button.object->Add<T>();
    // An empty name leaves the tooltip that T has by itself.
    if (*tooltip) about.tooltip = tooltip;
    return about;
  }
  std::vector<QevTooltipButton*> All();
  std::shared_ptr<GameData> game = std::make_shared<GameData>();
  std::shared_ptr<FighterData> fighter = std::make_shared<FighterData>();
  Canvas& canvas = Canvas::Make("HUD");
};

// Makes new controls at each call: 17 fixed ones and one for each skill that loads. The caller
// destroys their objects when it is done with them.
std::vector<QevTooltipButton*> TooltipContentsTest::All() {
  std::vector<QevTooltipButton*> all;
  auto& general = Beside<GeneralTitleAndDescriptionTooltipButton>();
  general.titleKey = "ITEM_TOOLTIP_TITLE";
  all.push_back(&general);
  auto& hero = Beside<HeroesTokensTooltipButton>();
  hero.Initialize(*Assets::Load<HeroFigtherSO>("Fighters/Heroes/Astoran"));
  all.push_back(&hero);
  for (auto mode : {MatchMode::ROUNDS, MatchMode::ROUNDS_SURVIVAL, MatchMode::ROUNDS_HORDE, MatchMode::CHAINED,
                    MatchMode::RANDOM}) {
    auto& match = Beside<MissionTitleAndDescriptionTooltupButton>();
    match.Initialize(mode);
    all.push_back(&match);
  }
  auto& ticket = Beside<SpecialResourceTooltipButton>("MultiplayerTicketTooltip");
  ticket.resourceType = ResourceTypes::TICKET_MULTIPLAYER_GOLD;
  ticket.descriptionKey = "HEROES_TOKENS_TOOLTIP";
  all.push_back(&ticket);
  // The folder is listed, so a new skill is tested without a change here. A file that yields no
  // SkillScriptableObject is passed over.
  for (const std::string& path : Assets::List("Skills/Active", "json"))
    if (auto* skill = Assets::Load<SkillScriptableObject>(path)) {
      auto& told = Beside<SkillTooltipButton>();
      told.skill = skill;
      all.push_back(&told);
    }
  all.push_back(&Beside<ResourceTooltipButton>());
  auto& building = Beside<BuildingTooltipButton>();
  // Initialize goes by the two key fields, so a local struct will do for a building.
  struct Building {
    std::string nameKey = "OPTIONS", descriptionKey = "OPTIONS_REMINDERS_WHAT";
  };
  building.Initialize(Building());
  all.push_back(&building);
  auto& two = Beside<TwoSkillTooltipButton>();
  two.fighterData = fighter;
  all.push_back(&two);
  auto& challenges = Beside<ChallengeTooltipButton>();
  challenges.quantity = 3;
  all.push_back(&challenges);
  all.push_back(&Beside<ItemTooltipButton>());
  for (const char* fixed : {"ForgeStoneTooltip", "ActiveBoosterTooltip", "ExperienceTooltip", "ClanPrizesTooltip"})
    all.push_back(&Beside<SubscriptionTooltip>(fixed));
  return all;
}

// In a long and in a mirrored language too.
TEST_F(TooltipContentsTest, EveryOneHasItsWordsAndNoneIsCut) {
  for (const char* language : {"EN", "DE", "AR"}) {
    LocalizationManager::getInstance().LoadLanguageV2(language);
    for (QevTooltipButton* about : All()) {
      QevTooltip* shown = about->ShowToolTip();
      ASSERT_NE(shown, nullptr) << about->tooltip;
      Wait(0.4f);
      for (const std::string& fault : CheckLayout(*shown->Get<Rect>()->GetCanvas()))
        ADD_FAILURE() << about->tooltip << " " << language << ": " << fault;
      // The tooltip goes before its control, and the control before the next one is shown. All
      // makes a new set for the next language, so no pointer is used after this.
      shown->Hide(false);
      about->object->DestroyNow();
    }
  }
}

TEST_F(TooltipContentsTest, OnlyASkillWithAPriceSaysThatItCostsPoints) {
  for (auto [id, costs] : {std::pair("HookSkill", true), {"RestSkill", false}}) {
    auto& about = Beside<SkillTooltipButton>();
    about.skill = Assets::Load<SkillScriptableObject>(std::string("Skills/Active/") + id);
    QevTooltip* shown = about.ShowToolTip();
    ASSERT_NE(shown, nullptr) << id;
    auto texts = shown->object->GetAllInChildren<Text>();
    std::string price = VeltrinLocalization::Get("ACTIVE_SKILL_TOOLTIP");
    // Tests both ways: the price has to be among the texts for HookSkill and absent for RestSkill.
    // Whole texts are compared, so one that merely contains these words does not count.
    EXPECT_EQ(std::ranges::any_of(texts, [&](Text* text) { return text->Says() == price; }), costs) << id;
    shown->Hide(false);
  }
}

TEST_F(TooltipContentsTest, TheHighestCityLevelHasNoWayToANextOne) {
  // Replaces the 100 points of the fixture before the tooltip opens. No frame passes before descr
  // is read, so ShowToolTip itself has to fill it in.
  CurrentGame::User()->OverrideXp(10000000);
  QevTooltip* shown = Beside<SubscriptionTooltip>("ExperienceTooltip").ShowToolTip();
  ASSERT_NE(shown, nullptr);
  EXPECT_EQ(shown->object->Find("descr")->Get<Text>()->Says(), VeltrinLocalization::Get("MAX_LEVEL_REACHED"));
}
}  // namespace

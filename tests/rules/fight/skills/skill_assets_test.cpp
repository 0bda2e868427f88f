/*
 * Loads the skill assets and checks them as data, without playing a fight. One long test walks the
 * list several times: the first walk looks at icons, byte codes, modifiers and clips and gathers
 * the kinds of action in use, and later walks read the descriptions, first in the available
 * languages and then in English, and compare neighbouring levels. The gathered kinds are needed
 * near the end, where they are held against the action types the program knows. The log is
 * captured before anything loads, so an error logged on the way fails the test in the last loop.
 */
#include <gtest/gtest.h>

#include <map>
#include <regex>
#include <set>

#include "core/texts/LocalizationManager.h"
#include "core/texts/VeltrinLocalization.h"
#include "data/serialization/ByteCodes.h"
#include "engine/anim/clip.h"
#include "engine/base/log.h"
#include "rules/fight/skills/ActionController.h"
#include "rules/fight/skills/SkillScriptableObject.h"

namespace {
// A designer's slip in a skill shows here and not in somebody's fight.
TEST(SkillAssetsTest, EverySkillIsComplete) {
  Log::Capture log;
  auto skills = Assets::LoadAll<SkillScriptableObject>("Skills");
  ASSERT_GT(skills.size(), 100u);
  std::set<std::string> kinds;
  std::map<std::string, std::string> buttons;  // the skill's name, by its icon
  for (SkillScriptableObject* skill : skills) {
    SCOPED_TRACE(skill->ID());
    // emplace keeps an entry that is already there, so first->second is the name of the first
    // skill with this icon. A second skill passes if its nameKey is the same. Passive skills and
    // _Intro variants may share a picture.
    if (skill->IsActive() && !skill->ID().ends_with("_Intro"))
      EXPECT_EQ(buttons.emplace(skill->spriteIcon, skill->nameKey).first->second, skill->nameKey)
          << "another skill's button looks like it";
    EXPECT_TRUE(Assets::ReadText("icons/" + skill->spriteIcon + ".svg"));
    EXPECT_NE(ByteCodes::GetByteCodeForSkill(skill->ID()), 255);
    // Without levels the loop below would have nothing to check and would pass.
    EXPECT_FALSE(skill->levels.empty());
    for (int level = 0; level < int(skill->levels.size()); ++level) {
      const ActionController* action = skill->GetAcion(level)->LoadAction();
      // ASSERT leaves the test here, because the next lines dereference the action.
      ASSERT_TRUE(action);
      // Checked both ways: an active skill may not load a passive action, and a passive one must.
      EXPECT_EQ(skill->IsActive(), !dynamic_cast<const PassiveActionController*>(action));
      kinds.insert(action->GetType().name);
      for (auto& entry : skill->GetDamageModifiers(level)) EXPECT_TRUE(entry.damageCondition);
      for (auto& modifier : skill->GetStatsModifiers(level)) EXPECT_TRUE(modifier.statModifier);
    }
    if (auto* active = dynamic_cast<ActiveSkillSO*>(skill))
      for (auto& clip : active->animationByClass)
        EXPECT_TRUE(Clip::Load("clips/" + clip.skillAnimationsFile + "/" + clip.skillClipName));
  }
  for (const std::string& language : LocalizationManager::GetAllAvailableLanguages()) {
    LocalizationManager::getInstance().LoadLanguageV2(language);
    for (SkillScriptableObject* skill : skills) {
      std::string text = skill->GetLocalizedDescriptionWithValues(0);
      // A key that comes back as itself counts as not translated.
      EXPECT_NE(VeltrinLocalization::GetRaw(skill->nameKey), skill->nameKey) << language;
      EXPECT_EQ(text.find('['), std::string::npos) << language << ": " << text;
      std::string written = VeltrinLocalization::GetRaw(skill->descriptionKey);  // "1" may be a word there
      // Cuts the tags out one by one, with the digits inside them: in "Lasts [x] turns" the tag
      // starts at 6, the bracket closes at 8, and 8 + 1 - 6 = 3 characters go.
      for (size_t tag; (tag = written.find('[')) != std::string::npos;) written.erase(tag, written.find(']') + 1 - tag);
      EXPECT_EQ(written.find_first_of("023456789"), std::string::npos) << "numbers come from the skill: " << written;
    }
  }
  // The walk above leaves its last language loaded, and the phrases below are English.
  LocalizationManager::getInstance().LoadLanguageV2("english");
  // What stands before the 1 may not be a digit, a point or a comma: "for 1 turns" is caught, "for
  // 11 turns" and "0.1 turns" are not.
  const std::regex oneOfMany("(^|[^0-9.,])1 (turns|cells|blows|enemies|friends|steps)");
  for (SkillScriptableObject* skill : skills)
    for (int level = 0; level < int(skill->levels.size()); ++level) {
      std::string text = skill->GetLocalizedDescriptionWithValues(level);
      EXPECT_FALSE(std::regex_search(text, oneOfMany)) << skill->ID() << ": " << text;
    }
  const std::map<std::string, std::string> described = {
      {"Active/HealOverTimeSkill", "Restores 4% of full health on each turn, for 3 turns."},
      {"Passive/PreciseHitsPassiveSkill", "Chance of a critical blow: ×1.8."},
      {"Active/BerserkerSkill",
       "Your blows hurt more, but your guard drops. Damage dealt: +50%. Defence: −40%. Turns: 2."},
      {"Active/TargetSkill ALl",
       "Plant a banner. Enemies attack it first, until it or you fall. One per team. Friends within 2 cells of it: "
       "defence +10%."},
      {"Passive/LifeStealPassiveSkill", "40% of your blows restore 3% of your full health."},
      {"Passive/ReflectDamagePassiveSkill", "15% chance that whoever hits you takes 50% of that damage, too."},
      {"Passive/_LooseHealthWhenAllyDiesPassiveSkill", "For every friend who falls: health -20%."},
      {"Passive/Vizudazod SecondWindPassiveSkill",
       "10% of your blows from the front also give you a second wind: 4% of full health each turn, for 3 turns."}};
  for (auto& [path, text] : described)
    EXPECT_EQ(Assets::Load<SkillScriptableObject>("Skills/" + path)->GetLocalizedDescriptionWithValues(0), text);
  // Whoever gains a level in a skill gains something. A banner's aura grows with it.
  for (SkillScriptableObject* skill : skills)
    for (int level = 1; level < int(skill->levels.size()); ++level) {
      // Joins text, points and reach, so a level that changes just one of them still differs from
      // the one before. The word between the numbers keeps them apart: 1 and 12 would otherwise
      // read like 11 and 2.
      auto gives = [&](int at) {
        return skill->GetLocalizedDescriptionWithValues(at) + std::to_string(skill->GetSkillPoints(at)) + " for " +
               std::to_string(skill->GetReachToTell(at));
      };
      bool isWhole = skill->ID().ends_with("_Intro") || skill->ID() == "Astoran RevengePassiveSkill";
      if (!isWhole) EXPECT_NE(gives(level), gives(level - 1)) << skill->ID() << " " << level;
    }
  // What no skill uses are moves, plain blows and the bases of other kinds.
  const std::set<std::string> others = {
      "ActionController",         "PassiveActionController",      "InstantAction",
      "JumpBaseAction",           "ModifyConsumablePointsAction", "HitActionController",
      "DodgeActionController",    "MovementActionController",     "MoveThroughActionController",
      "ForceMoveActionController"};
  // A new kind of action needs a skill that uses it or an entry in the list above, or this fails.
  for (const Type* kind : Type::KindsOf(TypeOf<ActionController>()))
    if (!kinds.contains(kind->name)) EXPECT_TRUE(others.contains(kind->name)) << kind->name;
  for (auto& line : log.Lines())
    if (line.level == LogLevel::Error) ADD_FAILURE() << line.text;
}
}  // namespace

/*
 * Holds the written lessons against the code that reads them, without playing one. Two tests walk
 * through TutorialConsumableStage::All() and compare steps, conditions and texts; the last hands
 * broken lines to TutorialStep::Read.
 */
#include <gtest/gtest.h>

#include "core/texts/LocalizationManager.h"
#include "engine/ui/words.h"
#include "tutorials/TutorialConditions.h"
#include "tutorials/TutorialConsumableStage.h"

namespace {
TEST(LessonsTest, EveryLineOfEveryLessonMakesSenseAndHasItsWords) {
  LocalizationManager::getInstance().LoadLanguageV2("EN");
  auto lessons = TutorialConsumableStage::All();
  ASSERT_FALSE(lessons.empty());
  for (TutorialConsumableStage* lesson : lessons) {
    // One step for one written line: if the numbers differ, a line was lost in reading.
    EXPECT_EQ(lesson->Steps().size(), lesson->steps.size()) << lesson->name;
    for (const std::string& condition : lesson->when)
      EXPECT_TRUE(TutorialConditions::Knows(condition)) << lesson->name << ": " << condition;
    for (const TutorialStep& step : lesson->Steps())
      for (std::string key : {step.key, step.what, step.beside}) {
        // A text is a key when it begins with '@' or equals step.key, which has no such mark. A
        // key that comes back unchanged from Words counts as having no words. The loop works on a
        // copy, so cutting off the '@' leaves the lesson as it was.
        bool isKey = key.starts_with('@') || (!key.empty() && key == step.key);
        if (key.starts_with('@')) key.erase(0, 1);
        if (isKey) EXPECT_NE(Words::Key(key).Get(), key) << lesson->name;
      }
  }
}

// Busy builders go on with something else for amethysts only.
TEST(LessonsTest, NobodyIsLedToBuildWhileTheBuildersAreBusy) {
  // The comparison goes both ways: a lesson that builds must wait for the builders, and one that
  // doesn't build must not.
  for (const TutorialConsumableStage* lesson : TutorialConsumableStage::All()) {
    const bool builds = std::ranges::any_of(lesson->Steps(), [](const TutorialStep& step) {
      return step.what == "upgradeButton" || step.what.starts_with("placed ");
    });
    const bool waits = std::ranges::any_of(lesson->when, [](auto& part) { return part.starts_with("buildersFree"); });
    EXPECT_EQ(builds, waits) << lesson->name;
  }
}

TEST(LessonsTest, ASlipInALessonIsExplained) {
  for (const char* line : {"jump over it", "point", "give GOLD much", "until pigs fly", "point gate until pigs fly",
                           "point gate from afar"}) {
    // The text is new for each line, so a fault told for an earlier one can't stand in for a
    // missing one.
    std::string fault;
    EXPECT_FALSE(TutorialStep::Read(line, fault)) << line;
    EXPECT_FALSE(fault.empty()) << line;
  }
}
}  // namespace

/*
 * Follows a button from its press to the server's answer, refusal or silence. Each press that gets
 * through raises asked and stores a fresh Reply, which the test calls in the server's place; done
 * rises only for a success that still counts.
 */
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "support/at_windows.h"
#include "windows/common/AwaitedAnswer.h"

namespace {
// A button whose press asks the server; the test answers.
class AwaitedAnswerTest : public AtWindows {
 protected:
  AwaitedAnswerTest() {
    Object& button = world.Create("deed", page);
    button.Add<Button>().size = {300, 84};
    button.Add<VeltrinButton>().OnClickEvent.Add(&scope, [this](Object& pressed) {
      ++asked;
      answer = AwaitedAnswer::To(pressed, [this] { ++done; });
    });
  }
  static bool Tells(const char* words) { return ScreenReader::Describe().find(words) != std::string::npos; }

  Scope scope;
  Object* page = Canvas::Make("Page", 0).object;
  Reply<bool, const std::string&> answer;
  int asked = 0, done = 0;
};

TEST_F(AwaitedAnswerTest, TheButtonShowsThatSomethingIsUnderWayAndTakesNoOtherPress) {
  Press("deed");
  Wait(AwaitedAnswer::SEEN_AFTER);
  EXPECT_TRUE(Tells("..."));
  Press("deed");
  EXPECT_EQ(asked, 1);
  answer(true, "");
  EXPECT_EQ(done, 1);
  Press("deed");
  EXPECT_EQ(asked, 2);
  answer(false, "CLAN_NAME_TAKEN");
  Wait(0.5f);
  EXPECT_TRUE(Tells("Another clan has this name."));
  // This third question stays open until the button gives up, so the late yes leaves done at 1 and
  // the next press is the fourth question.
  Press("deed");
  Wait(AwaitedAnswer::LONGEST);
  EXPECT_TRUE(Tells("The server did not answer"));
  answer(true, "");
  EXPECT_EQ(done, 1) << "too late";
  Press("deed");
  EXPECT_EQ(asked, 4);
}

TEST_F(AwaitedAnswerTest, WhoeverHasGoneElsewhereIsLeftInPeace) {
  Press("deed");
  page->SetActive(false);
  Wait(0.1f);
  EXPECT_TRUE(answer.IsForgotten());
  page->SetActive(true);
  answer(true, "");
  EXPECT_EQ(done, 0);
  Press("deed");
  // Unlike above, no frame runs between hiding the page and the answer, so the answer still
  // counts.
  page->SetActive(false);  // by what the answer has changed
  answer(true, "");
  EXPECT_EQ(done, 1);
}
}  // namespace

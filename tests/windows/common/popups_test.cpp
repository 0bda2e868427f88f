/*
 * Opens the small windows that ask or tell something and answers them by buttons and keys. The
 * answers are gathered in lists, so a test sees how many came, in which order and with what text.
 * One window serves many questions, and so the tests open it again and again to see that nothing
 * of the last question stays behind.
 */
#include <gtest/gtest.h>

#include "engine/input/input.h"
#include "engine/ui/reader.h"
#include "engine/ui/surface.h"
#include "engine/ui/text_field.h"
#include "engine/ui/ui.h"
#include "engine/world/world.h"
#include "support/at_windows.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/common/popups/TextWindows.h"
#include "windows/common/popups/YesNoWindow.h"

namespace {
class PopupsTest : public AtWindows {
 protected:
};

TEST_F(PopupsTest, AQuestionIsAnsweredOnceAndTheStageRestsMeanwhile) {
  // Any speed but the usual one would do: had the window simply set it to 1 on closing, 2 would
  // tell.
  world.stageSpeed = 2;
  std::vector<bool> answers;
  auto& question = QevWindow::Of<YesNoWindow>();
  auto ask = [&] {
    question.Open([&](bool yes) { answers.push_back(yes); }, "Sell him?", "He will not come back.", true);
  };
  ask();
  // Checked before a frame has run: the stage stops within Open itself.
  EXPECT_EQ(world.stageSpeed, 0);
  Wait(0.5f);
  Press("yesButton");
  EXPECT_EQ(answers, std::vector<bool>{true});
  EXPECT_FALSE(question.IsOpened());
  EXPECT_EQ(world.stageSpeed, 2) << "as fast as before";

  ask();
  Wait(0.5f);
  Press("noButton");
  ask();
  Wait(0.5f);
  // The third question is left by the Back key. The window closes and the stage goes on, but no
  // answer is added, so the list keeps its two.
  Input::Get().KeyDown(Key::Back);
  Wait(0.1f);
  EXPECT_FALSE(question.IsOpened());
  EXPECT_EQ(answers, (std::vector<bool>{true, false}));
  EXPECT_EQ(world.stageSpeed, 2);

  // The answer opens the same window again while the press is still being handled. The closing of
  // the first question must not take the second with it.
  question.Open([&](bool) { question.Open(nullptr, "Really?", "", false); }, "Sure?", "", false);
  Wait(0.5f);
  Press("yesButton");
  EXPECT_TRUE(question.IsOpened()) << "an answer may ask the next question";
  question.Open(nullptr, "", "Leave?", false);
  EXPECT_EQ(question.Get<Panel>()->title.Get(), "") << "the last question's title is not this one's";
}

TEST_F(PopupsTest, ALineOfTextIsAskedFor) {
  auto& window = QevWindow::Of<WriteTextWindow>();
  std::vector<std::string> written;
  window.OnWriteNameEnd.Add(&window, [&](const std::string& text) { written.push_back(text); });
  // The function works on the text once it is confirmed, so "burg" arrives with the mark that it
  // adds.
  window.Open("Roma", "City name", 12, [](const std::string& text) { return text + "!"; });
  Wait(0.5f);
  Input::Get().Type("burg");
  Wait(0.1f);
  Press("okButton");
  ASSERT_EQ(written.size(), 1u);
  EXPECT_EQ(written[0], "burg!") << "the old name is selected";

  // Opened after a name, the window must have dropped both the old text and the old function: the
  // word below arrives without a mark at its end.
  window.OpenForPassword();
  Wait(0.2f);
  EXPECT_TRUE(window.object->GetInChildren<TextField>()->password);
  EXPECT_EQ(window.object->GetInChildren<TextField>()->Get(), "");
  Input::Get().Type("secret");
  Input::Get().KeyDown(Key::Enter);
  Input::Get().KeyUp(Key::Enter);
  Wait(0.5f);
  EXPECT_TRUE(window.IsOpened()) << "only the button confirms";
  Press("okButton");
  EXPECT_FALSE(window.IsOpened());
  ASSERT_EQ(written.size(), 2u);
  EXPECT_EQ(written[1], "secret");
}

TEST_F(PopupsTest, ManyErrorsAtOnceKeepTheLastTen) {
  auto& errors = ErrorMessageManager::Instance();
  // Eleven errors follow each other by 0.05 seconds, so none has run out by itself when the
  // eleventh arrives. Number 0 gives way, and 1 to 10 are left.
  for (int i = 0; i < 11; ++i) {
    errors.ShowError("Error " + std::to_string(i), false);
    Wait(0.05f);
  }
  Wait(0.3f);
  EXPECT_FALSE(ScreenReader::Find("Error 0"));
  EXPECT_TRUE(ScreenReader::Find("Error 10")) << ScreenReader::Describe();
  EXPECT_EQ(errors.object->Children().size(), 10u);
  // After six seconds more the newest is gone too, with nobody having closed it.
  Wait(6);
  EXPECT_FALSE(ScreenReader::Find("Error 10"));
}
}  // namespace

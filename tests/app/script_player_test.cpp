/*
 * Plays script steps in a headless game and checks what they do. ScriptPlayerTest puts widgets on
 * a canvas, hands single lines to a ScriptPlayer and gets back its complaint, which is empty when
 * the step worked. ScriptRunTest plays whole scripts instead and is judged by the number that Play
 * returns, the words that were put out and the files left behind.
 */
#include <gtest/gtest.h>

#include "app/Game.h"
#include "app/ScriptPlayer.h"
#include "engine/files/files.h"
#include "engine/ui/button.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "engine/ui/text_field.h"
#include "engine/world/tween.h"
#include "support/script_run.h"

namespace {
Options Headless() {
  Options options;
  options.headless = true;
  return options;
}

class ScriptPlayerTest : public testing::Test {
 protected:
  template <class T>
  T& Put(const char* name, vec2 at, vec2 size = {200, 80}) {
    auto& rect = World::Get().Create(name, canvas.object).Add<T>();
    rect.at = at;
    rect.size = size;
    return rect;
  }
  // Notes each press under the object's name and not the label, so a test can tell which button
  // was hit however the script called it.
  Button& PutButton(const char* name, const char* label, vec2 at) {
    auto& button = Put<Button>(name, at);
    button.label = label;
    button.onPress.Add(&button, [this](Pressable& pressed) { presses.push_back(pressed.object->name); });
    return button;
  }
  // Gives the reader's reason if the line is no step, else the player's answer. Each line gets a
  // new ScriptPlayer, so whatever must last from one line to the next, such as the field that was
  // pressed, has to live outside it.
  std::string Do(const char* line) {
    std::string fault;
    auto step = ScriptStep::Read(line, fault);
    return step ? ScriptPlayer(game).Do(*step) : fault;
  }
  // Stands before the canvas because members are built in this order, and the canvas is to be made
  // when the game is there already.
  Game game{Headless()};
  Canvas& canvas = Canvas::Make("canvas");
  std::vector<std::string> presses;
};

TEST_F(ScriptPlayerTest, ButtonsArePressedByTheirTextOrNameAtTheirPlace) {
  PutButton("upgrade", "Upgrade now", {100, 100});
  PutButton("sell", "Sell", {400, 100});
  EXPECT_EQ(Do("press \"Upgrade now\""), "");
  EXPECT_EQ(Do("press sell"), "");
  // Lies on "upgrade", which covers 100 to 300 across and 100 to 180 down; hence its name comes
  // twice in the list.
  EXPECT_EQ(Do("press 150,120"), "");
  EXPECT_EQ(presses, (std::vector<std::string>{"upgrade", "sell", "upgrade"}));
}

TEST_F(ScriptPlayerTest, WhatCannotBePressedByAPersonIsAFailure) {
  auto& button = PutButton("upgrade", "Upgrade", {100, 100});
  button.interactable = false;
  EXPECT_EQ(Do("press Upgrade"), "\"Upgrade\" is switched off");
  button.interactable = true;
  // Covers the whole screen and catches touches, while the button below is switched on again: only
  // what lies over it can be the reason now.
  auto& cover = Put<Rect>("cover", {0, 0}, {1280, 720});
  cover.touch = Touch::Solid;
  EXPECT_EQ(Do("press Upgrade"), "something lies over \"Upgrade\"");
  cover.object->SetActive(false);
  EXPECT_EQ(Do("press Downgrade"), "\"Downgrade\" is not on the screen");
  EXPECT_TRUE(presses.empty());
}

// The button appears after one second, 500 away from its place, and takes another second to get
// there. A press must wait for both, so more than two seconds have gone by when it is done.
TEST_F(ScriptPlayerTest, APersonWaitsForWhatIsOnItsWay) {
  auto& button = PutButton("late", "Late", {100, 100});
  button.object->SetActive(false);
  button.object->SetLocalPosition({0, 500, 0});
  canvas.After(1, [&] {
    button.object->SetActive(true);
    Tweens::MoveLocal(*button.object, {0, 0, 0}, 1);
  });
  double before = game.Age();
  EXPECT_EQ(Do("press Late"), "");
  EXPECT_EQ(presses.size(), 1u);
  EXPECT_GT(game.Age(), before + 2);
  // Here the time is a limit: after two seconds without the thing the step fails.
  EXPECT_EQ(Do("until Never 2s"), "\"Never\" is not on the screen");
  canvas.After(3, [&] { button.object->SetActive(false); });
  EXPECT_EQ(Do("gone Late"), "");
}

TEST_F(ScriptPlayerTest, TextGoesToTheFieldThatWasPressed) {
  auto& field = Put<TextField>("name", {100, 100}, {400, 68});
  // No field has been pressed yet, so there is nowhere for the text to go.
  EXPECT_NE(Do("type Spartacus"), "");
  EXPECT_EQ(Do("press name"), "");
  EXPECT_EQ(Do("type \"Spartacus I\""), "");
  EXPECT_EQ(Do("see \"Spartacus I\""), "");
  EXPECT_TRUE(field.IsAlive());
}

TEST_F(ScriptPlayerTest, ThingsAreDraggedFromPlaceToPlace) {
  auto& slider = Put<Slider>("volume", {100, 100}, {400, 64});
  slider.Set(0.5f);
  // Its middle is at 700,132, level with the slider's middle (100 + 64 / 2 = 132) and beyond the
  // slider's right end at 500. The drag therefore ends at the full value.
  PutButton("loud", "Loud", {600, 92});
  EXPECT_EQ(Do("drag volume to Loud"), "");
  EXPECT_EQ(slider.Value(), 1);
  // Letting go over a button is no press if the finger went down elsewhere.
  EXPECT_TRUE(presses.empty());
  // From just inside the right end to just left of the slider, which begins at 100.
  EXPECT_EQ(Do("drag 490,132 to 90,132"), "");
  EXPECT_EQ(slider.Value(), 0);
}

// The clock and the network are changed while the game is dead, and the second restart comes
// without a kill before it. None of these may end the script.
TEST_F(ScriptRunTest, TheScriptGoesOnAfterDeathsAndNewStarts) {
  EXPECT_EQ(
      Play("wait 1s\nkill\nclock +8h\noffline\nrestart\nwait 1s\nrestart\npause\nwait 1s\nresume\nonline\nwait 1s"), 0)
      << words;
}

TEST_F(ScriptRunTest, ASecondGameLeavesTheFirstOnesCityAlone) {
  std::string before = Files::DataFolder();
  // This process takes the folder that the played game will want, and so stands for the game that
  // is open already.
  Files::SetDataFolder(folder + "/data");
  ASSERT_TRUE(Files::ClaimDataFolder());
  EXPECT_EQ(Play("wait 1s"), 1);
  EXPECT_NE(words.find("open already"), std::string::npos) << words;
  EXPECT_EQ(Files::List(folder + "/data").size(), 1u) << "nothing was written";
  // Claiming another folder gives up the first one, so the same script can now be played there.
  Files::SetDataFolder(before);
  ASSERT_TRUE(Files::ClaimDataFolder());
  EXPECT_EQ(Play("wait 1s"), 0) << words;
}

TEST_F(ScriptRunTest, OneStepShowsTheScreenInAllShapes) {
  ASSERT_EQ(Play("shapes " + folder + "/seen\npicture " + folder + "/after"), 0) << words;
  // Removing succeeds only if the file was there, so this checks for the picture and clears it
  // away in one go.
  for (const char* shape : {"4x3", "16x9", "21x9"})
    EXPECT_TRUE(std::filesystem::remove(folder + "/seen-" + shape + ".png")) << shape;
}

TEST_F(ScriptRunTest, WhoeverTypesPlaysOnAfterAFailureThatNoNewStartForgets) {
  // The script comes through standard input. There a failed step does not end the run: the later
  // steps still leave their picture, but the result stays 1.
  manner += " --script - <" + folder + "/script";
  EXPECT_EQ(Play("kill\nsee \"Spring\"\nrestart\nrestart\npicture " + folder + "/after"), 1) << words;
  EXPECT_TRUE(std::filesystem::exists(folder + "/after.png")) << words;
}

TEST_F(ScriptRunTest, AFailureNamesItsLineAndShowsTheScreen) {
  EXPECT_EQ(Play("wait 1s\n\nkill\n# still dead\nsee \"Spring\"\nrestart"), 1);
  EXPECT_NE(words.find("Line 5 failed: see \"Spring\""), std::string::npos) << words;
  EXPECT_EQ(Play("restart\npress \"No such button\""), 1);
  EXPECT_NE(words.find("Line 2 failed"), std::string::npos) << words;
  size_t picture = words.find("As a picture: ");
  ASSERT_NE(picture, std::string::npos) << words;
  // 14 is the length of "As a picture: "; the path is the rest of that line.
  std::string path = words.substr(picture + 14, words.find('\n', picture) - picture - 14);
  EXPECT_TRUE(std::filesystem::remove(path)) << path;
}
}  // namespace

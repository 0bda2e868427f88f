/*
 * Plays the support page in a running game: what is written while a letter is on its way stays in
 * the field, a letter goes out once, and without a network its text is kept.
 */
#include "support/running_game.h"
#include "windows/common/QevWindow.h"

namespace {
class SupportPageTest : public RunningGame {
 protected:
  static std::string Written() { return ScreenReader::Find("letter")->words; }
  void Write(const std::string& text) {
    Press("letter");
    Input::Get().Type(text);
    Pass(0.1);
  }
};

TEST_F(SupportPageTest, WhatIsWrittenWhileALetterIsOnItsWayStaysAndNoLetterGoesTwice) {
  ASSERT_TRUE(ComesToCity());
  Pass(2);
  QevWindow::CloseAll();
  Pass(1);
  Press("feedback");
  Pass(1);
  SupportStandIn& support = game->Outside().support;
  // Two seconds on the way leave time to write the next text before the first letter has arrived.
  support.delay = 2;
  Write("My gladiator sleeps");
  Press("sendButton");
  Write("He wakes");
  Pass(2);
  EXPECT_EQ(Written(), "He wakes");
  Press("sendButton");
  QevWindow::CloseAll();
  Pass(3);
  Press("feedback");
  Pass(1);
  EXPECT_EQ(support.GetConversation().size(), 2u);
  EXPECT_NE(Written(), "He wakes") << "it was sent";

  game->Outside().network.SetUp(false);
  Write("Is anybody there?");
  Press("sendButton");
  Pass(3);
  EXPECT_EQ(Written(), "Is anybody there?");
}
}  // namespace

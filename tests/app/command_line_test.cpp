/*
 * Checks how text becomes orders for the program: Options::Read turns a list of arguments into
 * options, ScriptStep::Read turns one line of a script into a step. Both give back nothing when
 * they refuse and put the reason into the string passed along, so the tests look at the result and
 * the reason together. A blank line gives no step either, but leaves the reason empty.
 */
#include <gtest/gtest.h>

#include "app/Options.h"
#include "app/Script.h"

namespace {
TEST(CommandLineTest, OptionsAreReadInBothForms) {
  std::string fault;
  auto o =
      Options::Read({"--data", "/tmp/x", "--size=800x600", "--speed", "2.5", "--headless", "--script", "-"}, fault);
  ASSERT_TRUE(o) << fault;
  EXPECT_EQ(o->dataFolder, "/tmp/x");
  // Both sides in one comparison: 800 * 10000 + 600 = 8000600, while swapped sides would give
  // 6000800.
  EXPECT_EQ(o->width * 10000 + o->height, 8000600);
  EXPECT_EQ(o->speed, 2.5f);
  EXPECT_TRUE(o->headless);
  EXPECT_EQ(o->script, "-");
}

TEST(CommandLineTest, WhatIsWrongIsSaidPlainly) {
  const std::pair<std::vector<std::string>, const char*> CASES[] = {
      {{"--fast"}, "There is no option --fast"},
      {{"save.json"}, "There is no option save.json"},
      {{"--size"}, "--size needs a value"},
      {{"--data", "--experienced"}, "--data needs a value"},
      {{"--size", "12"}, "\"12\" does not fit --size"},
      {{"--size", "99999x99999"}, "does not fit --size"},
      {{"--speed=0"}, "\"0\" does not fit --speed"},
      {{"--picture", "a.png"}, "--picture goes with --show"},
      {{"--date", "tomorrow"}, "does not fit --date"},
  };
  for (auto& [arguments, wanted] : CASES) {
    std::string fault;
    EXPECT_FALSE(Options::Read(arguments, fault));
    EXPECT_NE(fault.find(wanted), std::string::npos) << fault;
  }
}

TEST(CommandLineTest, StepsOfAScriptReadAsTheyAreSpoken) {
  std::string fault;
  auto read = [&](const char* line) {
    // Emptied before each line, or the reason for an earlier one could pass for this one's.
    fault.clear();
    return ScriptStep::Read(line, fault);
  };
  using Kind = ScriptStep::Kind;
  EXPECT_EQ(read("press \"Level \\\"1\\\"\"")->what, "Level \"1\"");
  auto drag = read("  drag  Sword to \"Left hand\" ");
  EXPECT_EQ(drag->kind, Kind::Drag);
  EXPECT_EQ(drag->what + ">" + drag->to, "Sword>Left hand");
  auto until = read("until \"Victory\" 1.5m");
  EXPECT_EQ(until->kind, Kind::Until);
  EXPECT_EQ(until->seconds, 90);
  EXPECT_EQ(read("clock +8h")->seconds, 8 * 3600);
  EXPECT_EQ(read("server 2s")->seconds, 2);
  // A share goes into the same field as a time: 20% is kept as 0.2.
  EXPECT_EQ(read("server fails 20%")->seconds, 0.2);
  EXPECT_FALSE(read("server fails 2s"));
  EXPECT_EQ(read("offline")->kind, Kind::Offline);
  EXPECT_FALSE(read("# a remark"));
  EXPECT_FALSE(read("   "));
  EXPECT_EQ(fault, "");
  // "wait 5" is wrong for want of a unit, "press Start game" because a name with a space needs
  // quotes.
  for (const char* wrong : {"click x", "press", "press \"open", "wait", "wait 5", "wait soon", "clock -1h",
                            "press Start game", "\"press", "until \"x\"", "pause now"}) {
    EXPECT_FALSE(read(wrong)) << wrong;
    EXPECT_NE(fault, "") << wrong;
  }
}
}  // namespace

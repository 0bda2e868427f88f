/*
 * Checks that a clan's banner keeps its parts on the way from code to value and back. The first
 * tests work on the value and its picture layers alone. The last one drives the editor window with
 * button presses and compares the code that the window hands to its callback.
 */
#include <gtest/gtest.h>

#include "engine/ui/ui.h"
#include "engine/world/world.h"
#include "rules/clans/banner/ClanBannerArt.h"
#include "support/at_windows.h"
#include "windows/clans/ClanFlagEditorWindow.h"

namespace {
class BannerTest : public AtWindows {
 protected:
  std::string Edit(const std::string& code, const std::vector<std::string>& presses) {
    // Still "none" at the end if the window did not call back, which keeps that case apart from an
    // answer that is the empty code.
    std::string answer = "none";
    QevWindow::Of<ClanFlagEditorWindow>().Open(code, [&](const std::string& now) { answer = now; });
    Wait(0.5f);
    for (const std::string& place : presses) {
      Press(place.c_str());
      Wait(0.3f);
    }
    return answer;
  }
};

constexpr const char *USUAL = "AAAAAAECDAMN", *FRAMED = "AQIDBwgJAwsD";

TEST(ClanBannerTest, ACodeIsReadAndWritten) {
  EXPECT_EQ(ClanBanner().ToBase64(), USUAL);
  EXPECT_EQ(ClanBanner("").ToBase64(), "");
  ClanBanner banner(FRAMED);
  EXPECT_EQ(banner.frame, 7);
  EXPECT_EQ(banner.iconSwatch2, 3);
  const ClanBanner before = banner;
  // The third of these is FRAMED without its last two characters: a code cut short must not
  // overwrite even the parts it still holds.
  for (const char* none : {"AAAA", "what is this?", "AQIDBwgJAw"}) {
    banner.Setup(none);
    EXPECT_EQ(banner, before) << none;
  }
  banner.shape = 300;
  // The code has one byte for the shape, so 300 comes back as 300 - 256 = 44.
  EXPECT_EQ(ClanBanner(banner.ToBase64()).shape, 44);
}

TEST(ClanBannerTest, WhatNobodyDrewIsTheFirstOfItsKind) {
  auto usual = ClanBannerArt::LayersOf(ClanBanner("")), strange = ClanBannerArt::LayersOf(ClanBanner("/////wECDAMN"));
  for (size_t i = 0; i < usual.size(); ++i) EXPECT_EQ(strange[i].icon, usual[i].icon);
}

TEST_F(BannerTest, TheEditorHandsBackWhatWasMadeOrWhatItCameWith) {
  EXPECT_EQ(Edit("", {"saveChangesButton"}), USUAL);
  EXPECT_EQ(Edit(FRAMED, {"saveChangesButton"}), FRAMED) << "showing a banner changes nothing";
  EXPECT_EQ(Edit(FRAMED, {"nextResult", "cancelButton"}), FRAMED);
  EXPECT_EQ(Edit("", {"nextResult", "close"}), "");
  std::string changed = Edit(FRAMED, {"nextResult", "saveChangesButton"});
  EXPECT_NE(changed, FRAMED);
  EXPECT_EQ(ClanBanner(changed).frame, 7);
  // One step back from the first shape, 0, lands on the last one.
  EXPECT_EQ(ClanBanner(Edit("", {"previosResult", "saveChangesButton"})).shape, ClanBannerArt::Shapes() - 1);
  EXPECT_EQ(Edit("", {"previosResult", "nextResult", "saveChangesButton"}), USUAL) << "the arrows go round";
}
}  // namespace

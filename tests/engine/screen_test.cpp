/*
 * Paints half a frame red on a hidden screen, then checks the picture read back, the soft backdrop
 * and a new size. Drawing and TakeBackdrop happen between Begin and End. A second test wants a
 * failed PNG to name its path.
 */
#include "engine/render/screen.h"

#include <epoxy/gl.h>

namespace {
TEST(ScreenTest, AFrameIsReadBackUprightAndItsBackdropIsSoft) {
  std::string error;
  auto screen = Screen::Open({.width = 64, .height = 32, .visible = false}, &error);
  ASSERT_TRUE(screen) << error;
  screen->Begin();
  glEnable(GL_SCISSOR_TEST);
  glScissor(0, 16, 64, 16);  // the upper half
  glClearColor(1, 0, 0, 1);
  glClear(GL_COLOR_BUFFER_BIT);
  TextureId backdrop = screen->TakeBackdrop();
  screen->End();
  Picture picture = screen->Read();
  ASSERT_EQ(picture.width, 64);
  ASSERT_EQ(picture.height, 32);
  EXPECT_EQ(picture.At(3, 2)[0], 255);
  EXPECT_EQ(picture.At(3, 20)[0], 0);

  // The backdrop is a quarter of 64 x 32 each way. GL hands rows over from the bottom, so rows 3
  // and 4 lie on either side of the red edge.
  std::vector<uint8_t> soft(16 * 8 * 4);
  glBindTexture(GL_TEXTURE_2D, backdrop);
  glGetTexImage(GL_TEXTURE_2D, 0, GL_RGBA, GL_UNSIGNED_BYTE, soft.data());
  int below = soft[(3 * 16 + 8) * 4], above = soft[(4 * 16 + 8) * 4];
  EXPECT_GT(above, below);
  EXPECT_GT(below, 20);
  EXPECT_LT(above, 235);

  screen->Resize(40, 40);
  screen->Begin();
  EXPECT_EQ(screen->Read().width, 40);
}

TEST(ScreenTest, APictureThatCannotBeWrittenSaysWhy) {
  Picture picture{1, 1, {1, 2, 3, 4}};
  std::string error;
  EXPECT_FALSE(picture.WritePng("/nowhere/at/all.png", &error));
  EXPECT_NE(error.find("/nowhere/at/all.png"), std::string::npos);
}
}  // namespace

/*
 * Finds a control by the name the screen reader gives it and taps its middle, with the world's
 * frames run by hand while the finger is down and after it lifts.
 */
#pragma once
#include <gtest/gtest.h>

#include "core/texts/LocalizationManager.h"
#include "engine/input/input.h"
#include "engine/ui/reader.h"
#include "engine/ui/ui.h"
#include "engine/world/world.h"
#include "windows/common/QevWindow.h"

// A finger at the windows of an empty world.
class AtWindows : public testing::Test {
 protected:
  AtWindows() {
    QevWindow::Reset();
    LocalizationManager::getInstance().LoadLanguageV2("EN");
  }
  void Wait(float seconds) {
    for (float t = 0; t < seconds; t += 1 / 60.0f) world.Frame(1 / 60.0);
  }
  void Tap(vec2 at) {
    Input::Get().Press(Ui::Get().ToPixel(at));
    Wait(0.05f);
    Input::Get().Release(Ui::Get().ToPixel(at));
    Wait(0.5f);
  }
  // ASSERT_TRUE leaves only this method: a test goes on after a missing name, already marked as
  // failed.
  void Press(const char* name) {
    auto seen = ScreenReader::Find(name);
    ASSERT_TRUE(seen) << name << "\n" << ScreenReader::Describe();
    while (VeltrinButton::IsResting(*seen)) Wait(0.1f);
    Tap(seen->area.Middle());
  }
  World world;
};

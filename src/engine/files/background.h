#pragma once
#include "engine/standard.h"

// One thread that works in order. Answers come back on the main thread, in the answers phase of a frame.
namespace Background {
void Run(std::function<void()> work, std::function<void()> answer = nullptr);
// From any thread: runs on the main thread in the next answers phase.
void OnMainThread(std::function<void()> call);
void RunAnswers();
void WaitForAll();
// Headless runs do the work at a fixed place of the frame, so that they repeat.
void SetThreaded(bool threaded);
}  // namespace Background

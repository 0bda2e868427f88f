#pragma once
#include "engine/standard.h"

// One thread that works in order. Answers come back on the main thread, in the answers phase of a frame, exactly once,
// even when the work failed.
namespace Background {
void Run(std::function<void()> work, std::function<void()> answer = nullptr);
// From any thread: runs on the main thread in the next answers phase.
void OnMainThread(std::function<void()> call);
void RunAnswers();  // called by the world
void WaitForAll();  // for the work, not for the answers
void Forget();      // what waits, when the game that asked for it has ended
// Headless runs do the work in the answers phase itself, so that they repeat.
void SetThreaded(bool threaded);
}  // namespace Background

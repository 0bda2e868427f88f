#pragma once
#include <string>

// Runs the tests whose name matches the pattern `name` in `count` processes, each of which takes one after the other,
// so that what a test has loaded serves the next. One that crashes or hangs is named, and the others go on. What fails
// is tried again in a process of its own, as somebody would who looks into it. Tells of failures and of the sum.
int RunManyAtOnce(int count, const std::string& name);

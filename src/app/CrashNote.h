#pragma once

// From now on a crash says plainly that it happened and where, before the program ends.
void ExplainCrashes();

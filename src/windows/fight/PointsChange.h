#pragma once

class Rect;

// Skill points have come or gone: their number beats, and the difference rises beside it, from that share of the
// counter's height downwards.
void ShowPointsChange(Rect& counter, Rect& number, float from, int change);

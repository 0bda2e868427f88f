#pragma once
#include "engine/standard.h"

// What the player's hand does in the current step of the stage; the HUD fills it in.
struct CombatInput {
  static inline bool secondaryPressed = false;          // the mouse's other button: fighters in SEMI_AUTO wait for it
  static inline bool draggingOrder = false;             // a finger draws a fighter's way, or did in this step
  static inline std::function<bool()> isOverInterface;  // a control lies between the finger and the arena
};

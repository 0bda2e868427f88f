/*
 * Defines the one static event that raisers and listeners share.
 */
#include "core/scenes/ScreenLoan.h"

Event<> ScreenLoan::OnLent;

/*
 * Looks up the refusal's text, or gives an empty one without a key.
 */
#include "core/trade/Refusal.h"

#include "core/texts/VeltrinLocalization.h"

std::string Refusal::Text() const { return key.empty() ? "" : VeltrinLocalization::Get(key, values); }

/*
 * Takes the direction from the shown text: one Arabic letter turns it.
 */
#include "core/texts/VeltrinText.h"

#include "core/texts/VeltrinLocalizationExt.h"

DESCRIBE(VeltrinText) { type.Base<Text>(); }

bool VeltrinText::RunsRightToLeft() const { return VeltrinLocalizationExt::HasArabicGlyphs(Shown()); }

/*
 * Gives the static save settings their storage; saves are compressed and encrypted unless
 * configured otherwise.
 */
#include "data/storage/SaveSettings.h"

ConversionMode SaveSettings::writeMode = ConversionMode::CompressedAndEncrypted;
std::string SaveSettings::gamePWD;

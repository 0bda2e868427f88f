/*
 * Carries the choices for one save and translates between them and a ConversionMode.
 */
#pragma once
#include "data/storage/ConversionMode.h"

// How one save is made.
struct SaveFileOptions {
  bool wantCompress = true;
  bool wantEncrypt = true;
  bool wantLocalSave = true;
  bool allowUpload = true;
  std::string customPrefix;  // in front of the record's name

  static SaveFileOptions For(ConversionMode mode) {
    return {.wantCompress = mode != ConversionMode::Plain,
            .wantEncrypt = mode == ConversionMode::CompressedAndEncrypted};
  }
  // Encryption decides alone: with wantEncrypt set, even wantCompress = false gives
  // CompressedAndEncrypted, as there is no form that is encrypted but not packed.
  ConversionMode Form() const {
    return wantEncrypt ? ConversionMode::CompressedAndEncrypted
                       : (wantCompress ? ConversionMode::Compressed : ConversionMode::Plain);
  }
};

/*
 * Lists the fields of the sound recipes and works out how long a sound lasts from its recipe
 * alone.
 */
#include "engine/sound/clip.h"

DESCRIBE(SoundLayer) {
  FIELDS(wave, at, attack, hold, length, volume, pan, pitch, partials, vibrato, lowPass, highPass, resonance, drive,
         repeat, every, scatter);
}
DESCRIBE(ScorePart) { FIELDS(instrument, notes, volume, pan, from); }
DESCRIBE(SoundClip) {
  type.Base<DataAsset>();
  FIELDS(layers, variants, vary, room, roomLength, loudness, tempo, beats, parts);
}

float SoundRecipe::Length() const {
  if (IsMusic()) return beats * 60 / tempo;
  float length = 0;
  for (const SoundLayer& l : layers) {
    // Leaves room for the widest scatter: 3 repeats every 0.1 seconds with scatter 1 give 0.2 *
    // 1.5 = 0.3.
    float last = float(l.repeat - 1) * l.every * (1 + l.scatter * 0.5f);
    length = std::max(length, l.at + last + l.attack + std::max(l.hold, 0.0f) + l.length);
  }
  return length + (room > 0 ? roomLength : 0);
}

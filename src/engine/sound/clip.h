#pragma once
#include "engine/files/assets.h"

// Sounds are written, not recorded: small recipes in assets/sounds/, rendered when they are first heard. What a frame
// needs to know of a sound, its length, is known without rendering.

ENUM(Wave, uint8_t, Sine, Triangle, Saw, Square, Noise, Pluck)

// One voice: a wave that swells, holds and dies away.
struct SoundLayer {
  Wave wave = Wave::Sine;
  float at = 0;  // seconds from the start
  float attack = 0.002f;
  float hold = 0;                 // seconds at full level; of an instrument -1: as long as the note
  float length = 0.2f;            // of the dying away, down to silence
  float volume = 0;               // decibels
  float pan = 0;                  // -1 left to 1 right
  std::vector<float> pitch{440};  // in Hz; several are passed one after the other over the voice's life
  // Bells, blades and skins sound in several tones at once: share of the pitch, share of the level, share of the
  // length.
  std::vector<vec3> partials;
  float vibrato = 0;           // share of the pitch, about six times a second
  std::vector<float> lowPass;  // Hz; several as with the pitch
  std::vector<float> highPass;
  float resonance = 0;  // of the filters, 0 to 1
  float drive = 0;      // 0 clean to 1 rough
  int repeat = 1;
  float every = 0.1f;  // seconds between two repeats
  float scatter = 0;   // of their time, pitch and level; 0 even to 1 wild
  DESCRIBED(SoundLayer)
};

// One instrument of a piece of music and what it plays. "D4:2" is a note of two beats, "D4+A4" a chord, "." a rest;
// a length holds until the next one is given. Bars may be parted by "|". "x" strikes at the instrument's own pitch.
struct ScorePart {
  std::string instrument;          // a sound whose layers play the notes; its pitch is that of A4
  std::vector<std::string> notes;  // lines, repeated until the piece is over
  float volume = 0;
  float pan = 0;
  float from = 0;  // beats before it comes in
  DESCRIBED(ScorePart)
};

struct SoundRecipe {
  std::vector<SoundLayer> layers;
  int variants = 1;  // renderings that differ by chance; each play takes one
  float vary = 0;    // share by which the pitch of a play may differ
  float room = 0;    // share of the sound that the walls throw back
  float roomLength = 0.5f;
  float loudness = 0;  // in decibels against the other sounds

  float tempo = 0;  // beats a minute; a sound with one is music and loops without a seam
  float beats = 0;
  std::vector<ScorePart> parts;

  bool IsMusic() const { return tempo > 0; }
  float Length() const;  // seconds at its own pitch
};

class SoundClip : public DataAsset, public SoundRecipe {
  DESCRIBED_CLASS(SoundClip)
};

#include "engine/base/plain_text.h"
#include "engine/sound/synth.h"

namespace {
constexpr float MOST_BEATS = 64;  // of one note

// "C#5": half-tones from A4.
std::optional<int> ReadPitch(std::string_view word) {
  constexpr std::string_view NAMES = "C D EF G A B";
  size_t step = word.empty() || word[0] == ' ' ? std::string_view::npos : NAMES.find(word[0]);
  if (step == std::string_view::npos) return {};
  word.remove_prefix(1);
  int shift = 0;
  if (word.starts_with('#') || word.starts_with('b')) {
    shift = word[0] == '#' ? 1 : -1;
    word.remove_prefix(1);
  }
  if (word.size() != 1 || word[0] < '0' || word[0] > '8') return {};
  return (word[0] - '4') * 12 + int(step) - 9 + shift;
}
}  // namespace

std::vector<ScoreNote> ReadNotes(std::string_view text, float& length, std::string* error) {
  std::vector<ScoreNote> notes;
  float beats = 1;
  length = 0;
  while (!(text = Trim(text)).empty()) {
    size_t end = std::min(text.find_first_of(" \n\t"), text.size());
    std::string_view whole = text.substr(0, end);
    text.remove_prefix(end);
    if (whole == "|") continue;
    std::string_view chord = whole;
    bool fits = true;
    if (size_t colon = whole.find(':'); colon != std::string_view::npos) {
      fits = ReadNumber(whole.substr(colon + 1), beats) && beats > 0 && beats <= MOST_BEATS;
      chord = whole.substr(0, colon);
    }
    while (fits && !chord.empty() && chord != ".") {
      size_t plus = std::min(chord.find('+'), chord.size());
      std::string_view name = chord.substr(0, plus);
      std::optional<int> pitch = name == "x" ? 0 : ReadPitch(name);
      fits = pitch.has_value();
      if (fits) notes.push_back({length, beats, std::exp2(float(*pitch) / 12)});
      chord.remove_prefix(std::min(plus + 1, chord.size()));
    }
    if (!fits) {
      if (error) *error = "\"" + std::string(whole) + "\" is no note";
      return {};
    }
    length += beats;
  }
  return notes;
}

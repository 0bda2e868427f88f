/*
 * Turns the written lines of a part into notes with a start and a length in beats and a factor for
 * the pitch. Words are read in order across the lines, and time runs on from one line to the next.
 */
#include "engine/base/plain_text.h"
#include "engine/sound/synth.h"

namespace {
constexpr float MOST_BEATS = 256;  // of one note

// "C#5": half-tones from A4.
std::optional<int> ReadPitch(std::string_view word) {
  // A letter's place in this string is its number of half-tones above C, so the spaces stand for
  // the black keys.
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
  // A4 gives 0 + 9 - 9 = 0, and C#5 gives 12 + 0 - 9 + 1 = 4.
  return (word[0] - '4') * 12 + int(step) - 9 + shift;
}
}  // namespace

std::vector<ScoreNote> ReadNotes(const std::vector<std::string>& lines, float& length, std::string* error) {
  std::vector<ScoreNote> notes;
  float beats = 1;
  length = 0;
  // "F4+A4:2"
  auto read = [&](std::string_view word) {
    if (size_t colon = word.find(':'); colon != std::string_view::npos) {
      if (!ReadNumber(word.substr(colon + 1), beats) || !(beats > 0 && beats <= MOST_BEATS)) return false;
      word = word.substr(0, colon);
    }
    // Time moves on only after this loop, so the notes of a chord start together.
    while (!word.empty() && word != ".") {
      size_t plus = std::min(word.find('+'), word.size());
      std::string_view name = word.substr(0, plus);
      std::optional<int> pitch = name == "x" ? 0 : ReadPitch(name);
      if (!pitch) return false;
      notes.push_back({length, beats, std::exp2(float(*pitch) / 12)});
      word.remove_prefix(std::min(plus + 1, word.size()));
    }
    length += beats;
    return true;
  };
  for (const std::string& line : lines) {
    std::string_view rest = line;
    while (!(rest = Trim(rest)).empty()) {
      size_t end = std::min(rest.find_first_of(" \n\t"), rest.size());
      std::string_view word = rest.substr(0, end);
      rest.remove_prefix(end);
      if (word == "|" || read(word)) continue;
      if (error) *error = "\"" + std::string(word) + "\" is no note";
      // One bad word drops all notes, while length keeps the beats read before it.
      return {};
    }
  }
  return notes;
}

/*
 * Runs a reader over damaged samples, each made by a random generator seeded with the input's own
 * number, so the same samples give the same inputs again. The input in hand stays in a file-wide
 * string, because the sanitizer's death callback takes no arguments and must still find it. A
 * failed expectation or a slow read writes the same file and ends the run.
 */
#include "support/fuzz.h"

#include <gtest/gtest.h>

#include <chrono>
#include <cstdio>

#include "engine/base/log.h"
#include "engine/base/random.h"

// Weak, so that the program links without a sanitizer too; the address is then null, which Fuzz
// asks before the call.
extern "C" void __sanitizer_set_death_callback(void (*)()) __attribute__((weak));

namespace {
constexpr int ALWAYS = 3000;
constexpr double MOST_SECONDS = 1;
std::string current;

void KeepInput() {
  if (FILE* file = std::fopen("fuzz-input.bin", "wb")) {
    std::fwrite(current.data(), 1, current.size(), file);
    std::fclose(file);
  }
}

std::string Damage(const std::vector<std::string>& samples, Random& random) {
  static const std::vector<std::string> TOKENS{"{",
                                               "}",
                                               "[",
                                               "]",
                                               "\"",
                                               ",",
                                               ":",
                                               ";",
                                               "\n",
                                               "\\",
                                               "\\u",
                                               "null",
                                               "true",
                                               "-1",
                                               "1e999",
                                               "0.5",
                                               "99999999999999999999",
                                               "$type",
                                               "$values",
                                               "keyData",
                                               std::string(1, '\0'),
                                               "\xFF\xFF\xFF\xFF",
                                               "\xFF\xFF\xFF\x7F",
                                               "\x80"};
  std::string text = random.Pick(samples);
  for (int i = random.Range(1, 6); i > 0; --i) {
    size_t at = size_t(random.Range(0, int(text.size()) + 1));
    size_t length = size_t(random.Range(0, random.Chance(0.2f) ? int(text.size()) + 1 : 9));
    switch (random.Range(0, 7)) {
      case 0:
        text.erase(at, length);
        break;
      case 1:
        // Repeats a piece: in "abcd", at 1 with length 2, "bc" is put in once more and gives
        // "abcbcd".
        text.insert(at, std::string(text, at, length));
        break;
      case 2:
        text.insert(at, random.Pick(TOKENS));
        break;
      case 3:
        text.replace(at, length, random.Pick(TOKENS));
        break;
      case 4:
        text.resize(at);
        break;
      case 5: {
        const std::string& other = random.Pick(samples);
        text.insert(at, other, size_t(random.Range(0, int(other.size()) + 1)), length * 4);
        break;
      }
      default:
        // The position may be the end of the text, where there is no byte to change. The shift
        // binds tighter than the xor: with bit 5, 'A' (65) becomes 'a' (97).
        if (at < text.size()) text[at] = char(text[at] ^ 1 << random.Range(0, 8));
    }
  }
  return text;
}
}  // namespace

void Fuzz(const std::vector<std::string>& samples, const std::function<void(const std::string&)>& read) {
  using Clock = std::chrono::steady_clock;
  auto since = [](Clock::time_point start) { return std::chrono::duration<double>(Clock::now() - start).count(); };
  auto onDeath = [](void (*call)()) {
    if (__sanitizer_set_death_callback) __sanitizer_set_death_callback(call);
  };
  onDeath(KeepInput);
  const char* asked = std::getenv("FUZZ_SECONDS");
  double seconds = asked ? std::atof(asked) : 0;
  Log::Silence silence;
  auto start = Clock::now();
  int count = 0;
  // The first 3000 inputs run whatever the clock says, and their time counts towards the seconds
  // asked for.
  for (; count < ALWAYS || since(start) < seconds; ++count) {
    Random random{uint32_t(count)};
    // Set before the read, so that a crash inside it finds the right input to write.
    current = Damage(samples, random);
    auto before = Clock::now();
    read(current);
    double took = since(before);
    if (testing::Test::HasFailure() || took > MOST_SECONDS) {
      KeepInput();
      ADD_FAILURE() << "input " << count << " took " << took << " s; it is in fuzz-input.bin";
      break;
    }
  }
  // A death in some later test would otherwise write an input that had nothing to do with it.
  onDeath(nullptr);
  if (asked) std::printf("%d inputs\n", count);
}

/*
 * Measures how many bytes per second the cipher and the LZ4 chunks get through on about five
 * megabytes of JSON-like text, and how long one key derivation takes. Measure builds the text,
 * runs the work once untimed and then times it. The reading benchmarks prepare their encrypted or
 * packed input beforehand and ignore the text that Measure hands them.
 */
#include <benchmark/benchmark.h>

#include "engine/files/codec/data_compressor.h"
#include "engine/files/codec/rijndael.h"
#include "engine/files/codec/secrets.h"

namespace {
std::string FiveMegabytes() {
  // Ids are computed from the length so far, so every run gets the same text; the last entry may
  // carry it slightly past the limit.
  std::string text;
  while (text.size() < 5'000'000) text += "{\"id\":" + std::to_string(text.size() * 7919 % 100003) + ",\"worth\":12},";
  return text;
}
template <class Work>
void Measure(benchmark::State& state, Work work) {
  std::string text = FiveMegabytes();
  work(text);
  for (auto _ : state) benchmark::DoNotOptimize(work(text));
  // Reading is also counted in plain bytes, so its rate compares directly with that of writing.
  state.SetBytesProcessed(int64_t(text.size()) * state.iterations());
}

void CipherWrite(benchmark::State& state) {
  Rijndael256 rijndael(std::string(32, 'k'));
  Measure(state, [&](const std::string& text) { return rijndael.Encrypt(text, std::string(32, 'i')); });
}
void CipherRead(benchmark::State& state) {
  Rijndael256 rijndael(std::string(32, 'k'));
  std::string cipher = rijndael.Encrypt(FiveMegabytes(), std::string(32, 'i'));
  Measure(state, [&](const std::string&) { return rijndael.Decrypt(cipher, std::string(32, 'i')); });
}
void ChunksWrite(benchmark::State& state) { Measure(state, DataCompressor::LZ4Compress); }
void ChunksRead(benchmark::State& state) {
  std::string packed = DataCompressor::LZ4Compress(FiveMegabytes());
  Measure(state, [&](const std::string&) { return DataCompressor::LZ4Decompress(packed); });
}
void KeyFromPassPhrase(benchmark::State& state) {
  for (auto _ : state) benchmark::DoNotOptimize(DeriveKey("pass phrase", "salt", 1000, 32));
}
BENCHMARK(CipherWrite)->Unit(benchmark::kMillisecond);
BENCHMARK(CipherRead)->Unit(benchmark::kMillisecond);
BENCHMARK(ChunksWrite)->Unit(benchmark::kMillisecond);
BENCHMARK(ChunksRead)->Unit(benchmark::kMillisecond);
BENCHMARK(KeyFromPassPhrase)->Unit(benchmark::kMillisecond);
}  // namespace

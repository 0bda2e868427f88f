#include "engine/files/codec/rijndael.h"

#include <cstring>
#include <stdexcept>

// A column is one little-endian word. A round's byte substitution, row shift and column mix are four table look-ups a
// column; the rows of a 256-bit block are shifted by 0, 1, 3 and 4 columns.
namespace {
using Bytes = std::array<uint8_t, 256>;
using Words = std::array<std::array<uint32_t, 256>, 4>;

constexpr uint8_t Double(uint8_t v) { return uint8_t(v << 1 ^ (v & 0x80 ? 0x1B : 0)); }
constexpr uint8_t Multiply(uint8_t a, int b) {
  uint8_t product = 0;
  for (; b; b >>= 1, a = Double(a))
    if (b & 1) product ^= a;
  return product;
}

constexpr Bytes MakeSubstitution() {
  Bytes box{};
  // 3 generates every element; 0xF6 is its inverse, so that p and q stay inverse to each other.
  uint8_t p = 1, q = 1;
  do {
    p = uint8_t(p ^ Double(p));
    q = Multiply(q, 0xF6);
    auto turned = [q](int by) { return uint8_t(q << by | q >> (8 - by)); };
    box[p] = uint8_t(q ^ turned(1) ^ turned(2) ^ turned(3) ^ turned(4) ^ 0x63);
  } while (p != 1);
  box[0] = 0x63;
  return box;
}
constexpr Bytes Invert(const Bytes& box) {
  Bytes inverse{};
  for (int i = 0; i < 256; ++i) inverse[box[i]] = uint8_t(i);
  return inverse;
}
constexpr Bytes SUBSTITUTE = MakeSubstitution();
constexpr Bytes RESTORE = Invert(SUBSTITUTE);

// The mixed column that a byte of each row gives.
constexpr Words MakeTables(const Bytes& box, std::array<int, 4> factors) {
  Words tables{};
  for (int i = 0; i < 256; ++i) {
    uint32_t word = 0;
    for (int row = 0; row < 4; ++row) word |= uint32_t(Multiply(box[i], factors[row])) << (8 * row);
    for (int row = 0; row < 4; ++row, word = word << 8 | word >> 24) tables[row][i] = word;
  }
  return tables;
}
constexpr Words MIX = MakeTables(SUBSTITUTE, {2, 1, 1, 3});
constexpr Words UNMIX = MakeTables(RESTORE, {14, 9, 13, 11});

uint32_t Join(const Bytes& box, uint32_t a, uint32_t b, uint32_t c, uint32_t d) {
  return uint32_t(box[a & 255]) | uint32_t(box[b >> 8 & 255]) << 8 | uint32_t(box[c >> 16 & 255]) << 16 |
         uint32_t(box[d >> 24]) << 24;
}
uint32_t Look(const Words& tables, uint32_t a, uint32_t b, uint32_t c, uint32_t d) {
  return tables[0][a & 255] ^ tables[1][b >> 8 & 255] ^ tables[2][c >> 16 & 255] ^ tables[3][d >> 24];
}
uint32_t SubstituteWord(uint32_t w) { return Join(SUBSTITUTE, w, w, w, w); }

template <class Block>
Block operator^(const Block& a, const Block& b) {
  Block sum;
  for (size_t i = 0; i < sum.size(); ++i) sum[i] = a[i] ^ b[i];
  return sum;
}
// All rounds of a block. Unrolled, the columns stay in registers, which makes it three times as fast.
template <int ROW1, int ROW2, int ROW3, class Block, class Keys>
Block Run(Block a, const Keys& keys, const Words& tables, const Bytes& box) {
  a = a ^ keys[0];
  size_t last = keys.size() - 1;
  for (size_t round = 1; round < last; ++round) {
    Block b;
#pragma GCC unroll 8
    for (int i = 0; i < 8; ++i)
      b[i] = Look(tables, a[i], a[(i + ROW1) & 7], a[(i + ROW2) & 7], a[(i + ROW3) & 7]) ^ keys[round][i];
    a = b;
  }
  Block b;
  for (int i = 0; i < 8; ++i) b[i] = Join(box, a[i], a[(i + ROW1) & 7], a[(i + ROW2) & 7], a[(i + ROW3) & 7]);
  return b ^ keys[last];
}

template <class Block>
Block LoadBlock(const char* from) {
  Block block;
  std::memcpy(&block, from, sizeof block);
  return block;
}
}  // namespace

Rijndael256::Rijndael256(std::string_view key) {
  if (key.size() != 32) throw std::invalid_argument("the key must have 32 bytes");
  forward_[0] = LoadBlock<Block>(key.data());
  uint8_t constant = 1;
  for (int round = 1; round <= ROUNDS; ++round, constant = Double(constant)) {
    const Block& before = forward_[round - 1];
    Block& next = forward_[round];
    uint32_t last = before[7];
    next[0] = before[0] ^ SubstituteWord(last >> 8 | last << 24) ^ constant;
    for (int i = 1; i < 8; ++i) next[i] = before[i] ^ (i == 4 ? SubstituteWord(next[3]) : next[i - 1]);
  }
  // Backwards the keys are used in reverse, those between the ends with their columns unmixed.
  for (int round = 0; round <= ROUNDS; ++round) {
    backward_[round] = forward_[ROUNDS - round];
    if (round == 0 || round == ROUNDS) continue;
    for (uint32_t& w : backward_[round]) {
      uint32_t s = SubstituteWord(w);
      w = Look(UNMIX, s, s, s, s);
    }
  }
}

Rijndael256::Block Rijndael256::EncryptBlock(Block a) const { return Run<1, 3, 4>(a, forward_, MIX, SUBSTITUTE); }
Rijndael256::Block Rijndael256::DecryptBlock(Block a) const { return Run<7, 5, 4>(a, backward_, UNMIX, RESTORE); }

std::string Rijndael256::Encrypt(std::string_view plain, std::string_view iv) const {
  if (iv.size() != BLOCK) throw std::invalid_argument("the start value must have 32 bytes");
  std::string cipher(plain);
  cipher.resize((plain.size() + BLOCK - 1) / BLOCK * BLOCK, '\0');
  Block chain = LoadBlock<Block>(iv.data());
  for (size_t at = 0; at < cipher.size(); at += BLOCK) {
    chain = EncryptBlock(chain ^ LoadBlock<Block>(&cipher[at]));
    std::memcpy(&cipher[at], &chain, BLOCK);
  }
  return cipher;
}

std::optional<std::string> Rijndael256::Decrypt(std::string_view cipher, std::string_view iv) const {
  if (cipher.size() % BLOCK != 0 || iv.size() != BLOCK) return std::nullopt;
  std::string plain(cipher.size(), '\0');
  Block chain = LoadBlock<Block>(iv.data());
  for (size_t at = 0; at < cipher.size(); at += BLOCK) {
    Block next = LoadBlock<Block>(&cipher[at]);
    Block block = chain ^ DecryptBlock(next);
    std::memcpy(&plain[at], &block, BLOCK);
    chain = next;
  }
  return plain;
}

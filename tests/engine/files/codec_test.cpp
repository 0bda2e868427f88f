/*
 * Checks the ciphers, the text codes and the compressors against fixed results, against their own
 * inverses and against damaged input. Two generators supply the data: Sentence makes text that
 * shrinks well, Noise makes bytes that hardly shrink. The compression tests are written once
 * against a pair of function pointers and run for each of the three formats, while the last test
 * pins down the bytes of the chunk format. Refusal shows as an empty optional, in some tests with
 * an error text.
 */
#include <gtest/gtest.h>

#include "engine/base/random.h"
#include "engine/files/codec/compression.h"
#include "engine/files/codec/data_compressor.h"
#include "engine/files/codec/rijndael.h"
#include "engine/files/codec/secrets.h"
#include "engine/files/codec/text_codes.h"
#include "support/fuzz.h"

namespace {
std::string Hex(std::string_view text) { return FromHex(text).value(); }

// The seed comes from the size, so two calls with the same size start the generator alike; the key
// and the iv in the chaining test are both Noise(32).
std::string Noise(size_t size) {
  Random random(uint32_t(size) + 1);
  std::string bytes;
  for (size_t i = 0; i < size; ++i) bytes += char(random.Next());
  return bytes;
}
// Each word carries the length reached so far, modulo 977: "gladiator 0, " has 13 characters, so
// "gladiator 13, " follows. The text is thus repetitive without being one repeated block.
std::string Sentence(size_t size) {
  std::string text;
  while (text.size() < size) text += "gladiator " + std::to_string(text.size() % 977) + ", ";
  // The loop overshoots by part of a word; the cut gives exactly the size asked for.
  text.resize(size);
  return text;
}

TEST(RijndaelTest, AgreesWithThePublishedVectors) {
  struct Vector {
    const char *key, *plain, *cipher;
  };
  for (auto [key, plain, cipher] :
       std::initializer_list<Vector>{{"2b7e151628aed2a6abf7158809cf4f3c762e7160f38b4da56a784d9045190cfe",
                                      "3243f6a8885a308d313198a2e03707344a4093822299f31d0082efa98ec4e6c8",
                                      "a49406115dfb30a40418aafa4869b7c6a886ff31602a7dd19c889dc64f7e4e7a"},
                                     {"0a0c0e10121416181a1c1e20222426282a2c2e30323436383a3c3e4042444648",
                                      "000102030405060708090a0b0c0d0e0f101112131415161718191a1b1c1d1e1f",
                                      "45af6c269326fd935edd24733cff74fc1aa358841a6cd80b79f242d983f8ff2e"}}) {
    // Keys and texts are 64 hex digits, that is 32 bytes. A text fills exactly one block, so
    // neither filling nor chaining from block to block plays a part here.
    Rijndael256 rijndael(Hex(key));
    std::string zero(32, '\0');
    EXPECT_EQ(ToHex(rijndael.Encrypt(Hex(plain), zero)), cipher);
    EXPECT_EQ(ToHex(*rijndael.Decrypt(Hex(cipher), zero)), plain);
  }
}

TEST(RijndaelTest, BlocksAreChainedAndFilledWithZeroBytes) {
  Rijndael256 rijndael(Noise(32));
  std::string iv = Noise(32);
  for (size_t size : {0, 1, 32, 33, 1000}) {
    std::string plain = Sentence(size), cipher = rijndael.Encrypt(plain, iv);
    // Rounds up to whole blocks of 32: 0 stays 0, 1 and 32 give 32, 33 gives 64 and 1000 gives
    // 1024.
    EXPECT_EQ(cipher.size(), (size + 31) / 32 * 32);
    // Decrypt hands back the filling too, as it cannot tell added zero bytes from real ones. The
    // expected text is therefore lengthened with zero bytes before comparing.
    plain.resize(cipher.size());
    EXPECT_EQ(rijndael.Decrypt(cipher, iv), plain);
  }
  // Two equal blocks under one key must differ once encrypted, which holds only if the first block
  // influences the second.
  std::string twice = rijndael.Encrypt(std::string(64, 'x'), iv);
  EXPECT_NE(twice.substr(0, 32), twice.substr(32));
  // 31 bytes are no whole block.
  EXPECT_FALSE(rijndael.Decrypt(Noise(31), iv));
}

TEST(SecretsTest, AgreeWithThePublishedVectors) {
  EXPECT_EQ(ToHex(DeriveKey("password", "salt", 4096, 20)), "4b26e5f19ecd8cad1b1bff6b7839d8b12183b633");
  EXPECT_EQ(ToHex(Sha256("abc")), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
  std::string key = Hex("2b7e151628aed2a6abf7158809cf4f3c"), iv = Hex("000102030405060708090a0b0c0d0e0f");
  std::string cipher = EncryptAes(Hex("6bc1bee22e409f96e93d7e117393172a"), key, iv);
  // Only the first block is compared, because filling follows it. DecryptAes removes that filling
  // again, unlike Rijndael256.
  EXPECT_EQ(ToHex(cipher.substr(0, 16)), "7649abac8119b246cee98e9b12e9197d");
  EXPECT_EQ(ToHex(*DecryptAes(cipher, key, iv)), "6bc1bee22e409f96e93d7e117393172a");
  // 20 bytes are one block of 16 and a piece of the next.
  EXPECT_FALSE(DecryptAes(cipher.substr(0, 20), key, iv));
  EXPECT_NE(RandomBytes(16), RandomBytes(16));
}

TEST(TextCodesTest, ReadBackAndRefuseOtherText) {
  for (auto [bytes, text] : std::initializer_list<std::pair<std::string, std::string>>{
           {"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"\xFF\xFE\xFD", "//79"}}) {
    EXPECT_EQ(ToBase64(bytes), text);
    EXPECT_EQ(FromBase64(text), bytes);
  }
  // Blanks and line ends are skipped wherever they stand.
  EXPECT_EQ(FromBase64(" Zm\r\n9v "), "foo");
  // Covers missing filling, too short a group, data after the filling, filling at the front or
  // alone, a foreign character and a letter after "=".
  for (const char* bad : {"Zg", "Zg=", "Z", "Zg==Zg==", "=Zg=", "Zm9v!", "====", "Zg=a"})
    EXPECT_FALSE(FromBase64(bad)) << bad;
  // The length is given because the bytes begin with a zero, at which a plain literal would end.
  // Digits of both cases are read.
  EXPECT_EQ(FromHex("00fFa1"), std::string("\0\xFF\xA1", 3));
  EXPECT_FALSE(FromHex("0"));
  EXPECT_FALSE(FromHex("0g"));
}

TEST(TextCodesTest, SurviveDamagedText) {
  Fuzz({ToBase64(Noise(100)), ToHex(Noise(50)), "Zg=="}, [](const std::string& text) {
    // Damage may leave text that is still readable but is not how ToBase64 would write it, such as
    // one with a blank in it. So the bytes are compared after another round, not the text.
    if (auto bytes = FromBase64(text)) {
      EXPECT_EQ(FromBase64(ToBase64(*bytes)), bytes);
    }
    if (auto bytes = FromHex(text)) {
      EXPECT_EQ(FromHex(ToHex(*bytes)), bytes);
    }
  });
}

using Packer = std::string (*)(std::string_view);
using Unpacker = std::optional<std::string> (*)(std::string_view, std::string*, size_t);
// One format under test: unpack takes the packed bytes, a place for the error, which may be null,
// and the largest size it may return.
struct Compression {
  const char* name;
  Packer pack;
  Unpacker unpack;
};
class CompressionTest : public testing::TestWithParam<Compression> {};

TEST_P(CompressionTest, EverySizeReadsBack) {
  auto [name, pack, unpack] = GetParam();
  // A chunk holds at most 1 << 20 bytes, so the sizes stand just at that limit, one above it and
  // well into a third chunk.
  for (size_t size : {0, 1, 127, 1 << 20, (1 << 20) + 1, 3000000})
    for (const std::string& bytes : {Sentence(size), Noise(size)}) {
      std::string packed = pack(bytes);
      // Noise cannot shrink, so this bounds what a format may add: for 1 << 20 bytes less than
      // 1048 + 32.
      EXPECT_LT(packed.size(), bytes.size() + bytes.size() / 1000 + 32);
      // The limit equals the true size, which must still be accepted. Comparing inside EXPECT_TRUE
      // keeps a failure from printing megabytes.
      EXPECT_TRUE(unpack(packed, nullptr, size) == bytes) << size;
    }
  EXPECT_LT(pack(Sentence(1 << 20)).size(), size_t(300000));
}

TEST_P(CompressionTest, WhatIsCutDamagedOrTooLargeIsRefused) {
  auto [name, pack, unpack] = GetParam();
  // 5000 bytes fit in one chunk. With several, a cut exactly between two chunks would leave a
  // shorter but whole stream.
  std::string packed = pack(Sentence(5000)), error;
  for (size_t size = 1; size < packed.size(); ++size)
    EXPECT_FALSE(unpack(packed.substr(0, size), &error, 5000)) << size;
  // One byte below the true size is enough to be refused.
  EXPECT_FALSE(unpack(packed, &error, 4999));
  EXPECT_EQ(error, "the content is too large");
  EXPECT_FALSE(unpack("\x07 no such stream", &error, 5000));
}

TEST_P(CompressionTest, DamagedStreamsNeverPassTheLimit) {
  auto [name, pack, unpack] = GetParam();
  // The 40000 equal letters pack very tightly, so a small change there can alter the unpacked size
  // greatly.
  Fuzz({pack(Sentence(3000)), pack(Noise(50)), pack(std::string(40000, 'a'))}, [&](const std::string& packed) {
    std::string error;
    auto bytes = unpack(packed, &error, 100000);
    // An error text and a result exclude each other, and one of the two is always there.
    EXPECT_EQ(bytes.has_value(), error.empty());
    EXPECT_LE(bytes.value_or("").size(), 100000u);
  });
}
INSTANTIATE_TEST_SUITE_P(All, CompressionTest,
                         testing::Values(Compression{"chunks", DataCompressor::LZ4Compress,
                                                     DataCompressor::LZ4Decompress},
                                         Compression{"deflate", Deflate, Inflate}, Compression{"gzip", Gzip, Gunzip}),
                         [](auto& info) { return info.param.name; });

TEST(ChunksTest, HaveTheirFixedForm) {
  // A chunk starts with its kind, 0 for bytes kept as they are, then the length, here 2, then the
  // content.
  EXPECT_EQ(DataCompressor::LZ4Compress("ab"), std::string("\0\2ab", 4)) << "what does not shrink is kept as it is";
  std::string large = DataCompressor::LZ4Compress(Noise((1 << 20) + 1));
  // Lengths are written seven bits at a time, lowest first, with the top bit set while more
  // follow: 0x40 << 14 is 1 << 20.
  EXPECT_EQ(large.substr(0, 4), std::string("\0\x80\x80\x40", 4));
  // The first chunk has a head of 4 bytes; the second takes 3, for its kind, its length and the
  // single byte left.
  EXPECT_EQ(large.size(), (1u << 20) + 4 + 3);
  EXPECT_EQ(DataCompressor::LZ4Decompress(std::string("\0\1a\0\1b", 6)), "ab");
  std::string zeros = DataCompressor::LZ4Compress(std::string(300, '\0'));
  // Kind 1 is a packed chunk, and 0xAC 0x02 is its unpacked length: 44 + 2 * 128 = 300.
  EXPECT_EQ(zeros.substr(0, 3), "\1\xAC\2");
  // Kind 3 shares the block layout of kind 1, so changing the first byte is enough to make such a
  // chunk.
  zeros[0] = 3;
  EXPECT_EQ(DataCompressor::LZ4Decompress(zeros), std::string(300, '\0')) << "blocks of the slower coder";
  std::string error;
  // The impossible lengths are an empty chunk, one of (1 << 20) + 1 bytes, and a packed part of 3
  // bytes for a content of 2. Literals holding zero bytes are given their length, or they would
  // end early.
  for (auto [bytes, fault] : std::initializer_list<std::pair<std::string, const char*>>{
           {"\5\2\1a", "a chunk of this kind is not supported"},
           {std::string("\0\0", 2), "a chunk has an impossible length"},
           {std::string("\0\x81\x80\x40", 4) + Noise(1 << 20) + "x", "a chunk has an impossible length"},
           {"\1\2\3abc", "a chunk has an impossible length"},
           {std::string("\0\3ab", 4), "the stream ends inside a chunk"},
           {"\x80\x80\x80\x80\x80\x80", "the stream ends inside a chunk's head"}}) {
    EXPECT_FALSE(DataCompressor::LZ4Decompress(bytes, &error));
    EXPECT_EQ(error, fault);
  }
}
}  // namespace

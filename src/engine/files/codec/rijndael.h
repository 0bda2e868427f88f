#pragma once
#include "engine/standard.h"

// Rijndael with 256-bit blocks and keys, which the common libraries lack (AES has 128-bit blocks), in CBC mode.
class Rijndael256 {
 public:
  static constexpr size_t BLOCK = 32;
  explicit Rijndael256(std::string_view key);  // 32 bytes

  // The text is filled up with zero bytes to whole blocks.
  std::string Encrypt(std::string_view plain, std::string_view iv) const;
  // The filling stays on. None when there are no whole blocks.
  std::optional<std::string> Decrypt(std::string_view cipher, std::string_view iv) const;

 private:
  using Block = std::array<uint32_t, 8>;
  static constexpr int ROUNDS = 14;
  Block EncryptBlock(Block block) const;
  Block DecryptBlock(Block block) const;
  std::array<Block, ROUNDS + 1> forward_;
  std::array<Block, ROUNDS + 1> backward_;
};

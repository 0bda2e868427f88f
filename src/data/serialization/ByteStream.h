#pragma once
#include <cstring>

#include "engine/base/date.h"

// Little-endian bytes of the compact save. Numbers that do not fit keep their low bits.
class ByteWriter {
 public:
  template <class Number>
  void Put(Number number) {
    bytes_.append(reinterpret_cast<const char*>(&number), sizeof number);
  }
  void Byte(int64_t value) { bytes_ += char(value); }
  void UShort(int64_t value) { Put(uint16_t(value)); }
  void Int(int64_t value) { Put(int32_t(value)); }
  void Bool(bool value) { Byte(value); }
  void Float(float value) { Put(value); }
  void Date(DateTime value) { Put(value.ticks); }
  void Text(std::string_view text);  // with its length in groups of 7 bits
  // One byte where the table knows the text, otherwise 255 and the text.
  void Coded(const std::string& text, uint8_t (*codeOf)(std::string_view));
  void Colour(vec4 colour);  // one byte for white, else three; never the opacity
  // As many as one byte can count; the rest is left out.
  size_t Count(size_t entries, size_t most = 255);
  void Bytes(std::string_view bytes) { bytes_ += bytes; }
  const std::string& Result() const { return bytes_; }
  size_t Size() const { return bytes_.size(); }

 private:
  std::string bytes_;
};

// Throws when the bytes end too early.
class ByteReader {
 public:
  explicit ByteReader(std::string_view bytes) : rest_(bytes) {}
  bool IsEndOfFile() const { return rest_.empty(); }
  template <class Number>
  Number Get() {
    Number number;
    std::memcpy(&number, Take(sizeof number).data(), sizeof number);
    return number;
  }
  uint8_t Byte() { return Get<uint8_t>(); }
  int8_t SByte() { return Get<int8_t>(); }
  uint16_t UShort() { return Get<uint16_t>(); }
  int32_t Int() { return Get<int32_t>(); }
  bool Bool() { return Byte() != 0; }
  float Float();  // throws for what is no number
  DateTime Date();
  std::string Text();
  std::string Coded(std::string (*textOf)(uint8_t), bool zeroIsEmpty = false);
  vec4 Colour();

 private:
  std::string_view Take(size_t count);
  std::string_view rest_;
};

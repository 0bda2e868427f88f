#pragma once
#include "data/storage/DataEncryptor.h"
#include "engine/files/json.h"

enum class TypeNameHandling { None, All };

// The one JSON form of saved and uploaded records: indented, without nulls, and, unless told otherwise, with the name
// of its class in every object.
namespace QevSerializationSettings {
JsonStyle CreateSelializerSettings(TypeNameHandling handling = TypeNameHandling::All);
}

template <class T>
struct QevSerializator {
  static std::string Serialize(const T& record, TypeNameHandling handling = TypeNameHandling::All) {
    return ToJson(record, QevSerializationSettings::CreateSelializerSettings(handling));
  }
  // None when the text is no such record. With or without class names.
  static std::shared_ptr<T> Deserialize(std::string_view text, std::string* error = nullptr) {
    auto record = std::make_shared<T>();
    if (!FromJson(text, *record, error)) return nullptr;
    AfterReading(TypeOf<T>(), record.get());
    return record;
  }

  // The record in a stored form, and back from whichever form the bytes have.
  static std::string SerializedAndConvert(const T& record, ConversionMode mode) {
    return DataEncryptor::Convert(Serialize(record), mode);
  }
  static std::shared_ptr<T> TryToDeserialize(std::string_view bytes, ConversionMode mode = ConversionMode::None) {
    std::shared_ptr<T> record;
    DataEncryptor::ConvertWithAnyMethod(bytes, mode, TypeOf<T>().name,
                                        [&](const std::string& json, std::string* error) {
                                          record = Deserialize(json, error);
                                          return record != nullptr;
                                        });
    return record;
  }
};

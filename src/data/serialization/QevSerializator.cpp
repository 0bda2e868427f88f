/*
 * Builds the JSON style, which is indented and tags types only for All.
 */
#include "data/serialization/QevSerializator.h"

JsonStyle QevSerializationSettings::CreateSelializerSettings(TypeNameHandling handling) {
  return {.indented = true, .typeTags = handling == TypeNameHandling::All};
}

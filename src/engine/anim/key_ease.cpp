/*
 * Looks up a key's easing by name in a static table, whose entries outlive the call; an unknown
 * name gives null.
 */
#include "engine/anim/key_ease.h"

const KeyEase* KeyEase::Find(std::string_view name) {
  static const KeyEase all[] = {
      {"", [](float u) { return u * u * (3 - 2 * u); }},
      {"in", [](float u) { return u * u; }},
      {"out", [](float u) { return 1 - (1 - u) * (1 - u); }},
      {"line", [](float u) { return u; }},
  };
  for (const KeyEase& e : all)
    if (name == e.name) return &e;
  return nullptr;
}

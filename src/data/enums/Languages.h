#pragma once

// What the game can speak, in the order of its choice.
struct GameLanguage {
  const char *name, *code;
};
constexpr GameLanguage LANGUAGES[] = {
    {"ENGLISH", "EN"}, {"SPANISH", "ES"}, {"FRENCH", "FR"},  {"GERMAN", "DE"},  {"PORTUGUESE", "PT"},
    {"ITALIAN", "IT"}, {"DUTCH", "NL"},   {"RUSSIAN", "RU"}, {"CHINESE", "ZH"}, {"JAPANESE", "JA"},
    {"KOREAN", "KO"},  {"ARABIC", "AR"},  {"TURKISH", "TR"}, {"PERSIAN", "FA"},
};

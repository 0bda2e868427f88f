#pragma once
#include "data/enums/Languages.h"
#include "engine/ui/text.h"
#include "engine/ui/text_field.h"
#include "windows/common/VeltrinButton.h"
#include "windows/common/displays/UIClanBanner.h"

struct ClanForm;

// A choice between two arrows, which go round.
class DropdownChangerValueWithArrows : public Component {
 public:
  Event<int> OnChanged;  // by an arrow
  DESCRIBED_CLASS(DropdownChangerValueWithArrows)
  void SetOptions(std::vector<Words> options);
  void Select(int to);
  int Index() const { return index; }

 protected:
  void OnCreate() override;

 private:
  void Step(int by);
  Ref<VeltrinButton> previosResult, nextResult;
  Ref<Text> caption;
  std::vector<Words> options_;
  int index = 0;
};

// What its master decides about a clan, or whoever founds one.
class ClanFormFields : public Component {
 public:
  static constexpr GameLanguage LANGUAGES[] = {
      {"ENGLISH", "EN"}, {"FRENCH", "FR"},  {"GERMAN", "DE"},  {"SPANISH", "ES"},  {"PORTUGUESE", "PT"},
      {"ITALIAN", "IT"}, {"DUTCH", "NL"},   {"RUSSIAN", "RU"}, {"JAPANESE", "JA"}, {"CHINESE", "CH"},
      {"KOREAN", "KO"},  {"TURKISH", "TK"}, {"ARABIC", "AR"}};
  std::vector<int> minFames{0, 400, 800, 1500, 3000, 6000, 10000, 18000};
  std::vector<std::string> languages;  // their codes, an empty one for any; none: all

  Event<> onChange;  // of what he writes
  DESCRIBED_CLASS(ClanFormFields)
  void Show();  // what the player's clan has, or what a new one begins with
  ClanForm Read() const;
  bool HasName() const { return !nameInput->Get().empty(); }
  bool IsNamed() const;  // by more than blanks
  bool HasDescription() const { return !descriptionInput->Get().empty(); }

 protected:
  void OnCreate() override;

 private:
  int GetFameDropdownValue(int minFame) const;  // the first where there is none
  int GetLanguageDropdownValue(const std::string& code) const;
  void Fill(const ClanForm& form);
  void OnClickEditFlagButtonClicked(Object& pressed);
  void EditClanFrag(Object& pressed);
  Ref<TextField> nameInput, descriptionInput;
  Ref<DropdownChangerValueWithArrows> permissionDropdown, minFameDropdown, languageDropdown;
  Ref<UIClanBanner> flag;
  Ref<VeltrinButton> editFlagButton;
  std::string bannerBase64;
};

#pragma once
#include "engine/ui/rows.h"
#include "windows/clans/ClanFormFields.h"
#include "windows/common/QevWindow.h"
#include "windows/common/displays/Lights.h"

// One property of a banner, between two arrows. A colour is shown, too.
class ClanFlagEditorWindowSwatchSelector : public Component {
 public:
  DESCRIBED_CLASS(ClanFlagEditorWindowSwatchSelector)
  Ref<Text> property;
  Ref<Object> swatch;
  Ref<Shade> colour;
  Ref<DropdownChangerValueWithArrows> options;
};

// Composes a clan's banner and hands its code back: the new one, or the one it came with.
class ClanFlagEditorWindow : public QevWindow {
 public:
  using Answer = std::function<void(const std::string& base64Str)>;
  DESCRIBED_CLASS(ClanFlagEditorWindow)
  void Open(const std::string& base64Str, Answer onClosed);
  void Close(bool withAnimation) override;

 protected:
  void OnCreate() override;

 private:
  void Show();  // writes nothing
  void OnSave(Object&);
  void OnCancel(Object&) { Close(true); }
  Ref<UIClanBanner> uiClanBanner;
  RowList<ClanFlagEditorWindowSwatchSelector> selectors;
  Ref<VeltrinButton> saveChangesButton, cancelButton;
  ClanBanner bannerData;
  std::string entryBase64;
  Answer answer_;
};

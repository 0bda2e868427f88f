#pragma once
#include "engine/ui/rows.h"
#include "engine/ui/surface.h"
#include "windows/common/QevWindow.h"
#include "windows/common/displays/Lights.h"
#include "windows/common/displays/UIClanBanner.h"

// One thing to choose, by its number: a shape, a pattern, a sign or a colour.
class ClanBannerChoice : public Component {
 public:
  DESCRIBED_CLASS(ClanBannerChoice)
  int index = 0;
};

// A page of the editor: pictures to choose from, and colours for two parts of the banner.
class ClanBannerPage : public Component {
 public:
  using Field = int ClanBanner::*;
  Event<> OnChanged;
  DESCRIBED_CLASS(ClanBannerPage)

  void Initialize(ClanBanner& banner, Field model, int models, std::array<Field, 2> colours);
  void Refresh();  // shows what the banner has; writes nothing

 protected:
  void OnCreate() override;

 private:
  void Listen(Rows& rows, void (ClanBannerPage::*handler)(Object&));
  void OnModel(Object& source);
  void OnPart(Object& source);
  void OnColour(Object& source);
  void Set(Field field, int to);
  RowList<ClanBannerChoice> models, colours;
  Ref<Object> firstPart, secondPart;
  ClanBanner* banner_ = nullptr;
  Field model_ = nullptr;
  std::array<Field, 2> parts_{};
  int part_ = 0;  // whose colour is being chosen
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
  void Show();
  void OnSave(Object&);
  void OnCancel(Object&) { Close(true); }
  Ref<UIClanBanner> uiClanBanner;
  Ref<ClanBannerPage> shapes, patterns, icons;
  Ref<VeltrinButton> saveChangesButton, cancelButton;
  ClanBanner bannerData;
  std::string entryBase64;
  Answer answer_;
};

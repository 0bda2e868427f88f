#include "windows/clans/ClanFlagEditorWindow.h"

#include "rules/clans/banner/ClanBannerArt.h"

DESCRIBE(ClanBannerChoice) { type.Base<Component>(); }
DESCRIBE(ClanBannerPage) {
  type.Base<Component>();
  FIELDS(models, colours, firstPart, secondPart);
}
DESCRIBE(ClanFlagEditorWindow) {
  type.Base<QevWindow>();
  FIELDS(uiClanBanner, shapes, patterns, icons, saveChangesButton, cancelButton);
}

void ClanBannerPage::OnCreate() {
  for (Object* part : {&*firstPart, &*secondPart})
    part->Get<VeltrinButton>()->OnClickEvent.Add(this, &ClanBannerPage::OnPart);
}

void ClanBannerPage::Initialize(ClanBanner& banner, Field model, int count, std::array<Field, 2> parts) {
  banner_ = &banner;
  model_ = model;
  parts_ = parts;
  if (models.Count()) return;
  models.Resize(count);
  colours.Resize(int(ClanBannerArt::Colours().size()));
  Listen(*models, &ClanBannerPage::OnModel);
  Listen(*colours, &ClanBannerPage::OnColour);
}

void ClanBannerPage::Listen(Rows& rows, void (ClanBannerPage::*handler)(Object&)) {
  for (int i = 0; i < rows.Count(); ++i) {
    rows.At(i).Get<ClanBannerChoice>()->index = i;
    rows.At(i).Get<VeltrinButton>()->OnClickEvent.Add(this, handler);
  }
}

void ClanBannerPage::Refresh() {
  auto mark = [](Object& choice, SurfaceLook look) { choice.Get<SurfaceButton>()->look = look; };
  auto paint = [](Object& choice, Colour with) {
    Shade& shade = *choice.GetInChildren<Shade>(true);
    shade.top = shade.bottom = with;
  };
  auto shades = ClanBannerArt::Colours();
  for (int i = 0; i < models.Count(); ++i) {
    ClanBanner sample = *banner_;
    sample.*model_ = i;
    models[i].object->GetInChildren<UIClanBanner>(true)->RefreshContent(sample);
    mark(*models[i].object, i == banner_->*model_ ? SurfaceLook::Picked : SurfaceLook::Card);
  }
  for (int i = 0; i < colours.Count(); ++i) {
    paint(*colours[i].object, shades[size_t(i)]);
    mark(*colours[i].object, i == banner_->*parts_[size_t(part_)] ? SurfaceLook::Picked : SurfaceLook::Card);
  }
  for (int i : {0, 1}) {
    Object& part = i ? *secondPart : *firstPart;
    size_t shown = std::min(size_t(banner_->*parts_[size_t(i)]), shades.size() - 1);
    paint(part, shades[shown]);
    mark(part, i == part_ ? SurfaceLook::Chosen : SurfaceLook::Card);
  }
}

void ClanBannerPage::Set(Field field, int to) {
  banner_->*field = to;
  OnChanged.Raise();
}

void ClanBannerPage::OnModel(Object& source) { Set(model_, source.Get<ClanBannerChoice>()->index); }
void ClanBannerPage::OnColour(Object& source) { Set(parts_[size_t(part_)], source.Get<ClanBannerChoice>()->index); }
void ClanBannerPage::OnPart(Object& source) {
  part_ = &source == &*secondPart;
  Refresh();
}

void ClanFlagEditorWindow::OnCreate() {
  QevWindow::OnCreate();
  saveChangesButton->OnClickEvent.Add(this, &ClanFlagEditorWindow::OnSave);
  cancelButton->OnClickEvent.Add(this, &ClanFlagEditorWindow::OnCancel);
  using B = ClanBanner;
  shapes->Initialize(bannerData, &B::shape, ClanBannerArt::Shapes(), {&B::patternSwatch1, &B::trimSwatch});
  patterns->Initialize(bannerData, &B::pattern, ClanBannerArt::Patterns(), {&B::patternSwatch2, &B::patternSwatch1});
  icons->Initialize(bannerData, &B::icon, ClanBannerArt::Icons(), {&B::iconSwatch1, &B::iconSwatch2});
  for (auto& page : {shapes, patterns, icons}) page->OnChanged.Add(this, &ClanFlagEditorWindow::Show);
  Show();
}

void ClanFlagEditorWindow::Open(const std::string& base64Str, Answer onClosed) {
  entryBase64 = base64Str;
  answer_ = std::move(onClosed);
  bannerData = ClanBanner(base64Str);
  bannerData.isEmpty = false;  // without one it begins with the usual banner
  Show();
  QevWindow::Open();
}

void ClanFlagEditorWindow::Show() {
  uiClanBanner->RefreshContent(bannerData);
  for (auto& page : {shapes, patterns, icons}) page->Refresh();
}

void ClanFlagEditorWindow::OnSave(Object&) {
  entryBase64 = bannerData.ToBase64();
  Close(true);
}

void ClanFlagEditorWindow::Close(bool withAnimation) {
  QevWindow::Close(withAnimation);
  if (auto answer = std::exchange(answer_, nullptr)) answer(entryBase64);
}

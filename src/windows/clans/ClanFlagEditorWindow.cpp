/*
 * Lets the player put together a clan banner and gives the result to whoever opened the window.
 * The table of properties drives it: each row becomes one selector, whose choice goes straight
 * into bannerData and is drawn by Show. The caller's banner waits in entryBase64 and is replaced
 * only on saving. Close hands over whatever stands there, so leaving without saving returns the
 * banner as it came.
 */
#include "windows/clans/ClanFlagEditorWindow.h"

#include "rules/clans/banner/ClanBannerArt.h"

DESCRIBE(ClanFlagEditorWindowSwatchSelector) {
  type.Base<Component>();
  FIELDS(property, swatch, colour, options);
}
DESCRIBE(ClanFlagEditorWindow) {
  type.Base<QevWindow>();
  FIELDS(uiClanBanner, selectors, saveChangesButton, cancelButton);
}

namespace {
struct Property {
  const char* name;
  // A pointer to the member lets one handler and one loop serve all the properties.
  int ClanBanner::*field;
  int (*pictures)();  // none: it is a colour
};
// Show pairs selectors with these rows by index, so their order is the order on the screen. Two
// rows may share a title, one for the picture and one for its colour.
constexpr Property PROPERTIES[] = {{"BANNER_SHAPE", &ClanBanner::shape, ClanBannerArt::Shapes},
                                   {"BANNER_CLOTH", &ClanBanner::patternSwatch1, nullptr},
                                   {"BANNER_PATTERN", &ClanBanner::pattern, ClanBannerArt::Patterns},
                                   {"BANNER_PATTERN", &ClanBanner::patternSwatch2, nullptr},
                                   {"BANNER_SIGN", &ClanBanner::icon, ClanBannerArt::Icons},
                                   {"BANNER_SIGN", &ClanBanner::iconSwatch1, nullptr},
                                   {"BANNER_BORDER", &ClanBanner::trimSwatch, nullptr},
                                   {"BANNER_DETAILS", &ClanBanner::iconSwatch2, nullptr}};
}  // namespace

void ClanFlagEditorWindow::OnCreate() {
  QevWindow::OnCreate();
  saveChangesButton->OnClickEvent.Add(this, &ClanFlagEditorWindow::OnSave);
  cancelButton->OnClickEvent.Add(this, &ClanFlagEditorWindow::OnCancel);
  selectors.Show(PROPERTIES, [this](ClanFlagEditorWindowSwatchSelector& selector, const Property& property) {
    int count = property.pictures ? property.pictures() : int(ClanBannerArt::Colours().size());
    std::vector<Words> numbers;
    // Players count from 1, the banner from 0: the choice "1 / 12" is stored as 0.
    for (int i = 1; i <= count; ++i) numbers.push_back(std::to_string(i) + " / " + std::to_string(count));
    selector.property->text = Words::Key(property.name);
    selector.swatch->SetActive(!property.pictures);
    selector.options->SetOptions(std::move(numbers));
    // The field is copied into the handler, as the parameter property is gone by the time he
    // chooses.
    selector.options->OnChanged.Add(this, [this, field = property.field](int to) {
      bannerData.*field = to;
      Show();
    });
  });
}

void ClanFlagEditorWindow::Open(const std::string& base64Str, Answer onClosed) {
  // Kept as it came, without a round trip through ClanBanner, so that an unsaved visit gives back
  // the very same text.
  entryBase64 = base64Str;
  answer_ = std::move(onClosed);
  bannerData = ClanBanner(base64Str);
  bannerData.isEmpty = false;  // without one it begins with the usual banner
  Show();
  QevWindow::Open();
}

void ClanFlagEditorWindow::Show() {
  uiClanBanner->RefreshContent(bannerData);
  const auto& colours = ClanBannerArt::Colours();
  for (int i = 0; i < selectors.Count(); ++i) {
    int value = bannerData.*PROPERTIES[i].field;
    selectors[i].options->Select(value);
    // A value beyond the colours shows the last one instead of reading past the end; a negative
    // value turns huge as size_t and ends there, too. Rows with pictures are set as well, but
    // their swatch is hidden.
    selectors[i].colour->top = selectors[i].colour->bottom = colours[std::min(size_t(value), colours.size() - 1)];
  }
}

void ClanFlagEditorWindow::OnSave(Object&) {
  // Has to come before Close, which passes entryBase64 on.
  entryBase64 = bannerData.ToBase64();
  Close(true);
}

void ClanFlagEditorWindow::Close(bool withAnimation) {
  QevWindow::Close(withAnimation);
  // The answer is taken out before it is called, so a second Close doesn't repeat it, and the
  // caller may open the window again with a new one from within.
  if (auto answer = std::exchange(answer_, nullptr)) answer(entryBase64);
}

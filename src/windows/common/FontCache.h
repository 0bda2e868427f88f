#pragma once
#include "engine/ui/rect.h"

// Writes the letters that most texts need once, below all else, so that the first windows find them drawn. A moment
// later it is gone.
class FontCache : public Rect {
 public:
  std::vector<std::string> fonts;           // styles of the theme
  std::vector<int> m_bigFonts{39, 42, 67};  // sizes in which only figures are written
  DESCRIBED_CLASS(FontCache)

 protected:
  void OnStart() override { StartRoutine(EndWithFrame()); }
  void Draw(DrawContext& on) override;

 private:
  Routine EndWithFrame();
};

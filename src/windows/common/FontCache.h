#pragma once
#include "windows/common/DrawnAhead.h"

// The letters that most texts need.
class FontCache : public DrawnAhead {
 public:
  std::vector<std::string> fonts;           // styles of the theme
  std::vector<int> m_bigFonts{39, 42, 67};  // sizes in which only figures are written
  DESCRIBED_CLASS(FontCache)

 protected:
  void Draw(DrawContext& on) override;
};

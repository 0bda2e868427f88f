/*
 * Lays out texts and checks what a player would see of them: letters, line ends, widths, carets
 * and tags. A test builds a TextLayout from a text, a TextStyle and often a TextFit, then asks it
 * for its lines, size or carets. Places in a text are bytes, so a test steps by whole letters or
 * searches for a word to get one. The language is shared state, which InLanguage sets for a scope.
 * The last test hands a layout to a Painter and listens for where it is drawn.
 */
#include "engine/paint/text.h"

#include <gtest/gtest.h>

#include "engine/paint/letters.h"
#include "engine/paint/painter.h"

namespace {
const TextStyle PLAIN{.font = "body", .size = 22};

// Cuts the text where each line begins, so a line runs up to the start of the next and the last
// one to the end of the text. Spaces and line feeds at a break stay with the line they end.
std::vector<std::string> LinesOf(std::string_view text, const TextLayout& layout) {
  std::vector<std::string> lines;
  for (size_t i = 0; i < layout.Lines().size(); ++i) {
    size_t from = size_t(layout.Lines()[i].firstByte);
    size_t to = i + 1 < layout.Lines().size() ? size_t(layout.Lines()[i + 1].firstByte) : text.size();
    lines.emplace_back(text.substr(from, to - from));
  }
  return lines;
}

// Puts back EN at the end of the scope and not the language found before, so these must not be
// nested.
class InLanguage {
 public:
  explicit InLanguage(const char* code) { SetTextLanguage(code); }
  ~InLanguage() { SetTextLanguage("EN"); }
};

TEST(TextTest, EveryLanguageHasItsLettersInEveryFont) {
  std::pair<const char*, const char*> samples[] = {{"EN", "Quarry"},
                                                   {"ES", "¿Añadir más? ¡Sí!"},
                                                   {"FR", "Œuvre, çà et là, où êtes-vous"},
                                                   {"DE", "Größe ändern"},
                                                   {"PT", "Não há construções"},
                                                   {"IT", "Città è più"},
                                                   {"NL", "Geëerde coöp"},
                                                   {"RU", "Съешь ещё булок"},
                                                   {"ZH", "角斗士学校，训练完成。"},
                                                   {"JA", "剣闘士の訓練場ヴァ"},
                                                   {"KO", "검투사 훈련장"},
                                                   {"AR", "مدرسة المصارعين؟"},
                                                   {"TR", "İğneli ışık şöyle"},
                                                   {"FA", "گلادیاتور پیروز شد"}};
  for (auto& [language, text] : samples) {
    InLanguage in(language);
    for (const char* font : {"heading", "figures", "body"}) {
      TextLayout layout(text, {.font = font, .size = 30});
      EXPECT_FALSE(layout.HasMissingGlyphs()) << language << " " << font;
      EXPECT_GT(layout.Size().x, 40) << language << " " << font;
    }
  }
  // The counter-check: a cuneiform sign that the font is not expected to have must raise the flag,
  // or the loop above would prove nothing.
  EXPECT_TRUE(TextLayout("\U00012000", PLAIN).HasMissingGlyphs());
}

// Players write them between their words; fonts never have the newest ones.
TEST(TextTest, PicturesInNamesAreDrawnAndUnknownOnesLeaveNoBox) {
  for (const char* font : {"heading", "figures", "body"})
    EXPECT_FALSE(TextLayout("Max 🔥🦁 ❤️ ⚔️", {.font = font, .size = 22}).HasMissingGlyphs()) << font;
  auto width = [](std::string_view text) { return TextLayout(text, PLAIN).Size().x; };
  EXPECT_GT(width("👍"), 10);
  EXPECT_FLOAT_EQ(width("👍🏽"), width("👍")) << "a skin's tone";
  EXPECT_FLOAT_EQ(width("1️⃣"), width("1")) << "a key around a figure";
  EXPECT_FLOAT_EQ(width("Max\U0001FAE0"), width("Max")) << "newer than the font";
}

// At size 22 five full-width signs fill 110, so 角斗士学校 would fit, but the full stop would then
// begin the second line; 校 goes down with it. A soft hyphen belongs to the line it ends, and a
// no-break space holds 12 and 480 together.
TEST(TextTest, LinesEndWhereTheLanguageAllows) {
  struct Case {
    const char* name;
    std::string text;
    float width;
    std::vector<std::string> lines;
  } cases[] = {
      {"words", "He leaves your city for good.", 150, {"He leaves your ", "city for good."}},
      {"line feeds", "one\n\ntwo three", 500, {"one\n", "\n", "two three"}},
      {"no break before a full stop", "角斗士学校。", 110, {"角斗士学", "校。"}},
      {"hyphenated", "long-range weapon", 120, {"long-range ", "weapon"}},
      {"a minus stays with its number", "down by -86", 95, {"down by ", "-86"}},
      {"soft hyphen", "Trainings\u00ADgelände", 120, {"Trainings\u00AD", "gelände"}},
      {"no-break space", "costs 12\u00A0480", 95, {"costs ", "12\u00A0480"}},
  };
  for (const Case& c : cases)
    EXPECT_EQ(LinesOf(c.text, TextLayout(c.text, PLAIN, {.width = c.width})), c.lines) << c.name;
}

// Widths run from 30 to 695 in steps of 7. At the narrow ones the long German word has to be
// broken inside, and the 0.3 leaves room for rounding.
TEST(TextTest, NoLineIsWiderThanItsRoom) {
  for (const char* text : {"Donaudampfschifffahrtsgesellschaftskapitän heals 角斗士 of مدرسة المصارعين today",
                           " Trainingsgelände", "i Waffenkammer"})
    for (float width = 30; width < 700; width += 7) {
      TextLayout layout(text, PLAIN, {.width = width});
      for (const auto& line : layout.Lines()) {
        ASSERT_LE(line.width, width + 0.3f) << text;
        ASSERT_GE(line.x, -0.3f);
      }
    }
}

// Room is counted in full-width signs, 14 at first. The text has 12 up to the first full stop and
// 9 after it, so it needs two lines either way. Filling the first would pull もう up into it; ending
// with the phrase costs no further line.
TEST(TextTest, JapaneseLinesEndWithAPhraseWhereThatTakesNoMoreOfThem) {
  InLanguage japanese("JA");
  const std::string text = "ずいぶん遠くまで来たな。もう日が暮れるぞ。";
  TextFit fit{.width = PLAIN.size * 14, .align = Align::Middle};
  EXPECT_EQ(LinesOf(text, TextLayout(text, PLAIN, fit)),
            (std::vector<std::string>{"ずいぶん遠くまで来たな。", "もう日が暮れるぞ。"}));
  const std::string twoVerbs = "まだ受け取っていない報酬";
  fit.width = PLAIN.size * 10;
  EXPECT_EQ(LinesOf(twoVerbs, TextLayout(twoVerbs, PLAIN, fit)),
            (std::vector<std::string>{"まだ受け取っていない", "報酬"}));
  // These 15 signs have room for 8 on a line, so looking for phrases must not cost a third line.
  const std::string noPhrases = "剣闘士訓練場大闘技場王者決定戦";
  fit.width = PLAIN.size * 8;
  EXPECT_EQ(TextLayout(noPhrases, PLAIN, fit).Lines().size(), 2u);
}

TEST(TextTest, LongTextShrinksThenWrapsThenIsCut) {
  const char* text = "Finish the training now";
  float natural = TextLayout(text, PLAIN).Size().x;
  TextFit fit{.width = natural * 0.85f, .lines = 2, .smallest = 0.8f};
  TextLayout shrunk(text, PLAIN, fit);
  EXPECT_EQ(shrunk.Lines().size(), 1u);
  EXPECT_NEAR(shrunk.UsedScale(), 0.85f, 0.001f);
  // One line needs a scale of 0.85, which smallest, at 0.8, allowed before. With wraps at 0.9 that
  // is too small, and two lines at full size win. The fit keeps this value in the later steps.
  fit.wraps = 0.9f;
  TextLayout larger(text, PLAIN, fit);
  EXPECT_EQ(larger.Lines().size(), 2u);
  EXPECT_EQ(larger.UsedScale(), 1);

  fit.width = natural * 0.6f;
  TextLayout wrapped(text, PLAIN, fit);
  EXPECT_EQ(wrapped.Lines().size(), 2u);
  EXPECT_EQ(wrapped.UsedScale(), 1);
  EXPECT_FALSE(wrapped.WasCut());

  // A word is rather small than broken.
  float word = TextLayout("Finish", PLAIN).Size().x;
  // The word fits only at 0.65, so it goes below the 0.8 of smallest, as it has no space to break
  // at.
  TextLayout small("Finish", PLAIN, {.width = word * 0.65f, .lines = 2, .smallest = 0.8f});
  EXPECT_EQ(small.Lines().size(), 1u);
  EXPECT_FALSE(small.WasCut());

  // Two lines of 0.3 hold at most 0.6 of the natural length, and even at the smallest scale the
  // text needs 0.8, so some of it must go.
  fit.width = natural * 0.3f;
  TextLayout cut(text, PLAIN, fit);
  EXPECT_EQ(cut.Lines().size(), 2u);
  EXPECT_TRUE(cut.WasCut());
  EXPECT_LE(cut.Size().x, fit.width + 0.3f);
  // Letters make room for the ellipsis, and none remains when even that is too wide.
  EXPECT_TRUE(TextLayout(text, PLAIN, {.width = 3, .lines = 1}).WasCut());
}

// A height of 20 is less than one line may take, so the size is checked against 30 there. At 20
// and 60 the text must be cut; at 90 and 400 it is whole.
TEST(TextTest, TextKeepsToItsHeight) {
  const char* text = "He leaves your city for good. His weapons go back to the armoury, his training is lost.";
  for (float height : {20.0f, 60.0f, 90.0f, 400.0f}) {
    TextLayout layout(text, PLAIN, {.width = 300, .height = height, .smallest = 0.8f});
    EXPECT_LE(layout.Size().y, std::max(height, 30.0f)) << height;
    EXPECT_EQ(layout.WasCut(), height < 90) << height;
  }
}

// Filling the first line as far as 290 allows would leave a short rest below it. Only that
// direction is checked: the first line may not be half as long again as the second.
TEST(TextTest, CentredLinesAreAboutEquallyLong) {
  TextLayout layout("Second star for the first win on", PLAIN, {.width = 290, .align = Align::Middle});
  ASSERT_EQ(layout.Lines().size(), 2u);
  EXPECT_LT(layout.Lines()[0].width, layout.Lines()[1].width * 1.5f);
}

// Carets must fall from the first word to the number and on to the last word, yet rise within 15.
// For the last check U+200C between the letters forbids joining, so they take their single forms
// and the width changes.
TEST(TextTest, RightToLeftTextBeginsAtTheRight) {
  // A number in the middle reads from left to right; the first word stands right of the last.
  std::string text = "هجوم 15% اليوم";
  TextLayout layout(text, PLAIN, {.width = 300, .rightToLeft = true});
  ASSERT_EQ(layout.Lines().size(), 1u);
  const auto& line = layout.Lines()[0];
  EXPECT_NEAR(line.x + line.width, 300, 0.01f);
  size_t number = text.find("15"), last = text.rfind(' ') + 1;
  EXPECT_GT(layout.CaretAt(0), layout.CaretAt(int(number)));
  EXPECT_LT(layout.CaretAt(int(number)), layout.CaretAt(int(number) + 1));
  EXPECT_GT(layout.CaretAt(int(number)), layout.CaretAt(int(last)));
  // Joined letters have other forms than single ones.
  EXPECT_NE(TextLayout("هجوم", PLAIN).Size().x, TextLayout("ه\u200Cج\u200Cو\u200Cم", PLAIN).Size().x);
}

// Goes from a byte to its caret and back. A font may draw fi as one glyph, and the caret between
// its letters must still be a place of its own.
TEST(TextTest, CaretAndPointerAgreeOnEveryLetter) {
  for (std::string text : {"Varro +15%", "fi flag", "Größe", "角斗士", "مصارع"}) {
    TextLayout layout(text, PLAIN);
    for (size_t at = 0; at <= text.size();) {
      EXPECT_EQ(layout.ByteAt(layout.CaretAt(int(at))), int(at)) << text << " at " << at;
      // The end of the text has a caret too, but no letter for NextLetter to step over.
      if (at == text.size()) break;
      NextLetter(text, at);
    }
  }
  EXPECT_EQ(TextLayout("", PLAIN).ByteAt(50), 0);
  EXPECT_EQ(TextLayout("", PLAIN).CaretAt(3), 0);
}

TEST(TextTest, TagsChangeTheTextAndTheRestStaysText) {
  auto width = [](const char* text, bool rich) { return TextLayout(text, PLAIN, {.rich = rich}).Size().x; };
  EXPECT_GT(width("<b>Level</b>", true), width("Level", false));
  EXPECT_NEAR(width("<size=44>Level</size>", true), 2 * width("Level", false), 0.1f);
  EXPECT_NEAR(width("<size=50%>Level</size>", true), width("Level", false) / 2, 0.1f);
  EXPECT_EQ(width("<color=#ff0000>Level</color>", true), width("Level", false));
  EXPECT_GT(width("<icon=gold>5", true), width("5", false) + 20);
  EXPECT_EQ(width("<b>سلام</b>", true), width("سلام", false));
  EXPECT_GT(width("<icon=gold>سلام", true), width("سلام", false) + 20);
  // What is no known tag with a usable value, or closes nothing, must be as wide as the same text
  // read without tags.
  for (const char* plain : {"5 < 6 > 4", "<3 you", "<size=huge>", "<color=nothing>", "</b>", "<>", "a <b"})
    EXPECT_EQ(width(plain, true), width(plain, false)) << plain;
  EXPECT_GT(width("<b>Level</b>", false), width("Level", false) * 2);  // what a player typed is never read as tags
}

// ß becomes two letters, so a Capital has a second one, which is 0 where one is enough. NextLetter
// moves the position itself, so the loop has no step of its own.
TEST(TextTest, CapitalsFollowTheLanguage) {
  auto capitals = [](std::string_view text) {
    std::u32string out;
    for (size_t at = 0; at < text.size();) {
      Capital c = ToCapital(NextLetter(text, at), "TR");
      out += c.first;
      if (c.second) out += c.second;
    }
    return out;
  };
  EXPECT_EQ(capitals("iı straße żółć ёж ÿ 5%"), U"İI STRASSE ŻÓŁĆ ЁЖ Ÿ 5%");
  EXPECT_EQ(ToCapital('i', "EN").first, U'I');
}

// The samples hold bytes that begin no letter, letters cut short, an overlong form and half of a
// surrogate pair. Each must still leave something to see.
TEST(TextTest, BrokenBytesAreShownAndNeverRead) {
  for (std::string text : {"\xff\xfe", "a\xc3", "\xe4\xb8", "\xf0\x9f\x98", "\xc0\xaf", "\xed\xa0\x80"}) {
    TextLayout layout(text, PLAIN, {.width = 100, .lines = 1, .rich = true});
    EXPECT_GT(layout.Size().x, 0);
  }
}

TEST(TextTest, WhatIsDrawnIsToldWithoutADisplay) {
  Painter painter;
  painter.Begin(2560, 1440, 2);
  Area seen;
  painter.onText = [&](const TextLayout& text, const Area& area) {
    EXPECT_EQ(text.Source(), "Quarry");
    seen = area;
  };
  TextLayout layout("Quarry", PLAIN, {.width = 200, .align = Align::End});
  // Widens by 2 about {100, 100}, then moves by 10. A text 60 wide would begin 140 into its room
  // of 200, so it is seen from 110 + 2 * 140 = 390 and is 120 wide.
  painter.PushPose({100, 100}, {2, 1}, 0, {10, 0});
  painter.Text(layout, {100, 100}, PLAIN);
  painter.PopPose();
  float width = layout.Lines()[0].width;
  EXPECT_NEAR(seen.x, 110 + 2 * (200 - width), 1);
  EXPECT_NEAR(seen.w, 2 * width, 1);
  EXPECT_EQ(seen.y, 100);
  painter.PushFade(0);
  painter.onText = [](const TextLayout&, const Area&) { ADD_FAILURE() << "it is faded out"; };
  painter.Text(layout, {100, 100}, PLAIN);
  painter.PopFade();
  painter.End();
}
}  // namespace

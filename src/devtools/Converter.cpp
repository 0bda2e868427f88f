// Bytes as people write them, and a curve that fits numbers: small helps for designers and programmers.
#include "devtools/Cheats.h"
#include "devtools/DeveloperMenu.h"
#include "devtools/RecordForm.h"
#include "engine/base/date.h"
#include "engine/base/log.h"
#include "engine/base/plain_text.h"
#include "engine/files/codec/text_codes.h"
#include "engine/files/json.h"
#include "rules/items/loot/AutoDynamicLootTable.h"

namespace {
// Bytes as people write them: each button turns what stands beside it into the other form.
struct ByteTest {
  std::string bytesStr, hexStr, base64Str;

  // "1, 2, 255"; what is no byte counts as 0.
  static std::string StrToBytes(const std::string& str) {
    std::string bytes;
    // The end of the text counts as a comma, so the loop runs once more than there are commas:
    // "1,,2" gives 1, 0, 2, "1," gives 1, 0, and an empty text gives a single 0.
    for (size_t start = 0; start <= str.size();) {
      size_t end = std::min(str.find(',', start), str.size());
      uint8_t byte = 0;
      // Set to 0 again on failure, so that nothing a failed reading may have left behind gets in.
      if (!ReadNumber(Trim(std::string_view(str).substr(start, end - start)), byte)) byte = 0;
      bytes += char(byte);
      start = end + 1;
    }
    return bytes;
  }
  static std::string BytesToStr(const std::string& bytes) {
    std::string text;
    // Where char is signed, the byte 255 would be written as -1 without the cast.
    for (char byte : bytes) text += (text.empty() ? "" : ", ") + std::to_string(uint8_t(byte));
    return text;
  }
  // Other letters count as 0, one that is left over as nothing.
  static std::string HexToBytes(const std::string& text) {
    // Setting bit 32 turns a capital into its small letter: 'F' becomes 'f', which is 5 after 'a'
    // and so 15. The casts matter because isdigit and isxdigit must not be given a negative value.
    auto digit = [](char c) {
      return std::isdigit(uint8_t(c)) ? c - '0' : std::isxdigit(uint8_t(c)) ? (c | 32) - 'a' + 10 : 0;
    };
    std::string bytes;
    // Two digits make a byte: "1F" is 1 * 16 + 15 = 31. Spaces are not skipped but take the place
    // of a digit, so "1F 2A" is read as "1F" and " 2", which gives 31 and 2, and the A is left
    // over.
    for (size_t i = 0; i + 1 < text.size(); i += 2) bytes += char(digit(text[i]) << 4 | digit(text[i + 1]));
    return bytes;
  }
  void ReadBase64() {
    auto read = FromBase64(base64Str);
    // Thrown before bytesStr is touched, so a bad text leaves the earlier bytes as they were.
    if (!read) throw Cheats::Fault{"that is no Base64"};
    bytesStr = BytesToStr(*read);
  }
};

PANEL("Bytes") {
  // Static because the rows keep pointers to its strings after this function has returned; what
  // was typed also outlasts the panel.
  static ByteTest test;
  auto row = [](const char* label, const char* name, std::string* text, const char* button,
                std::function<void()> deed) {
    return Panel::Row{.label = label,
                      .value = [text] { return *text; },
                      .buttons = {{button, std::move(deed)}},
                      .write = [text](const std::string& written) { *text = written; },
                      .name = name};
  };
  // Both rows called "Bytes" work on the same string, so a text typed in one is also what the
  // other one converts.
  return {row("Bytes", "bytesStr", &test.bytesStr, "Bytes → Hex",
              [] { test.hexStr = ToHex(ByteTest::StrToBytes(test.bytesStr)); }),
          row("Hex", "hexStr", &test.hexStr, "Hex → Bytes",
              [] { test.bytesStr = ByteTest::BytesToStr(ByteTest::HexToBytes(test.hexStr)); }),
          row("Bytes", "bytesStr", &test.bytesStr, "Bytes → Base64",
              [] { test.base64Str = ToBase64(ByteTest::StrToBytes(test.bytesStr)); }),
          row("Base64", "base64Str", &test.base64Str, "Base64 → Bytes", [] { test.ReadBase64(); })};
}

// Kept in sight, it leads home from wherever the game is: "Keep in sight" "Map"
struct MapTest {
  static std::vector<Panel::Row> Rows() { return {{"Your city", {}, {{"CITY", DeveloperMenu::ToCity}}}}; }
};
const Panel::Entry map{"Map", MapTest::Rows};

// Records that were never dated must still say so after they were stored.
struct RollbackTest {
  static void Run();
};
CHEAT("Date check", "") { RollbackTest::Run(); }
void RollbackTest::Run() {
  // The second date starts at 1, so that a reading which changes nothing cannot pass for a
  // successful one.
  DateTime least, read(1);
  bool isMin = least == DateTime(0) || least == DateTime(0).ToUtc();
  Log::Info(isMin ? "Empty is min" : "Empty is not min");
  bool isSafe = FromJson(ToJson(least), read) && read == least && read == least.ToUtc();
  Log::Info(isSafe ? "Can be serialized safely" : "Can't be serialized safely");
  if (!isMin || !isSafe) throw Cheats::Fault{"a date that is unset does not stay so"};
}

// What an item of one level weighs in a draw at another, by the curve of its table.
struct WeaponRandomChooserTest {
  const AutoDynamicLootTable& table;
  float evaluatedWeaponPower, levelPower;
  std::string EvaluateCurve() const {
    // The curve is asked by how far the item lies above or below the level, as a share of it: an
    // item of 300 at level 200 is looked up at 0.5, one of 200 at 0, one of 100 at -0.5.
    std::string weight = "  Weight:  " + Log::ToText(table.generalCurve.At(evaluatedWeaponPower / levelPower - 1));
    Log::Info(weight);
    return weight;
  }
};
CHEAT("Weapon weight", "LOOT TABLE POWER LEVEL POWER") {
  std::string name = words.Text("table");
  auto* table = Assets::Load<AutoDynamicLootTable>("LootTables/" + name);
  if (!table) throw Cheats::Fault{"\"" + name + "\" weighs nothing by a curve"};
  // The level is at least 1 because the power is divided by it.
  float power = float(words.Number("power", 0, 1'000'000)), level = float(words.Number("level power", 1, 1'000'000));
  std::string weight = WeaponRandomChooserTest{*table, power, level}.EvaluateCurve();
  // The panel keeps the finished text and not the table, so it shows the weight as it was when the
  // cheat ran.
  Panel::Open({name, [weight] { return std::vector<Panel::Row>{{weight}}; }});
}

// f(x) = (y0 + b - h) e^(-k x^n) - b + h, through y0 at 0.
struct CurveTest {
  static constexpr int STEPS = 100;
  float y0 = 250, x0 = 16, b = 0.256f, k = 0.43f, n = 1, h = 1.6f;
  bool fit = true;  // or only k is found for these
  float bStart = 0.1f, bEnd = 4, nStart = 1, nEnd = 1, hStart = -4, hEnd = 4;
  std::vector<float> yFit{250, 170, 111, 70, 40, 23, 17, 13, 10, 8, 6, 5, 4, 3, 2};
  // One for each value of yFit, in the same order; where one list is longer, Error leaves out its
  // surplus.
  std::vector<float> weight{1, 10, 1, 1, 1, 10, 1, 1, 1, 1, 1, 1, 1, 10, 100};
  DESCRIBED(CurveTest)

  float CalcK() const { return -std::log(b / (b + y0)) / std::pow(x0, n); }
  // For large x the first term vanishes and the curve settles at h - b, with the defaults 1.6 -
  // 0.256 = 1.344.
  float Evaluate(float x) const { return (y0 + b - h) * std::exp(-k * std::pow(x, n)) - b + h; }
  float Error() const {
    float sum = 0;
    for (size_t x = 0; x < std::min(yFit.size(), weight.size()); ++x) {
      // The weight is squared along with the distance: being off by 1 adds 1 at weight 1, but 100
      // at weight 10 and 10,000 at weight 100.
      float off = weight[x] * (yFit[x] - Evaluate(float(x)));
      sum += off * off;
    }
    return sum;
  }
  // Tries a grid of b, n and h on a copy and takes over each set that beats the best so far. With
  // n fixed that is 100 * 100 = 10,000 curves, with a range for n a million, so the game waits for
  // it.
  void Fit() {
    CurveTest tried = *this;
    float least = std::numeric_limits<float>::max();
    // The end of a range is not reached, as i stops at 99: b from 0.1 to 4 is last tried at 0.1 +
    // 3.9 * 0.99 = 3.961.
    auto step = [](float from, float to, int i) { return from + (to - from) / STEPS * float(i); };
    for (int i = 0; fit && i < STEPS; ++i)
      for (int j = 0; j < (nStart == nEnd ? 1 : STEPS); ++j) {
        tried.b = step(bStart, bEnd, i);
        tried.n = step(nStart, nEnd, j);
        // k is not searched for but follows from b and n: it makes (y0 + b) e^(-k x0^n) equal b,
        // so that without h the curve meets 0 at x0. With the defaults that is ln(250.256 / 0.256)
        // / 16, about 0.43. It has to be set anew before the errors are taken.
        tried.k = tried.CalcK();
        for (int m = 0; m < STEPS; ++m) {
          tried.h = step(hStart, hEnd, m);
          // An error that is not a number compares as false and is passed over.
          if (float error = tried.Error(); error < least) least = error, b = tried.b, n = tried.n, h = tried.h;
        }
      }
    // The search keeps b, n and h only, so k is worked out from them at the end. Without the
    // search this is the only change, and the error in the log is then the largest float.
    k = CalcK();
    std::string values;
    for (size_t x = 0; x < yFit.size(); ++x)
      values += "\n" + std::to_string(x) + " = " + Log::ToText(Evaluate(float(x))) + " (" + Log::ToText(yFit[x]) + ")";
    Log::Info("Best fit: {0}, b = {1}, n = {2}, k = {3}, h = {4}, x0 = {5}, y0 = {6}" + values, least, b, n, k, h, x0,
              y0);
  }
};
DESCRIBE(CurveTest) { FIELDS(y0, x0, b, k, n, h, fit, bStart, bEnd, nStart, nEnd, hStart, hEnd, yFit, weight); }

PANEL("Curve") {
  static auto curve = std::make_shared<CurveTest>();
  std::vector<Panel::Row> rows = RecordForm::Rows(Place::Of(curve));
  // What is shown is the weighted sum of squares from Error, not a distance in units of y.
  rows.insert(rows.begin(), {"f(x) = (y0 + b - h) e^(-k x^n) - b + h",
                             [] { return "off by " + Log::ToText(curve->Error()); },
                             {{"Fit", [] { curve->Fit(); }}}});
  for (size_t x = 0; x < curve->yFit.size(); ++x)
    rows.push_back({"f(" + std::to_string(x) + ")", [x] {
                      // yFit can be edited in the rows above after these were made, so each row
                      // checks that its value still exists.
                      return x < curve->yFit.size()
                                 ? Log::ToText(curve->Evaluate(float(x))) + " (" + Log::ToText(curve->yFit[x]) + ")"
                                 : "";
                    }});
  return rows;
}
}  // namespace

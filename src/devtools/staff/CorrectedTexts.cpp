/*
 * Lets staff correct the game's texts by key and language, and turns them into a packed CSV table
 * and back. ToJson and FromJson match columns to languages by position alone, so both rely on the
 * order of GetAllAvailableLanguages. Open ties the parts together: RowsOf draws the page over the
 * working copy list->now, AddText puts further keys into it, and CheckTexts is handed to the list
 * as its check.
 */
#include "devtools/staff/CorrectedTexts.h"

#include "core/tables/CSVReader.h"
#include "core/texts/LocalizationDelta.h"
#include "core/texts/LocalizationManager.h"
#include "devtools/staff/ServerList.h"

DESCRIBE(CorrectedTexts) { FIELDS(texts); }

namespace {
// A line break becomes a backslash and an n, so an entry stays on one line, and quotes inside are
// doubled: say "hi" becomes "say ""hi""".
std::string Quoted(const std::string& text) { return '"' + Replaced(Replaced(text, "\n", "\\n"), "\"", "\"\"") + '"'; }

}  // namespace

// The first line names the languages, so that the table is never empty: one without corrections takes those back that
// devices still have.
std::string ToJson(const CorrectedTexts& corrected) {
  const auto& languages = LocalizationManager::GetAllAvailableLanguages();
  std::string table = "KEY";
  for (const std::string& language : languages) table += "," + language;
  for (auto& [key, texts] : corrected.texts) {
    table += "\n" + Quoted(key);
    // Goes through the languages, not the texts at hand, so each line has a cell for each language
    // and the columns stay in step.
    for (const std::string& language : languages) {
      auto text = texts.find(language);  // an empty one has no quotes: they would be read as one
      table += "," + (text == texts.end() || text->second.empty() ? "" : Quoted(text->second));
    }
  }
  return LocalizationDelta::Pack(table + "\n");
}
bool FromJson(const std::string& packed, CorrectedTexts& corrected, std::string*) {
  std::string table = LocalizationDelta::Unpack(packed);
  const auto& languages = LocalizationManager::GetAllAvailableLanguages();
  // The line of language names is skipped by its key. The smaller of both counts is the limit, so
  // a line with fewer or more cells than there are languages is read as far as it fits.
  for (auto& [key, cells] : CSVReader::SplitCsvDictionary(table, 0, true))
    for (size_t i = 0; key != "KEY" && i < std::min(cells.size(), languages.size()); ++i)
      corrected.texts[key][languages[i]] = cells[i].value_or("");
  // Even a table without corrections has its first line, so an empty one counts as failure.
  return !table.empty();
}

namespace {
void CheckTexts(const CorrectedTexts& now, const CorrectedTexts&) {
  for (auto& [key, texts] : now.texts)
    if (!texts.contains("ENGLISH") || texts.at("ENGLISH").empty())
      throw Cheats::Fault{key + " needs its English text: whose language has none reads that"};
}

// With what players read now: an empty text would be English for them.
void AddText(CorrectedTexts& now, const std::string& key) {
  std::string upper(Trim(key));
  // The cast is needed because toupper is undefined for negative values, which a plain char can
  // have.
  for (char& letter : upper) letter = char(std::toupper(static_cast<unsigned char>(letter)));
  StaffDesk::MustHaveTexts({upper});
  if (upper.empty()) throw Cheats::Fault{"which text?"};
  // Creates the entry if there is none, so it comes after the tests: a refused key leaves nothing
  // behind.
  auto& texts = now.texts[upper];
  for (const std::string& language : LocalizationManager::GetAllAvailableLanguages()) {
    LocalizationManager game;
    game.LoadLanguageV2(language);
    // Only empty texts are filled in, so adding a key again keeps the corrections already written.
    if (std::string& text = texts[language]; text.empty()) text = game.GetText(upper);
  }
}

std::vector<Panel::Row> RowsOf(const std::shared_ptr<ServerList<CorrectedTexts>>& list) {
  std::vector<Panel::Row> rows{
      list->SendRow(),
      Panel::Asks("Another text", "its key", "Add", [list](const std::string& key) { AddText(*list->now, key); })};
  for (auto& [key, texts] : list->now->texts) {
    Place place = Place::Of(list->now).Field("texts").Item(key);
    rows.push_back({key,
                    [place] {
                      // Looked up anew at each reading, as Remove may have erased the entry; then
                      // the row shows nothing.
                      auto* texts = static_cast<std::map<std::string, std::string>*>(place.find());
                      return texts && texts->contains("ENGLISH") ? texts->at("ENGLISH") : "";
                    },
                    {{"Open",
                      [key, place] {
                        Panel::Open({key, [place] {
                                       std::vector<Panel::Row> rows;
                                       for (auto& language : LocalizationManager::GetAllAvailableLanguages())
                                         rows.push_back(RecordForm::ValueRow(language, place.Item(language)));
                                       return rows;
                                     }});
                      }},
                     {"Remove", [list, key] { list->now->texts.erase(key); }}}});
  }
  return rows;
}
}  // namespace

void CorrectedTexts::Open() {
  auto list = std::make_shared<ServerList<CorrectedTexts>>("Corrected texts", LocalizationDelta::TITLE_KEY, CheckTexts);
  // Set before Open, so that the list has it from the start.
  list->versionKey = LocalizationDelta::TITLE_VERSION_KEY;
  list->Open([list] { return RowsOf(list); });
}

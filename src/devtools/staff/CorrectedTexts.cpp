#include "devtools/staff/CorrectedTexts.h"

#include "core/tables/CSVReader.h"
#include "core/texts/LocalizationDelta.h"
#include "core/texts/LocalizationManager.h"
#include "devtools/RecordForm.h"
#include "devtools/staff/StaffDesk.h"
#include "engine/base/plain_text.h"
#include "services/backend/TitleRequests.h"

namespace {
std::string Quoted(const std::string& text) { return '"' + Replaced(Replaced(text, "\n", "\\n"), "\"", "\"\"") + '"'; }

// The first line names the languages, so that the table is never empty: one without corrections takes those back that
// devices still have.
std::string ToTable(const std::map<std::string, std::map<std::string, std::string>>& corrected) {
  const auto& languages = LocalizationManager::GetAllAvailableLanguages();
  std::string table = "KEY";
  for (const std::string& language : languages) table += "," + language;
  for (auto& [key, texts] : corrected) {
    table += "\n" + Quoted(key);
    for (const std::string& language : languages) {
      auto text = texts.find(language);  // an empty one has no quotes: they would be read as one
      table += "," + (text == texts.end() || text->second.empty() ? "" : Quoted(text->second));
    }
  }
  return table + "\n";
}
}  // namespace

void CorrectedTexts::Open() {
  auto texts = std::make_shared<CorrectedTexts>();
  StaffDesk::Get().Ask(GetTitleData{{LocalizationDelta::TITLE_KEY, LocalizationDelta::TITLE_VERSION_KEY}},
                       [texts](const GetTitleData::Answer& answer) {
                         texts->Read(answer.data);
                         StaffDesk::Open({.title = "Corrected texts",
                                          .rows = [texts] { return texts->Rows(); },
                                          .unsent = [texts] { return StaffDesk::Unsent(texts->CountChanges()); }});
                       });
}

void CorrectedTexts::Read(const std::map<std::string, std::string>& titleData) {
  auto find = [&](const char* key) { return titleData.contains(key) ? titleData.at(key) : ""; };
  known_ = {find(LocalizationDelta::TITLE_KEY)};
  knownVersions_ = {find(LocalizationDelta::TITLE_VERSION_KEY)};
  if (known_[0].empty()) return;
  std::string table = LocalizationDelta::Unpack(known_[0]);
  if (table.empty()) throw Cheats::Fault{"the server's texts can't be read"};  // nobody writes over them unseen
  const auto& languages = LocalizationManager::GetAllAvailableLanguages();
  for (auto& [key, cells] : CSVReader::SplitCsvDictionary(table, 0, true))
    for (size_t i = 0; key != "KEY" && i < std::min(cells.size(), languages.size()); ++i)
      if (!cells[i].value_or("").empty()) (*now_)[key][languages[i]] = *cells[i];
  before_ = *now_;
}

// What is not answered may not have arrived.
size_t CorrectedTexts::CountChanges() const {
  return std::max(RecordForm::Changes(before_, *now_).size(), size_t(known_.size() > 1));
}

std::vector<Panel::Row> CorrectedTexts::Rows() {
  auto self = shared_from_this();
  std::vector<Panel::Row> rows{
      {"Not sent yet",
       [self] { return Counted(self->CountChanges(), "change"); },
       {{"Send", [self] { self->Send(); }}}},
      Panel::Asks("Another text", "its key", "Add", [self](const std::string& key) { self->Add(key); })};
  for (auto& [key, texts] : *now_) {
    Place place = Place::Of(now_).Item(key);
    rows.push_back({key,
                    [place] {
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
                     {"Remove", [self, key] { self->now_->erase(key); }}}});
  }
  return rows;
}

// With what players of this language read now.
void CorrectedTexts::Add(const std::string& key) {
  std::string upper(Trim(key));
  for (char& letter : upper) letter = char(std::toupper(static_cast<unsigned char>(letter)));
  StaffDesk::MustHaveTexts({upper});
  if (upper.empty()) throw Cheats::Fault{"which text?"};
  auto& texts = (*now_)[upper];
  for (const std::string& language : LocalizationManager::GetAllAvailableLanguages()) texts[language];
  auto& game = LocalizationManager::getInstance();
  for (const std::string& language : LocalizationManager::GetAllAvailableLanguages())
    if (LocalizationManager::GetLanguageCode(language) ==
        LocalizationManager::GetLanguageCode(game.getLanguageLoaded()))
      texts[language] = game.GetText(upper);
}

void CorrectedTexts::Send() {
  if (CountChanges() == 0) throw Cheats::Fault{"nothing has been changed"};
  for (auto& [key, texts] : *now_)
    if (!texts.contains("ENGLISH") || texts.at("ENGLISH").empty())
      throw Cheats::Fault{key + " needs its English text: whose language has none reads that"};
  UploadLocalizationDelta(LocalizationDelta::Pack(ToTable(*now_)));
}

// With the version that tells devices to fetch them: nobody gets one without the other.
void CorrectedTexts::UploadLocalizationDelta(const std::string& packed) {
  int version = 0;
  ReadNumber(knownVersions_.back(), version);
  std::string next = std::to_string(version + 1);
  SetTitleDataTogether request{
      {{LocalizationDelta::TITLE_KEY, packed, known_}, {LocalizationDelta::TITLE_VERSION_KEY, next, knownVersions_}}};
  StaffDesk::Get().Change(request, [=, self = shared_from_this(), sent = *now_](const SetTitleData::Answer&) {
    self->before_ = sent;
    if (self->known_.back() == packed) self->known_ = {packed};
    StaffDesk::Tell("Sent. Players have it after their next start");
  });
  known_.push_back(packed);
  knownVersions_.push_back(next);
}

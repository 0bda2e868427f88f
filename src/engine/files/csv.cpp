#include "engine/files/csv.h"

#include "engine/base/log.h"
#include "engine/base/plain_text.h"
#include "engine/base/utf8.h"
#include "engine/files/assets.h"

namespace {
char GuessSeparator(std::string_view text) {
  std::string_view first = text.substr(0, text.find('\n'));
  char best = ',';
  for (char c : {';', '\t'})
    if (std::count(first.begin(), first.end(), c) > std::count(first.begin(), first.end(), best)) best = c;
  return best;
}

// A quoted field's content; the text then goes on behind its closing quote.
std::string TakeQuoted(std::string_view& text) {
  std::string field;
  text.remove_prefix(1);
  for (;;) {
    size_t quote = std::min(text.find('"'), text.size());
    field += text.substr(0, quote);
    text.remove_prefix(std::min(quote + 1, text.size()));
    if (!text.starts_with('"')) return field;
    field += '"';
    text.remove_prefix(1);
  }
}
}  // namespace

std::vector<CsvRow> SplitCsv(std::string_view text, char separator) {
  if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
  if (!separator) separator = GuessSeparator(text);
  const char stops[] = {separator, '\r', '\n', '\0'};
  std::vector<CsvRow> rows;
  while (!text.empty()) {
    CsvRow& row = rows.emplace_back();
    for (;;) {
      std::string field = text.starts_with('"') ? TakeQuoted(text) : "";
      size_t stop = std::min(text.find_first_of(stops), text.size());
      field += text.substr(0, stop);
      row.push_back(IsUtf8(field) ? std::move(field) : RepairUtf8(field));
      text.remove_prefix(stop);
      if (!text.starts_with(separator)) break;
      text.remove_prefix(1);
    }
    if (text.starts_with('\r')) text.remove_prefix(1);
    if (text.starts_with('\n')) text.remove_prefix(1);
  }
  return rows;
}

CsvTable::CsvTable(std::string_view text, std::string name, char separator) : name_(std::move(name)) {
  rows_ = SplitCsv(text, separator);
  if (rows_.empty()) return;
  columns_ = std::move(rows_.front());
  rows_.erase(rows_.begin());
  std::erase_if(rows_, [](const CsvRow& row) { return row.size() == 1 && row[0].empty(); });
}

CsvTable CsvTable::Load(std::string_view path) {
  std::string file = std::string(path) + ".csv";
  auto text = Assets::ReadText(file);
  if (!text) Log::Error("There is no table {0}", file);
  return CsvTable(text.value_or(""), file);
}

const std::string& CsvTable::At(size_t row, std::string_view column) const {
  static const std::string none;
  size_t i = size_t(std::find(columns_.begin(), columns_.end(), column) - columns_.begin());
  return row < rows_.size() && i < rows_[row].size() && i < columns_.size() ? rows_[row][i] : none;
}

void CsvTable::Complain(size_t row, size_t column, const std::string& fault) const {
  Log::Error("{0}, row {1}, {2}: {3}", name_, row + 2, columns_[column], fault);
}

namespace {
// "COST_GOLD" or "COST GOLD": the entry GOLD of the map COST.
bool ReadIntoMap(const Type& type, void* record, const std::string& column, const std::string& cell, bool& fits) {
  for (size_t cut = column.find_first_of("_ "); cut != std::string::npos; cut = column.find_first_of("_ ", cut + 1)) {
    const Field* field = type.FindField(std::string_view(column).substr(0, cut));
    if (!field || field->type().kind != Kind::Map) continue;
    fits = InsertFromText(field->type(), field->In(record), std::string_view(column).substr(cut + 1), cell);
    return true;
  }
  return false;
}
}  // namespace

void CsvTable::Read(size_t row, const Type& type, void* record) const {
  const CsvRow& cells = rows_.at(row);
  for (size_t i = 0; i < columns_.size() && i < cells.size(); ++i) {
    if (cells[i].empty() || columns_[i].empty()) continue;
    bool fits = true;
    if (const Field* field = type.FindField(columns_[i])) {
      fits = ValueFromText(field->type(), field->In(record), cells[i]);
    } else if (!ReadIntoMap(type, record, columns_[i], cells[i], fits)) {
      if (row == 0) Complain(row, i, type.name + " has no such field");
      continue;
    }
    if (!fits) Complain(row, i, "\"" + cells[i] + "\" does not fit");
  }
}

void CsvTable::ReadAll(const Type& list, void* records) const {
  for (size_t row = 0; row < rows_.size(); ++row) Read(row, list.item(), list.append(records));
}

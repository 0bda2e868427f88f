#pragma once
#include "devtools/Panel.h"

// Texts of the game that every player reads otherwise from his next start on, until a new version has them. The staff
// edits a copy and sends it at once.
class CorrectedTexts : public std::enable_shared_from_this<CorrectedTexts> {
 public:
  static void Open();

 private:
  using Texts = std::map<std::string, std::map<std::string, std::string>>;  // by key and language
  std::vector<Panel::Row> Rows();
  size_t CountChanges() const;
  void Add(const std::string& key);
  void Read(const std::map<std::string, std::string>& titleData);
  void Send();
  void UploadLocalizationDelta(const std::string& packed);

  std::shared_ptr<Texts> now_ = std::make_shared<Texts>();
  Texts before_;
  std::vector<std::string> known_, knownVersions_;  // what the server may have, letter by letter
};

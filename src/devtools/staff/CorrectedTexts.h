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
  void SendChanges();
  void Know(const std::string& packed, const std::string& version, const Texts& texts);  // that the server has them
  void UploadLocalizationDelta(const std::string& packed);

  std::shared_ptr<Texts> now_ = std::make_shared<Texts>();
  Texts before_;
  std::string readTexts_, readVersion_;  // as the server has them, letter by letter
  std::pair<std::string, Texts> unanswered_;
};

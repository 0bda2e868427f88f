#pragma once
#include "core/tables/CSVReader.h"
#include "engine/world/component.h"
#include "services/Reply.h"

// One file that is fetched.
struct FileBundle {
  std::string name;         // under which it is kept
  std::string url;          // may hold "[X]", which a sample takes the place of
  std::string defaultFile;  // an asset, for when there is nothing else
  int startIndexCSV = 0;    // of tables: the row that the keys stand in
  bool keysAreRows = false;
  DESCRIBED(FileBundle)
};

// Fetches files and keeps them. What can't be fetched is what was kept last, or the one that came with the game.
class FileDownloader : public Component {
 public:
  static constexpr const char* SAMPLE = "[X]";
  using Answer = Reply<const std::optional<std::string>&, const std::string&>;  // the content, the bundle's name
  float downloadTimeout = 5;
  std::vector<FileBundle> fileBundles;
  bool getDiskFileIfError = true;
  DESCRIBED_CLASS(FileDownloader)

  // Side by side. A sample that the server does not have gives way to the file without one.
  void DownloadAll(Answer answer, const std::string& sample = "");
  void DownloadSingle(int index, Answer answer, const std::string& sample = "");
  // One file in several samples, each with an answer of its own.
  void DownloadOneAllSamples(int index, const std::vector<std::string>& samples, const std::vector<Answer>& answers);
  void UpdateURLs(const std::vector<std::vector<std::string>>& newURLs);  // rows of a name and its address
  void LoadFromFilesystem(const FileBundle& bundle, Answer answer) const;
  int indexOfName(const std::string& name) const;  // -1: none
  static std::string SampleURL(const FileBundle& bundle, const std::string& sample);
  static std::string GetCompleteAndUniquePath(const std::string& name);  // where it is kept

 private:
  Routine Fetch(FileBundle bundle, std::string sample, Answer answer);
};

using BytesDownloader = FileDownloader;  // hands over what came as it is

// The same as tables, compressed or not.
class CSVDownloader : public FileDownloader {
 public:
  using TableAnswer = Reply<const std::optional<CSVReader::Dictionary>&, const std::string&>;
  DESCRIBED_CLASS(CSVDownloader)
  void DownloadTable(int index, TableAnswer answer, const std::string& sample = "");
  // A length, then as many compressed bytes; whatever has another form is the text itself.
  static std::string TryToUncompressBytes(const std::string& bytes);
  const CSVReader::Dictionary* GetCachedFile(int index) const;  // the one that came last; none before

 private:
  std::map<int, CSVReader::Dictionary> cachedVersion;
};

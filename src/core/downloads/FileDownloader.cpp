/*
 * Fetches the listed bundles, keeps a copy of each on disk and falls back on that copy, then on an
 * asset. The other download methods go through DownloadSingle, which starts one Fetch routine for
 * each file, and that ends in an answer with the content or with none. CSVDownloader puts its own
 * step in between: it unpacks and parses the bytes, caches the table by bundle index and hands
 * that on.
 */
#include "core/downloads/FileDownloader.h"

#include <cstring>

#include "engine/base/log.h"
#include "engine/files/assets.h"
#include "engine/files/codec/data_compressor.h"
#include "engine/files/download.h"
#include "engine/files/files.h"

DESCRIBE(FileBundle) { FIELDS(name, url, defaultFile, startIndexCSV, keysAreRows); }
DESCRIBE(FileDownloader) {
  type.Base<Component>();
  FIELDS(downloadTimeout, fileBundles, getDiskFileIfError);
}
DESCRIBE(CSVDownloader) { type.Base<FileDownloader>(); }

std::string FileDownloader::SampleURL(const FileBundle& bundle, const std::string& sample) {
  std::string url = bundle.url;
  // The search goes on behind the inserted text, so a sample that itself holds the mark is not
  // replaced again. An empty sample just removes the mark.
  for (size_t at = 0; (at = url.find(SAMPLE, at)) != url.npos; at += sample.size())
    url.replace(at, strlen(SAMPLE), sample);
  return url;
}

// Beside the folder CSV, as LocalizationDelta has it. A name never leads elsewhere.
std::string FileDownloader::GetCompleteAndUniquePath(const std::string& name) {
  std::string file = name;
  // The name "maps/a" is kept as "CSVmaps_a.bytes", so names must differ in more than a slash
  // against an underscore.
  std::replace(file.begin(), file.end(), '/', '_');
  return Files::DataFolder() + "/CSV" + file + ".bytes";
}

int FileDownloader::indexOfName(const std::string& name) const {
  for (size_t i = 0; i < fileBundles.size(); ++i)
    if (fileBundles[i].name == name) return int(i);
  return -1;
}

void FileDownloader::DownloadAll(Answer answer, const std::string& sample) {
  for (size_t i = 0; i < fileBundles.size(); ++i) DownloadSingle(int(i), answer, sample);
}

void FileDownloader::DownloadSingle(int index, Answer answer, const std::string& sample) {
  if (index < 0 || index >= int(fileBundles.size())) {
    Log::Error("Index is out of range");
    // The caller is answered here too, so that it does not wait in vain.
    return answer(std::nullopt, "");
  }
  StartTask(Fetch(fileBundles[size_t(index)], sample, std::move(answer)));
}

void FileDownloader::DownloadOneAllSamples(int index, const std::vector<std::string>& samples,
                                           const std::vector<Answer>& answers) {
  if (samples.size() != answers.size()) Log::Error("The number of samples are not the same as files to fill");
  // With lists of different lengths only the complete pairs are fetched; answers left over are not
  // called.
  for (size_t i = 0; i < std::min(samples.size(), answers.size()); ++i) DownloadSingle(index, answers[i], samples[i]);
}

void FileDownloader::UpdateURLs(const std::vector<std::vector<std::string>>& newURLs) {
  for (const auto& row : newURLs)
    if (int index = row.size() > 1 ? indexOfName(row[0]) : -1; index >= 0) fileBundles[size_t(index)].url = row[1];
}

// Takes its arguments by value because it runs on after the call has returned, while UpdateURLs
// may change the bundles in the meantime.
Routine FileDownloader::Fetch(FileBundle bundle, std::string sample, Answer answer) {
  constexpr int NOT_FOUND = 404;
  auto file = Download::Start(SampleURL(bundle, sample), {.seconds = downloadTimeout});
  // Waits a second beyond the download's own limit, so that the download can report its timeout
  // first.
  Wait whole = Until([file] { return !file->IsRunning(); }, downloadTimeout + 1);
  co_await whole;
  // Only a 404 for a sample is tried again, with the mark removed; other failures go straight on
  // to the fallback below.
  if (file->status == NOT_FOUND && !sample.empty()) {
    Log::Warning("Sample not found for file: {0}", bundle.name);
    file = Download::Start(SampleURL(bundle, ""), {.seconds = downloadTimeout});
    Wait again = Until([file] { return !file->IsRunning(); }, downloadTimeout + 1);
    co_await again;
  }
  if (file->state == Download::Done) {
    // Kept as it came, still compressed if it was, so a stored copy can be read in the same way as
    // a fresh one.
    Files::Write(GetCompleteAndUniquePath(bundle.name), file->bytes);
    answer(file->bytes, bundle.name);
    co_return;
  }
  Log::Warning("Server Download Failed... Loading from FileSystem: {0} Error: {1}", bundle.name, file->error);
  if (getDiskFileIfError)
    LoadFromFilesystem(bundle, answer);
  else
    answer(std::nullopt, bundle.name);
}

void FileDownloader::LoadFromFilesystem(const FileBundle& bundle, Answer answer) const {
  auto kept = Files::Read(GetCompleteAndUniquePath(bundle.name));
  // The asset is the last resort, read only when no earlier download was kept.
  if (!kept && !bundle.defaultFile.empty()) kept = Assets::ReadText(bundle.defaultFile);
  if (!kept) Log::Error("Default file not found");
  answer(kept, bundle.name);
}

std::string CSVDownloader::TryToUncompressBytes(const std::string& bytes) {
  int32_t length = 0;
  // Copied instead of cast, as the bytes need not be aligned for an integer. With four bytes or
  // fewer the length stays 0 and the input is returned as it is.
  if (bytes.size() > sizeof length) memcpy(&length, bytes.data(), sizeof length);
  // A length above 0 means that there are more than four bytes, so the unsigned subtraction cannot
  // wrap. Of 10 bytes, a length of 6 is unpacked, while 7 is more than what follows and makes it
  // plain text.
  if (length <= 0 || size_t(length) > bytes.size() - sizeof length) return bytes;
  std::string fault;
  auto text = DataCompressor::LZ4Decompress(std::string_view(bytes).substr(sizeof length, size_t(length)), &fault);
  if (!text)
    Log::Warning("[WARNING] FileDownloader - Error decompressing default file, loading as plain. Exception: {0}",
                 fault);
  return text.value_or(bytes);
}

void CSVDownloader::DownloadTable(int index, TableAnswer answer, const std::string& sample) {
  auto read = [this, index, answer](const std::optional<std::string>& bytes, const std::string& name) {
    if (!bytes) return answer(std::nullopt, name);
    // DownloadSingle answers an index out of range without bytes, so the return above keeps it
    // from this lookup.
    const FileBundle& bundle = fileBundles[size_t(index)];
    // Reached only with content, so a failed fetch leaves the table that was cached before.
    cachedVersion[index] =
        CSVReader::SplitCsvDictionary(TryToUncompressBytes(*bytes), bundle.startIndexCSV, bundle.keysAreRows, '\0');
    answer(cachedVersion[index], name);
  };
  DownloadSingle(index, {this, read}, sample);
}

const CSVReader::Dictionary* CSVDownloader::GetCachedFile(int index) const {
  auto known = cachedVersion.find(index);
  // The pointer leads into the cache, and the next table for this index replaces what it shows.
  return known == cachedVersion.end() ? nullptr : &known->second;
}

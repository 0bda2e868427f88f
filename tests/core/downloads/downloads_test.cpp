/*
 * Puts a scripted server in place of the network and checks how tables, pictures and films are
 * fetched, kept and found again. Answers arrive while frames run, so a test asks, calls Pass() and
 * only then looks at the outcome. The server's contents and isOffline may change in the middle of
 * a test, as the script reads them at each request. What was fetched stays on the disk beyond a
 * test, so old copies are deleted before they can answer in the server's place.
 */
#include <gtest/gtest.h>

#include "core/downloads/FileDownloader.h"
#include "core/downloads/ImageDownloader.h"
#include "core/downloads/VideoDownloader.h"
#include "engine/files/codec/data_compressor.h"
#include "engine/files/download.h"
#include "engine/files/files.h"
#include "engine/world/world.h"

namespace {
class DownloadsTest : public testing::Test {
 protected:
  DownloadsTest() {
    for (const char* name : {"Prices", "Names"}) Files::Delete(FileDownloader::GetCompleteAndUniquePath(name));
    for (const char* folder : {"https://example.org/events/", "https://example.org/offers/", "events/"})
      ImageDownloader::DeleteImageFromLocal(std::string(folder) + "lion.png");
  }
  void Pass() {
    for (int i = 0; i < 10; ++i) world.Frame(1 / 60.0);
  }
  World world;
  std::map<std::string, std::string> server;  // what it has, by address
  bool isOffline = false;
  // Offline is a failed connection, an address the server lacks is a 404; the loaders must cope
  // with both.
  ScriptedDownloads downloads{[this](const std::string& address) -> ScriptedDownloads::Answer {
    if (isOffline) return {.networkError = "no connection"};
    auto found = server.find(address);
    return found == server.end() ? ScriptedDownloads::Answer{.status = 404}
                                 : ScriptedDownloads::Answer{.bytes = found->second};
  }};
};

TEST_F(DownloadsTest, ATableComesFromTheServerAndLaterFromTheDiskWhateverItsForm) {
  // The table called Names is sent packed: four bytes with the length of the packed data, then the
  // data itself.
  std::string text = "KEY,EN\nGOLD,Gold\n", packed = DataCompressor::LZ4Compress(text);
  int32_t length = int32_t(packed.size());
  server = {{"tables/prices_b.csv", text},
            {"tables/prices_.csv", "KEY,EN\nGOLD,Money\n"},
            {"names.bytes", std::string(reinterpret_cast<char*>(&length), 4) + packed}};
  auto& loader = world.Create("loader").Add<CSVDownloader>();
  // The sample takes the place of [X]: "b" asks for prices_b.csv. There is no prices_c.csv, so "c"
  // falls back to prices_.csv, the address with an empty sample. The address of Names is not on
  // the server, so its table can come only if UpdateURLs has replaced it.
  loader.fileBundles = {{"Prices", "tables/prices_[X].csv"}, {"Names", "where it was.bytes"}};
  loader.UpdateURLs({{"Names", "names.bytes"}, {"Unknown", "elsewhere.csv"}});
  for (auto& bundle : loader.fileBundles) bundle.keysAreRows = true;
  std::string seen;
  auto read = [&](const std::optional<CSVReader::Dictionary>& table, const std::string&) {
    auto row = table ? table->find("GOLD") : CSVReader::Dictionary::const_iterator();
    // Each answer is appended, so a callback that ran twice would show as "Gold;Gold;".
    seen += table && row != table->end() ? row->second[0].value_or("-") + ";" : "none;";
  };
  auto ask = [&](int index, const std::string& sample) {
    seen.clear();
    loader.DownloadTable(index, read, sample);
    Pass();
    return seen;
  };
  EXPECT_EQ(ask(0, "b"), "Gold;");
  EXPECT_EQ(ask(0, "c"), "Money;") << "the server has no such sample";
  EXPECT_EQ(ask(1, ""), "Gold;");
  isOffline = true;
  // The disk keeps one copy for each table, not for each sample: the last one fetched was "Money",
  // and it is given for "b" too.
  EXPECT_EQ(ask(0, "b"), "Money;");
  loader.getDiskFileIfError = false;
  EXPECT_EQ(ask(0, "b"), "none;");
  // There are two bundles; an index beyond them is still answered, with no table.
  EXPECT_EQ(ask(7, ""), "none;");
}

TEST_F(DownloadsTest, APictureIsFetchedOnceAndEveryoneWhoWaitsIsAnswered) {
  // Two pixels of four bytes each.
  Picture picture{2, 1, std::vector<uint8_t>(8, 200)};
  server["https://example.org/events/lion.png?v=2"] = picture.ToPng();
  auto& images = world.Create("images").Add<ImageDownloader>();
  int pictures = 0, refusals = 0;
  auto ask = [&](const std::string& name) {
    images.GetImage("https://example.org/events/" + name,
                    [&](const ImageDownloader::Image& image) { ++(image ? pictures : refusals); });
  };
  ask("lion.png?v=2");
  // Asked again before the first answer is in: both callers get the picture from one request, so
  // together with the tiger there are two addresses.
  ask("lion.png?v=2");
  ask("tiger.png");
  Pass();
  EXPECT_EQ(pictures, 2);
  EXPECT_EQ(refusals, 1);
  EXPECT_EQ(downloads.addresses.size(), 2u);
  images.GetImage("https://example.org/offers/lion.png", [&](const ImageDownloader::Image& image) {
    EXPECT_FALSE(image) << "it is another picture, and the server has none";
  });
  Pass();
  isOffline = true;
  // Without a connection the picture must come from what was kept.
  ask("lion.png?v=2");
  Pass();
  EXPECT_EQ(pictures, 3);
}

TEST_F(DownloadsTest, APictureWithoutAHostLiesOnTheGamesOwn) {
  // The server's address and the picture's bare path are joined to make this one.
  server["https://example.org/files/events/lion.png"] = Picture{2, 1, std::vector<uint8_t>(8, 200)}.ToPng();
  auto& images = world.Create("images").Add<ImageDownloader>();
  images.serverUrl = "https://example.org/files/";
  bool hasCome = false;
  images.GetImage("events/lion.png", [&](const ImageDownloader::Image& image) { hasCome = bool(image); });
  Pass();
  EXPECT_TRUE(hasCome);
}

TEST_F(DownloadsTest, AFilmIsFetchedOnceAndThenHere) {
  Files::Delete(VideoDownloader::GeneratePath("lion.mp4"));
  server["https://example.org/films/lion.mp4"] = "roar";
  auto& films = world.Create("films").Add<VideoDownloader>();
  films.serverUrl = "https://example.org/films/";
  EXPECT_EQ(VideoDownloader::GetVideo("lion.mp4"), "None");
  for (const char* name : {"lion.mp4", "lion.mp4", "tiger.mp4"}) films.CacheVideo(name);
  Pass();
  // The film is here by now, so the count stays at two requests, one for each name. The tiger's
  // 404 must leave no file behind.
  films.CacheVideo("lion.mp4");
  EXPECT_EQ(downloads.addresses.size(), 2u);
  EXPECT_EQ(VideoDownloader::GetVideo("tiger.mp4"), "None");
  ASSERT_TRUE(VideoDownloader::GetVideo("lion.mp4").starts_with("file://"));
  EXPECT_EQ(Files::Read(VideoDownloader::GetVideo("lion.mp4").substr(7)), "roar");
}
}  // namespace

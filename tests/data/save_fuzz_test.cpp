/*
 * Damages saved games at random and checks that loading either refuses them or yields a record
 * that can be used. FillEverything builds a game, which is written as JSON, as a wrapped file, as
 * a joined pair or as compressed and encrypted bytes. Spoil then damages a fresh copy on each
 * turn, and Use runs the record through calls that depend on its contents.
 */
#include "data/player/GameData.h"
#include "data/player/UserLocalData.h"
#include "data/storage/DataEncryptor.h"
#include "data/storage/GameFile.h"
#include "data/storage/LocalSaveGame.h"
#include "engine/base/log.h"
#include "support/old_player.h"

namespace {
// Spoils a text as disks, cut connections and forgers do.
std::string Spoil(std::string text, Random& random) {
  // Emptiness is checked again on each turn, because a cut at position 0 leaves no character to
  // pick.
  for (int times = random.Range(1, 5); times > 0 && !text.empty(); --times) {
    size_t at = size_t(random.Range(0, int(text.size()))), length = size_t(random.Range(1, 40));
    switch (random.Range(0, 6)) {
      case 0:
        text[at] = char(random.Next());
        break;
      case 1:
        text.resize(at);
        break;
      case 2:
        text.erase(at, length);
        break;
      case 3:
        // The piece is copied by substr before the insertion, so it may overlap the place where it
        // goes in.
        text.insert(at, text.substr(size_t(random.Range(0, int(text.size()))), length));
        break;
      case 4:
        // The number doesn't fit 32 bits, so a reader has to deal with overflow as well as with a
        // null in an unexpected place.
        text.replace(at, 1, random.Chance(0.5f) ? "-99999999999" : "null");
        break;
      default:
        text[at] = "{}[]\",:0123456789\\"[random.Range(0, 18)];
    }
  }
  return text;
}

// What every start does with a record: whatever was read must bear it.
void Use(GameData& game) {
  game.GetFightersTweakedMetalevel();
  game.SetFightersName();
  game.GetHqLevel();
  game.GetProgressValue();
  game.GetOnlineMessagesLog();
  game.GetGlobalAccumulatedBonus(BonusTypes::FIGHTER_STATS, true);
  // Results are dropped here; what counts is that the calls get through whatever was read.
  for (auto& fighter : game.fighters) game.GetFighterCurrentTask(*fighter), fighter->GetCacheThumbnailHash();
  for (auto& [id, campaign] : game.progress.campaignProgress)
    for (auto& match : campaign.randonMatchs)
      for (const RoundSnapshot& round : match->GetRoundSnapshotsCollection(false))
        for (size_t i = 0; i < round.fightersIds.size(); ++i) (void)round.positions.at(i), (void)round.scales.at(i);
  GameData copy;
  CopyFields(TypeOf<GameData>(), &copy, &game);
  // Copying field by field and comparing also visits the fields that the calls above don't touch.
  EXPECT_TRUE(SameFields(copy, game));
}

class SaveFuzz : public testing::Test {
 protected:
  SaveFuzz() { FillEverything(TypeOf<GameData>(), &game, random, 1); }
  // The fixed seed gives the same damage on each run, so a failure can be repeated.
  Random random{11};
  GameData game;
  Log::Capture log;
};

TEST_F(SaveFuzz, SpoiledTextIsRefusedOrReadAsAUsableRecord) {
  std::string json = ToJson(game, {.typeTags = true});
  int read = 0;
  for (int i = 0; i < 3000; ++i)
    if (auto found = QevSerializator<GameData>::Deserialize(Spoil(json, random))) Use(*found), ++read;
  // Guards against a test that passes because nearly all texts were refused and Use hardly ran.
  EXPECT_GT(read, 100);
}

TEST_F(SaveFuzz, SpoiledFilesAreNeverTakenForWhole) {
  std::string json = ToJson(game);
  std::string packed = DataEncryptor::Convert(json, ConversionMode::Compressed);
  std::string file = SaveFiles::Wrap(packed), both = GameFile::Join(json, "{}");
  for (int i = 0; i < 3000; ++i) {
    std::string spoiled = Spoil(file, random);
    // Damage may leave the payload intact, and that is fine. If a changed payload is accepted, the
    // file's last 8 characters, which belong to the sum, must have been damaged too.
    if (auto payload = SaveFiles::Unwrap(spoiled); payload && *payload != packed) {
      EXPECT_FALSE(spoiled.ends_with(file.substr(file.size() - 8))) << "the sum was there";
    }
    // Without its last line it may be an older file; its text then decides.
    spoiled = Spoil(both, random);
    auto split = GameFile::Split(spoiled);
    // A device part means the text was split as a joined file, and then the game part must be
    // exactly what was written.
    if (split && !split->device.empty()) {
      EXPECT_EQ(split->game, json);
    }
  }
}

TEST_F(SaveFuzz, SpoiledCompressedAndEncryptedBytesDoNoHarm) {
  for (auto mode : {ConversionMode::Compressed, ConversionMode::CompressedAndEncrypted}) {
    std::string stored = DataEncryptor::Convert(ToJson(game), mode);
    // Nothing is asserted about how many are read; each one that comes back must get through Use.
    for (int i = 0; i < 300; ++i)
      if (auto found = QevSerializator<GameData>::TryToDeserialize(Spoil(stored, random), mode)) Use(*found);
  }
}
}  // namespace

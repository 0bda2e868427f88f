/*
 * Checks that LoadData reads the same clan record from several stored forms: packed with or
 * without a pass phrase, plain JSON, and JSON wrapped in a JSON string. The pass phrase is a
 * static setting, so the test puts the old value back at its end.
 */
#include <gtest/gtest.h>

#include "data/clans/ClanInfoData.h"
#include "data/clans/PlayFabDataModule.h"
#include "data/storage/SaveSettings.h"

namespace {
using PlayFabDataModule::LoadData, PlayFabDataModule::PrepareSaveData;

// Both were packed by another program, the second one in the older frame.
TEST(PackedRecordTest, ReadsWhatOthersHavePackedAndWhatWasNeverPacked) {
  const std::string plain = R"({"teamId":"7c4e7e62","teamName":"The Third Legion","xp":12})";
  // Packed before the setting changes below, so it has to be readable under a pass phrase it was
  // not made with.
  const std::string withoutPassPhrase = PrepareSaveData(plain);
  std::string before = std::exchange(SaveSettings::gamePWD, "Hadrian");
  for (const std::string& text :
       {std::string(
            "AAECAwQFBgcICQoLDA0OD4i9SUjI3o96KiQdhTfuZKmK05IMZ8w05oJ8PNJOgivuMifQ5THdFDxwl/51ACGwEfAHuFD1QCbIgB2tcSm+"
            "+Og="),
        std::string("AAECAwQFBgcICQoLDA0ODxEqOlr6SNg4mdFtawlNmyX+m6cuFyYTdvlExdRBnw+iIdXjRnfHSEWREdda94VkiocEl/"
                    "zoE2hBK19xTfw9upk7RZWXWvNuW7P0NPmvVc/X"),
        PrepareSaveData(plain), withoutPassPhrase, plain, ToJson(plain)}) {
    auto clan = LoadData<ClanInfoData>(text);
    EXPECT_EQ(clan.teamName, "The Third Legion") << text;
    EXPECT_EQ(clan.xp, 12);
  }
  // Packing the same text twice gives different results, so packed texts can't be compared to find
  // out whether records are equal.
  EXPECT_NE(PrepareSaveData(plain), PrepareSaveData(plain));
  // Empty text gives a default record, while torn text fills the error.
  EXPECT_EQ(ToJson(LoadData<ClanInfoData>("")), ToJson(ClanInfoData()));
  std::string error;
  LoadData<ClanInfoData>("torn", &error);
  EXPECT_FALSE(error.empty());
  SaveSettings::gamePWD = before;
}
}  // namespace

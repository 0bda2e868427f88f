/*
 * Builds a fresh game from the balance table, and on top of it one that carries over chosen
 * records of an earlier game.
 */
#include "data/player/NewPlayer.h"

#include "data/player/GameData.h"
#include "engine/base/log.h"
#include "engine/files/assets.h"

std::shared_ptr<GameData> MakeNewGame() {
  auto game = std::make_shared<GameData>();
  CsvTable table = CsvTable::Load("Balance/NewPlayer");
  for (size_t row = 0; row < table.Rows(); ++row) {
    const std::string &field = table.At(row, "field"), &key = table.At(row, "key");
    int value = 0;
    bool fits = ValueFromText(value, table.At(row, "value"));
    // Rows for buildings are passed over silently; anything else that isn't a known resource with
    // a readable number is logged and skipped.
    if (fits && field == "resources" && EnumValue<ResourceTypes>(key))
      game->resources[key] = value;
    else if (field != "buildings")
      Log::Error("Balance/NewPlayer.csv, row {0}: a new game can't begin with that", row + 2);
  }
  return game;
}

std::shared_ptr<GameData> MakeNewGameInPlaceOf(const GameData& old) {
  // Only the fields copied below survive; a new one that must outlast a restart needs its own
  // line.
  auto game = MakeNewGame();
  game->uniqueDeviceId = old.uniqueDeviceId;
  game->uploadId = old.uploadId;
  game->m_createUserDate = old.m_createUserDate;
  game->onlineMessagesLog = old.onlineMessagesLog;
  game->purchases = old.purchases;
  game->grantedTransactions = old.grantedTransactions;
  game->orderedContents = old.orderedContents;
  game->subscriptionExpiredDate = old.subscriptionExpiredDate;
  game->totalSpentMoney = old.totalSpentMoney;
  game->numOfPayments = old.numOfPayments;
  game->lastPaymentDate = old.lastPaymentDate;
  return game;
}

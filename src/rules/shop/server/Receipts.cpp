/*
 * Serves the requests about what a player has paid for, from one table with a row per store
 * transaction. Validate checks a transaction against the store's book and writes its receipt;
 * Remind and the subscription request only read what it wrote. The constants at the end register
 * the handlers as static objects are built, and the server runs them only for somebody who is
 * signed in.
 */
#include "rules/shop/server/Receipts.h"

#include "engine/files/json.h"
#include "services/backend/BackendServer.h"
#include "services/standins/StoreBook.h"

DESCRIBE(ValidatePurchase) { FIELDS(transaction, product, note, contents); }
DESCRIBE(ValidatePurchase::Answer) { FIELDS(isValid, isAnothers, subscriptionEnd, dollars); }
DESCRIBE(GetReceipts) {}
DESCRIBE(GetReceipts::Answer) { FIELDS(created, newest); }
DESCRIBE(GetSubscription) {}
DESCRIBE(GetSubscription::Answer) { FIELDS(subscriptionEnd); }

namespace {
const BackendTable receipts(
    "CREATE TABLE IF NOT EXISTS receipts (receipt TEXT PRIMARY KEY, player TEXT NOT NULL, product TEXT NOT NULL, "
    "subscriptionEnd INTEGER NOT NULL)");
// The default is needed: SQLite adds a NOT NULL column to an existing table only with a default
// that isn't null.
const BackendColumn goods("receipts", "goods", "TEXT NOT NULL DEFAULT ''");  // the request; none of older games

DateTime SubscriptionEnd(BackendCall& call) {
  DateTime end;
  call.data.Each("SELECT MAX(subscriptionEnd) FROM receipts WHERE player = ?", {call.playerId},
                 [&](const Database::Row& row) {
                   if (row.Integer(0) > 0) end = DateTime{row.Integer(0), DateKind::Utc};
                 });
  return end;
}

ValidatePurchase::Answer Validate(BackendCall& call, const ValidatePurchase& request) {
  auto sale = StoreSale::Find(request.transaction);
  const StoreProduct* product = StoreProduct::Find(request.product);
  if (!sale || sale->product != request.product || !product) return {};
  // The first player to ask owns the receipt. When he asks again he gets the stored end, so
  // repeating a request adds no days; anybody else gets isAnothers and no valid purchase.
  std::optional<ValidatePurchase::Answer> known;
  call.data.Each("SELECT player, subscriptionEnd FROM receipts WHERE receipt = ?", {request.transaction},
                 [&](const Database::Row& row) {
                   bool isHis = row.Text(0) == call.playerId;
                   known = {isHis, !isHis, DateTime{row.Integer(1), DateKind::Utc}, product->dollars};
                 });
  if (known) return *known;
  // With 10 days left, a product of 30 days ends 40 days from now; after a lapse it counts from
  // now.
  DateTime end;
  // Whoever pays again before it ends loses no day.
  if (product->days > 0) end = std::max(call.server.Now(), SubscriptionEnd(call)).AddSeconds(product->days * 86400.0);
  call.data.Run("INSERT INTO receipts (receipt, player, product, subscriptionEnd, goods) VALUES (?, ?, ?, ?, ?)",
                {request.transaction, call.playerId, request.product, end.ticks, ToJson(request)});
  return {true, false, end, product->dollars};
}

const BackendRow<ValidatePurchase> validate(Validate);
GetReceipts::Answer Remind(BackendCall& call, const GetReceipts&) {
  GetReceipts::Answer answer;
  call.data.Each("SELECT created FROM accounts WHERE player = ?", {call.playerId}, [&](const Database::Row& row) {
    answer.created = DateTime{row.Integer(0), DateKind::Utc};
  });
  // Rows with empty goods hold no request to read back, so they are left out before the limit
  // counts.
  call.data.Each("SELECT goods FROM receipts WHERE player = ? AND goods != '' ORDER BY rowid DESC LIMIT ?",
                 {call.playerId, GetReceipts::MOST},
                 [&](const Database::Row& row) { FromJson(row.Text(0), answer.newest.emplace_back()); });
  return answer;
}

const BackendRow<GetReceipts> remind(Remind);
const BackendRow<GetSubscription> subscription([](BackendCall& call, const GetSubscription&) {
  return GetSubscription::Answer{SubscriptionEnd(call)};
});
}  // namespace

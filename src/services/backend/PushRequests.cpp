/*
 * Keeps one row per push token, so a token belongs to one player at a time while a player may have
 * several devices.
 */
#include "services/backend/PushRequests.h"

#include "services/backend/BackendServer.h"

DESCRIBE(RegisterForPush) { FIELDS(token, device); }
DESCRIBE(RegisterForPush::Answer) {}

namespace {
const BackendTable pushDevices(
    "CREATE TABLE IF NOT EXISTS pushDevices (token TEXT PRIMARY KEY, player TEXT NOT NULL, device TEXT NOT NULL)");

// A device belongs to whoever signed in on it last.
const BackendRow<RegisterForPush> registerDevice([](BackendCall& call, const RegisterForPush& request) {
  if (request.token.empty()) throw BackendFailure{BackendErrorCode::InvalidRequest, "A device without a token"};
  // The token is the primary key: registering it again replaces the row and moves the device to
  // the caller.
  call.data.Run("INSERT OR REPLACE INTO pushDevices VALUES (?, ?, ?)",
                {request.token.substr(0, 500), call.playerId, request.device.substr(0, 100)});
  return RegisterForPush::Answer{};
});
}  // namespace

/*
 * Sends a request for the current player and passes the answer on only if the same player is there
 * when it comes. Otherwise the caller hears NoConnection, though the server may have done the
 * work.
 */
#include "services/Backend.h"

#include "engine/files/background.h"

void Backend::CallForPlayer(std::string operation, std::string values,
                            Reply<const BackendError&, const std::string&> reply, bool countsOnce) {
  if (!player) return Call(std::move(operation), std::move(values), std::move(reply), countsOnce);
  static const BackendError NOBODY{BackendErrorCode::NoConnection, "It is not settled who plays"};
  // Posted instead of called directly, so that the reply doesn't run inside the caller's own
  // request.
  if (!player->isSettled()) return Background::OnMainThread([reply] { reply(NOBODY, ""); });
  auto hear = [this, reply, asked = player->id()](const BackendError& error, const std::string& answer) {
    player->id() == asked ? reply(error, answer) : reply(NOBODY, "");
  };
  Call(std::move(operation), std::move(values), std::move(hear), countsOnce);
}

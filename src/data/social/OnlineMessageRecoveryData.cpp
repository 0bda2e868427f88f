/*
 * Draws the comparison figures from a game and its user. Of() leaves d empty, so CanBeSent() stays
 * false until the caller fills it in, or sets e below 0 for a reset.
 */
#include "data/social/OnlineMessageRecoveryData.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserInfo.h"
#include "engine/base/log.h"

DESCRIBE(OnlineMessageRecoveryData) { FIELDS(d, l, f, a, b, c, e, t, id, changeLog, wasSent); }

OnlineMessageRecoveryData OnlineMessageRecoveryData::Of(const GameData& game, const UserInfo& user) {
  OnlineMessageRecoveryData made;
  made.l = game.GetHqLevel();
  made.f = user.fame;
  made.a = user.prestige;
  made.b = user.playerPower;
  // A game without an entry for the campaign counts as 0 stars, and its progress is not asked for.
  made.c = game.progress.campaignProgress.contains(GameData::CAMPAIGN_KEY) ? game.GetProgressValue() : 0;
  made.e = user.lvl;
  made.t = CurrentGame::ServerTime().ToUnix() * 1000;
  made.id = user.GetUserId();
  return made;
}

std::string OnlineMessageRecoveryData::ToString() const {
  return Log::Fill("City: {0}  HQ: {1}  Fame: {2}  Prestige: {3}  Power: {4}  Progress: {5}",
                   {std::to_string(e), std::to_string(l), std::to_string(f), std::to_string(a), std::to_string(b),
                    std::to_string(c)});
}

/*
 * Lists the fields of a clan war's records by name and turns the records into text for logs. The
 * text is built from the outside in: the war adds its extra data, which adds its teams, which add
 * their orders, each on a new line. Nothing here changes a record.
 */
#include "data/clan_wars/ClanWarDetails.h"

#include "engine/base/log.h"

DESCRIBE(ClanWarDetails::WarOrder) {
  type.Name("ClanWarDetails.WarOrder");
  // time and timeInTicks are separate fields, and nothing here derives one from the other.
  FIELDS(playerId, orderType, targetIndex, extraData, time, timeInTicks);
}

DESCRIBE(ClanWarDetails::WarTeamData) {
  type.Name("ClanWarDetails.WarTeamData");
  FIELDS(teamId, teamName, warPoints, bannerBase64, totalRank, totalPrestige, memberCount, xp, orders);
}

DESCRIBE(ClanWarDetails::WarAttackerEntry) {
  type.Name("ClanWarDetails.WarAttackerEntry");
  FIELDS(id, name, score, attackCount, state, isYourTeam, nextAttackTicks);
}

DESCRIBE(ClanWarDetails::WarArenaData) {
  type.Name("ClanWarDetails.WarArenaData");
  // The tick counts are listed, not the dates that lastStateChange, heatTime1 and heatTime2 work
  // out from them on each call.
  FIELDS(score, multiplier, multiplier1, multiplier2, deadZone1, deadZone2, clamp1, clamp2, fame, fame1, fame2, heat1,
         heat2, lastEventSeen, heatTime1InTicks, heatTime2InTicks, attackers, nextAttackTicks, nextAttackTicks2,
         lastStateChangeTicks);
}

DESCRIBE(ClanWarDetails::WarPlayer) {
  type.Name("ClanWarDetails.WarPlayer");
  FIELDS(id, playerPower);
}

DESCRIBE(ClanWarDetails::EventLogs) {
  // Named without the outer type, unlike the other nested types here.
  type.Name("EventLogs");
  FIELDS(teamId, playerId, arena, time, extra);
}

DESCRIBE(ClanWarDetails::ExtraData) {
  type.Name("ClanWarDetails.ExtraData");
  FIELDS(ownerTeamId, lastEventEpoch, deadZone, clamp, compatVersion, tier, yourXP, yourFame, maxXP, maxFame, teams,
         arenas, warStartedAtInTicks, endDateInTicks, eventLogs, maxPointsPerArena);
}

DESCRIBE(ClanWarDetails) {
  FIELDS(yourScore, enemyScore, xp, fame, reward1, reward2, reward3, isDetailed, isParticipant, extraData,
         timeLeftInTicks, lastHeartbeatInTicks, participants);
}

std::string ClanWarDetails::WarOrder::ToString() const {
  // The quotes show where extraData starts and ends, even when it is empty. Of the two times, the
  // date is printed and the ticks are not.
  return Log::Fill("[WarOrder]: playerId={0}, type={1}, target={2}, extra=\"{3}\", time={4}",
                   {playerId, std::to_string(orderType), std::to_string(targetIndex), extraData, time.ToIso()});
}

std::string ClanWarDetails::WarTeamData::ToString() const {
  // In the text, score is warPoints and fame is totalRank; xp is not printed. The banner appears
  // as its Base64 code.
  std::string text = Log::Fill("[WarTeamData]: {0}, {1}, score={2}, banner={3}, fame={4}, prestige={5}, members={6}",
                               {teamId, teamName, std::to_string(warPoints), bannerBase64, std::to_string(totalRank),
                                std::to_string(totalPrestige), std::to_string(memberCount)});
  for (const WarOrder& order : orders) text += "\n" + order.ToString();
  return text;
}

std::string ClanWarDetails::WarAttackerEntry::ToString() const {
  // The label differs from the type's name, so search logs for ArenaAttackEntry.
  return Log::Fill("[ArenaAttackEntry]: {0}, {1}, score={2}, attacks={3}",
                   {id, name, std::to_string(score), std::to_string(attackCount)});
}

std::string ClanWarDetails::WarPlayer::ToString() const {
  return Log::Fill("[WarPlayer]: {0}, playerPower={1}", {id, std::to_string(playerPower)});
}

std::string ClanWarDetails::ExtraData::ToString() const {
  std::string text = Log::Fill(
      "[ExtraData]: ownerTeamId={0}, start={1}, lastEvent={2}, deadZoneDefault={3}, clampDefault={4}, "
      "compat.Version={5}, tier={6} [Teams: {7}], [Arenas: {8}]",
      {ownerTeamId, warStartedAt().ToIso(), std::to_string(lastEventEpoch), std::to_string(deadZone),
       std::to_string(clamp), std::to_string(compatVersion), std::to_string(tier), std::to_string(teams.size()),
       std::to_string(arenas.size())});
  for (const WarTeamData& team : teams) text += "\n" + team.ToString();
  // An arena has no text of its own and adds just its type's name, so three arenas give the same
  // line three times.
  for (size_t i = 0; i < arenas.size(); ++i) text += "\n" + WarArenaData::StaticType().name;
  return text;
}

std::string ClanWarDetails::ToString() const {
  // The time left is measured against the device's clock at the moment of the call, so an
  // unchanged record prints differently later.
  std::string text =
      Log::Fill("[ClanWarDetails]: yourScore={0}, enemyScore={1}, timeLeft={2}, heartbeat={3}, isDetailed={4}",
                {std::to_string(yourScore), std::to_string(enemyScore), timeLeft().ToString(), lastHeartbeat().ToIso(),
                 Log::ToText(isDetailed)});
  // Both checks are needed: a record can be marked as detailed and still carry no extra data.
  if (isDetailed && extraData) text += "\n" + extraData->ToString();
  return text;
}

/*
 * Registers a member's fields and renders part of them as one line, which ClanInfoData::ToString
 * puts in its member list.
 */
#include "data/clans/ClanMember.h"

#include "engine/base/log.h"

DESCRIBE(ClanMember) {
  FIELDS(id, playFabPlayerId, playFabEntityId, name, fame, level, power, icon, inactivity, role, online, quarantine);
  FIELDS(seed, hqLevel, division, country, since);
}

std::string ClanMember::ToString() const {
  // Placeholders count the values below from 0, so both lists must change together.
  return Log::Fill(
      "Name: {0}, Role: {1}, Online: {2}, Fame: {3}, Level: {4}, Power: {5}, Icon: {6}, ID: {7} Inactive: {8} "
      "Quarantine: {9}",
      {name, EnumName(role), Log::ToText(online), std::to_string(fame), std::to_string(level), std::to_string(power),
       std::to_string(icon), id, Log::ToText(inactivity), Log::ToText(quarantine)});
}

#pragma once
#include "rules/clans/ClanChat.h"

// What the player can say with one touch.
struct ClanMessageData {
  static constexpr std::string_view PHRASES = "CLAN_SAY_";  // how its keys begin
  std::string messageKey, messageIcon;
  static const std::vector<ClanMessageData>& All();
  static std::string IconOf(const std::string& key);  // what he has written himself has one, too
  DESCRIBED(ClanMessageData)
};

// What one row of the talk shows: a line, or something that waits for the player.
struct ClanChatEntry {
  enum Kind { NOTE, OTHERS, OWN, ORBS, APPLICANT, WAR } kind = NOTE;
  std::string name;  // of who said it; none where he goes on
  std::string text;
  std::string icon;
  DateTime time;
  ClanRole role = ClanRole::None;
  OrbRequest request;
  ClanMember applicant;
  std::string enemyBanner;
  static std::vector<ClanChatEntry> OfTalk();
  static std::vector<ClanChatEntry> OfRequests();
};

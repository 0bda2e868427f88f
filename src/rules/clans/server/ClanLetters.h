#pragma once
#include "data/social/OnlineMessage.h"
#include "data/social/OnlineMessageClanAction.h"
#include "rules/clans/server/ClanBook.h"

// What others have decided about somebody in a clan reaches him as a letter. Whom the server plays gets none.
class ClanLetters {
 public:
  ClanLetters(Database& data, DateTime now) : data_(data), now_(now) {}
  // Whoever leads the clan from now on is told that, and not who made him: then there is no doer.
  void Write(const std::string& player, ClanActionType action, const std::string& clan, const std::string& doer);
  void Invite(const std::string& player, const std::string& clan);
  void Refuse(const std::string& player, const std::string& clan);  // who had asked to be taken in
  static constexpr double DAYS_KEPT = 14;

 private:
  void Tell(const std::string& player, const std::string& what, const std::string& clan);
  void Send(const std::string& player, OnlineMessage letter);
  Database& data_;
  DateTime now_;
};

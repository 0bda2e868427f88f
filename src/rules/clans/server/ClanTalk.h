#pragma once
#include "engine/base/random.h"
#include "rules/clans/server/ClanBook.h"

// What mates say. They speak in the keys of texts, so that everybody reads them in his own language; a line may stand
// in the chat before its time has come.
class ClanTalk {
 public:
  ClanTalk(Database& data, DateTime now);
  void Write(const std::string& clan, const std::string& player, const std::string& text, DateTime when,
             ClanMessageType type = ClanMessageType::Default);
  // Some mate says something about that, "hello" or "thanks", after some seconds.
  void Say(const std::string& clan, const std::string& topic, float seconds, const std::string& speaker = "");
  void Answer(const std::string& clan, const std::string& text);  // what a player wrote
  void Chatter(const std::string& clan);
  // Members whom the server plays and who were there lately, in any order.
  std::vector<std::string> Mates(const std::string& clan);

 private:
  std::vector<std::string> LongestUnsaid(const std::string& clan, std::vector<std::string> lines) const;
  bool WasSaidLately(const std::string& clan, const std::string& line) const;
  Database& data_;
  DateTime now_;
  Random chance_;
};

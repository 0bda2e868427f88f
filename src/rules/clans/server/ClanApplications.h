#pragma once
#include "rules/clans/server/ClanBook.h"

// Who has asked to be taken in. Officers who are players answer themselves; elsewhere the clan thinks about it for some
// minutes.
class ClanApplications {
 public:
  ClanApplications(Database& data, DateTime now) : data_(data), now_(now), book_(data, now) {}
  void Ask(const std::string& clan, const std::string& player);
  bool Has(const std::string& clan, const std::string& player) const;
  bool IsInvited(const std::string& clan, const std::string& player) const;  // then a closed clan is open to him
  int Count(const std::string& clan) const;
  void Accept(const std::string& clan, const std::string& player);
  void Reject(const std::string& clan, const std::string& player);
  void Decide();  // what is due

 private:
  Database& data_;
  DateTime now_;
  ClanBook book_;
};

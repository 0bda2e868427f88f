#pragma once
#include "data/clans/OrbRequest.h"
#include "engine/base/random.h"
#include "rules/clans/server/ClanBook.h"

// Who asks for orbs, and who gives them. Mates decide at once what they will give; each gift counts from its own time
// on.
class ClanOrbs {
 public:
  ClanOrbs(Database& data, DateTime now);
  void Ask(const std::string& clan, const std::string& player, int amount, const std::string& message);
  int WantedOf(const OrbRequest& request, const std::string& giver) const;  // that he may still give
  // Of the given amount, what was still wanted of him.
  int Give(const std::string& request, const std::string& giver, OrbColor color, int amount, DateTime when);
  std::vector<OrbRequest> OpenRequests(const std::string& clan) const;
  std::optional<OrbRequest> Find(const std::string& request) const;
  std::optional<DateTime> LastRequest(const std::string& player) const;
  std::vector<OrbDonation> DonationsTo(const std::string& player, DateTime after) const;
  void PromiseWhatNobodyGives(const std::string& clan);  // who asked before his mates came
  void Leave(const std::string& player);                 // nobody gives him any more

 private:
  void PlanGifts(const OrbRequest& request, const std::string& clan, int total);
  void DropPromises(const OrbRequest& request);
  int GivenSince(const std::string& player, DateTime time) const;
  Database& data_;
  DateTime now_;
  Random chance_;
};

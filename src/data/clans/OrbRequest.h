#pragma once
#include "data/enums/OrbColor.h"
#include "engine/base/date.h"

// A member's request for orbs, which travels as a chat message.
struct OrbRequest {
  static constexpr int MAX_DONATIONS = 5;  // that one player may give to one request, before bonuses
  static constexpr int MAX_REQUEST_ORB = 15;
  static constexpr float ORB_REQUEST_DAYS = 11.0f / 24;

  std::string playerId;
  std::string playerName;
  std::string messageId;
  std::string customMessage;  // "null" stands for none too
  OrbColor orbColor = OrbColor::PINK;
  int totalDonated = 0;
  int totalRequested = 20;
  DateTime time = DeviceClock::UtcNow();
  std::vector<OrderedMap<std::string, int>> donations;  // donor and number, one for each donation
  DESCRIBED(OrbRequest)
};

// The body of such a message.
struct OrbsBodyMessage {
  std::string Message;
  int TotalRequested = 0;
  int TotalDonated = 0;
  int CooldownMin = 0;
  std::vector<OrderedMap<std::string, int>> Donations;
  DESCRIBED(OrbsBodyMessage)
};

// Orbs that another member gave.
struct OrbDonation {
  OrbColor orbColor = OrbColor::NONE;
  int amount = 0;
  int64_t timestamp = 0;  // of the message that carried it
  std::string id;
  DESCRIBED(OrbDonation)
};

#pragma once
#include "services/Reply.h"

// What the game's server has nothing behind. Rooms that need the thing itself, such as messages, orbs and clan wars,
// have requests of their own.
struct UnansweredOperations {
  // Each returns at once, changes nothing, sends nothing and never calls back; the compiler says so to whoever calls
  // it.
#define UNANSWERED(name)        \
  template <class... Arguments> \
  [[deprecated("the server has nothing behind this: it never answers")]] static void name(Arguments&&...) {}
  UNANSWERED(GetOrbDonations)
  UNANSWERED(GetMessagesOfType)
  UNANSWERED(MarkMessageAsRead)
  UNANSWERED(DeleteMessage)
  UNANSWERED(DeleteOldMessages)
  UNANSWERED(SetPushSuscriptionState)
  UNANSWERED(GetPushSubscriptionState)
  UNANSWERED(RegisterUserDevice)
  UNANSWERED(DeleteClanChat)
  UNANSWERED(ResetMyOrbRequests)
  UNANSWERED(ClanWarsMatchmakeById)
  UNANSWERED(ClanWarsSkipPreview)
  UNANSWERED(ClanWarsSkipWar)
  UNANSWERED(ClanWarsIsSubscribedToOrderPush)
  UNANSWERED(AddClanWarConfigChangeCallback)
  UNANSWERED(RemoveClanWarConfigChangeCallback)
  UNANSWERED(RemoveClanWarOrderCallback)
  UNANSWERED(DebugSetFameAndPower)
  UNANSWERED(GetLastLeaderboard)
  UNANSWERED(SendRecoverySnapshot)
  UNANSWERED(SendTestEvent)
  UNANSWERED(SendDebugLog)
  UNANSWERED(DeleteFile)
  UNANSWERED(DeleteUserInfo)
  UNANSWERED(GetActiveEventOffer)
  UNANSWERED(CheckSeasonEnd)
  UNANSWERED(ProcessSeasonResponse)
  UNANSWERED(CreateClanChestChallenge)
  UNANSWERED(FinishClanChestChallenge)
  UNANSWERED(HasChallengeFinished)
#undef UNANSWERED

  // These answer the same at all times, and at once.
  static void FindShard(const Reply<bool>& answer) { answer(true); }
  static void ClanWarsRecieveOrderPush(bool, const Reply<bool>& answer) { answer(false); }
};

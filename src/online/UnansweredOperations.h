#pragma once
#include "services/Reply.h"

// What the game's server has nothing behind. Rooms that need the thing itself, such as messages, orbs and clan wars,
// have requests of their own.
struct UnansweredOperations {
  // Each returns at once, changes nothing, sends nothing and never calls back.
#define UNANSWERED(name)        \
  template <class... Arguments> \
  static void name(Arguments&&...) {}
  UNANSWERED(GetOnlineMessages)
  UNANSWERED(GetOrbDonations)
  UNANSWERED(GetMessagesOfType)
  UNANSWERED(GetMessages)
  UNANSWERED(MarkMessageAsRead)
  UNANSWERED(ConsumeMessage)
  UNANSWERED(DeleteMessage)
  UNANSWERED(DeleteOldMessages)
  UNANSWERED(SetPushSuscriptionState)
  UNANSWERED(GetPushSubscriptionState)
  UNANSWERED(RegisterUserDevice)
  UNANSWERED(GetClanLeaderboard)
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
  UNANSWERED(GetRecoveryData)
  UNANSWERED(SetDataVersion)
  UNANSWERED(SendTestEvent)
  UNANSWERED(UploadLocalizationDelta)
  UNANSWERED(SendDebugLog)
  UNANSWERED(DeleteFile)
  UNANSWERED(DeleteUserInfo)
  UNANSWERED(GetActiveEventOffer)
  UNANSWERED(CheckSeasonEnd)
  UNANSWERED(ProcessSeasonResponse)
  UNANSWERED(CreateClanChestChallenge)
  UNANSWERED(FinishClanChestChallenge)
  UNANSWERED(GetClanChestChallengeData)
  UNANSWERED(PostClanChestLeaderBoard)
  UNANSWERED(HasChallengeFinished)
#undef UNANSWERED

  // These answer the same at all times, and at once.
  static void UpdateChatLastSeenDate(const Reply<bool>& answer) { answer(true); }
  static void SetElo(int, const Reply<bool>& answer) { answer(true); }
  static void FindShard(const Reply<bool>& answer) { answer(true); }
  static void ClanWarsRecieveOrderPush(bool, const Reply<bool>& answer) { answer(false); }
};

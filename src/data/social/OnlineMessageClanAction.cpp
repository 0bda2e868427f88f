/*
 * Lists the fields that describe a clan action for serialization.
 */
#include "data/social/OnlineMessageClanAction.h"

DESCRIBE(OnlineMessageClanAction) { FIELDS(clanName, clanMemberDoAction, actionType); }

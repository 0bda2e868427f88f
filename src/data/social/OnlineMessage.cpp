/*
 * Lists the fields of a message for serialization; a new member has to be added here to be
 * included.
 */
#include "data/social/OnlineMessage.h"

DESCRIBE(OnlineMessage) {
  FIELDS(id, isScheduled, hasToPushNotifications, hasToShowAutomatically, deliveryDate, dateOfExpiry, titleKey,
         descriptionKey, body, source, targetPlayerIds, targetGroupId, customTargetQuery, chestModelPath, messageType,
         messageTarget, m_needToBeMarkAsReadOnServer, seen, actionPerformed);
}

#include "online/PlayFabCore.h"

DESCRIBE(PlayFabCore) {
  type.Base<Component>();
  FIELDS(enableLocalNotifications, enableHeroRent, simulateFirstTime);
}

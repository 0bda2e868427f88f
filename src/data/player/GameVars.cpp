/*
 * Names the fields of GameVars for its type description.
 */
#include "data/player/GameVars.h"

DESCRIBE(GameVars) { FIELDS(showSubscription, freeChestForGlobalLaunchPromotion, fameClampLeagueEvent, winterTheme); }

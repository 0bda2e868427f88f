/*
 * Gives each map type that stored data mentions a struct of its own, whose TypeName is the
 * spelling used here. Changing that spelling, "Dicionary" included, changes the tag.
 */
#pragma once
#include "data/city/BuildingData.h"
#include "data/clan_wars/ClanWarsData.h"
#include "data/items/LimiterResourceData.h"
#include "data/live_ops/SinglePlayerEventData.h"
#include "data/pvp_events/MatchResultSummary.h"
#include "data/serialization/SerializedDictionary.h"
#include "data/social/OnlineMessage.h"
#include "data/tutorials/TutorialSaveInfo.h"

/* The macro splits its arguments at commas, so a map as a value has to go by its own name, like
   StringIntDictionary further down. Such a map must also be defined above the line that uses it. */
DICTIONARY(StringIntDictionary, std::string, int)
DICTIONARY(StringStringArrayDictionary, std::string, std::vector<std::string>)
DICTIONARY(StringStringDictionary, std::string, std::string)
DICTIONARY(StringBuildingDictionary, std::string, std::shared_ptr<BuildingData>)
DICTIONARY(StringUintDictionary, std::string, uint32_t)
DICTIONARY(StringDateTimeDictionary, std::string, DateTime)
DICTIONARY(StringDicStringDateTimeDictionary, std::string, StringDateTimeDictionary)
DICTIONARY(StringBoolDictionary, std::string, bool)
DICTIONARY(StringOnlineMessageDictionary, std::string, std::shared_ptr<OnlineMessage>)
DICTIONARY(TypeSaveInfoDictionary, std::string, TutorialSaveInfo)
DICTIONARY(StringDicStringIntDicionary, std::string, StringIntDictionary)
DICTIONARY(StringDicStringMatchResultSummaryDicionary, std::string, std::shared_ptr<MatchResultSummary>)
DICTIONARY(StringSinglePlayerEventDataDicionary, std::string, SinglePlayerEventData)
DICTIONARY(ResourceTypesLimiterResourceDataDicionary, ResourceTypes, LimiterResourceData)

#pragma once
#include "engine/base/type.h"

// Bodies of a class that become available together. Saves keep the numbers, tables and offers the names.
ENUM(UnlockGroup, int32_t, SS_MALE = 0, SS_FEMALE = 1, TH_MALE = 2, TH_FEMALE = 3, TH_DUMB = 4, DW_MALE = 5,
     DW_FEMALE = 6, SP_MALE = 7, SP_FEMALE = 8, NONE = 99)

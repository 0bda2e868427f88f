/*
 * Registers the participation's id, flags and score for generic field handling.
 */
#include "data/clans/ClanChestChallengeParticipation.h"

DESCRIBE(ClanChestChallengeParticipation) { FIELDS(m_id, m_participed, m_consumed, m_score); }

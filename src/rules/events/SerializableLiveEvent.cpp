/*
 * Answers questions about one live event: where it stands against the server's clock, whether the
 * player meets its conditions, which resources its carnival uses, what its stages are and cost,
 * and whether its authored data is sound. The dates come through SetDates and the stages through
 * SetChainedMatch, so either can be absent when a question is asked. The stage and carnival
 * getters then answer with null, nothing or a fallback.
 */
#include "rules/events/SerializableLiveEvent.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "engine/base/log.h"
#include "rules/gladiators/FighterSurroundings.h"

DESCRIBE(SerializableLiveEvent::PreRequiremenets) {
  FIELDS(preRequirementType, preRequirementValue, preRequirementText);
}
// The dates and the three linked records are left out, since they are set separately and are no
// part of the event's own record.
DESCRIBE(SerializableLiveEvent) {
  FIELDS(id, developerNotes, m_liveMatchesType, m_titleKey, m_descKey, m_infoKey, m_tag, m_canBeReplayed,
         m_usedRandomSeed, m_lifeAttempts, m_costForFirstPlay, m_costForPlay, m_constForContinue, m_imageUrl,
         m_cityPrefabButtonPath, m_modifiedXp, m_xpMultiplier, m_rouletteId, m_liveMatchesId, m_version,
         m_eloConfiguration, m_extraFixedRewardsAllMatches, m_publicPreRequeriemtns, m_privatePreRequeriemtns);
}

// The three dates are stored as they come, without a check of their order. A new end also changes
// the result of GetEventDataID and, for events without a random seed, of GetEventSeed.
void SerializableLiveEvent::SetDates(DateTime preview, DateTime start, DateTime end) {
  PreviewDateTime = preview;
  StartDateTime = start;
  EndDateTime = end;
}

// The three questions include the exact moment, so an event runs from its start up to, but not
// including, its end. HasStarted stays true afterwards: whoever wants a running event must ask for
// HasStarted and not HasFinished.
bool SerializableLiveEvent::CanBePreviewed() const { return CurrentGame::ServerTime() >= PreviewDateTime; }
bool SerializableLiveEvent::HasStarted() const { return CurrentGame::ServerTime() >= StartDateTime; }
bool SerializableLiveEvent::HasFinished() const { return CurrentGame::ServerTime() >= EndDateTime; }
// The end date must stay last, behind an underscore, because GetEndOf reads it back from there.
std::string SerializableLiveEvent::GetEventDataID() const { return id + "_" + EndDateTime.ToIso(); }
// Searching from the back lets the event's id hold underscores itself: of "a_b_" and a date, only
// the date is parsed. Without an underscore, rfind gives npos, adding 1 wraps to 0, and the whole
// text is tried.
DateTime SerializableLiveEvent::GetEndOf(const std::string& eventDataId) {
  return DateTime::FromIso(eventDataId.substr(eventDataId.rfind('_') + 1)).value_or(DateTime());
}
// With a random seed each call reads the device's clock again, so keep the value if it is needed
// twice. Otherwise the seed follows from the end date and stays the same while that does. The cast
// keeps the low 32 bits: 4294967301 ticks give 5.
int SerializableLiveEvent::GetEventSeed() const {
  return int(uint32_t(m_usedRandomSeed ? DeviceClock::Now().ticks : EndDateTime.ticks));
}

// Conditions are joined by "and": the first one that fails ends the check, and an empty list is
// met. Inside the loop, break leaves only the switch, so it means "go on with the next condition".
bool SerializableLiveEvent::MeetConditions(const std::vector<PreRequiremenets>& conditions, std::string& error) {
  error.clear();
  const GameData* game = CurrentGame::gameData.get();
  for (const PreRequiremenets& condition : conditions) switch (condition.preRequirementType) {
      case PreRequirementsTypes::TUTORIAL_COMPLETED:
        if (!FighterSurroundings::activeTutorialStage) break;  // there are no lessons
        // Without a loaded game no lesson counts as completed. This refusal leaves the error text
        // empty.
        if (!game || !game->IsTutorialCompleted(condition.preRequirementText)) return false;
        break;
      case PreRequirementsTypes::HQ_LEVEL:
        // The level asked for is itself enough: with 5 required, level 5 passes, while level 4 is
        // refused with "5" put into the text. A missing game is refused in the same way.
        if (game && game->GetHqLevel() >= condition.preRequirementValue) break;
        error =
            VeltrinLocalization::Get(PRE_REQUIREMENT_HQ_LEVEL_ERROR, {std::to_string(condition.preRequirementValue)});
        return false;
      default:
        Log::Error("[ERROR] PreRequirement: {0} case not implemeneted.", EnumName(condition.preRequirementType));
    }
  return true;
}

// The kind of a key is read from the first pack on sale, not from the chest's opening cost. The
// fallback is also a real kind of resource, so the result alone doesn't tell whether there is a
// carnival; ask ThereIsACanival for that.
ResourceTypes SerializableLiveEvent::GetResourceTypeForCarnivalResource(CarnivalResources resource) const {
  auto keyOf = [](const Costs& packs) {
    return packs.empty() ? ResourceTypes::HALLOWEEN_SPECIAL_TICKET : packs[0].type;
  };
  if (m_carnival) switch (resource) {
      case CarnivalResources::Ticket:
        return m_carnival->m_carnivalSpinCost.type;
      case CarnivalResources::NormalKey:
        return keyOf(m_carnival->m_smallChestResourcesToBuy);
      case CarnivalResources::SpecialKey:
        return keyOf(m_carnival->m_specialChestResourcesToBuy);
    }
  return ResourceTypes::HALLOWEEN_SPECIAL_TICKET;
}

const SerializableChainedMatch::Stage* SerializableLiveEvent::GetStage(int stageIndex) const {
  return m_chainedMatch ? m_chainedMatch->GetStage(stageIndex) : nullptr;
}

std::shared_ptr<MatchSnapshot> SerializableLiveEvent::GenerateStageMatchSnapshot(
    int stageIndex, const GenerationDataForSnapshots* generationData) const {
  // A match that was put into the field directly, without SetChainedMatch, may not be marked as
  // configured yet, and then gives no snapshot.
  if (!m_chainedMatch || !m_chainedMatch->IsConfigured) return nullptr;
  return m_chainedMatch->GenerateMatchSnapshot(stageIndex, generationData);
}

// The mark is set on the shared object, so other holders of the same match see it too. Passing
// null takes the stages away.
void SerializableLiveEvent::SetChainedMatch(std::shared_ptr<SerializableChainedMatch> match) {
  m_chainedMatch = std::move(match);
  if (m_chainedMatch) m_chainedMatch->IsConfigured = true;
}

// The negative test must come before the cast, which would turn -1 into a huge index. With two
// costs listed, 0 and 1 are answered and 2 gives nothing, which is different from a cost with
// quantity 0.
std::optional<QevResourcesCollection> SerializableLiveEvent::GetCostToContinue(int index) const {
  if (index < 0 || size_t(index) >= m_constForContinue.size()) return std::nullopt;
  return m_constForContinue[size_t(index)];
}

namespace {
// Resources that may be promised for every match.
bool IsForAllMatches(ResourceTypes type) {
  static const std::vector<std::string> KINDS = {
      "VIZUDAZOD_HERO_TOKEN", "ASTORAN_HERO_TOKEN", "CORVESSA_TOKEN", "TICKET_MULTIPLAYER_",
      "TOKEN_MULTIPLAYER_",   "TOKEN_CHALLENGE_",   "FORGESTONE"};
  std::string name = EnumName(type);
  // Names with these endings are decided here and never reach the list of prefixes:
  // HALLOWEEN_SPECIAL_TICKET passes, while one that starts with ANNIVERSARY doesn't.
  if (name.ends_with("_REGULAR_KEY") || name.ends_with("_SPECIAL_KEY") || name.ends_with("_SPECIAL_TICKET"))
    return !name.starts_with("ANNIVERSARY");
  return std::any_of(KINDS.begin(), KINDS.end(), [&](auto& kind) { return name.starts_with(kind); });
}
}  // namespace

// Every check runs even after one has failed, so an author sees all faults at once. The text is
// added to and not cleared, unlike in MeetConditions; the caller has to start with an empty one.
bool SerializableLiveEvent::IsValid(std::string& error) const {
  bool isValid = true;
  auto check = [&](bool holds, const char* line, const char* text) {
    if (holds) return;
    Log::Error("[ERROR][LIVE_EVENT_VALIDATOR] {0}", line);
    error += text;
    isValid = false;
  };
  check(!m_titleKey.empty(), "The Title key is empty", " The Title key is empty ");
  check(!m_descKey.empty(), "The Desc key is empty", " The Desc key is empty ");
  check(m_cityPrefabButtonPath.empty() || Assets::Exists(m_cityPrefabButtonPath),
        "The city prefab doesn't exist or is empty ", " The city button prefab doesn't exist ");
  const Costs& extras = m_extraFixedRewardsAllMatches;
  check(std::all_of(extras.begin(), extras.end(), [](auto& extra) { return extra.quantity >= 1; }),
        "The extra reward for all matches has quantity 0", " The extra reward for all matches has quantity 0 ");
  // The empty list needs its own test, because any_of is false for it, although an event without
  // extras is fine.
  check(extras.empty() ||
            std::any_of(extras.begin(), extras.end(), [](auto& extra) { return IsForAllMatches(extra.type); }),
        "The extra reward for all matches type is not included in the game",
        " The extra reward for all matches type is not include in the game ");
  return isValid;
}

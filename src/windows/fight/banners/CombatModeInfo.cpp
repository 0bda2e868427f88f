/*
 * Shows the mode of a match as a logo, a label and, for chained live events, the progress through
 * the chain. The content is set separately from the place: the banner is either large in the
 * middle or half as large below the title. It remembers which, so that a sign under the title can
 * push it down only when it is there.
 */
#include "windows/fight/banners/CombatModeInfo.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/matches/MatchSnapshot.h"
#include "engine/ui/motion.h"
#include "rules/events/LiveEventRun.h"
#include "rules/matches/definitions/BaseMatch.h"
#include "windows/events/ChainedModule.h"

DESCRIBE(CombatModeInfo) {
  type.Base<Component>();
  FIELDS(matchModeLogo, matchModeLabel, chainedMatchProgress);
}

bool CombatModeInfo::HasRounds(const MatchSnapshot& match) {
  return match.mode == MatchMode::ROUNDS || match.mode == MatchMode::ROUNDS_SURVIVAL ||
         match.mode == MatchMode::ROUNDS_HORDE;
}

bool CombatModeInfo::CanBeToggled(const MatchSnapshot& match) {
  return match.type == MatchTypes::SINGLE_PLAYER_EVENT || HasRounds(match);
}

// For round index 1 of 3, the two modes with a known length give the round word and "2/3"; a horde
// gives its mode name and "2", without a total; other modes give the name alone.
std::string CombatModeInfo::GetLabel(const MatchSnapshot& match, int roundIndex) {
  std::string round = std::to_string(roundIndex + 1);
  if (match.mode == MatchMode::ROUNDS || match.mode == MatchMode::ROUNDS_SURVIVAL)
    return VeltrinLocalization::Get(ROUND_KEY) + " " + round + "/" + std::to_string(match.maxRounds);
  std::string name = BaseMatch::GetLocalizedMatchMode(match.mode);
  return match.mode == MatchMode::ROUNDS_HORDE ? name + " " + round : name;
}

void CombatModeInfo::Initialize(const MatchSnapshot& match, int roundIndex, bool withAnimation) {
  matchModeLabel->text = GetLabel(match, roundIndex);
  matchModeLogo->icon = BaseMatch::GetMatchModeLogo(match.mode);
  matchModeLogo->object->SetActive(!matchModeLogo->icon.empty());
  const LiveEventData* run = match.IsPartOfLiveEvent() ? LiveEventRun::Mine() : nullptr;
  const auto event = LiveEventManager::Current();
  // The event is read only once a run is found, so the order of this test matters.
  bool isChain = run && event->m_chainedMatch->chainedType == ChainedType::CHAINED;
  chainedMatchProgress->object->SetActive(isChain);
  if (isChain)
    chainedMatchProgress->Initialize(*event->m_chainedMatch, match.stageIndex,
                                     match.mode == MatchMode::ROUNDS ? roundIndex : 0, run->playerHqLevelWhenJoined);
  if (withAnimation) InAnimation();
}

void CombatModeInfo::PlaceInMiddle() {
  Rect& rect = *Get<Rect>();
  rect.anchor = {vec2(0.5f), vec2(0.5f), vec2(0.5f)};
  rect.at = vec2(0);
  object->SetLocalScale(vec3(1));
  isInPlace_ = false;
}
void CombatModeInfo::PlaceLogoInFinalPosition() {
  constexpr float BELOW_TITLE = 68, SIGN = 38;
  Rect& rect = *Get<Rect>();
  rect.anchor = {{0.5f, 0}, {0.5f, 0}, {0.5f, 0}};
  // 68 below the top edge, or 106 when a sign hangs there.
  rect.at = {0, givesWay_ ? BELOW_TITLE + SIGN : BELOW_TITLE};
  object->SetLocalScale(vec3(0.5f));
  isInPlace_ = true;
}
void CombatModeInfo::GiveWay(bool toSign) {
  // Remembered even while the banner is in the middle; it then takes effect when the banner goes
  // to its final place.
  givesWay_ = toSign;
  if (isInPlace_) PlaceLogoInFinalPosition();
}

void CombatModeInfo::InAnimation() {
  Rect& rect = *Get<Rect>();
  rect.alpha = 0;
  Motion::Fade(rect, 1, 0.4f);
}
// Only the alpha goes to 0; the object stays active, and InAnimation brings it back.
void CombatModeInfo::OutAnimation() { Motion::Fade(*Get<Rect>(), 0, OUT_TIME); }

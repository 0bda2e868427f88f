/*
 * Plays the card of a fighter after a fight as one Timeline, which the caller gets back.
 * Initialize keeps the fighter and the result, then adds experience, health and summary in turn;
 * the first two make way for the part that follows. Texts and tones are set at once while the line
 * is being built, and only motions, sounds and pauses wait for their turn. The fighter must still
 * hold his values from before the fight, as the bars start from them.
 */
#include "windows/matches/EndGameFighterInfo.h"

#include "core/perks/PerksManager.h"
#include "core/texts/GladiatorName.h"
#include "engine/base/figures.h"
#include "engine/ui/motion.h"
#include "rules/gladiators/levels/FighterLevels.h"
#include "rules/items/consumables/BoosterManager.h"
#include "windows/common/displays/Lights.h"
#include "windows/matches/EndGameWindow.h"

Event<const std::string&> EndGameFighterInfo::OnLevelUp;

DESCRIBE(EndGameFighterInfo) {
  type.Base<Component>();
  FIELDS(fighterName, xpText, healthText, summaryXP, summaryHealth, xpParent, healthParent, summaryParent,
         levelUpParent, xpSlider, healthSlider, xpBoosterArrow, hpBoosterArrow, summaryXPArrow, summaryHPArrow,
         trainingRefreshed, positiveSound, negativeSound, appearSound, levelUpSound);
}

namespace {
constexpr float RISE = 40;           // that a part comes from below
constexpr float APPEAR = 0.2f;       // seconds until a card stands there
constexpr float LOW_HEALTH = 0.35f;  // shown in red
}  // namespace

void EndGameFighterInfo::ShowName(std::shared_ptr<FighterData> data) {
  fighter = std::move(data);
  fighterName->text = ReadableName(*fighter);
  // A card may be filled again, so all parts are switched off until Initialize brings them back;
  // the replay card leaves them off.
  for (Rect* part : {xpParent.Get(), healthParent.Get(), summaryParent.Get(), levelUpParent.Get()})
    part->object->SetActive(false);
}

Timeline EndGameFighterInfo::InitializeForReplay(std::shared_ptr<FighterData> data) {
  ShowName(std::move(data));
  Get<Rect>()->size.y = 0;  // as high as the name
  Timeline line(*this);
  line.Append(Motion::Fade(*Get<Rect>(), 0, APPEAR).From());
  return line;
}

Timeline EndGameFighterInfo::Initialize(std::shared_ptr<FighterData> data, const FighterResult& change) {
  ShowName(std::move(data));
  // Stored before the line is built, because the parts below read it.
  result = change;
  Timeline line(*this);
  line.Append(Motion::Fade(*Get<Rect>(), 0, APPEAR).From());
  Appear(*xpParent, line);
  XpAnimation(line);
  Hide(*xpParent, line);
  Appear(*healthParent, line);
  HealthAnimation(line);
  Hide(*healthParent, line);
  Appear(*summaryParent, line);
  // Comes after the other two, whose text and tone it copies.
  SummaryAnimation();
  return line;
}

void EndGameFighterInfo::Appear(Rect& part, Timeline& line) {
  // Happens while the line is built, whereas Hide switches a part off only when the line gets
  // there.
  part.object->SetActive(true);
  Tween rise = Tweens::MoveLocal(*part.object, vec3(0, RISE, 0), 0.3f).From();
  line.Append(rise.OnComplete([this] { EndGameWindow::PlaySound(appearSound); }));
  line.Join(Motion::Fade(part, 0, 0.3f).From());
  line.Interval(INTERVAL_TO_WATCH_BAR);
}

// While the next one appears.
void EndGameFighterInfo::Hide(Rect& part, Timeline& line) {
  // The fade is started by the call and isn't itself part of the line, so the line goes on without
  // waiting for it.
  line.Call([&part] { Motion::Fade(part, 0, 0.2f).OnComplete([&part] { part.object->SetActive(false); }); });
}

void EndGameFighterInfo::XpAnimation(Timeline& line) {
  // Progress is a share of one level, and 1 or more means that the next is reached. From 0.6 to
  // 1.2 the bar runs to 1, and LevelUp follows once the text has been punched.
  float before = FighterLevels::GetExpProgress(*fighter), after = result.currentLevelProgress;
  // Such a fight shows a bare 0 in place of "+0".
  bool isTooEasy = result.xp == 0 && result.xpGainReason == XpGainReason::PowerDifferenceClamped;
  xpText->text = isTooEasy ? "0" : "+" + Grouped(result.xp);
  if (result.xp == 0) xpText->tone = Tone::Plain;
  xpSlider->value = before;
  if (fighter->IsMaxLevelReached()) {
    xpSlider->value = 1;
    xpText->text = Words::Key("_MAX");
    // As long as the animated branch without a level-up: 0.3 for the bar, 0.1 to watch it and 0.2
    // for the punch. Cards that play side by side thus stay in step.
    line.Interval(0.6f);
  } else if (before < 1 && after > before) {
    line.Append(AnimateSlider(*xpSlider, before, std::clamp(after, 0.0f, 1.0f), 0.3f));
    line.Interval(INTERVAL_TO_WATCH_BAR);
    Tween punch = PunchText(*xpText, 0.2f, true);
    if (after >= 1) punch.OnComplete([this] { LevelUp(); });
    line.Append(punch);
    // A level-up makes this part 0.2 seconds longer.
    if (after >= 1) line.Interval(0.2f);
  } else {
    if (result.xpGainReason == XpGainReason::LevelClamped) xpText->text = Words::Key("_MAX");
    line.Interval(0.6f);
  }
  bool isBoosted = BoosterManager::CheckIfBoostersAreActive(BoosterType::XP);
  // Set last, so that a booster's tone also replaces the plain one of a zero.
  if (isBoosted) xpText->tone = Tone::Bonus;
  xpBoosterArrow->object->SetActive(isBoosted);
  line.Interval(DELAY_BETWEEN_PARTS);
}

void EndGameFighterInfo::LevelUp() {
  levelUpParent->object->SetActive(true);
  EndGameWindow::PlaySound(levelUpSound);
  OnLevelUp.Raise(fighter->id);
}

void EndGameFighterInfo::HealthAnimation(Timeline& line) {
  constexpr float FILLS = 0.3f, PUNCHES = 0.2f;
  float change = result.healthProgressDiff;
  healthSlider->value = result.normalizedHealth;
  // The colour goes by the health after the fight, even while the bar still moves: at 0.3 it is
  // red from the start, at exactly 0.35 it is green.
  healthSlider->fill = result.normalizedHealth < LOW_HEALTH ? "red" : "green";
  if (change == 0) {
    healthText->text = ReadableHealth(std::min(result.normalizedHealth, 1.0f));
    healthText->tone = Tone::Plain;
    // The same pause as the other branch takes to play, so unchanged health doesn't shorten the
    // card.
    line.Interval(FILLS + INTERVAL_TO_WATCH_BAR + PUNCHES);
  } else {
    healthText->text = SignedPercent(change);
    healthText->tone = change < 0 ? Tone::Loss : Tone::Gain;
    // Puts the bar back from the final value set above to the health before the fight, and moves
    // it from there.
    line.Append(AnimateSlider(*healthSlider, fighter->normalizedHealth, result.normalizedHealth, FILLS));
    line.Interval(INTERVAL_TO_WATCH_BAR);
    line.Append(PunchText(*healthText, PUNCHES, change > 0));
  }
  bool isBoosted = BoosterManager::CheckIfBoostersAreActive(BoosterType::HEALING) ||
                   PerksManager::ThisPerkIsActive(PerkType::HEALING);
  if (isBoosted) healthText->tone = Tone::Bonus;
  hpBoosterArrow->object->SetActive(isBoosted);
  line.Interval(DELAY_BETWEEN_PARTS);
}

void EndGameFighterInfo::SummaryAnimation() {
  bool isXpBoosted = BoosterManager::CheckIfBoostersAreActive(BoosterType::XP);
  summaryXP->text = xpText->text;
  summaryXP->tone = isXpBoosted ? Tone::Bonus : Tone::Plain;
  summaryXPArrow->object->SetActive(isXpBoosted);
  summaryHealth->text = ReadableHealth(result.normalizedHealth);
  summaryHealth->tone = healthText->tone;
  summaryHPArrow->object->SetActive(BoosterManager::CheckIfBoostersAreActive(BoosterType::HEALING));
  trainingRefreshed->object->SetActive(result.trainingLossRefreshedFeedback);
}

Tween EndGameFighterInfo::AnimateSlider(Bar& slider, float from, float to, float seconds) {
  Bar* bar = &slider;
  // Done when the tween is made, so the bar already stands at its start while earlier parts of the
  // line play. The callbacks keep a bare pointer, so the bar must outlive the tween.
  bar->value = from;
  bar->Jump();
  auto set = [bar](float value) {
    bar->value = value;
    bar->Jump();
  };
  return Tweens::To(
      slider, [bar] { return bar->value; }, set, to, seconds);
}

Tween EndGameFighterInfo::PunchText(Text& text, float seconds, bool positive) {
  Text* punched = &text;
  // Hidden until the tween starts, so that the number doesn't show before its bar has moved.
  punched->alpha = 0;
  // Two loops of half the time each: for 0.2 seconds, 0.1 to grow to one and a half times the size
  // and 0.1 to go back.
  Tween punch = Tweens::Scale(*text.object, vec3(1.5f, 1.5f, 1), seconds / 2).Loops(2, true);
  punch.OnStart([punched] { punched->alpha = 1; });
  return punch.OnLoop([this, punched, positive, isBack = std::make_shared<bool>(false)] {
    // The flag lets only the first call through, so sound and sparks come once. It is shared, so
    // copies of the callback see the same flag. A skipped screen gets neither.
    if (std::exchange(*isBack, true) || EndGameWindow::Skipped) return;
    EndGameWindow::PlaySound(positive ? positiveSound : negativeSound);
    SparkBurst::Over(*punched->object, Colour::Hex(positive ? 0xffd75f : 0xe0483a));
  });
}

/*
 * Shows one stat with its name, value, bonus and floating change. Initialize comes first: it
 * stores the type and value that SetBonusIfAvailable reads, and it hides the bonus text again.
 * ShowMain fills a whole list of rows from a fighter's stats. FloatChange animates any label and
 * is what ShowChange uses.
 */
#include "windows/gladiators/widgets/StatDetail.h"

#include "core/texts/LocalizationManager.h"
#include "engine/base/figures.h"
#include "engine/base/numbers.h"
#include "engine/ui/image.h"
#include "engine/ui/motion.h"
#include "engine/ui/text.h"
#include "rules/fight/stats/FighterStats.h"
#include "rules/items/EquipableItemDefinition.h"
#include "rules/items/effects/FighterStatSO.h"
#include "windows/common/tooltips/QevTooltipButton.h"

DESCRIBE(StatDetail) {
  type.Base<Component>();
  FIELDS(statImg, statTxt, valueTxt, bonusText, change, what);
}

namespace {
constexpr StatType MAIN_STATS[] = {StatType::ATTACK, StatType::DEFENSE, StatType::ARMOR,
                                   StatType::HEALTH, StatType::DAMAGE,  StatType::MOVEMENT_POINTS};
}  // namespace

void StatDetail::Initialize(const std::string& sprite, StatType type, float newValue, bool showPercentage) {
  statType = type;
  value = newValue;
  statImg->icon = sprite;
  statTxt->text = Words::Key(NameKey(type));
  what->titleKey = NameKey(type);
  what->descriptionKey = NameKey(type) + "_WHAT";
  // The tooltip is on only for stats whose description key is found among the texts.
  what->tooltipEnabled = LocalizationManager::getInstance().Find(what->descriptionKey);  // others say it by their name
  valueTxt->text = showPercentage ? std::to_string(Shown(value, true)) + " %" : Grouped(Shown(value, false));
  // Turned on each time, because InitializeNullMainStat may have hidden them in an earlier use of
  // the row.
  for (const Ref<Text>& text : {statTxt, valueTxt}) text->object->SetActive(true);
  statImg->object->SetActive(true);
  bonusText->object->SetActive(false);
}

// The cast cuts off decimals, so 12.7 shows as 12. As a float, 1.15 gives about 14.999998 percent,
// which would be cut to 14; the small addition lifts it over 15.
int StatDetail::Shown(float value, bool showPercentage) {
  constexpr float ROUNDING = 1e-3f;  // of factors such as 1.15
  return int((showPercentage ? (value - 1) * 100 : value) + ROUNDING);
}

bool StatDetail::IsMain(StatType type) {
  return std::find(std::begin(MAIN_STATS), std::end(MAIN_STATS), type) != std::end(MAIN_STATS);
}

// The figures come back in the order of MAIN_STATS, with 0 for a stat that the fighter lacks, so
// positions stay the same from call to call.
std::vector<int> StatDetail::ShowMain(RowList<StatDetail>& rows, FighterStats& stats, const StatBonus& bonus) {
  std::vector<int> shown;
  rows.Show(MAIN_STATS, [&](StatDetail& row, StatType type) {
    auto* entry = stats.GetStat(type);
    shown.push_back(entry ? entry->GetTotalIntValue() : 0);
    row.Initialize(entry && entry->Stat ? entry->Stat->sprite : "", type, float(shown.back()), false);
    row.MarkBonus(bonus.contains(type));
  });
  return shown;
}

void StatDetail::Initialize(const EquipableItemDefinition& item) {
  const SerializableFighterStatModifier* main = item.GetMainStat();
  if (!main) return InitializeNullMainStat();
  // A modifier that is not additive is a factor, so it is shown as a percentage.
  Initialize(main->statModifier->fighterStat->sprite, main->GetStatType(), main->GetValue(0), !main->isAdditive);
}

void StatDetail::InitializeNullMainStat() {
  statImg->object->SetActive(false);
  for (const Ref<Text>& text : {statTxt, valueTxt, bonusText}) text->object->SetActive(false);
}

// Does nothing without a bonus for this stat. The bonus is a share of the stored value: 50 with
// 0.1 shows +5.
void StatDetail::SetBonusIfAvailable(const StatBonus* statBonus) {
  auto found = statBonus ? statBonus->find(statType) : StatBonus::const_iterator();
  if (!statBonus || found == statBonus->end()) return;
  bonusText->object->SetActive(true);
  bonusText->text = "+" + std::to_string(RoundToEven(value * found->second));
}

void StatDetail::MarkBonus(bool hasBonus) { valueTxt->tone = hasBonus ? Tone::Bonus : Tone::Plain; }
void StatDetail::ShowChange(int difference, const char* decimals, float seconds) {
  FloatChange(*change, difference, decimals, seconds);
}

void FloatChange(Text& label, int difference, const char* decimals, float seconds) {
  constexpr float WAY = 34, GROWN = 1.3f;
  // The slide and fade run on the label, the scaling on its object, so both are stopped. Otherwise
  // the end of an earlier fade could hide the new figure.
  Tweens::Kill(label);
  Tweens::Kill(*label.object);
  label.object->SetActive(difference != 0);
  if (difference == 0) return;
  label.text = Signed(difference) + decimals;
  label.tone = difference > 0 ? Tone::Gain : Tone::Loss;
  // An interrupted run leaves these values halfway, so they are set back before the new one
  // starts.
  label.alpha = 1;
  label.object->SetLocalPosition(vec3(0));
  label.object->SetLocalScale(vec3(1));
  Motion::SlideOut(label, {0, difference > 0 ? -WAY : WAY}, seconds).Easing(Ease::OutQuint);
  Tweens::Scale(*label.object, vec3(GROWN, GROWN, 1), seconds).Easing(Ease::OutCubic);
  // The label may be gone by the time the fade ends, hence the check of the Ref.
  Motion::Fade(label, 0, seconds).Easing(Ease::OutCubic).OnComplete([shown = Ref(label)] {
    if (shown) shown->object->SetActive(false);
  });
}

#include "windows/gladiators/widgets/StatDetail.h"

#include "core/texts/LocalizationManager.h"
#include "engine/base/figures.h"
#include "engine/base/numbers.h"
#include "engine/ui/image.h"
#include "engine/ui/motion.h"
#include "engine/ui/text.h"
#include "rules/items/EquipableItemDefinition.h"
#include "rules/items/effects/FighterStatSO.h"
#include "windows/common/tooltips/QevTooltipButton.h"

DESCRIBE(StatDetail) {
  type.Base<Component>();
  FIELDS(statImg, statTxt, valueTxt, bonusText, change, what);
}

void StatDetail::Initialize(const std::string& sprite, StatType type, float newValue, bool showPercentage) {
  statType = type;
  value = newValue;
  statImg->icon = sprite;
  statTxt->text = Words::Key(NameKey(type));
  what->titleKey = NameKey(type);
  what->descriptionKey = NameKey(type) + "_WHAT";
  what->tooltipEnabled = LocalizationManager::getInstance().Find(what->descriptionKey);  // others say it by their name
  valueTxt->text = showPercentage ? Percent(value - 1) : Grouped(int(value));
  for (const Ref<Text>& text : {statTxt, valueTxt}) text->object->SetActive(true);
  statImg->object->SetActive(true);
  bonusText->object->SetActive(false);
}

void StatDetail::Initialize(const EquipableItemDefinition& item) {
  const SerializableFighterStatModifier* main = item.GetMainStat();
  if (!main) return InitializeNullMainStat();
  Initialize(main->statModifier->fighterStat->sprite, main->GetStatType(), main->GetValue(0), !main->isAdditive);
}

void StatDetail::InitializeNullMainStat() {
  statImg->object->SetActive(false);
  for (const Ref<Text>& text : {statTxt, valueTxt, bonusText}) text->object->SetActive(false);
}

void StatDetail::SetBonusIfAvailable(const StatBonus* statBonus) {
  auto found = statBonus ? statBonus->find(statType) : StatBonus::const_iterator();
  if (!statBonus || found == statBonus->end()) return;
  bonusText->object->SetActive(true);
  bonusText->text = "+" + std::to_string(RoundToEven(value * found->second));
}

void StatDetail::MarkBonus(bool hasBonus) { valueTxt->tone = hasBonus ? Tone::Bonus : Tone::Plain; }
void StatDetail::ShowChange(int difference) { FloatChange(*change, difference); }

void FloatChange(Text& label, int difference) {
  constexpr float SECONDS = 1.3f, WAY = 34, GROWN = 1.3f;
  Tweens::Kill(label);
  Tweens::Kill(*label.object);
  label.object->SetActive(difference != 0);
  if (difference == 0) return;
  label.text = Signed(difference) + ".0";
  label.tone = difference > 0 ? Tone::Gain : Tone::Loss;
  label.alpha = 1;
  label.object->SetLocalPosition(vec3(0));
  label.object->SetLocalScale(vec3(1));
  Motion::SlideOut(label, {0, difference > 0 ? -WAY : WAY}, SECONDS).Easing(Ease::OutQuint);
  Tweens::Scale(*label.object, vec3(GROWN, GROWN, 1), SECONDS).Easing(Ease::OutCubic);
  Motion::Fade(label, 0, SECONDS).Easing(Ease::InCubic).OnComplete([shown = Ref(label)] {
    if (shown) shown->object->SetActive(false);
  });
}

/*
 * Lets the player set by sliders how many packs of each resource become gold. A moved slider
 * raises OnCalculateGold from its bar; the window finds the number of that bar, has the trade
 * limit the wish, and shows the outcome on the bar and in the totals. Begin makes a new trade on
 * opening and after each conversion.
 */
#include "windows/city/alchemist/AlchemistWindow.h"

#include "core/texts/VeltrinLocalization.h"
#include "engine/base/figures.h"
#include "windows/common/prices/ResourceFollower.h"

DESCRIBE(AlchemistResourceBar) {
  type.Base<Component>();
  FIELDS(m_resourceSlider, m_goldFromResource, m_resourceRatio, m_resourceName, m_currentResourceQuantity,
         resourceIcon);
}
DESCRIBE(AlchemistWindow) {
  type.Base<QevWindow>();
  FIELDS(resources, m_goldTotal, m_goldTotalToSum, m_convertButton);
}

namespace {
void ShowGain(Text& text, int gold) {
  text.text = gold >= 1 ? Signed(gold) : "0";
  text.tone = gold >= 1 ? Tone::Gain : Tone::Plain;
}
}  // namespace

void AlchemistResourceBar::OnCreate() { m_resourceSlider->onChange.Add(this, &AlchemistResourceBar::OnSliderChange); }

void AlchemistResourceBar::Initialize(const AlchemistTrade::Pile& pile) {
  m_resourceName->text = Words::Key("_" + EnumName(pile.resource));
  m_resourceRatio->text = "x" + std::to_string(pile.pack);
  resourceIcon->icon = ResourceFollower::IconOf(pile.resource);
  m_resourceSlider->lowest = 0;
  m_resourceSlider->highest = float(pile.most);
  Show(pile);
}
void AlchemistResourceBar::Show(const AlchemistTrade::Pile& pile) {
  // The slider goes to what the trade allowed, which can be less than where the player dragged it.
  m_resourceSlider->SetQuietly(float(pile.packs));
  m_currentResourceQuantity->text = Grouped(pile.Quantity());
  ShowGain(*m_goldFromResource, pile.Gold());
}
void AlchemistResourceBar::OnSliderChange(float packs) { OnCalculateGold.Raise(*this, int(packs)); }

void AlchemistWindow::OnCreate() {
  QevWindow::OnCreate();
  m_convertButton->OnClickEvent.Add(this, &AlchemistWindow::OnClickConverButton);
}

void AlchemistWindow::OpenFor(Building& building) {
  m_building = dynamic_cast<Alchemist*>(&building);
  // A building that isn't an alchemist leaves the window as it was.
  if (!m_building) return;
  Open();
  Begin();
}
void AlchemistWindow::Begin() {
  trade_ = AlchemistTrade(*m_building);
  // Bars are filled in the order of the piles; Choose relies on this when it uses the number of a
  // bar as the number of a pile.
  resources.Show(trade_.Piles(), [this](AlchemistResourceBar& bar, const AlchemistTrade::Pile& pile) {
    bar.OnCalculateGold.Add(this, &AlchemistWindow::Choose);
    bar.Initialize(pile);
  });
  ShowTotals();
}

void AlchemistWindow::Choose(AlchemistResourceBar& chosen, int packs) {
  for (int i = 0; i < resources.Count(); ++i)
    if (&resources[i] == &chosen) {
      trade_.Choose(i, packs);
      chosen.Show(trade_.Piles()[size_t(i)]);
    }
  ShowTotals();
}
void AlchemistWindow::ShowTotals() {
  int gold = trade_.GetGold();
  ShowGain(*m_goldTotalToSum, gold);
  // The total counts the gold already held: 300 held and 60 chosen with storage for 500 reads
  // 360/500.
  m_goldTotal->text = VeltrinLocalization::Get(
      "ALCHEMIST_WINDOW_MAX", {Grouped(trade_.GetHeldGold() + gold) + "/" + Grouped(trade_.GetStorage())});
  m_convertButton->object->SetActive(gold >= 1);
}

void AlchemistWindow::OnClickConverButton(Object&) {
  // The stocks have changed after a conversion, so the old trade is dropped and every pile starts
  // again at no packs.
  if (m_building && trade_.Convert(m_goldTotalToSum->object)) Begin();
}

/*
 * Lets the player leaf through the kinds of statue, buy one and open it. Open fills kinds_ and the
 * rows in the same order, so statueIndex serves for both. Arrows and scrolling change that index
 * through OnScrollChangeIndex, and ShowStatue then draws everything that depends on it. Opening
 * rolls a recruit and hands it with the statue to GladiatorPresentationWindow, which takes the
 * statue from the player.
 */
#include "windows/gladiators/hiring/GladiatorsHiringWindow.h"

#include "data/resources/QevResourcesManager.h"
#include "engine/base/figures.h"
#include "engine/ui/display.h"
#include "engine/ui/text.h"
#include "rules/gladiators/FighterSettings.h"
#include "rules/gladiators/FighterSurroundings.h"
#include "rules/rewards/StatueSO.h"
#include "windows/common/VeltrinButton.h"
#include "windows/common/displays/RarityStars.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/common/popups/WhyNot.h"
#include "windows/common/prices/QevBuyHardButton.h"
#include "windows/common/thumbnails/Thumbnail.h"
#include "windows/gladiators/hiring/GladiatorPresentationWindow.h"
#include "windows/gladiators/hiring/RecruitsAtTheGate.h"
#include "windows/shop/UnlockGladiatorClassWindow.h"

DESCRIBE(StatueItem) {
  type.Base<Component>();
  FIELDS(statueImage, count);
}
DESCRIBE(GladiatorsHiringWindow) {
  type.Base<QevWindow>();
  FIELDS(openAlwaysinTheSameStatue, statueIndexToStart, scroll, statues, gladiatorsType, stauteTypeText, rarityRange,
         statsText, priceText, maxGladiators, minStars, maxStars, openButton, previousBtn, nextBtn, hardButton);
}

void StatueItem::Show(const StatueOffer& offer) {
  count->text = "x" + std::to_string(offer.owned);
  count->tone = offer.owned > 0 ? Tone::Plain : Tone::Second;
  std::string id = "Statue_" + offer.statue->id;
  // A picture known under this id is used again; a model is made only when there is none yet.
  if (statueImage->ShowKnown(id)) return;
  if (Object* model = offer.statue->InstantiateModel()) statueImage->TakeSnapshot(id, *model, "STATUE");
}

void GladiatorsHiringWindow::OnCreate() {
  QevWindow::OnCreate();
  openButton->OnClickEvent.Add(this, &GladiatorsHiringWindow::OpenStatue);
  previousBtn->OnClickEvent.Add(this, [this](Object&) { Step(-1); });
  nextBtn->OnClickEvent.Add(this, [this](Object&) { Step(1); });
  FighterTypeUnlockSO::OnUnlocked.Add(this, [this] {
    // The rows are rebuilt a little later, not in the middle of the event that told of the unlock.
    if (IsSeen()) After(0, [this] { Open(); });
  });
}

void GladiatorsHiringWindow::Open() {
  QevWindow::Open();
  kinds_ = StatueOffer::GetStatues();
  if (FighterSurroundings::IsTutorialActive())
    statueIndex = 0;
  else if (openAlwaysinTheSameStatue)
    statueIndex = statueIndexToStart;
  // The index may stem from an earlier opening or a setting, and the list may be shorter now: with
  // three kinds, 5 becomes 2.
  statueIndex = std::min(statueIndex, int(kinds_.size()) - 1);
  statues.Show(kinds_, [](StatueItem& item, const StatueSO* statue) { item.Show(StatueOffer::Of(*statue)); });
  scroll->Get<ScrollView>()->LayOut();
  OnInitialize.Raise();  // a lesson may choose another one
  // Scrolling and drawing come after the event, so they follow the index its listeners leave
  // behind.
  scroll->SnapToIndex(statueIndex);
  ShowStatue();
  auto& groups = FighterTypeUnlockSO::Get().GetUnlocksGroups();
  gladiatorsType.Show(groups, [](GladiatorUnlockedUI& card, auto& group) { card.Initialize(group); });
}

void GladiatorsHiringWindow::OnEnable() {
  QevWindow::OnEnable();
  Every(1, [this] {  // a larger house may be on its way
    // The offer is worked out anew each second, since the refusal in an older one may no longer
    // hold.
    if (!kinds_.empty()) ShowLimit(StatueOffer::Of(CurrentStatue()));
  });
}

void GladiatorsHiringWindow::OnScrollChangeIndex(int index) {
  if (index < 0 || index >= int(kinds_.size())) return;
  statueIndex = index;
  ShowStatue();
}

void GladiatorsHiringWindow::Step(int by) {
  // At either end the index stays put: with three kinds, a step of 1 from index 2 gives 3, which
  // is cut back to 2.
  OnScrollChangeIndex(std::clamp(statueIndex + by, 0, int(kinds_.size()) - 1));
  scroll->SnapToIndex(statueIndex);
}

// The price first: nobody buys one statue for what another costs.
void GladiatorsHiringWindow::ShowStatue() {
  const StatueSO& statue = CurrentStatue();
  previousBtn->object->SetActive(statueIndex > 0);
  nextBtn->object->SetActive(statueIndex + 1 < int(kinds_.size()));
  ShowPrice(statue);
  // Worked out on each call, because a purchase leads back here and changes how many are owned.
  StatueOffer offer = StatueOffer::Of(statue);
  stauteTypeText->text = Words::Key(statue.key);
  minStars->SetRarity(statue.minRarity);
  maxStars->SetRarity(statue.maxRarity);
  // With a single possible rarity, minStars alone says it.
  bool isRange = statue.minRarity != statue.maxRarity;
  rarityRange->object->SetActive(isRange);
  maxStars->object->SetActive(isRange);
  statsText->text = Words::Key(statue.descriptionKey);
  // The price text gives way to maxGladiators when there is a refusal, so the two are not seen
  // together.
  priceText->object->SetActive(!offer.refusal && statue.IsForSale() && !statue.equipedStatue);
  maxGladiators->object->SetActive(bool(offer.refusal));
  ShowLimit(offer);
  // The row in the list shows the count too and would keep the old one after a purchase.
  statues[statueIndex].Show(offer);
  openButton->SetInteractable(offer.CanOpen());
  if (auto* badge = openButton->object->GetInChildren<Badge>())
    badge->text = offer.owned > 0 ? "x" + std::to_string(offer.owned) : "";
}

void GladiatorsHiringWindow::ShowLimit(const StatueOffer& offer) {
  maxGladiators->text = offer.refusal ? Words::Key(offer.refusal.key, offer.refusal.values) : Words();
  // Without a refusal, the reason left for a closed button is that the player has no such statue.
  WhyNot::Say(*openButton, (offer.refusal ? offer.refusal : Refusal{"NO_SUCH_STATUE"}).Text());
}

void GladiatorsHiringWindow::ShowPrice(const StatueSO& statue) {
  hardButton->object->SetActive(statue.IsForSale());
  if (!statue.IsForSale()) return;
  hardButton->buyHardTitleKey = statue.key;
  hardButton->buyHardMessageKey = statue.descriptionKey;
  // Both callbacks hold on to this statue and not to the index, so a purchase goes to the kind
  // whose price was shown. The statue has to outlive them.
  hardButton->Initialize(
      statue.key, [&statue] { return StatueOffer::OfferOne(statue); },
      [this, &statue] {
        StatueOffer::Buy(statue);
        ShowStatue();
      });
}

void GladiatorsHiringWindow::OpenStatue(Object&) {
  const StatueSO& statue = CurrentStatue();
  // Whoever was paid for would come out of it, and weaker than out of the statue that was paid with him.
  if (RecruitsAtTheGate::PresentWaiting() || UnlockGladiatorClassWindow::PresentWaiting()) return;
  // Asked again at the press, as the offer drawn earlier may be out of date.
  if (!StatueOffer::Of(statue).CanOpen()) return;
  auto recruit = StatueOffer::Roll(statue);
  if (!recruit) return;
  // Windows close only once there is a recruit, so a failed roll leaves the player where he was.
  CloseAll();
  // The first flag, false, makes this a recruit and not a show-off; the second, true, has the
  // statue used up there.
  Of<GladiatorPresentationWindow>().Open(recruit, false, &statue, true, false);
}

/*
 * Lets the player try styles and tints on a gladiator and settles the price only when he applies
 * them. room_ holds what is being tried; it is made anew for each gladiator and dropped on
 * closing, while part_ and slot_ say which colour is being chosen. A press changes one of these
 * and calls Refresh, which draws the preview, parts, slots, tints and cost from them. Closing and
 * browsing pass through AskBefore, so that changes aren't lost unasked.
 */
#include "windows/looks/CustomizationWindow.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "engine/base/letters.h"
#include "engine/base/log.h"
#include "engine/ui/surface.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/looks/TintOffer.h"
#include "rules/rewards/TintsRewardManager.h"
#include "rules/shop/ShopManager.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/common/popups/TextWindows.h"
#include "windows/common/popups/WhyNot.h"
#include "windows/common/popups/YesNoWindow.h"
#include "windows/gladiators/fighter/FighterDetailView.h"
#include "windows/gladiators/fighter/FighterWindow.h"
#include "windows/looks/CustomizationDetailView.h"

DESCRIBE(BodyPartTile) { type.Base<Component>(); }
DESCRIBE(CustomizationWindow) {
  type.Base<QevWindow>();
  type.Operation("OnTryToClose", &CustomizationWindow::OnTryToClose);
  FIELDS(preview, fighterName, underHelmet, styleName, styleCounter, offerTimer, tintName, wildcards, parts, colours,
         inventory, cost, costText, offer, offerBelow, tintScroll, style, offers, tints, wildcardCost, applyHighlight,
         previousStyle, nextStyle, resetPart, resetSlot, reset, apply, rename, leftBtn, rightBtn, toOffers);
}

namespace {
const std::map<BodyPartType, std::pair<const char*, const char*>> PARTS{
    {BodyPartType::Armor, {"armour", "ARMOR_COLOR"}}, {BodyPartType::Hair, {"hair", "HAIR_STYLE"}},
    {BodyPartType::Beard, {"beard", "BEARD_STYLE"}},  {BodyPartType::Tattoo, {"tattoo", "TATTOO_STYLE"}},
    {BodyPartType::Skin, {"people", "SKIN_COLOR"}},
};
// The one that changes most of what he wears.
int PrimaryArmourSlot(const FighterData& fighter) {
  static const std::map<std::string_view, int> SLOTS{
      {"GirlSkinny_Visual_0", 0}, {"Dumb_Visual_0", 2}, {"Varnel_Visual_0", 3}};
  auto known = SLOTS.find(fighter.visualPrefab);
  // A figure that isn't in the table uses slot 1.
  return known == SLOTS.end() ? 1 : known->second;
}
// Starts with the largest unit that is exceeded: 26 hours and 5 minutes give 1d 2h 5m, 90 seconds
// give 1m 30s.
std::string Written(TimeSpan left) {
  const std::string d = std::to_string(left.Days()), h = std::to_string(left.Hours()),
                    m = std::to_string(left.Minutes()), s = std::to_string(left.Seconds());
  if (left.TotalDays() > 1) return Log::Fill("{0}d {1}h {2}m", {d, h, m});
  if (left.TotalHours() > 1) return Log::Fill("{0}h {1}m {2}s", {h, m, s});
  return left.TotalMinutes() > 1 ? Log::Fill("{0}m {1}s", {m, s}) : s + "s";
}
}  // namespace

void BodyPartTile::OnCreate() {
  // onChoose is looked up at the press, so ShowParts can give a tile another action without adding
  // a second handler.
  Get<VeltrinButton>()->OnClickEvent.Add(this, [this](Object&) { onChoose(); });
}
void BodyPartTile::Show(BodyPartType part, bool isChosen) {
  // Throws for a part without an entry, so whatever GetParts can return must stand in PARTS.
  auto [icon, key] = PARTS.at(part);
  auto& face = *Get<Tile>();
  face.icon = icon;
  face.label = Words::Key(key);
  face.fill = isChosen ? "cinnabar" : "stone";
}

void CustomizationWindow::OnCreate() {
  QevWindow::OnCreate();
  // The name must match the operation registered in the description above; through it the close
  // button asks about unapplied changes.
  object->GetInChildren<CloseButton>(true)->press = "OnTryToClose";
  previousStyle->OnClickEvent.Add(this, [this](Object&) { SetStyle(-1); });
  nextStyle->OnClickEvent.Add(this, [this](Object&) { SetStyle(1); });
  leftBtn->OnClickEvent.Add(this, [this](Object&) { Browse(-1); });
  rightBtn->OnClickEvent.Add(this, [this](Object&) { Browse(1); });
  rename->OnClickEvent.Add(this, &CustomizationWindow::OnRenameButton);
  apply->OnClickEvent.Add(this, &CustomizationWindow::OnApplyButton);
  toOffers->OnClickEvent.Add(this, [this](Object&) { tintScroll->GlideTo(tintScroll->Longest(), 0.2f); });
  resetSlot->OnClickEvent.Add(this, [this](Object&) {
    room_->ResetSlot(part_, slot_);
    Refresh();
  });
  resetPart->OnClickEvent.Add(this, [this](Object&) {
    room_->ResetPart(part_);
    Refresh();
  });
  reset->OnClickEvent.Add(this, [this](Object&) {
    room_->ResetAll();
    Refresh();
  });
}

void CustomizationWindow::OnEnable() {
  QevWindow::OnEnable();
  Every(1, [this] { RefreshOfferTimer(); });
}

void CustomizationWindow::OpenWithFighter(const Gladiator& fighter, bool keepSelection, UIMode mode) {
  // None keeps the mode of the last opening, which Browse relies on when it moves to the next
  // gladiator.
  if (mode != UIMode::None) mode_ = mode;
  // Replaces the former room together with everything tried in it. It has to exist before
  // FirstSlotOf, which may read its owner.
  room_.emplace(fighter, mode_ == UIMode::FreeMode);
  auto has = room_->GetParts();
  // A part stays chosen from one gladiator to the next only if the new one has it too; otherwise
  // armour is chosen.
  if (!keepSelection || std::find(has.begin(), has.end(), part_) == has.end()) part_ = BodyPartType::Armor;
  slot_ = FirstSlotOf(part_);
  Open();
}

void CustomizationWindow::Open() {
  QevWindow::Open();
  // Nothing can be filled in before OpenWithFighter has made a room.
  if (!room_) return;
  // Cut by letters and not by bytes, so that a letter of several bytes isn't split.
  fighterName->text = ToUtf8(ToLetters(room_->Owner()->name).substr(0, MAX_NAME_LENGTH));
  bool hasFellows = CurrentGame::gameData->fighters.size() > 1;
  leftBtn->object->SetActive(hasFellows);
  rightBtn->object->SetActive(hasFellows);
  preview->ShowGladiator(room_->Fighter());
  ShowOffer();
  Refresh();
}

void CustomizationWindow::Close(bool withAnimation) {
  preview->OnWindowClose();
  // From here on the offer timer and a name written late find no room and do nothing.
  room_.reset();
  QevWindow::Close(withAnimation);
}

void CustomizationWindow::AskBefore(std::function<void()> leave) {
  // Without changes the player leaves at once. Otherwise leave runs only on a yes, and a no keeps
  // the window and the changes as they are.
  if (!room_ || !room_->HasAnyChanges()) return leave();
  Of<YesNoWindow>().Open(
      [leave = std::move(leave)](bool yes) {
        if (yes) leave();
      },
      "UNAPPLIED_CHANGES_TITLE", "UNAPPLIED_CHANGES_BODY", true, YesNoWindow::Yes::Ends);
}
void CustomizationWindow::OnTryToClose() {
  AskBefore([this] { Close(false); });
}
void CustomizationWindow::HandleBackgroundClicked(Object&) {
  AskBefore([] { CloseAll(); });
}

void CustomizationWindow::Browse(int step) {
  AskBefore([this, step] {
    const auto& all = CurrentGame::gameData->fighters;
    auto shown = std::find(all.begin(), all.end(), room_->Owner());
    if (shown == all.end()) return;
    int count = int(all.size()), at = int(shown - all.begin());
    // Adding count keeps the sum from going negative: of 5 gladiators, a step back from 0 gives 4.
    // Heroes are passed over, so the loop needs at least one gladiator who isn't a hero in order
    // to end.
    do at = (at + step + count) % count;
    while (all[size_t(at)]->type == FighterTypes::HERO);
    OpenWithFighter(all[size_t(at)], true);
  });
}

// What can't be without a colour that is being changed; where it is free nobody has to ask for one.
int CustomizationWindow::FirstSlotOf(BodyPartType part) const {
  bool isArmour = part == BodyPartType::Armor;
  if (mode_ == UIMode::FreeMode) return isArmour ? PrimaryArmourSlot(*room_->Owner()) : 0;
  // -1 means that no slot is chosen; ShowInventory then shows the offers in place of the tints.
  return part == BodyPartType::Tattoo || part == BodyPartType::Skin ? 0 : -1;
}

void CustomizationWindow::SetSelected(BodyPartType part) {
  part_ = part;
  // If this is already the chosen slot, it is let go there and falls back to the same first slot,
  // so nothing moves.
  SetSelectedColorSlot(FirstSlotOf(part));
}

void CustomizationWindow::SetSelectedColorSlot(int index) {
  constexpr float AT_THE_OFFERS = 0.8f;
  const bool letsGo = index == slot_ && mode_ != UIMode::FreeMode;  // where looks are free one is always chosen
  // A second press on a chosen armour slot gives -1 and brings the offers back; on skin or tattoo
  // it ends at 0 again.
  slot_ = letsGo ? FirstSlotOf(part_) : index;
  // From far down at the offers the list returns to its start, where the tints for the new slot
  // are.
  if (tintScroll->Share() > AT_THE_OFFERS) tintScroll->SetOffset(0);
  Refresh();
}

void CustomizationWindow::SetStyle(int step) {
  // The preview has no model until the new one arrives, so the step couldn't be seen.
  if (preview->IsBusy()) return;
  // From style 0 a step back hands over -1, so dealing with both ends is left to the room.
  room_->SetStyle(part_, room_->GetStyle(part_) + step);
  Refresh();
}

void CustomizationWindow::OnTintSelected(const TintReward& chosen) {
  if (slot_ < 0) return;
  room_->SetTint(part_, slot_, chosen);
  Refresh();
  // Raised for each tint put on a slot, in a lesson or not.
  OnTutorialStageFinished.Raise();
}

void CustomizationWindow::OnApplyButton(Object&) {
  const Offer price = room_->CalculateCost().ToOffer();
  // A refusal is told before the price is looked at, and a price he can't pay leads to the shop.
  // In both cases what he tried stays in the room.
  if (price.refusal) return ErrorMessageManager::Tell(price.refusal);
  if (!price.IsAffordable()) return OpenShopWindow();
  if (!room_->Apply()) return;
  ErrorMessageManager::Instance().ShowSuccess(
      VeltrinLocalization::Get("LOOKS_APPLIED", {GladiatorWords::GetGladiatorName(*room_->Owner())}));
  // Where looks are free the window is done after one success; otherwise he goes on with the same
  // part from its first slot.
  if (mode_ == UIMode::FreeMode) return Close(true);
  SetSelected(part_);
}

void CustomizationWindow::OpenShopWindow() { ShopManager::OpenShopWindows(ShopOpenModes::REGULAR, "Customization"); }

void CustomizationWindow::OnRenameButton(Object&) {
  auto& entry = Of<WriteTextWindow>();
  entry.Open(room_->Owner()->name, "NAME_FIGHTER_TITLE", FighterLevels::FIGHTER_NAME_MAX_LENGH);
  entry.OnWriteNameEnd.Add(this, &CustomizationWindow::OnNameWritten);
}
void CustomizationWindow::OnNameWritten(const std::string& name) {
  // The writing window is shared, and each press on rename adds this handler anew; left in place
  // it would run again for the next name.
  Of<WriteTextWindow>().OnWriteNameEnd.Remove(this, &CustomizationWindow::OnNameWritten);
  if (!room_ || !FighterDetailView::Rename(*room_->Owner(), name)) return;
  // The gladiator in the preview has a name of his own, which must follow the owner's.
  room_->Fighter()->name = room_->Owner()->name;
  fighterName->text = room_->Owner()->name;
}

void CustomizationWindow::Refresh() {
  if (!room_) return;
  closeIfBackgroundIsClicked = !room_->HasAnyChanges();  // beside the shop, where he gets what is missing, nobody asks
  // Must come before the skin is refreshed, which decides by this part whether the helmet is
  // shown.
  preview->Focus(part_);
  preview->RefreshFighterSkin();
  ShowParts();
  ShowSlots();
  ShowInventory();
  ShowCost();
}

void CustomizationWindow::ShowParts() {
  parts.Show(room_->GetParts(), [this](BodyPartTile& tile, BodyPartType part) {
    tile.onChoose = [this, part] { SetSelected(part); };
    tile.Show(part, part == part_);
  });
}

void CustomizationWindow::ShowSlots() {
  int styles = room_->CountStyles(part_);
  style->SetActive(styles > 0);
  styleName->text = Words::Key(room_->GetStyleKey(part_));
  // Hair can be changed under a helmet but isn't seen in the arena then; the hint appears only if
  // he wears one.
  underHelmet->SetActive(part_ == BodyPartType::Hair && room_->Owner()->GetItem(SlotType::Head));
  // Styles count from 0: the first of five reads 1/5.
  styleCounter->text = std::to_string(room_->GetStyle(part_) + 1) + "/" + std::to_string(styles);
  colours.Resize(room_->CountColours(part_));
  for (int i = 0; i < colours.Count(); ++i) {
    ColorSlot& slot = colours[i];
    slot.onChoose = [this, i] { SetSelectedColorSlot(i); };
    slot.SetTint(i, room_->GetColour(part_, i), room_->GetTint(part_, i));
    slot.Select(i == slot_);
  }
  resetPart->object->SetActive(room_->HasChanges(part_));
}

std::vector<const TintReward*> CustomizationWindow::ShownTints() const {
  std::vector<const TintReward*> shown;
  // Skin tints go with skin alone, and the others with every other part. Where looks are free,
  // only tints marked with m_showInFTUE remain.
  for (const TintReward* tint : TintsRewardManager::Get().TintsReward())
    if ((tint->m_tintType == TintType::Skin) == (part_ == BodyPartType::Skin) &&
        (mode_ != UIMode::FreeMode || tint->m_showInFTUE))
      shown.push_back(tint);
  return shown;
}

void CustomizationWindow::ShowInventory() {
  // Either the tints or the offers are active, never both, and without a slot there is no tint to
  // look up below.
  bool isChoosing = slot_ >= 0 || mode_ == UIMode::FreeMode;
  tints->SetActive(isChoosing);
  offers->SetActive(!isChoosing);
  toOffers->object->SetActive(mode_ == UIMode::ShopMode);
  if (!isChoosing) return;
  const TintReward* tried = room_->GetTint(part_, slot_);
  resetSlot->object->SetActive(tried != nullptr);
  tintName->text = tried ? Words(tried->GetLocalizedName()) : Words::Key("CHOOSE_TINT");
  std::map<const TintReward*, int> taken;
  for (const LooksCost::Tint& entry : room_->CalculateCost().tints) taken[entry.tint] = entry.uses;
  inventory.Show(ShownTints(), [&](TintSlot& slot, const TintReward* tint) {
    slot.onChoose = [this, tint] { OnTintSelected(*tint); };
    // What is tried on already counts as used: of 3 owned with 2 in use, 1 is left. More in use
    // than owned shows 0, as free looks do.
    int left = mode_ == UIMode::FreeMode ? 0 : std::max(0, LooksCost::Owned(*tint) - taken[tint]);
    slot.ShowBottle(*tint, left);
    slot.Select(tint == tried);
  });
}

void CustomizationWindow::ShowCost() {
  LooksCost price = room_->CalculateCost();
  // The coins take one row after the tints: two tints and a price in coins make 3 rows, with the
  // coins in row 2.
  int entries = int(price.tints.size()) + (price.hardCoins > 0);
  cost.Resize(entries);
  for (size_t i = 0; i < price.tints.size(); ++i) {
    const LooksCost::Tint& entry = price.tints[i];
    cost[int(i)].Initialize(*entry.tint, entry.uses, true);
    cost[int(i)].SetRedText(entry.missing > 0);
  }
  if (price.hardCoins) cost[entries - 1].Initialize(ResourceTypes::HARD_COIN, price.hardCoins);
  costText->SetActive(room_->CanApply() && mode_ != UIMode::FreeMode);
  wildcardCost->SetActive(price.wildcards > 0);
  wildcards->text = "x" + std::to_string(price.wildcards);
  apply->SetInteractable(room_->CanApply());
  applyHighlight->SetActive(room_->CanApply());
  WhyNot::Say(*apply, VeltrinLocalization::Get("CHOOSE_TINT"));
  // Red only warns that tints are missing; whether the button can be pressed depends on CanApply
  // alone.
  apply->Get<Button>()->fill = price.LacksTints() ? "red" : "green";
  reset->SetInteractable(canReset_ && room_->HasAnyChanges());
}

void CustomizationWindow::ShowOffer() {
  if (mode_ != UIMode::ShopMode) return offerBelow.Clear();
  const TintOffer::Tints today = TintOffer::LoadOrGenerateOffer();
  // Both lists hold the same offers. When a card calls back, they are drawn again together with
  // the tints and the cost.
  for (auto* cards : {&offer, &offerBelow})
    cards->Show(today, [this](TintOfferCard& card, const TintReward* tint) {
      card.Show(*tint, [this] {
        ShowOffer();
        Refresh();
      });
    });
  offerTimer->text = Written(TintOffer::GetEnd() - CurrentGame::ServerTime());
}

void CustomizationWindow::RefreshOfferTimer() {
  // Draws the cards as well as the time each second, so that a new offer appears without reopening
  // the window.
  if (room_) ShowOffer();
}

void CustomizationWindow::ToggleResetAndRestartButtons(bool toggle) {
  // Kept, because each later ShowCost sets the reset button again and would otherwise unlock it.
  canReset_ = toggle;
  resetPart->SetInteractable(toggle);
  if (room_) ShowCost();
}
// Chooses armour and returns at once; the press on a colour is told later by
// OnTutorialStageFinished.
void CustomizationWindow::TutorialSelectSlotAndWaitForColorPress() { SetSelected(BodyPartType::Armor); }

/*
 * Runs the forge screen from one ForgeChoice, which holds the item to be improved and those to be
 * melted for it. A press on a row comes in through a static event to HandleChosen, which changes
 * the choice and then draws anvil and list from it again, so the widgets follow the choice and are
 * never asked what is chosen. A press on the anvil merely changes the list. ForgeItem has the
 * choice do its work first, then plays a motion with the input blocked, and ShowForged draws the
 * outcome when the time is over.
 */
#include "windows/items/forge/QevForgeWindow.h"

#include "core/sound/SoundManager.h"
#include "core/texts/VeltrinLocalization.h"
#include "engine/base/figures.h"
#include "engine/ui/motion.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/surface.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/common/popups/WhyNot.h"
#include "windows/items/stores/QevItemWindow.h"

// One event serves the rows of every list, so a listener also hears presses while its own window
// is closed and has to check for that.
Event<const ForgeChoice::Candidate&> QevForgeItemBase::OnSelectedItemClick;

DESCRIBE(QevForgeItemBase) {
  type.Base<QevItemSlotBase>();
  FIELDS(notSelectable, forgeError, selected);
}
DESCRIBE(QevForgeItemSlot) {
  type.Base<Component>();
  FIELDS(icon);
}
DESCRIBE(QevForgeWindow) {
  type.Base<QevTabWindow>();
  FIELDS(forgeSound, mainSlot, secondarySlots, slots, message, levels, typeOfWeapon, stats, experienceBar, nextLevelExp,
         forgeButton, blocker);
}

void QevForgeItemBase::OnCreate() {
  QevItemSlotBase::OnCreate();
  // A copy goes out, not candidate_ itself: the handler draws the list again, which can initialize
  // this very row and write over candidate_ while the listener still holds the reference.
  Get<VeltrinButton>()->OnClickEvent.Add(
      this, [this](Object&) { OnSelectedItemClick.Raise(ForgeChoice::Candidate(candidate_)); });
}
void QevForgeItemBase::Initialize(const ForgeChoice::Candidate& candidate, bool isMain, bool isMelted) {
  candidate_ = candidate;
  QevItemSlotBase::Initialize(candidate.item);
  // This has to follow the base Initialize, which takes the grey away and shows the stats again.
  if (!candidate.canBeChosen) DisableWeapon();
  // An item that somebody wears is not marked as too high, even when it is: the owner's name is
  // told instead.
  bool isTooHigh = candidate.owner.empty() && candidate.status == ItemForgeStatus::NOT_ENOUGH_FORGE_LEVEL;
  forgeError->SetActive(isTooHigh);
  selected->SetActive(isMelted);
  // Being picked comes before being locked, so the main item stays recognizable even where it
  // can't be chosen.
  Get<SurfaceButton>()->look = isMain || isMelted      ? SurfaceLook::Picked
                               : candidate.canBeChosen ? SurfaceLook::Card
                                                       : SurfaceLook::Locked;
  // Two items of one kind and level look alike, so one that has gathered experience tells it, for
  // example 120 of 500 as "120/500".
  bool isBegun = candidate.status == ItemForgeStatus::CAN_BE_FORGED && candidate.item->xp > 0;  // unlike its equals
  // There is room for one remark, and the first that applies wins: the owner, then the lock, then
  // the forge level, then the experience.
  notSelectable->text = !candidate.owner.empty()                      ? Words(candidate.owner)
                        : candidate.status == ItemForgeStatus::LOCKED ? Words::Key("_LOCKEDITEM")
                        : isTooHigh                                   ? Words::Key("FORGE_LEVEL_ERROR_ITEM")
                        : isBegun                                     ? Words(GetForgeExpText(*candidate.item))
                                                                      : Words();
  notSelectable->tone = isTooHigh ? Tone::Loss : Tone::Second;
}

void QevForgeItemSlot::OnCreate() {
  Get<VeltrinButton>()->OnClickEvent.Add(this, [this](Object&) { OnTouched.Raise(*this); });
}
void QevForgeItemSlot::Initialize(const ForgeChoice::Item& shown, bool canBeFilled) {
  // The old picture goes when the place is emptied or gets an item of another path. Items with the
  // same path share their picture, so it can stay. The comparison needs the old item and must come
  // before the assignment.
  if (item && (!shown || shown->objPath != item->objPath)) icon->Remove(true);
  item = shown;
  // An item whose path has no definition is treated like none at all, and the place looks empty.
  auto* kind = item ? QevEquipableItemManager::Instance().GetItemPrefabObjectData(item->objPath) : nullptr;
  Slot& slot = *Get<Slot>();
  slot.state = kind ? SlotState::Filled : SlotState::Empty;
  slot.better = !kind && canBeFilled;
  Get<VeltrinButton>()->SetInteractable(canBeFilled);
  // The icon of the empty place is remembered at the first call, before the next line can clear it
  // for an item. Later calls find belongs_ filled and leave it alone.
  if (belongs_.empty()) belongs_ = slot.icon;
  slot.icon = kind ? "" : belongs_;
  icon->object->SetActive(kind != nullptr);
  if (!kind) return;
  slot.rarity = int(kind->equipmentInfo.rarity) + 1;
  ItemThumbnailsDrawerHelper::DrawThumbnail(*icon, item->objPath);
}

void QevForgeWindow::OnCreate() {
  QevTabWindow::OnCreate();
  QevForgeItemBase::OnSelectedItemClick.Add(this, &QevForgeWindow::HandleChosen);
  mainSlot->OnTouched.Add(this, &QevForgeWindow::HandleMainTouched);
}

void QevForgeWindow::OpenFor(Building& building) {
  // Another kind of building leaves the window closed and the present choice untouched. A forge
  // begins with a new choice, so with an empty anvil.
  auto* forge = dynamic_cast<Forge*>(&building);
  if (!forge) return;
  choice_ = ForgeChoice(*forge);
  Open();
  OnOpen.Raise();
}
void QevForgeWindow::Open(int tab) {
  choice_.LeaveOutKeptSafe();
  QevTabWindow::Open(tab);
  ShowAnvil();
}
void QevForgeWindow::Close(bool withAnimation) {
  if (!IsOpened()) return;
  QevTabWindow::Close(withAnimation);
  // The rows are given up, but choice_ stays, so opening by tab alone brings back what lay on the
  // anvil.
  slots.Clear();
}

void QevForgeWindow::ShowList() {
  slots.Show(lastButtonIndex == MAIN ? choice_.GetMainItems() : choice_.GetSecondaryItems(),
             [&](QevForgeItemBase& row, const ForgeChoice::Candidate& candidate) {
               // Items are compared by id, since the player may own several with the same path.
               row.Initialize(candidate, choice_.Main() && choice_.Main()->id == candidate.item->id,
                              choice_.IsMelted(candidate.item));
             });
}

// While an item is forged nobody presses anything, nor leaves.
void QevForgeWindow::ToggleForging(bool on) {
  blocker->SetActive(on);
  object->GetInChildren<CloseButton>(true)->interactable = !on;
  ToggleCloseIfBackgroundClicked(!on);
}

void QevForgeWindow::ShowAnvil() {
  // This ends the blocking that ForgeItem began. If the window was closed during the motion, the
  // next Open comes through here and lifts it.
  ToggleForging(false);
  const ForgeChoice::Item& main = choice_.Main();
  mainSlot->Initialize(main);
  // The places for melting can't be pressed before there is a main item that can still grow.
  const bool isFinished = choice_.IsMainFinished(), canMelt = main && !isFinished;
  secondarySlots.Resize(int(ForgeChoice::MOST_MELTED));
  for (int i = 0; i < secondarySlots.Count(); ++i) {
    Rect& place = *secondarySlots[i].Get<Rect>();
    // ForgeItem slides these places to the anvil and fades them out, and the same places are used
    // again. Motions still running are stopped first, or they would go on changing the position
    // and alpha set below.
    Tweens::Kill(place);
    Tweens::Kill(*place.object);
    place.object->SetLocalPosition(vec3(0));
    place.alpha = 1;
    secondarySlots[i].OnTouched.Add(this, &QevForgeWindow::HandleMeltedTouched);
    // Places beyond the melted items are emptied: with two chosen, places 0 and 1 are filled while
    // 2 and 3 get null.
    secondarySlots[i].Initialize(i < int(choice_.Melted().size()) ? choice_.Melted()[size_t(i)] : nullptr, canMelt);
    WhyNot::Say(secondarySlots[i], isFinished ? VeltrinLocalization::Get("FORGE_MAX_LEVEL") : "");
  }
  bool isReady = main && !choice_.Melted().empty();
  int next = isReady ? choice_.GetNextLevel() : 0;
  message->text = Words::Key(!main ? "FORGE_CHOOSE_MAIN" : isFinished ? "FORGE_MAX_LEVEL" : "FORGE_CHOOSE_SECONDARY");
  message->object->SetActive(!isReady);
  // Melting may bring experience without a new level. From level 3 with next at 3 the gains stay
  // hidden; with next at 5 they show "3 > 5". Testing isReady first keeps a missing main from
  // being read.
  for (Rect* gain :
       {static_cast<Rect*>(levels.Get()), static_cast<Rect*>(typeOfWeapon.Get()), static_cast<Rect*>(stats.Get())})
    gain->object->SetActive(isReady && next > main->level);
  ShowExperience();
  forgeButton->object->SetActive(!isFinished);
  forgeButton->Toggle(isReady);
  // Everything below reads main, which may be null until isReady holds.
  if (!isReady) return forgeButton->Initialize(Offer(), "FORGE_BTN", [] {});
  auto step = [](int from, int to) { return std::to_string(from) + " > " + std::to_string(to); };
  levels->text = VeltrinLocalization::Get("_LEVEL") + " " + step(main->level, next);
  auto* kind = QevEquipableItemManager::Instance().GetItemPrefabObjectData(main->objPath);
  auto* stat = kind ? kind->equipmentInfo.GetMainStat() : nullptr;
  typeOfWeapon->icon = stat ? stat->statModifier->fighterStat->sprite : "";
  stats->text = stat ? step(Forge::GetMainStatFromWeapon(*main), Forge::GetNewStatsFromLevel(next, *main)) : "";
  forgeButton->Initialize(
      choice_.GetOffer(), "FORGE_BTN", [this] { ForgeItem(); }, "BUY_RESOURCES_TO_FORGE");
}

void QevForgeWindow::ShowExperience() {
  const ForgeChoice::Item& main = choice_.Main();
  bool canLearn = main && !choice_.IsMainFinished();
  for (Rect* part : {static_cast<Rect*>(experienceBar.Get()), static_cast<Rect*>(nextLevelExp.Get())})
    part->object->SetActive(canLearn);
  // Leaving here also protects the lines below, which need a main item.
  if (!canLearn) return;
  const ForgeWeaponSO& table = *ForgeWeaponSO::Load();
  experienceBar->value = table.GetExpBarRatio(*main);
  experienceBar->next = table.GetExpGainBarRatio(*main, choice_.Melted());
  int gain = table.GetExpToSumFromWeapon(choice_.Melted(), *main);
  // With 120 of 500 gathered and 80 to come from the melted items, this reads "120/500  +80".
  // Without a gain the second part is left out.
  experienceBar->text = QevItemSlotBase::GetForgeExpText(*main) + (gain > 0 ? "  +" + Grouped(gain) : "");
  nextLevelExp->text = QevItemSlotBase::GetMissingExpText(*main);
}

void QevForgeWindow::HandleChosen(const ForgeChoice::Candidate& candidate) {
  // A locked item is passed over without a message, as its row already says so.
  if (!IsOpened() || candidate.status == ItemForgeStatus::LOCKED) return;
  // A refusal leaves both choice and display as they were. It comes from the row's own state or,
  // in the second list, from Toggle, which may also turn down an item that can be chosen.
  std::string refusal;
  if (!candidate.canBeChosen)
    refusal = candidate.owner.empty() ? "FORGE_LEVEL_ERROR" : "FORGE_EQUIP_ERROR";
  else if (lastButtonIndex == SECONDARY)
    refusal = choice_.Toggle(candidate.item);
  else
    choice_.SetMain(candidate.item);
  if (!refusal.empty()) return ErrorMessageManager::Tell({refusal});
  ShowAnvil();
  // Once a main item is set, the next step is to choose what to melt, so the window moves on to
  // that list. A finished one needs nothing melted, and the list stays.
  if (lastButtonIndex == MAIN && !choice_.IsMainFinished())
    Select(SECONDARY);
  else
    ShowList();
}

// All is done and saved before anything moves.
void QevForgeWindow::ForgeItem() {
  constexpr float SECONDS = 0.5f;
  ForgeChoice::Item main = choice_.Main();
  // Level and count are taken before ForgeNow, because it changes the choice they are read from.
  // ShowForged needs the old level to tell whether one was gained.
  int before = main ? main->level : 0, melted = int(choice_.Melted().size());
  if (!choice_.ForgeNow()) return;
  SoundManager::PlayUI(forgeSound);
  ToggleForging(true);
  forgeButton->Toggle(false);
  vec2 anvil = mainSlot->Get<Rect>()->OnCanvas().Middle();
  // Just the places that held an item move; the empty ones stay where they are.
  for (int i = 0; i < melted; ++i) {
    Rect& place = *secondarySlots[i].Get<Rect>();
    Motion::SlideTo(place, anvil, SECONDS);
    Motion::Fade(place, 0, SECONDS).Easing(Ease::InCubic);
  }
  // The wait equals the length of the motion, so the anvil is not redrawn under it. The item
  // itself is captured, so the outcome doesn't depend on what the choice holds by then.
  After(SECONDS, [this, main, before] { ShowForged(main, before); });
}
void QevForgeWindow::ShowForged(const ForgeChoice::Item& main, int levelBefore) {
  // The player's gain is already in the data, so a window that has closed meanwhile has nothing
  // left to do.
  if (!IsOpened()) return;
  ShowAnvil();
  ShowList();
  Tweens::PunchScale(*mainSlot->object, vec3(0.2f), 0.3f, 1, 1);
  // Experience alone doesn't open the large view; a new level does, with the old one handed over
  // to show the difference.
  if (main->level > levelBefore) QevWindow::Of<QevItemWindow>().Open(main, levelBefore);
}

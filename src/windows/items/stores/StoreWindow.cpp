/*
 * Runs the shelf that the windows of item buildings share. OpenFor remembers the building, Open
 * shows it, and LoadGrid asks the derived class for the items of a tab and lays them out, followed
 * by the empty places. After a sale or a recovery the derived class calls AfterTrade, which draws
 * the shelf again.
 */
#include "windows/items/stores/StoreWindow.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/player/CurrentGame.h"
#include "engine/ui/image.h"

DESCRIBE(QevEmptySlot) {
  type.Base<QevSlotUI>();
  FIELDS(holds, lock, hint, message);
}
DESCRIBE(StorePlace) {
  type.Base<Component>();
  FIELDS(height, trade, filled, empty);
}
DESCRIBE(StoreWindow) {
  type.Base<QevGridWindow>();
  FIELDS(slots, capacity, storeLevel);
}

void QevEmptySlot::Initialize(int opensAtLevel) {
  bool isLocked = opensAtLevel > 0;
  lock->object->SetActive(isLocked);
  hint->object->SetActive(!isLocked);
  hint->icon = holds;
  message->object->SetActive(isLocked);
  if (isLocked) message->text = Words::Key("UNLOCKED_AT", {std::to_string(opensAtLevel)});
}

QevSlotUI& StorePlace::Fill() {
  // A spectator sees no trade buttons, so a height of 300 with a trade of 80 becomes 220.
  Get<Rect>()->size.y = height - (CurrentGame::isSpectator ? trade : 0);
  empty->object->SetActive(false);
  filled->object->SetActive(true);
  return *filled;
}
void StorePlace::ShowEmpty(int opensAtLevel) {
  constexpr float LOW = 180;  // beside an item it is as high as that
  Get<Rect>()->size.y = LOW;
  filled->object->SetActive(false);
  empty->object->SetActive(true);
  empty->Initialize(opensAtLevel);
}

void StoreWindow::OpenFor(Building& building) {
  store_ = dynamic_cast<ItemStore*>(&building);
  if (store_) Open();
}
void StoreWindow::Open(int category) {
  if (!store_) return;
  QevGridWindow::Open(category);
  ShowListsFromStart();
  storeLevel->text = VeltrinLocalization::Get("_LEVEL") + " " + std::to_string(store_->GetLevel());
}
void StoreWindow::Close(bool withAnimation) {
  if (!IsOpened()) return;
  QevGridWindow::Close(withAnimation);
  // Changing tabs keeps the place objects, as CleanGrid does nothing; here they are let go.
  // ForgetSold then ends the chance to take back what was sold.
  slots.Clear();
  ForgetSold();
}

void StoreWindow::LoadGrid(int category) {
  if (!store_) return;
  auto tab = StoreShelf::Tab(category);
  int items = LoadItems(tab);
  // Beside sold items there is a fixed number of places, all with level 0, so none looks locked.
  std::vector<int> places = tab == StoreShelf::SOLD ? std::vector<int>(StoreShelf::PLACES_BESIDE_SOLD, 0)
                                                    : StoreShelf::EmptyPlaces(*store_, CountPlacesTaken());
  // Items take the first indexes and empty places the rest: 6 items and 4 places make 10 rows,
  // with 6 to 9 empty.
  slots.Resize(items + int(places.size()));
  for (int i = 0; i < items; ++i) ShowItem(slots[i].Fill(), i, tab == StoreShelf::SOLD);
  for (size_t i = 0; i < places.size(); ++i) slots[items + int(i)].ShowEmpty(places[i]);
  for (int i : {0, 1}) GetButton(i)->object->SetActive(CountSold() > 0 && !CurrentGame::isSpectator);
  RefreshCapacityText();
}

void StoreWindow::RefreshCapacityText() {
  // Overflow counts as held, so 9 stored and 3 overflowing with room for 10 read 12/10, in the
  // tone of a loss.
  int held = CountStored() + CountOverflow(), most = store_->GetLevelTotalCapacity(store_->GetLevel());
  capacity->text = std::to_string(held) + "/" + std::to_string(most);
  capacity->tone = held > most ? Tone::Loss : Tone::Plain;
}

void StoreWindow::AfterTrade() {
  if (!IsOpened()) return;
  // Once nothing sold is left, LoadGrid hides the tab buttons, so the player is taken back to the
  // owned items instead of staying on an empty tab.
  if (lastButtonIndex == StoreShelf::SOLD && CountSold() == 0)
    Select(StoreShelf::OWNED);
  else
    ReloadGrid();
}

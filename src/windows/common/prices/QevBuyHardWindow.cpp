/*
 * Turns missing resources and unfinished tasks into one price in hard coins, and answers the one
 * who asked with paid or not. Open refuses what can't be converted, shows a line for each missing
 * resource and gives the price to hardButton, whose press leads to BuyCallbackWrapper. Close drops
 * the subscriptions and the lines, and answers false if buyCallback still stands there. Paths that
 * have another use for the callback therefore take it out before they close.
 */
#include "windows/common/prices/QevBuyHardWindow.h"

#include "core/tasks/TaskManager.h"
#include "core/texts/VeltrinLocalization.h"
#include "engine/ui/surface.h"
#include "windows/common/popups/ErrorMessageManager.h"

DESCRIBE(QevBuyHardWindow) {
  type.Base<QevWindow>();
  FIELDS(messageTxt, hardButton, referenceIconQuantityPair);
}

using Veltrin::TaskManaging::Task;
using Veltrin::TaskManaging::TaskManager;

QevBuyHardWindow::QevBuyHardWindow() { popUpWindow = true; }

void QevBuyHardWindow::OnCreate() {
  QevWindow::OnCreate();
  // This line is only the pattern that ShowLines copies, so it stays hidden itself.
  referenceIconQuantityPair->object->SetActive(false);
  hardButton->OnStoreOpened.Add(this, &QevBuyHardWindow::OnStoreOpened);
}

void QevBuyHardWindow::Open(const std::string& message, BuyCallback callback, TaskList tasks, CostList differences) {
  // Closing first answers the earlier asker with false. Later its callback would be written over
  // and never called.
  if (IsOpened()) Close(false);
  for (auto [type, quantity] : differences) {
    const QevResourceOptions* option = QevResourcesManager::Instance->GetResourceOption(type);
    // One lack that can't be converted refuses the whole request, before any of it is stored: with
    // gold at -50 and such a resource at -1, not even the gold is offered.
    if (quantity < 0 && !(option && option->isConvertible)) return Refuse(type, callback);
  }
  QevResourcesCollection::CleanPositives(differences);
  messageKey = message;
  buyCallback = std::move(callback);
  activeTasks = std::move(tasks);
  neededResources = std::move(differences);
  // Close passes paid on to the listeners, so the result of an earlier purchase must not remain.
  paid = staysBehindStore = false;

  QevWindow::Open();
  Get<Panel>()->title = Words::Key("BUY_RESOURCES_TITLE");
  messageTxt->text = VeltrinLocalization::Get(messageKey);
  ShowLines();
  const Offer price = QuickFinish::OfferMissing(neededResources, activeTasks);
  hardButton->Initialize(
      "", [price] { return price; }, [this, price] { BuyCallbackWrapper(price); }, "Needed Resources Window");
  if (TaskManager* manager = TaskManager::Instance) {
    manager->OnTaskComplete.Add(this, &QevBuyHardWindow::HandleOnTaskComplete);
    manager->OnManualTask.Add(this, &QevBuyHardWindow::HandleOnTaskComplete);
  }
  // Nothing to pay is settled at once, without a press. It comes after the subscriptions because
  // Close, which this leads to, has to find them in order to remove them.
  if (TotalHardCost() == 0) BuyCallbackWrapper(price);
}
void QevBuyHardWindow::Open(const std::string& message, BuyCallback callback, QevResourcesCollection difference) {
  Open(message, std::move(callback), {}, CostList{difference});
  Get<Panel>()->title = Words::Key("BUY");  // nothing was refused before
  // Set after the other Open, which resets it to false.
  staysBehindStore = true;
}

void QevBuyHardWindow::Refuse(ResourceTypes type, const BuyCallback& callback) {
  std::string name = VeltrinLocalization::Get("_" + EnumName(type));
  // Where it comes from, and what it is good for.
  const QevResourcesIcons* about = QevResourcesManager::Instance->GetResourceIcon(type);
  std::string source = about ? VeltrinLocalization::Get(about->descriptionKey) : "";
  ErrorMessageManager::Tell({"ERROR_NOT_ENOUGH_RESOURCES_AND_CANT_CHAGE_FOR_HARD_COINS", {name, source}});
  TellListeners(false);
  if (callback) callback(false);
}

void QevBuyHardWindow::ShowLines() {
  Object* place = referenceIconQuantityPair->object->Parent();
  for (const auto& missing : neededResources)
    if (missing.quantity != 0) {
      auto& line = World::Get().Instantiate(*referenceIconQuantityPair, place);
      line.SetResource(missing);
      createdPairs.emplace_back(line);
    }
  place->SetActive(!createdPairs.empty());
}

void QevBuyHardWindow::BuyCallbackWrapper(const Offer& price) {
  paid = QuickFinish::BuyMissing(price, neededResources);
  if (!paid) return Close(true);
  // Taken out before Close, which would otherwise answer false after a payment. It is called last,
  // when the window is done with this request and can be opened for another.
  BuyCallback answer = std::exchange(buyCallback, nullptr);
  Close(true);
  if (answer) answer(true);
}

void QevBuyHardWindow::OnStoreOpened() {
  if (!staysBehindStore) Close(true);
}

// The price is lower now.
void QevBuyHardWindow::HandleOnTaskComplete(Task& task) {
  auto isIt = [&](const std::shared_ptr<Task>& t) { return t.get() == &task; };
  if (std::none_of(activeTasks.begin(), activeTasks.end(), isIt)) return;
  // The request moves to a newly opened window with a new price. The callback is taken out so that
  // Close doesn't answer it, and the resources are copied because Close clears them; activeTasks
  // is left alone by Close.
  BuyCallback answer = std::exchange(buyCallback, nullptr);
  CostList missing = neededResources;
  Close(false);
  Open(messageKey, std::move(answer), activeTasks, std::move(missing));
}

void QevBuyHardWindow::Close(bool withAnimation) {
  // A second Close ends here, so lines, listeners and callback are dealt with once for each
  // opening.
  if (!IsOpened()) return;
  QevWindow::Close(withAnimation);
  if (TaskManager* manager = TaskManager::Instance) {
    manager->OnTaskComplete.Remove(this, &QevBuyHardWindow::HandleOnTaskComplete);
    manager->OnManualTask.Remove(this, &QevBuyHardWindow::HandleOnTaskComplete);
  }
  for (auto& line : createdPairs)
    if (line) line->object->Destroy();
  createdPairs.clear();
  neededResources.clear();
  TellListeners(paid);
  // The member is emptied before the call, so an answer that opens the window again can leave its
  // own callback there.
  if (auto answer = std::exchange(buyCallback, nullptr)) answer(false);
}

void QevBuyHardWindow::TellListeners(bool isPaid) {
  OnYesNoEvent.Raise(isPaid);
  OnYesNoEvent.Clear();
}

/*
 * Keeps the handler list shared by events and copies it only when a raise still walks it. Each
 * holds a second pointer to the list, so a handler that subscribes or removes meanwhile changes a
 * copy, and the walk goes on undisturbed over the old one. Entries whose owner is gone are skipped
 * there and swept out later by Append.
 */
#include "engine/base/event.h"

#include "engine/base/error_reports.h"

void LogHandlerFailure(const std::exception& error) {
  LogException(Log::Fill("[ERROR] An event handler failed: {0}", {error.what()}));
}

void HandlerList::RemoveAll(const Mortal* owner) {
  auto isHis = [&](const Handler& h) { return h.owner.GetEvenIfEnded() == owner; };
  // Looking first spares the copy that Writable would make during a raise when there is nothing to
  // remove.
  if (list_ && std::any_of(list_->begin(), list_->end(), isHis)) std::erase_if(Writable(), isHis);
}

void HandlerList::Remove(const Mortal* owner, const Key& key) {
  auto isIt = [&](const Handler& h) { return h.owner.GetEvenIfEnded() == owner && h.key == key; };
  if (list_ && std::any_of(list_->begin(), list_->end(), isIt)) std::erase_if(Writable(), isIt);
}

bool HandlerList::HasHandlers() const {
  return list_ && std::any_of(list_->begin(), list_->end(), [](const Handler& h) { return bool(h.owner); });
}

// Made by the first subscription; only a list that a raise is walking is copied.
HandlerList::List& HandlerList::Writable() {
  if (!list_) list_ = std::make_shared<List>();
  if (list_.use_count() > 1) list_ = std::make_shared<List>(*list_);
  return *list_;
}

void HandlerList::Append(Handler handler) {
  List& list = Writable();
  // Sweeping only when the vector would have to grow keeps most additions cheap and may free the
  // room needed.
  if (list.size() == list.capacity()) std::erase_if(list, [](const Handler& h) { return !h.owner; });
  list.push_back(std::move(handler));
}

void HandlerList::AppendOnce(Handler handler) {
  auto isSame = [&](const Handler& h) { return h.key == handler.key && h.owner == handler.owner; };
  if (!list_ || std::none_of(list_->begin(), list_->end(), isSame)) Append(std::move(handler));
}

void HandlerList::Each(void* context, void (*visit)(void* context, const Handler&)) const {
  if (!list_) return;
  auto walked = list_;
  for (const Handler& h : *walked) {
    if (!h.owner) continue;
    try {
      visit(context, h);
    } catch (const std::exception& e) {
      // One failing handler is logged and the next ones still run.
      LogHandlerFailure(e);
    }
  }
}

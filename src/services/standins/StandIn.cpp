#include "services/standins/StandIn.h"

#include "engine/base/error_reports.h"

namespace {
constexpr size_t MOST_WRITTEN_DOWN = 1000;
}

void AnswerQueue::Update(double seconds) {
  std::vector<const void*> waiting;  // services whose first open request is not due yet
  // Emptying pending_ first lets an answer ask for more while the loop runs; the new requests wait
  // for the next call.
  std::deque<Pending> open = std::exchange(pending_, {});
  std::deque<Pending> later;
  for (Pending& p : open) {
    p.wait -= seconds;
    bool isFirst = std::find(waiting.begin(), waiting.end(), p.service) == waiting.end();
    if (isFirst && p.wait <= 0 && (!p.isReady || p.isReady())) {
      try {
        p.answer();
      } catch (const std::exception& e) {
        LogException(Log::Fill("[ERROR] An answer from outside was not taken well: {0}", {e.what()}));
      }
    } else {
      if (isFirst) waiting.push_back(p.service);
      later.push_back(std::move(p));
    }
  }
  // What the answers asked comes after what was already waiting.
  std::move(pending_.begin(), pending_.end(), std::back_inserter(later));
  pending_ = std::move(later);
}

void AnswerQueue::Expect(std::vector<Mishap> mishaps) {
  counts_ = true;
  mishaps_ = std::move(mishaps);
  counted_.clear();
}
void AnswerQueue::Count(const std::string& operation) {
  if (counts_) counted_.push_back(operation);
}
const Mishap* AnswerQueue::Next() const {
  // Numbers start at 1, so with two counted the mishap for answer 3 is found.
  auto next = std::ranges::find(mishaps_, counted_.size() + 1, &Mishap::answer);
  return next == mishaps_.end() ? nullptr : &*next;
}

int StandIn::CountAsked(std::string_view what) const {
  return int(std::count_if(asked_.begin(), asked_.end(), [&](const Asked& a) { return a.what == what; }));
}

void StandIn::WriteDown(std::string what, std::string with) {
  asked_.push_back({std::move(what), std::move(with)});
  if (asked_.size() > MOST_WRITTEN_DOWN) asked_.pop_front();
}

bool StandIn::IsHeard() {
  const Mishap* mishap = queue_.Next();
  return !Fails() && !(mishap && mishap->kind == Mishap::Unheard);
}

void StandIn::Answer(std::function<void(bool)> answer, std::function<bool()> isReady) {
  if (staysSilent) return;
  const Mishap* mishap = queue_.Next();
  bool isLost = mishap && mishap->kind != Mishap::Late;
  queue_.Add({this, delay + (mishap ? mishap->seconds : 0), std::move(isReady),
              [this, isLost, answer = std::move(answer)] { answer(!Fails() && !isLost); }});
  // Counting comes after Next, or the mishap would be that of the following answer. The name is
  // that of the last WriteDown, which must have come before.
  queue_.Count(asked_.back().what);
}

#pragma once
#include "engine/base/ref.h"

// What a request is answered through. It is called once, in a later frame, and skipped when its owner has ended:
//
//   Services::Get().adverts.Show("DailyChest", {this, [this](bool watched) { ... }});
template <class... Answer>
class Reply {
 public:
  Reply() = default;  // nobody waits for it
  Reply(std::nullptr_t) {}
  Reply(const Mortal* owner, std::function<void(Answer...)> call)
      : owner_(owner), owned_(true), call_(std::move(call)) {}
  template <class Call>
  requires std::is_invocable_v<Call, Answer...> Reply(Call call) : call_(std::move(call)) {}

  // Whoever asked has gone elsewhere: what should follow only while he waits is left undone.
  bool IsForgotten() const { return owned_ && !owner_; }
  void operator()(Answer... answer) const {
    if (call_ && !IsForgotten()) call_(std::forward<Answer>(answer)...);
  }

 private:
  Ref<const Mortal> owner_;
  bool owned_ = false;
  std::function<void(Answer...)> call_;
};

#pragma once
#include "engine/ui/pressable.h"
#include "services/Reply.h"

// What a press has asked the server for. It lies over the pressed button until the answer is there: that takes no
// second press, and shows after a moment that something is under way.
//
//   Clan::LeaveClan(AwaitedAnswer::To(button, [this] { Close(true); }));
//
// The player may go elsewhere meanwhile. With the button, its window or its scene the answer is forgotten: it opens and
// closes nothing any more. What it has brought is the business of the rules, and is his all the same.
class AwaitedAnswer : public Pressable {
 public:
  static constexpr float SEEN_AFTER = 0.3f, LONGEST = 20;  // seconds
  DESCRIBED_CLASS(AwaitedAnswer)

  template <class Then>
  class Taker;
  // The answer of any operation. `then` hears it, or an empty one when none comes in time. One that takes none is
  // called when the deed is done; why it is not, the player is told.
  template <class Then>
  static Taker<Then> To(Object& pressed, Then then) {
    if (!pressed.IsActive()) return {nullptr, std::move(then)};  // its page has been left already
    return {LieOver(pressed), std::move(then)};
  }
  static Taker<std::function<void()>> To(Object& pressed);  // nothing follows
  // For what has a limit of its own, and must be heard wherever the player is by then: whoever asked ends it.
  static AwaitedAnswer& LieOver(Object& pressed);
  void End() { object->Destroy(); }

  bool IsSeen() const { return GetClock().time - since_ >= SEEN_AFTER; }
  std::string Says() const override { return IsSeen() ? "..." : ""; }

 protected:
  void OnCreate() override;
  void OnDisable() override;
  void Draw(DrawContext& on) override;

 private:
  static bool IsDone(bool works, const std::string& why = "");
  double since_ = 0;
};

template <class Then>
class AwaitedAnswer::Taker {
 public:
  Taker(Ref<AwaitedAnswer> awaited, Then then) : awaited_(std::move(awaited)), then_(std::move(then)) {}
  template <class... Answer>
  operator Reply<Answer...>() const {
    auto take = [awaited = awaited_, then = then_](Answer... answer) {
      awaited->End();
      if constexpr (std::is_invocable_v<Then, Answer...>)
        then(std::forward<Answer>(answer)...);
      else if (IsDone(answer...))
        then();
    };
    if (awaited_) awaited_->After(LONGEST, [take] { take(std::decay_t<Answer>()...); });
    return {awaited_.Get(), take};
  }

 private:
  Ref<AwaitedAnswer> awaited_;
  Then then_;
};

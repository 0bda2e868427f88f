/*
 * Plays one life after another on the same folder and fate until one is done or fails, and returns
 * the fault, or nothing.
 */
#include "Lives.h"

#include <filesystem>

#include "Newcomer.h"

std::string Lives::Play() {
  // Static, so the counts outlast this object; PlayAgain goes past them.
  static auto pressed = Fate().pressed;  // in earlier cities
  fate_->pressed = pressed;
  std::string fault = Play(nullptr, whose_ == Whose::Newcomer ? Newcomer::STEPS : STEPS, seed_);
  pressed = fate_->pressed;
  return fault;
}

std::string Lives::Play(const Steps* steps, size_t count, uint32_t seed) {
  Clear();
  if (!city_.empty()) std::filesystem::copy(city_, folder_ + "/data", std::filesystem::copy_options::recursive);
  *fate_ = Fate{.isTaught = whose_ != Whose::Experienced, .pressed = fate_->pressed};
  fate_->chance = Random(seed).GetState();
  for (;;) {
    auto [code, death] = Live([&] {
      if (whose_ == Whose::Newcomer) return int(Newcomer(*fate_, folder_, steps, count).Live());
      return int(HastyPlayer(*fate_, folder_, steps, count).Live());
    });
    if (!death.empty()) return death;
    switch (End(code)) {
      case End::Done:
        return "";
      case End::Wrong:
        return fate_->fault;
      // This leaves only the switch, not the loop: the next life begins without the folder being
      // cleared or the chance seeded again.
      case End::DiesAndReturns:
        break;
      default:
        return "ended with " + std::to_string(code);
    }
  }
}

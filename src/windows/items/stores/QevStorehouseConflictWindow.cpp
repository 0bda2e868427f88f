/*
 * Asks whether a booster may be used while another of its type is running, and tells what the
 * running one does and how long it still lasts. The optional type_ is set while an answer is
 * awaited: it keeps the time running in OnFrame and lets Close answer no if the player gave none.
 * Listeners of OnConflictWindowClosed thus hear one answer for each question.
 */
#include "windows/items/stores/QevStorehouseConflictWindow.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/tasks/Task.h"
#include "engine/ui/text.h"
#include "rules/items/consumables/BoosterManager.h"
#include "rules/items/consumables/ConsumableItemPrefab.h"

Event<bool> QevStorehouseConflictWindow::OnConflictWindowClosed;

DESCRIBE(QevStorehouseConflictWindow) {
  type.Base<YesNoWindow>();
  FIELDS(PendingTimeText, BoosterInfoText);
}

namespace {
std::string Plain(float number) {
  char text[24];
  // Rounding to hundredths removes the remains of float arithmetic, and %.6g drops idle zeros:
  // 20.000005 becomes "20" and 12.5 stays "12.5".
  std::snprintf(text, sizeof text, "%.6g", double(std::round(number * 100) / 100));
  return text;
}
}  // namespace

std::string QevStorehouseConflictWindow::FormatTime(float seconds) {
  // A booster that has run out gives an empty text instead of a zero.
  return seconds <= 0 ? "" : Veltrin::TaskManaging::Task::LongTime(std::floor(seconds), false);
}
std::string QevStorehouseConflictWindow::GetPendingTimeText(BoosterType type) {
  return FormatTime(BoosterManager::GetPendingTime(type));
}

std::string QevStorehouseConflictWindow::GetInfo(const ConsumableBoosterPrefab& running) {
  const ConsumableBooster& kind = running.GetBoosterItemDefinition();
  switch (kind.boosterType) {
    case BoosterType::XP:
      // Here the value is a factor, so 1.25 is told as 25. For healing below it is the share
      // itself, and 0.25 gives 25.
      return "+" + VeltrinLocalization::Get("ACTIVE_XP_BOOSTER_INFO", {Plain((kind.value - 1) * 100)});
    case BoosterType::TRAINING:
      return VeltrinLocalization::Get("ACTIVE_TRAINING_BOOSTER_INFO");
    case BoosterType::HEALING:
      return "+" + VeltrinLocalization::Get("ACTIVE_HEALTH_BOOSTER_INFO", {Plain(kind.value * 100)});
    default:
      return "";
  }
}

void QevStorehouseConflictWindow::Open(const ConsumableBoosterPrefab& booster) {
  type_ = booster.GetBoosterItemDefinition().boosterType;
  // The running booster may have ended by now; then its text is empty.
  auto* running = BoosterManager::GetActiveBooster(*type_);
  BoosterInfoText->text = running ? GetInfo(*running) : "";
  PendingTimeText->text = GetPendingTimeText(*type_);
  YesNoWindow::Open([this](bool yes) { Answer(yes); }, "BOOSTER_CONFLICT_TITLE", "BOOSTER_CONFLICT", false, Yes::Ends);
}

void QevStorehouseConflictWindow::Answer(bool use) {
  // The type is cleared before the event goes out, so a Close that follows, even from a listener,
  // doesn't answer a second time.
  type_.reset();
  OnConflictWindowClosed.Raise(use);
}
// Also without an answer.
void QevStorehouseConflictWindow::Close(bool withAnimation) {
  if (type_) Answer(false);
  YesNoWindow::Close(withAnimation);
}
void QevStorehouseConflictWindow::OnFrame() {
  if (type_) PendingTimeText->text = GetPendingTimeText(*type_);
  YesNoWindow::OnFrame();
}

/*
 * Counts down in a pop-up and gives whoever opened it one answer, true only once the count has
 * reached zero.
 */
#include "windows/shop/AdvertWindow.h"

#include "engine/ui/text.h"

DESCRIBE(AdvertWindow) {
  type.Base<QevWindow>();
  FIELDS(seconds);
}

AdvertWindow::AdvertWindow() {
  popUpWindow = true;
  closeIfBackgroundIsClicked = false;
  m_lowFrameRate = false;
}

void AdvertWindow::Open(Answer answer) {
  Close(false);
  answer_ = std::move(answer);
  // Tick takes one off before it writes, so the first number shown is SECONDS, not one less.
  left_ = SECONDS + 1;
  QevWindow::Open();
  Every(1, [this] { Tick(); });
}

void AdvertWindow::OnDestroy() {
  if (Answer answer = std::exchange(answer_, nullptr)) answer(false);
}

void AdvertWindow::Tick() {
  if (!IsOpened()) return;
  seconds->text = std::to_string(--left_);
  if (left_ <= 0) Close(true);
}

void AdvertWindow::Close(bool withAnimation) {
  if (!IsOpened()) return;
  StopRoutines();
  QevWindow::Close(withAnimation);
  if (Answer answer = std::exchange(answer_, nullptr)) answer(left_ <= 0);
}

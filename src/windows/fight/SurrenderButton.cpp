/*
 * A button that needs two presses: the first swaps its label and fill for a question, the second,
 * within the time allowed, does the real click. The counter tells whether it is asking, and the
 * old look is kept until the question ends by timeout or disabling.
 */
#include "windows/fight/SurrenderButton.h"

#include "engine/ui/button.h"

DESCRIBE(SurrenderButton) {
  type.Base<VeltrinButton>();
  FIELDS(sureFill, sureLocalizationKey, timeToReset);
}

void SurrenderButton::OnClick() {
  if (!IsInteractable()) return;
  if (clicksCounter >= 1 && timeCounter == 0) return;  // no picture has asked yet
  if (clicksCounter >= 1) return VeltrinButton::OnClick();
  clicksCounter = 1;
  timeCounter = 0;
  Tile& tile = *Get<Tile>();
  oldLabel = std::exchange(tile.label, Words::Key(sureLocalizationKey));
  oldFill = std::exchange(tile.fill, sureFill);
  DefaultButtonSound::Play();
}

void SurrenderButton::OnFrame() {
  if (clicksCounter == 0) return;
  timeCounter += Step();
  // With 1 second allowed, a press after 0.6 s acts, while one after 1.1 s asks anew.
  if (timeCounter > timeToReset) StopAsking();
}

void SurrenderButton::OnDisable() {
  StopAsking();
  VeltrinButton::OnDisable();
}

void SurrenderButton::StopAsking() {
  Tile* tile = Get<Tile>();
  // Without a question there is no saved look, and restoring would blank the button.
  if (std::exchange(clicksCounter, 0) == 0 || !tile) return;
  tile->label = oldLabel;
  tile->fill = oldFill;
}

void SurrenderButton::SetLabel(const std::string& key) {
  (clicksCounter > 0 ? oldLabel : Get<Tile>()->label) = Words::Key(key);
}

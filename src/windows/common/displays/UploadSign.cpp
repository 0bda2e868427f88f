/*
 * Adds up the time of an upload and derives the icon's alpha from it. Under 0.4 seconds it stays
 * hidden, then it pulses between 0.4 and 1.
 */
#include "windows/common/displays/UploadSign.h"

#include "data/storage/SaveGameManager.h"
#include "engine/ui/image.h"

DESCRIBE(UploadSign) { type.Base<Component>(); }

void UploadSign::OnFrame() {
  constexpr float SEEN_AFTER = 0.4f, BEAT = 4;  // seconds; radians a second
  bool isUploading = SaveGameManager::Instance && SaveGameManager::Instance->IsUploading();
  seconds_ = isUploading ? seconds_ + Step() : 0;
  Get<Image>()->alpha = seconds_ < SEEN_AFTER ? 0 : 0.7f + 0.3f * std::sin(seconds_ * BEAT);
}

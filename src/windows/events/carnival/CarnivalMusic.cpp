/*
 * Switches the music when its window opens, and back once no window is left.
 */
#include "windows/events/carnival/CarnivalMusic.h"

#include "core/sound/SoundManager.h"
#include "engine/ui/canvas.h"
#include "windows/common/QevWindow.h"

DESCRIBE(CarnivalMusic) {
  type.Base<Component>();
  FIELDS(piece, after);
}

void CarnivalMusic::OnStart() {
  auto& window = *Get<QevWindow>();
  auto play = [this] { SoundManager::Instance()->PlayMusic(piece); };
  // The window may have opened before OnStart, and OnOpen would then be missed.
  if (window.IsOpened()) play();
  window.OnOpen.Add(this, play);
  // On the layer of all windows: this one sleeps while it is closed.
  window.OnClose.Add(this, [this] { object->Parent()->Get<Canvas>()->StartRoutine(EndWithAllWindows(after)); });
}

// Static and with its own copy of the clip, so it needs nothing from the component while it waits.
Routine CarnivalMusic::EndWithAllWindows(AssetRef<SoundClip> after) {
  while (QevWindow::GetUppermost()) co_await NextFrame();
  SoundManager::Instance()->PlayMusic(after);
}

#include "windows/events/carnival/CarnivalMusic.h"

#include "core/sound/SoundManager.h"
#include "windows/common/QevWindow.h"

DESCRIBE(CarnivalMusic) {
  type.Base<Component>();
  FIELDS(piece, after);
}

void CarnivalMusic::OnStart() {
  auto& window = *Get<QevWindow>();
  auto play = [](const AssetRef<SoundClip>& clip) { SoundManager::Instance()->PlayMusic(clip); };
  if (window.IsOpened()) play(piece);
  window.OnOpen.Add(this, [this, play] { play(piece); });
  window.OnClose.Add(this, [this, play] { play(after); });
}

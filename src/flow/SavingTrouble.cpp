#include "flow/SavingTrouble.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/storage/SaveGameManager.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/common/popups/TextWindows.h"
#include "windows/common/popups/YesNoWindow.h"

void SavingTrouble::Watch(SaveGameManager& saves) {
  saves.OnSavingFails.Add(&saves, [](bool fails) {
    auto text = [](const char* key) { return VeltrinLocalization::Get(key); };
    if (fails)
      QevWindow::Of<ErrorInfoWindow>().Open(text("SAVING_FAILS_TITLE"), text("SAVING_FAILS_MSG"));
    else
      ErrorMessageManager::Instance().ShowSuccess(text("SAVING_WORKS_AGAIN"));
  });
}

bool SavingTrouble::AsksBeforeLeaving(std::function<void(bool leaves)> answer) {
  static bool hasAsked = false;
  bool isAsking = hasAsked && QevWindow::Of<YesNoWindow>().IsSeen();
  hasAsked = !isAsking && SaveGameManager::Instance && SaveGameManager::Instance->IsSavingFailing();
  if (!hasAsked) return false;
  QevWindow::Of<YesNoWindow>().Open(std::move(answer), "SAVING_FAILS_TITLE", "SAVING_FAILS_LEAVE", false);
  return true;
}

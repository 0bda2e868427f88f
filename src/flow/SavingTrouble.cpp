/*
 * Tells the player when saves begin to fail and when they work again, and holds up his leaving
 * with a question while they still fail.
 */
#include "flow/SavingTrouble.h"

#include "core/texts/VeltrinLocalization.h"
#include "data/storage/SaveGameManager.h"
#include "engine/ui/surface.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/common/popups/TextWindows.h"
#include "windows/common/popups/YesNoWindow.h"

void SavingTrouble::Watch(SaveGameManager& saves) {
  saves.OnSavingFails.Add(&saves, [](bool fails) {
    auto text = [](const char* key) { return VeltrinLocalization::Get(key); };
    auto& notice = QevWindow::Of<ErrorInfoWindow>();
    const std::string title = text("SAVING_FAILS_TITLE");
    if (fails) return notice.Open(title, text("SAVING_FAILS_MSG"));
    // The window is shared, so its title shows whether it still holds this notice.
    if (notice.IsSeen() && notice.Get<Panel>()->title == title) notice.Close(true);  // it is true no more
    ErrorMessageManager::Instance().ShowSuccess(text("SAVING_WORKS_AGAIN"));
  });
}

bool SavingTrouble::AsksBeforeLeaving(std::function<void(bool leaves)> answer) {
  static bool hasAsked = false;
  // Whoever wants to leave again while the question is open is let go: isAsking clears hasAsked
  // and the caller gets false. Once it is closed, the next call asks anew.
  bool isAsking = hasAsked && QevWindow::Of<YesNoWindow>().IsSeen();
  hasAsked = !isAsking && SaveGameManager::Instance && SaveGameManager::Instance->IsSavingFailing();
  if (!hasAsked) return false;
  QevWindow::Of<YesNoWindow>().Open(std::move(answer), "SAVING_FAILS_TITLE", "SAVING_FAILS_LEAVE", false,
                                    YesNoWindow::Yes::Ends);
  return true;
}

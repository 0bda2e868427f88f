/*
 * Hands a wish for more hard coins to whoever listens to OnAsked, and shows an error when nobody
 * does.
 */
#include "windows/common/prices/HardCoinStore.h"

#include "core/texts/VeltrinLocalization.h"
#include "windows/common/popups/ErrorMessageManager.h"

Event<const std::string&> HardCoinStore::OnAsked;

void HardCoinStore::Open(const std::string& context) {
  if (OnAsked.HasHandlers()) return OnAsked.Raise(context);
  ErrorMessageManager::Instance().ShowError(VeltrinLocalization::Get("HARD_COINS_MISSING"));
}

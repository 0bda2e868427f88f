#include "windows/common/prices/HardCoinStore.h"

#include "core/texts/VeltrinLocalization.h"
#include "windows/common/popups/ErrorMessageManager.h"

void HardCoinStore::Open(const std::string& context) {
  if (OnAsked.HasHandlers()) return OnAsked.Raise(context);
  ErrorMessageManager::Instance().ShowError(VeltrinLocalization::Get("HARD_COINS_MISSING"));
}

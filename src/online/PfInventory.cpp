/*
 * Turns calls about items into requests to the backend and passes the results on. Consuming,
 * listing and buying hand the caller the backend's full result, while the two operations for the
 * staff go through Grant, which reduces it to a flag and a JSON text. No state is kept between
 * calls.
 */
#include "online/PfInventory.h"

#include "data/clan_wars/ClanWarHistory.h"
#include "engine/base/log.h"
#include "engine/files/background.h"
#include "services/Services.h"

namespace {
constexpr const char* CATALOG = "CharacterTest";

// Serves both kinds of request because their answers are turned into JSON here; after a failure
// the text is empty and the reason is found only in the log.
template <class Request>
void Grant(const Request& request, Reply<bool, const std::string&> answer) {
  Services::Get().backend.Ask(request, [answer](const auto& result) {
    if (result.IsSuccess())
      Log::Info("Item granted");
    else
      Log::Warning("Item not granted {0}", result.error.message);
    answer(result.IsSuccess(), result.IsSuccess() ? ToJson(result.answer) : "");
  });
}
}  // namespace

void PfInventory::ConsumeItem(const InventoryItem& item, Reply<const ConsumeItemResult&> answer) {
  // Catches a count that is missing, which also protects the dereference below. The caller still
  // gets an answer, as an InvalidRequest error, without a request being sent.
  if (!item.RemainingUses)
    return Background::OnMainThread([answer] {
      answer({{BackendErrorCode::InvalidRequest, "It can't be used up"}, {}});
    });
  ConsumeInventoryItem request;
  request.ItemInstanceId = item.ItemInstanceId;
  // Takes the whole count: an item with 3 uses left is sent with a ConsumeCount of 3.
  request.ConsumeCount = *item.RemainingUses;
  Services::Get().backend.Ask(request, std::move(answer));
}

void PfInventory::GetCatalogItems(const std::string& catalog,
                                  Reply<const BackendResult<::GetCatalogItems::Answer>&> answer) {
  Services::Get().backend.Ask(::GetCatalogItems{catalog}, std::move(answer));
}

void PfInventory::PurchaseItem(const CatalogItem& item, Reply<const BackendResult<::PurchaseItem::Answer>&> answer) {
  ::PurchaseItem request;
  request.ItemId = item.ItemId;
  request.VirtualCurrency = item.VirtualCurrency;
  // Price and currency are those of the item the caller holds; they aren't looked up again.
  request.Price = item.Price;
  request.CatalogVersion = item.CatalogVersion;
  Services::Get().backend.Ask(request, std::move(answer));
}

void PfInventory::GrantItemToUser(const std::string& playerId, const ClanRankEntryPoints& won,
                                  const std::string& itemId, Reply<bool, const std::string&> answer) {
  GrandItem request;
  request.playerID = playerId;
  // The field is a text that holds a JSON list, so even a single id is wrapped in one.
  request.items = ToJson(std::vector<std::string>{itemId});
  request.catalogID = CATALOG;
  request.Data = ToJson(won);
  Log::Info("Size of data: {0}", request.Data.size());
  Grant(request, std::move(answer));
}

void PfInventory::UpdateCustomDataItem(const std::string& playerId, const std::string& itemInstanceId,
                                       const std::string& data, Reply<bool, const std::string&> answer) {
  Grant(::UpdateCustomDataItem{playerId, itemInstanceId, data}, std::move(answer));
}

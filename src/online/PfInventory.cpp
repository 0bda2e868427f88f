#include "online/PfInventory.h"

#include "engine/base/log.h"
#include "engine/files/background.h"
#include "services/Services.h"

namespace {
constexpr const char* CATALOG = "CharacterTest";

struct RewardPoints {
  int points = 0, reward1 = 0, reward2 = 0, reward3 = 0;
  DESCRIBED(RewardPoints)
};
DESCRIBE(RewardPoints) { FIELDS(points, reward1, reward2, reward3); }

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
  if (!item.RemainingUses)
    return Background::OnMainThread([answer] {
      answer({{BackendErrorCode::InvalidRequest, "It can't be used up"}, {}});
    });
  ConsumeInventoryItem request;
  request.ItemInstanceId = item.ItemInstanceId;
  request.ConsumeCount = *item.RemainingUses;
  Services::Get().backend.Ask(request, std::move(answer));
}

void PfInventory::GrantItemToUser(const RankedMember& member, const std::string& itemId,
                                  Reply<bool, const std::string&> answer) {
  GrandItem request;
  request.playerID = member.playerId;
  request.items = ToJson(std::vector<std::string>{itemId});
  request.catalogID = CATALOG;
  request.Data = ToJson(RewardPoints{member.points, member.reward1, member.reward2, member.reward3});
  Log::Info("Size of data: {0}", request.Data.size());
  Grant(request, std::move(answer));
}

void PfInventory::UpdateCustomDataItem(const std::string& playerId, const std::string& itemInstanceId,
                                       const std::string& data, Reply<bool, const std::string&> answer) {
  Grant(::UpdateCustomDataItem{playerId, itemInstanceId, data}, std::move(answer));
}

#include "services/backend/NameRequests.h"

#include "engine/base/plain_text.h"
#include "services/backend/BackendServer.h"

DESCRIBE(ChangeUserName) { FIELDS(name); }
DESCRIBE(ChangeUserName::Answer) { FIELDS(name); }

namespace {
constexpr size_t LONGEST = 120;  // bytes

ChangeUserName::Answer Change(BackendCall& call, const ChangeUserName& request) {
  std::string name(Trim(request.name));
  if (name.empty()) name = "Unnamed";
  // Measured after trimming, so what Trim takes off doesn't count.
  if (name.size() > LONGEST) throw BackendFailure{BackendErrorCode::InvalidRequest, "No name can be so long"};
  call.data.Run("UPDATE accounts SET name = ? WHERE player = ?", {name, call.playerId});
  return {name};
}

const BackendRow<ChangeUserName> change(Change);
}  // namespace

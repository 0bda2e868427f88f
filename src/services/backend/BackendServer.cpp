#include "services/backend/BackendServer.h"

#include "engine/base/log.h"

std::map<std::string, BackendServer::Operation, std::less<>>& BackendServer::Operations() {
  static std::map<std::string, Operation, std::less<>> all;
  return all;
}

std::vector<std::string>& BackendServer::Tables() {
  static std::vector<std::string> all;
  return all;
}

BackendServer::BackendServer(const std::string& path) : data_(path) {
  data_.Together([this] {
    for (const std::string& table : Tables()) data_.Run(table);
  });
}

DateTime BackendServer::Now() const { return DeviceClock::UtcNow() - TimeSpan{deviceIsAhead_}; }

BackendServer::Response BackendServer::Serve(const std::string& playerId, const std::string& name,
                                             const std::string& values) {
  auto operation = Operations().find(name);
  if (operation == Operations().end())
    return {{BackendErrorCode::InvalidRequest, "No operation is named " + name}, {}, {}};
  if (operation->second.needsPlayer && playerId.empty())
    return {{BackendErrorCode::InvalidAuthToken, "Nobody is signed in"}, {}, {}};
  BackendCall call{*this, data_, playerId, {}};
  try {
    Response response;
    data_.Together([&] { response.answer = operation->second.handler(call, values); });
    response.signedInAs = call.signedInAs;
    return response;
  } catch (const BackendFailure& failure) {
    return {{failure.code, failure.message}, {}, {}};
  } catch (const std::exception& e) {
    Log::Error("[ERROR] The backend failed at {0}: {1}", name, e.what());
    return {{BackendErrorCode::Unknown, e.what()}, {}, {}};
  }
}

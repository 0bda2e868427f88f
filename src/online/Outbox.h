#pragma once
#include "data/player/CurrentGame.h"
#include "engine/base/log.h"
#include "engine/files/json.h"
#include "engine/files/preferences.h"
#include "online/QevOnlineManager.h"
#include "services/Backend.h"
#include "services/Services.h"
#include "services/UnderWay.h"

// Requests of one kind that count once and that no end of the game may lose. They wait on the device, each for the
// player who made it, until the server has answered them.
template <class Request>
class Outbox {
 public:
  using Answer = typename Request::Answer;
  using Requests = std::vector<Request>;
  // What the server refuses in one of these ways it refuses for good.
  Outbox(const char* key, std::vector<BackendErrorCode> refusals) : key_(key), refusals_(std::move(refusals)) {}

  // Of whoever plays.
  Requests Waiting() const { return Read(CurrentGame::UserId()); }
  void Add(Request request) {  // in place of the same one
    std::string player = CurrentGame::UserId();
    Requests all = Without(request.requestId, player);
    all.push_back(std::move(request));
    Write(all, player);
  }

  // One after the other; those that don't come through wait for the next call. The owner hears of each that counted.
  template <class Heard>
  void Send(Component& owner, Heard heard) {
    std::string player = CurrentGame::UserId();
    if (isSending_ || !QevOnlineManager::IsOnline()) return;
    Requests all = Waiting();
    if (all.empty()) return;
    isSending_.Begin();
    Services::Get().backend.Ask(
        all.front(), {&owner, [this, &owner, heard, player, sent = all.front()](const BackendResult<Answer>& result) {
                        isSending_.End();
                        bool isRefused = std::ranges::count(refusals_, result.error.code) > 0;
                        if (!result.IsSuccess() && !isRefused) return;
                        Write(Without(sent.requestId, player), player);
                        if (result.IsSuccess() && CurrentGame::UserId() == player) heard(sent, result.answer);
                        Send(owner, heard);
                      }});
  }

 private:
  // What nobody has his name on was kept for the only player that there was.
  std::string KeyOf(const std::string& player) const { return player.empty() ? key_ : key_ + "_" + player; }
  Requests Read(const std::string& player) const {
    Requests all = Stored(KeyOf(player));
    if (player.empty()) return all;
    for (Request& request : Stored(key_)) all.push_back(std::move(request));
    return all;
  }
  static Requests Stored(const std::string& key) {
    Requests all;
    std::string text = Preferences::GetText(key), fault;
    if (!text.empty() && !FromJson(text, all, &fault)) Log::Error("[ERROR] {0} are lost: {1}", key, fault);
    return all;
  }
  void Write(const Requests& all, const std::string& player) const {
    Preferences::Delete(key_);
    all.empty() ? Preferences::Delete(KeyOf(player)) : Preferences::SetText(KeyOf(player), ToJson(all));
    Preferences::Flush();
  }
  Requests Without(const std::string& requestId, const std::string& player) const {
    Requests all = Read(player);
    std::erase_if(all, [&](const Request& request) { return request.requestId == requestId; });
    return all;
  }

  std::string key_;
  std::vector<BackendErrorCode> refusals_;
  UnderWay isSending_;
};

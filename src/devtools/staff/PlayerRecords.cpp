/*
 * Fetches a player's game and profile from the server, copies them, backs them up and sends
 * changed ones in one request. Read turns the stored texts into records. Replace sends a record
 * together with the old state from before, and notes there what it has sent, so a second try has
 * to be given the same before to be recognised. ChangeStanding alters nothing but the standing, on
 * top of the one that it has just read.
 */
#include "devtools/staff/PlayerRecords.h"

#include "data/player/CurrentGame.h"
#include "data/player/PfGameData.h"
#include "data/serialization/CompactSave.h"
#include "data/serialization/QevSerializator.h"
#include "data/storage/SaveGameManager.h"
#include "devtools/staff/StaffDesk.h"
#include "engine/base/guid.h"
#include "engine/files/codec/compression.h"
#include "online/PackedSave.h"
#include "online/QevOnlineManager.h"
#include "online/Uploader.h"
#include "online/server/SnapshotRequests.h"
#include "services/backend/StaffRequests.h"

namespace {
// A deep copy by way of the serialized text, so it has only what is serialized; null stays null.
template <class T>
std::shared_ptr<T> CopyOf(const std::shared_ptr<T>& record) {
  return record ? QevSerializator<T>::Deserialize(QevSerializator<T>::Serialize(*record)) : nullptr;
}
}  // namespace

void PlayerRecords::Read(const std::string& playerId, std::function<void(PlayerRecords)> then,
                         std::function<void()> otherwise) {
  if (playerId.empty()) throw Cheats::Fault{"it is not said who"};  // it would be the staff's own
  StaffDesk::Get().Ask(
      GetUserData{playerId, {}},
      [playerId, then](const GetUserData::Answer& answer) {
        auto text = [&](const char* key) {
          auto found = answer.data.find(key);
          return found == answer.data.end() ? "" : found->second;
        };
        PlayerRecords read;
        read.id = playerId;
        std::string profile = text(QevOnlineManager::USER_INFO_KEY);
        *read.onServer = OnServer(profile);
        std::string packed = text(QevOnlineManager::SAVE_KEY);
        std::string game = packed.empty() ? "" : PackedSave::Unpack(packed);
        if (!game.empty()) read.game = QevSerializator<GameData>::Deserialize(game);
        // The packed save comes first; only if it is missing or can't be read is the game put
        // together from the other entries.
        if (!read.game) read.game = PfGameData::SetGameDataFromPlayFab(PfGameData::Join(answer.data));
        if (!profile.empty()) read.profile = QevSerializator<UserInfo>::Deserialize(profile);
        // Damaged means stored but unreadable: a player for whom neither text is stored has no
        // profile, yet isn't damaged.
        read.isDamaged = (!packed.empty() && !read.game) || (!profile.empty() && !read.profile);
        then(std::move(read));
      },
      std::move(otherwise));
}

PlayerRecords PlayerRecords::Copy() const {
  PlayerRecords copy = *this;
  copy.game = CopyOf(game);
  copy.profile = CopyOf(profile);
  return copy;
}

void PlayerRecords::SaveBackup(const std::string& name) const {
  if (!HasCity()) return;
  std::string prefix = name + "_";
  // A prefix such as from_A-1_ becomes from_A_1_. The cast is needed because isalnum must not be
  // given a negative char.
  for (char& c : prefix)
    if (!std::isalnum(uint8_t(c))) c = '_';  // players call themselves as they like
  SaveGameManager::SaveFile(*game, {.customPrefix = prefix});
  SaveGameManager::SaveFile(*profile, {.customPrefix = prefix});
}

void PlayerRecords::Replace(PlayerRecords& before, const Wishes& wishes, std::function<void()> then,
                            std::function<void()> otherwise) const {
  if (!HasCity()) throw Cheats::Fault{"he has no city on the server"};
  // Stays empty if the old city can't be read; the new one is sent all the same.
  OnlineMessageRecoveryData old;
  if (before.HasCity()) {
    old = OnlineMessageRecoveryData::Of(*before.game, *before.profile);
    before.game->FillExtraData(*before.profile);
    old.d = CompactSave::Serialize(*before.game);
    old.changeLog = {"Before a change by the staff"};
  }
  // These texts don't have the new date yet, so the sum depends on the records alone: sent again
  // unchanged, they keep requestId and sentAt, while a new sum brings new ones.
  std::string newProfile = QevSerializator<UserInfo>::Serialize(*profile),
              newGame = QevSerializator<GameData>::Serialize(*game);
  // Sent again after its answer got lost, the same city counts once.
  if (uint32_t sum = Crc32(newProfile + newGame); before.requestId.empty() || sum != before.sent)
    before.requestId = NewGuid(), before.sent = sum, before.sentAt = CurrentGame::ServerTime();
  // None of his devices takes it for the one that it has sent itself.
  UserInfo dated = *profile;
  dated.lastTimeWriteOnlineUtc = before.sentAt;
  newProfile = QevSerializator<UserInfo>::Serialize(dated);
  ReplaceCity request{.playerId = id,
                      .data = {{QevOnlineManager::USER_INFO_KEY, newProfile},
                               {QevOnlineManager::SAVE_KEY, PackedSave::Pack(newGame)},
                               {Uploader::KEY, Uploader::NOBODY}},
                      .profiles = before.onServer->All(),
                      .before = std::move(old),
                      .letsHimIn = wishes.letsHimIn,
                      .movedFrom = wishes.movedFrom,
                      .requestId = before.requestId};
  // Holds onServer itself, as before may be gone or replaced when the answer comes.
  auto sent = [then, onServer = before.onServer, newProfile](const auto&) {
    onServer->HasArrived(newProfile);
    then();
  };
  StaffDesk::Get().Change(request, sent, std::move(otherwise));
  // Comes after Change, so that nothing is noted as sent if that call throws.
  before.onServer->HasSent(newProfile);
}

void PlayerRecords::ChangeStanding(const std::string& playerId, std::function<void(PlayerStanding&)> change,
                                   std::function<void()> then, std::function<void()> otherwise) {
  // The standing that was read goes along with the changed one, and otherwise serves a failed read
  // as well as a failed change.
  auto send = [=](const GetPlayerAccount::Answer& account) {
    PlayerStanding standing = account.standing;
    change(standing);
    StaffDesk::Get().Change(
        SetPlayerStanding{playerId, standing, account.standing}, [then](const auto&) { then(); }, otherwise);
  };
  StaffDesk::Get().Ask(GetPlayerAccount{playerId}, send, otherwise);
}

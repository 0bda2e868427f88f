#include "rules/matches/definitions/MultiplayerEvent.h"

#include "data/matches/MatchSnapshot.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserInfo.h"
#include "data/pvp_events/MultiplayerEventData.h"
#include "data/storage/SaveGameManager.h"
#include "engine/base/log.h"

DESCRIBE(MultiplayerEvent) {
  type.Base<BaseMatch>();
  FIELDS(eventNameKey);
}

MultiplayerEvent* MultiplayerEvent::LoadEvent(const std::string& eventId) {
  std::string path = MULTIPLAYER_EVENTS_FOLDER + eventId;
  auto* event = !eventId.empty() && Assets::Exists(path) ? Assets::Load<MultiplayerEvent>(path) : nullptr;
  if (!event) Log::Error("[ERROR] There is no event {0}", path);
  return event;
}

namespace {
// Clockwise from above, counted from the side on which the defence stands when it is attacked.
float YRotation(quat rotation) {
  vec3 forward = rotation * vec3(0, 0, 1);
  float yaw = glm::degrees(std::atan2(forward.x, forward.z)) - 90;
  return 360 - (yaw < 0 ? yaw + 360 : yaw);
}
}  // namespace

std::shared_ptr<MultiplayerEventData> MultiplayerEvent::NewFromMatchSnapshot(MatchSnapshot& snapshot) {
  const BaseMatch* match = BaseMatch::Of(snapshot);
  if (!match) {
    Log::Error("BaseMatch can't be loaded for MatchSnapshot: {0}", snapshot.id);
    return nullptr;
  }
  auto defence = std::make_shared<MultiplayerEventData>();
  defence->eventId = match->GetName();
  if (const RoundSnapshot* round = snapshot.GetRoundSnapshot(0, true))
    for (size_t i = 0; i < round->fightersIds.size(); ++i)
      defence->fightersConfig.push_back({round->fightersIds[i], round->positions[i], YRotation(round->rotations[i])});
  return defence;
}

bool MultiplayerEvent::SaveDefence(MatchSnapshot& snapshot) {
  auto defence = NewFromMatchSnapshot(snapshot);
  auto* event = dynamic_cast<MultiplayerEvent*>(BaseMatch::Of(snapshot));
  UserInfo* user = CurrentGame::User();
  if (!defence || !event || !user || !CurrentGame::gameData) {
    Log::Error(
        "[ERROR] Servere error. There was an error creating a new MultiplayerEventData using the existing "
        "MatchSnapshot");
    return false;
  }
  DateTime now = CurrentGame::ServerTime();
  defence->RefreshDate(now);
  defence->RefreshSeasonIndex(event->GetCurrentSeasonConfigIndex(*user, now));
  CurrentGame::gameData->UpdateOrCreateMultiplayerEvent(defence);
  user->CreateMultiplayerEventIfNeeded(defence.get());
  if (SaveGameManager* saves = SaveGameManager::Instance) saves->SaveGameAndUpload(false, "Defensive Configuration");
  return true;
}

/*
 * Holds the one storage of each event: being static they outlast the scenes, so the rooms and the
 * game's flow can meet here without holding a reference to one another.
 */
#include "core/scenes/SceneSignals.h"

Event<const UserInfo&> SceneSignals::SceneInitialized;
Event<> SceneSignals::SceneExit;
Event<> SceneSignals::WantsHome;
Event<> SceneSignals::WantsMap;
Event<> SceneSignals::WantsClanWars;
Event<std::shared_ptr<MatchSnapshot>> SceneSignals::WantsCombat;
Event<std::shared_ptr<MatchSnapshot>> SceneSignals::WantsToExplore;
Event<std::shared_ptr<SerializableChainedMatch>, int> SceneSignals::WantsStage;
Event<const OpponentWish&> SceneSignals::WantsOpponent;
Event<std::shared_ptr<MatchResult>> SceneSignals::WantsReplay;
Event<std::shared_ptr<GameData>, std::shared_ptr<UserInfo>> SceneSignals::WantsVisit;

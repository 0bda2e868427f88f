#pragma once
#include "engine/world/component.h"

struct GrownPlayer;

// The way to another player's city and home again. Nothing of the visitor's own game changes: the other's city lives in
// the scene alone.
class VisitCityManager : public Component {
 public:
  static constexpr const char* ERROR_COMPATIBILITY_VERSION = "ERROR_COMPATIBILITY_VERSION_VISIT_CITY";
  static constexpr double LONGEST_ANSWER = 8;  // seconds
  static Ref<VisitCityManager> instance;

  // What a visitor may look into besides the buildings.
  bool viewFighters = true, viewStorehouse = true, viewArmory = true;
  DESCRIBED_CLASS(VisitCityManager)

  // From a ranking, a list of opponents, a clan. A later call takes the place of one that is still on its way; whoever
  // can't be visited is explained to the player, who stays where he is.
  static void VisitCity(const std::string& playerId, const std::string& actionDetail);
  static void VisitMyCityAsSpectator();
  static void LeaveCity();
  static bool IsVisiting() { return isVisiting; }

 protected:
  void OnCreate() override;

 private:
  Routine Visit(std::string playerId);
  static std::string Refusal(const std::string& playerId, const GrownPlayer* host);  // none when he can't be reached
  static inline bool isVisiting = false;
  RoutineHandle visit_;
};

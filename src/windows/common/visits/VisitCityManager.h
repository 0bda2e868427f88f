#pragma once
#include "engine/world/component.h"

struct GrownPlayer;

// The way to another player's city and home again. Nothing of the visitor's own game changes: the other's city lives in
// the scene alone.
class VisitCityManager : public Component {
 public:
  static constexpr const char* ERROR_COMPATIBILITY_VERSION = "ERROR_COMPATIBILITY_VERSION_VISIT_CITY";
  static Ref<VisitCityManager> instance;

  // What a visitor may look into besides the buildings.
  bool viewFighters = true, viewStorehouse = true, viewArmory = true;
  DESCRIBED_CLASS(VisitCityManager)

  // From a ranking, a list of opponents, a clan: from the row of that player there, if any. Whoever asks for another
  // city meanwhile sees only that. Whoever can't be visited is explained to the player, who stays where he is.
  static void VisitCity(const std::string& playerId, const std::string& actionDetail, Object* row = nullptr);
  static void VisitMyCityAsSpectator();
  static void LeaveCity();
  static bool IsVisiting();

 protected:
  void OnCreate() override;

 private:
  static std::string Refusal(const std::string& playerId, const GrownPlayer* host);  // none when he can't be reached
};

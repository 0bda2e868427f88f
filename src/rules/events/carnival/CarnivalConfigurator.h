#pragma once
#include "rules/events/SerializableCarnival.h"
#include "rules/events/carnival/SpinConfigurator.h"

class Object;

// Makes a live event's carnival ready, and checks authored ones. Every check tells all that is wrong: in the log, and
// in short at the end of the text.
class CarnivalConfigurator : public DataAsset {
 public:
  DESCRIBED_CLASS(CarnivalConfigurator)
  const SerializableCarnival& GetCarnival() const { return carnival; }
  void SetCarnival(const SerializableCarnival& authored) { carnival = authored; }
  bool isValid(std::string& error);  // chests are looked at only when its assets load

  // The event goes on either way.
  static void ConfigureRoulette(const std::string& tag, SerializableCarnival* carnival);
  static bool Configure(SerializableCarnival& carnival, std::string& error);
  static bool ConfigureChest(const SerializableCarnival& carnival, std::string& error);
  static bool ConfigureAssets(SerializableCarnival& carnival, std::string& error);
  static Object* GetCityPrefab(const SerializableCarnival& carnival);  // a template; none when it doesn't load

 private:
  SerializableCarnival carnival;
};

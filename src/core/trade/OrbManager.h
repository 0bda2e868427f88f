#pragma once
#include "data/items/OrbCollection.h"
#include "engine/base/colour.h"
#include "engine/base/event.h"

class Object;

// The player's orbs, which the sculptor makes statues of and clans share. They are counted in the saved game; every
// change goes through here.
class OrbManager {
 public:
  using OrbColor = ::OrbColor;
  using OrbSize = ::OrbSize;
  using Orbs = std::vector<OrbCollection>;
  // The orb's key, how many there were, how many came or went, and the object at which it happened, if any.
  static Event<const std::string&, int, int, Object*> OnOrbsModified;
  static constexpr const char* orbSound = "sounds/orb";

  static std::string GetKey(OrbColor color, OrbSize size) { return OrbCollection{color, size}.GetKey(); }
  static OrbColor GetOrbColor(const std::string& key);
  static OrbSize GetOrbSize(const std::string& key);
  static OrbCollection GetOrb(const std::string& key, int value) { return {GetOrbColor(key), GetOrbSize(key), value}; }

  static void Add(const std::string& key, int quantity, Object* source = nullptr);
  static void Add(const OrbCollection& orb, Object* source = nullptr) { Add(orb.GetKey(), orb.quantity, source); }
  // All of them, or none when there are too few of any. False then.
  static bool Substract(const std::string& key, int quantity, Object* source = nullptr);
  static bool Substract(const Orbs& resources, Object* source = nullptr);

  static int GetOrbQuantity(const std::string& key);
  static int GetOrbQuantity(OrbColor color, OrbSize size) { return GetOrbQuantity(GetKey(color, size)); }
  static int GetOrbDiff(const std::string& key, int quantity);  // below 0: so many are missing
  static bool HasEnoughOrbs(const std::string& key, int quantity) { return GetOrbDiff(key, quantity) >= 0; }
  static bool HasEnoughOrbs(const OrbCollection& orb) { return HasEnoughOrbs(orb.GetKey(), orb.quantity); }
  static bool HasEnoughOrbs(const Orbs& orbs);  // together, also where one kind stands twice

  static std::string GetSprite(OrbColor color, OrbSize size);
  static Colour GetColor(OrbColor color);
  // The statue that its colour goes into, and what that is good for.
  static std::string GetLocalizedColor(OrbColor color);
  static std::string GetLoclaizedDescription(OrbColor color, bool shortOne);
};

#pragma once
#include "data/items/RewardCollection.h"

// A kind of reward: what so many of it give, whether there is room for them, and what a card says.
class RewardSO : public DataAsset {
 public:
  std::string sprite;  // its icon
  std::string key;     // its name
  bool storeAsPendingIfErrorExist = false;

  // Gives as much of the line as there is room for, and answers how much that was.
  virtual int ApplyReward(const RewardCollection& reward, bool isPayment, Object* source) = 0;
  // Empty when the whole line, or with force some of it, can be given now; else what the player is told.
  virtual std::string CanApplyReward(const RewardCollection& reward, bool force) const { return ""; }
  // Takes the places that the line will need, so that the next one is told what is left. Until ReleaseReservedSpace.
  virtual void ReserveSpace(const RewardCollection& reward) {}
  virtual std::string GetStore() const { return ""; }  // the building that makes room for more; empty: none does
  virtual std::string GetSprite() const { return sprite; }
  virtual std::string GetAudioClip() const { return ""; }
  virtual std::string GetModel() const { return ""; }  // for a picture of the thing itself, where there is one
  virtual std::string GetLocalizedName() const;
  virtual Rarity GetRarity() const { return Rarity::R1; }        // of lines that leave it open
  virtual std::string GetResourcesPath() const { return path; }  // under which a saved bundle keeps it
  virtual bool StoreAsPendingIfErrorExist() const { return storeAsPendingIfErrorExist; }

  // Kinds of resources are known by their name alone. None, with an error, when there is no such kind.
  static RewardSO* Load(const std::string& path);
  static RewardSO* Of(const RewardCollection& reward);
  static const Type& StaticType();
  static void Describe(TypeBuilder<RewardSO>& type);
};

#pragma once
#include "data/gladiators/FighterData.h"
#include "engine/world/component.h"

class BaseMatch;

// The boss of a path, who stands on his mission until he is beaten.
class MapBossInfo : public Component {
 public:
  static Event<MapBossInfo&> OnSpeaks;  // until CloseDialog
  Ref<Object> bossAnchor;
  std::string bossDialogKey;
  DESCRIBED_CLASS(MapBossInfo)

  // False for a match without a boss. He comes some frames later.
  bool CreateBoss(BaseMatch& match);
  BaseMatch* Match() const { return match_; }
  const std::shared_ptr<FighterData>& Boss() const { return boss_; }
  Object* Model() const { return model_; }
  bool IsExpected() const { return !request_.empty(); }
  bool IsSpeaking() const { return isSpeaking_; }
  void ShowDialog();
  void CloseDialog();

 protected:
  void OnDisable() override;

 private:
  void Arrive(Object& model);
  BaseMatch* match_ = nullptr;
  std::shared_ptr<FighterData> boss_;
  std::string request_;
  bool isSpeaking_ = false;
  Ref<Object> model_;
};

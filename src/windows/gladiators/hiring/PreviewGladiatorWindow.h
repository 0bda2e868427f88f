#pragma once
#include "engine/ui/rows.h"
#include "windows/common/QevWindow.h"
#include "windows/gladiators/hiring/ClassOffer.h"

class FighterDetailSkill;
class HeroFigtherSO;
class HeroTokens;
class HeroUnlockButton;
class HighLightsStats;
class IconAndBarStats;
class Text;
class Thumbnail;
struct FighterData;

// What gladiators of a group are like, or a hero, before the player has one.
class PreviewGladiatorWindow : public QevWindow {
 public:
  using Gladiator = std::shared_ptr<FighterData>;
  DESCRIBED_CLASS(PreviewGladiatorWindow)
  void Open(const FighterTypeUnlockSO::Group& group);
  void Open(const HeroFigtherSO& hero);
  void Open() override;  // the last one again
  void Close(bool withAnimation) override;

  static const CharacterInfo* FindLook(const FighterTypeUnlockSO::Group& group);
  static Gladiator MakeExample(const FighterTypeUnlockSO::Group& group);  // none where nobody looks so
  static Gladiator MakeExample(const HeroFigtherSO& hero);
  static void DrawExample(Thumbnail& thumbnail, const Gladiator& fighter, const std::string& configId);

 protected:
  void OnCreate() override;

 private:
  static constexpr int SKILL_LEVEL = 3;  // that its skills are explained at
  void ShowHead(const Words& name, FighterTypes type, const std::string& descriptionKey);
  template <class Kind>
  void ShowStats(const Kind& kind);
  void ShowSkill(const std::string& name, bool passive);
  void ShowPicture(const Gladiator& example, const std::string& configId, bool isLocked, bool isForSale);
  Ref<Thumbnail> fighterImage;
  Ref<Text> infoText, unlockText, power, rank;
  Ref<Object> strength;  // of a hero as he would join
  Ref<Object> lockedImage;
  Ref<HeroTokens> heroResources;
  Ref<IconAndBarStats> lifeBar, speedBar, attackBar, defenseBar;
  Ref<HeroUnlockButton> unlockHeroButton;
  Ref<VeltrinButton> unlockClassButton;
  Ref<HighLightsStats> bestStat, worstStat;
  RowList<FighterDetailSkill> gladiatorSkillsTemplates;
  const FighterTypeUnlockSO::Group* unlockGroupContent = nullptr;  // one of these two
  const HeroFigtherSO* hero = nullptr;
};

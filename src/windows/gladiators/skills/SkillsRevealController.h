#pragma once
#include "core/trade/Offer.h"
#include "engine/ui/rows.h"
#include "windows/gladiators/skills/FighterDetailSkill.h"
#include "windows/gladiators/skills/FighterDetailSkillsReveal.h"
#include "windows/gladiators/skills/GladiatorSkillChoice.h"

class QevBuyHardButton;

// The skills of a gladiator as its pages show them. What the next active place will offer can be seen beforehand for
// hard coins.
class SkillsRevealController : public Component {
 public:
  using Gladiator = std::shared_ptr<FighterData>;
  static constexpr UnlockTypes SKILLS_IN_REVEAL_ORDER[] = {UnlockTypes::ActiveSkill1, UnlockTypes::ActiveSkill2};
  static constexpr int COSTS_TO_REVEAL_SKILLS_NORMAL_USER[] = {200, 200};
  static constexpr int COSTS_TO_REVEAL_SKILLS_VIP_USER[] = {0, 0};
  static constexpr int MIN_HQ_LEVEL_TO_REVEAL_SKILLS = 3;
  static constexpr int ACTIVE_PLACES = 2, PASSIVE_PLACES = 3;
  DESCRIBED_CLASS(SkillsRevealController)

  void ConfigSkills(const Gladiator& fighter);  // the places
  void Initialize(const Gladiator& fighter);    // what can be seen beforehand
  void ResetSkillReveals();
  void ToggleRevealButtons(bool on);

  static bool SkillRevealFeatureAvailable(const FighterData& fighter);
  // The second place, for whoever has not seen its pair yet: the first pair is told with it.
  static std::optional<int> GetNextRevealIndex(const FighterData& fighter);
  static int GetRevealCost(int revealIndex);
  static Offer OfferReveal(int revealIndex);
  static bool IsRevealed(const FighterData& fighter, int revealIndex);
  static std::optional<int> IsSkillUnlockRevealeded(const FighterData& fighter, UnlockTypes type);
  // The two that this place will offer; empty when they are not settled.
  static FighterSkills::Skills GetPair(FighterData& fighter, int revealIndex);
  struct Opening {
    int metaLevel = -1;  // none: it was never closed
    int skillLevel = 0;
  };
  static Opening GetOpening(const FighterData& fighter, UnlockTypes type);  // of a place for skills

 protected:
  void OnCreate() override;

 private:
  void ShowPlaces(RowList<FighterDetailSkill>& places, bool passive, int count);
  void ConfigureSkillRevealSlots();
  void RevealButtonClicked();
  RowList<FighterDetailSkill> m_activeSkillSlots, m_passiveSkillSlots;
  Ref<QevBuyHardButton> m_revealHardButton;
  Ref<Object> revealButtonsParent;
  Gladiator m_fighterData;
};

#pragma once
#include "core/FSM.h"
#include "engine/files/assets.h"
#include "engine/sound/clip.h"
#include "engine/ui/rows.h"
#include "windows/common/QevWindow.h"
#include "windows/gladiators/hiring/PresentationStates.h"
#include "windows/gladiators/widgets/StatDetail.h"

class Image;
class QevBuyHardButton;
class SkillsRevealController;
class StatueSO;
class Text;
struct FighterData;

// Presents each new gladiator or hero, a step after the other: the statue breaks, the gladiator is seen with all that
// it can do, chooses a skill if one is due, is kept or sold, gets a name and shows itself.
class GladiatorPresentationWindow : public QevWindow {
 public:
  using Gladiator = std::shared_ptr<FighterData>;
  bool openFighterWindowOnHire = true;  // on the gladiator; after a sale, the statues of the residence
  Ref<FSM> Fsm;
  GladiatorPresentationWindowIdleState nextStateSelector;
  GladiatorPresentationWindowOpenStatueState openStatueState;
  GladiatorPresentationWindowFirstPartState firstPartState;
  GladiatorPresentationWindowSelectSkillState selectSkillState;
  GladiatorPresentationWindowAddOrRetireState addOrRetireState;
  GladiatorPresentationWindowSelectNameState selectNameState;
  GladiatorPresentationWindowShowOffState showOffState;
  DESCRIBED_CLASS(GladiatorPresentationWindow)
  GladiatorPresentationWindow();

  // A recruit waits in the save from now on until it is kept, sold or replaced; its statue is taken in the same save.
  // Heroes and those who only show off belong to the player already.
  void Open(const Gladiator& shown, bool showOffMode, const StatueSO* fighterStatue, bool consumeStatue,
            bool hiringHero);
  void Open() override;  // back from below another window
  void Close(bool withAnimation) override;
  void DisableOpenAgainButtonForNextOpening() { m_openAgainButtonDisabled = true; }

 protected:
  void OnCreate() override;

 private:
  friend class PresentationState;
  friend class GladiatorPresentationWindowOpenStatueState;
  friend class GladiatorPresentationWindowFirstPartState;
  friend class GladiatorPresentationWindowSelectSkillState;
  friend class GladiatorPresentationWindowAddOrRetireState;
  friend class GladiatorPresentationWindowSelectNameState;
  friend class GladiatorPresentationWindowShowOffState;
  void ShowFacts();       // name, class, power, stats, skills
  void ConfigureStars();  // as many as there can be; some are filled
  Rect& FilledStar(int index) const;
  std::vector<Rect*> Facts() const;                                    // where they stand, in that order
  void ShowModel(std::function<void(Object& model)> ready = nullptr);  // on a later frame
  void PutOnStage(Object& model, const std::string& configId);
  void Hide(std::initializer_list<Object*> parts);
  void MoveStage(float share);  // from its place beside the facts, 0, to the middle of the screen, 1

  Ref<Image> renderTextureImage;
  Ref<Rect> stage, spotlight, darkBackground, nameParent, starsGroupParent, rightContent, skillsParent, buttons;
  Ref<Text> fighterNameLabel, classNameLabel, rankAndLevelLabel, powerLabel;
  Ref<Image> classIcon;
  RowList<StatDetail> fighterStatsDetails;
  Ref<SkillsRevealController> skillsRevealController;
  Ref<VeltrinButton> hireFighterButton, retireFighterButton, evolutionButton, shareButton, exitButton;
  Ref<QevBuyHardButton> reopenButton;

  Gladiator fighterData;
  const StatueSO* statue = nullptr;
  bool fighterSold = false, isKept = false;
  bool m_openAgainButtonDisabled = false;
  Ref<Object> cityFighter;  // its model
};

#pragma once
#include "core/FSM.h"
#include "data/gladiators/FighterData.h"
#include "windows/common/QevWindow.h"

class FighterDetailView;
class FighterEvolutionView;
class FighterPromoteView;
class Image;
class MoreInfoView;
class Text;

// The one window in which a gladiator or hero is looked at, a page at a time. It owns the model that turns in the
// page's picture.
class FighterWindow : public QevWindow {
 public:
  using Gladiator = std::shared_ptr<FighterData>;
  static constexpr const char* FIGHTER_THUMBNAIL_CONFIG_ID = "FIGHTER_WINDOW_3D";

  // What a page is to show: without a fighter the one that was shown last.
  struct PageEntry {
    Gladiator fighter;
    bool showBackButton = false;
    bool levelUpAnimation = false;
    bool newFighter = false;
  };
  class FighterDetailState : public FSM::FSMState {
   public:
    using Entry = PageEntry;
    FighterDetailState() { recursiveState = true; }
    void Init() override;
    void Enter(const FSMParameters& given) override;
    virtual void ReOpen() {}  // its window has come back to the top

   protected:
    Gladiator Fighter() const;
    FighterWindow* parent = nullptr;
  };
  class FighterViewState : public FighterDetailState {
   public:
    Event<> OnInitialize;  // the page is filled
    void Enter(const FSMParameters& given) override;
    void Exit(FSMState* nextState) override;
    void ReOpen() override;
  };
  class PromoteViewState : public FighterDetailState {
   public:
    bool isPromotion = false;
    void Enter(const FSMParameters& given) override;
    void Exit(FSMState* nextState) override;
    void ReOpen() override;
  };
  class MoreInfoViewState : public FighterDetailState {
   public:
    void Enter(const FSMParameters& given) override;
    void Exit(FSMState* nextState) override;
    void ReOpen() override;
  };
  class FighterEvolutionState : public FighterDetailState {
   public:
    void Enter(const FSMParameters& given) override;
    void Exit(FSMState* nextState) override;
  };
  FighterViewState fighterView;
  PromoteViewState promoteView;
  MoreInfoViewState moreInfoView;
  FighterEvolutionState evolutionState;
  Ref<FSM> Fsm;
  DESCRIBED_CLASS(FighterWindow)

  void OpenWithOwnedFighter(const Gladiator& fighter);
  void OpenMoreInfo(const Gladiator& fighter);
  void OpenEvolution(const Gladiator& fighter, bool backButton = false);
  // With the animation it celebrates the step that was just taken.
  void OpenPromoteFighter(const Gladiator& fighter, bool levelUpAnimation, bool backButton);
  void OpenPromoteFighterWithNewFighter(const Gladiator& fighter);  // celebrates it and asks for its name
  void OpenFighterWriteNameView(const Gladiator& fighter);          // and saves the name
  void Open() override;
  void Close(bool withAnimation) override;
  void OnBackTouch(Object&);

  const Gladiator& CurrentFighter() const { return currentFighter_; }
  void SetCurrentFighter(const Gladiator& fighter) { currentFighter_ = fighter; }
  // While something must be finished first, neither the cross nor a press beside the window closes it.
  void ToggleClosing(bool canClose);

  // On a later frame, in that image; it turns under the finger where the image has a DragButton.
  void InstantiateAndRenderFighter(const Gladiator& fighter, Image& picture,
                                   std::function<void(Object& model)> ready = nullptr);
  Object* FighterGO() const { return fighterGO_; }
  void RemoveFighter();

 protected:
  void OnCreate() override;

 private:
  void Show(FighterDetailState& state, PageEntry entry);
  void OnNameWritten(const std::string& name);
  void OnFighterReady(Object& model, Image& picture);
  Ref<FighterDetailView> detailPage;
  Ref<FighterPromoteView> promotePage;
  Ref<MoreInfoView> moreInfoPage;
  Ref<FighterEvolutionView> evolutionPage;
  Gladiator currentFighter_, renamed_;
  Ref<Object> fighterGO_;
  std::string fighterAsyncId;
};

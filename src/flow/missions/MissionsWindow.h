/*
 * Declares the window for picking a campaign mission and a difficulty, together with the three
 * kinds of row it fills. The rows are told through the flags of their Show what is open and what
 * is chosen, while the window keeps the chosen mission and difficulty in its own members.
 */
#pragma once
#include "data/enums/MatchDifficulties.h"
#include "engine/ui/rows.h"
#include "windows/common/QevWindow.h"

class Button;
class CampaignMatch;
class Image;
class SurfaceButton;
class Text;

// One mission in the list.
class MissionRow : public Component {
 public:
  void Show(const CampaignMatch& mission, bool isOpen, bool isChosen);
  DESCRIBED_CLASS(MissionRow)

 private:
  Ref<Text> title, stars;
  Ref<Image> state;
};

class DifficultyCard : public Component {
 public:
  void Show(const CampaignMatch& mission, MatchDifficulties difficulty, bool isOpen, bool isChosen);
  DESCRIBED_CLASS(DifficultyCard)

 private:
  Ref<Rows> stars;
  Ref<Text> difficulty, power;
  Ref<Image> state;
  Ref<Rect> won;
};

// A picture with how many there are of it.
class RewardPlace : public Component {
 public:
  void Show(const std::string& icon, const std::string& text);
  DESCRIBED_CLASS(RewardPlace)

 private:
  Ref<Image> picture;
  Ref<Text> amount;
};

// The missions of the campaign: what each asks for and brings, and the way into its arena.
class MissionsWindow : public QevWindow {
 public:
  void Open() override;
  DESCRIBED_CLASS(MissionsWindow)

 protected:
  void OnCreate() override;

 private:
  // Works from the whole list and a place in it, as a static function has no window to read the
  // current choice from.
  static bool IsOpen(const std::vector<CampaignMatch*>& all, size_t mission);
  bool IsOpen(MatchDifficulties difficulty) const;
  void Choose(int mission);
  void Choose(MatchDifficulties difficulty);
  void ShowMission();
  void ShowCosts();
  void Attack();

  RowList<MissionRow> missions;
  RowList<DifficultyCard> difficulties;
  RowList<RewardPlace> rewards, limits;
  Ref<Text> hint, team, advice;
  Ref<VeltrinButton> attack;

  std::vector<CampaignMatch*> all_;
  // Null in a new window, so whatever may run before the first choice has to allow for it.
  CampaignMatch* mission_ = nullptr;
  MatchDifficulties difficulty_ = MatchDifficulties::NORMAL;
};

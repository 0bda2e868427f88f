#pragma once
#include "engine/files/assets.h"
#include "engine/sound/clip.h"
#include "engine/ui/rows.h"
#include "windows/common/QevWindow.h"
#include "windows/gladiators/skills/SkillInfo.h"

// Lets the player choose one of some skills, or shows them beforehand. It lies over other windows; what the choice
// means is up to who asked.
class SkillSelectionWindow : public QevWindow {
 public:
  static constexpr const char* SKILL_REVEAL_TITLE_KEY = "REVEALED_SKILLS_WINDOW_TITLE";
  using Skills = std::vector<SkillScriptableObject*>;
  using SelectedCallback = std::function<void(SkillScriptableObject& skill, int level)>;
  DESCRIBED_CLASS(SkillSelectionWindow)
  SkillSelectionWindow();

  // The chosen one flies to the anchor, where there is one. The answer comes once, before the window closes.
  void Open(int level, SelectedCallback selected, Rect* targetAnchor, const Skills& skills);
  void OpenForPreview(int level, const Skills& skills);
  using QevWindow::Open;
  void Close(bool withAnimation) override;
  bool IsOpen() const { return IsOpened(); }

  AssetRef<SoundClip> skillSelectedSound = AssetRef<SoundClip>(std::string("sounds/skill-power"));

 private:
  void Show(int level, const Skills& skills, const std::string& titleKey);
  void OnSelect(int card);
  void Animate(SkillInfo& chosen);
  RowList<SkillInfo> skillInfoCopies;
  int skillLevel = 0;
  SelectedCallback callback_;
  Ref<Rect> targetSkillAnchor;
  bool skillSelected = false;
};

/*
 * Shows what a boss says at his anchor, and removes it once he no longer speaks. A press goes to
 * the boss, whose state then decides whether the dialog stays.
 */
#include "windows/map/BossDialog.h"

#include "core/texts/GladiatorName.h"
#include "engine/files/assets.h"
#include "engine/input/input.h"
#include "engine/ui/display.h"
#include "engine/ui/follow.h"
#include "engine/ui/text.h"
#include "engine/world/world.h"

DESCRIBE(BossDialog) {
  type.Base<Component>();
  FIELDS(text, speaker);
}

void BossDialog::ShowDialog(MapBossInfo& boss, Object& layer) {
  auto& made = *World::Get().Instantiate(*Assets::Template("layouts/BossDialog"), &layer).Get<BossDialog>();
  made.boss_ = boss;
  made.text->text = Words::Key(boss.bossDialogKey);
  made.speaker->text = ReadableName(*boss.Boss());
  Follow& follow = *made.Get<Follow>();
  follow.target = boss.bossAnchor;
  follow.Now();
}

void BossDialog::OnFrame() {
  if (boss_ && Input::Get().WasPressed(GetClock())) boss_->CloseDialog();
  // Also covers a boss who has gone meanwhile: the empty reference removes his words.
  if (!boss_ || !boss_->IsSpeaking()) object->Destroy();
}

#pragma once
#include "engine/ui/button.h"
#include "windows/clans/ClanFormFields.h"
#include "windows/clans/ClanWindow.h"

// Founds a clan, or changes the player's own.
class ClanWindowCreateContent : public ClanWindowBaseContent {
 public:
  DESCRIBED_CLASS(ClanWindowCreateContent)
  void Initialize(ClanWindow& window) override;
  void Show() override;

 private:
  void CreateEditClan(Object&);
  void RefreshButton();
  Ref<ClanFormFields> form;
  Ref<Button> createClanButton, cancelButton;  // in the window's foot
};

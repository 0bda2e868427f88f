#pragma once
#include "engine/ui/button.h"
#include "windows/clans/ClanFormFields.h"

// Founds a clan, or changes the player's own, in the popup about clans.
class UICreateClan : public Component {
 public:
  DESCRIBED_CLASS(UICreateClan)

 protected:
  void OnCreate() override;
  void OnEnable() override;

 private:
  void OnCreateButton(Object& pressed);
  Ref<ClanFormFields> form;
  Ref<Button> createButton;
  Ref<VeltrinButton> cancelButton;
};

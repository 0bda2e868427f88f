/*
 * Holds what a request for orbs is made of until it is sent: a colour, an amount and the words in
 * the text field.
 */
#pragma once
#include "data/enums/OrbColor.h"
#include "engine/ui/rows.h"
#include "engine/ui/surface.h"
#include "engine/ui/text.h"
#include "engine/ui/text_field.h"
#include "windows/common/QevWindow.h"

// Of which colour the clan is asked for orbs, and with what words.
class ClanOrbRequestWindow : public QevWindow {
 public:
  ClanOrbRequestWindow() { popUpWindow = true; }
  DESCRIBED_CLASS(ClanOrbRequestWindow)
  void Open(int amount);

 protected:
  void OnCreate() override;

 private:
  void Choose(OrbColor color);
  void OnSend(Object& pressed);
  SurfaceButton* ButtonOf(OrbColor color) const;
  Ref<SurfaceButton> blue, pink, orange, green;
  Ref<Text> whatFor, quantity;
  Ref<TextField> message;
  Ref<VeltrinButton> sendButton, cancelButton;
  // Outlasts a closing, so the next Open begins with the colour chosen last.
  OrbColor color_ = OrbColor::BLUE;
  int amount_ = 0;
};

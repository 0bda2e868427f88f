#pragma once
#include "data/clans/OrbRequest.h"
#include "data/items/OrbCollection.h"
#include "engine/ui/display.h"
#include "engine/ui/image.h"
#include "engine/ui/rows.h"
#include "engine/ui/text.h"
#include "windows/common/QevWindow.h"

// Orbs of one colour and size that the player has, or is about to give.
class ClanChatOrbsTemplate : public Component {
 public:
  enum class Refusal { NONE, TOO_FEW, LIMIT, NOTHING_THERE };
  std::function<void()> onTap;
  DESCRIBED_CLASS(ClanChatOrbsTemplate)
  void Initialize(const OrbCollection& orbs, Refusal refusal);  // none: an empty place

 protected:
  void OnCreate() override;

 private:
  Ref<Image> orbImage;
  Ref<Chip> value;
  Refusal refusal_ = Refusal::NONE;
};

// Orbs for somebody who asked: a touch puts one into the tray, a touch there takes it back. They stay the player's
// until he gives them.
class UIDonateOrbs : public QevWindow {
 public:
  UIDonateOrbs() { popUpWindow = true; }
  DESCRIBED_CLASS(UIDonateOrbs)
  void Open(const OrbRequest& request);

 protected:
  void OnCreate() override;

 private:
  static constexpr int PLACES = 5;  // no gift can have orbs of more kinds
  void Refresh();
  void HearWhatOthersGave();
  void Move(OrbCollection& kind, int by);
  int CurrentDonation() const;
  void OnDonateButtonClicked(Object&);
  RowList<ClanChatOrbsTemplate> orbsTemplate, donationTemplate;
  Ref<Text> orbsDonatedText, whatHeGets;
  Ref<VeltrinButton> donateButton;
  OrbRequest request_;
  std::vector<OrbCollection> chosen_;  // of each kind
  std::vector<OrbCollection*> tray_;   // those that he gives, as he took them up
};

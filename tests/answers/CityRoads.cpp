/*
 * Plays through what a single player does in and around his city, by pressing and writing on the
 * screen, and tests the outcome. A road has a name, a starting state, its steps and, where they
 * need it, a second lambda that sets the scene. Ask is given a button, a test that the task is
 * done, and often a way that leads to the button; Need names something that must come true before
 * the steps go on.
 */
#include "Road.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserInfo.h"
#include "engine/ui/toggle.h"
#include "engine/ui/words.h"
#include "rules/clans/Clan.h"
#include "rules/messages/OnlineMessagesController.h"
#include "services/Services.h"
#include "services/Support.h"

namespace {
using Player = PatientPlayer;

const Road renaming(
    "gives his city another name", Road::GROWN,
    [](Player& player) {
      player.Ask(
          "m_hardButton", [] { return CurrentGame::User()->GetUserName() == "Nova Carthago"; },
          [&] {
            player.Close();
            player.Press("options");
            player.Press("changeCityName");
            player.Write("m_inputText", "Nova Carthago");
          });
    },
    [](Player& player) {
      player.Cheat("Give", {"HardCoins", "500"});
    });

const Road visiting("visits another city", Road::GROWN, [](Player& player) {
  constexpr const char* SOMEBODY = "Nova Ursina";
  player.Ask(
      "visitCity", []() -> bool { return CurrentGame::isSpectator; },
      [&] {
        player.GoHome();
        player.Press("rankings");
        player.Need("the ranking", [] { return Player::Sees(SOMEBODY); });
        player.Press(SOMEBODY);
      });
  // isSpectator alone does not show that the other city is ready, so this is awaited before the
  // way back.
  player.Need("that city", WhatMustHold::IsHome);
  player.Ask("goBackButton", []() -> bool { return !CurrentGame::isSpectator; });
});

const Road comparing("looks at all rankings", Road::GROWN, [](Player& player) {
  player.Press("rankings");
  for (const char* tab : {"duelsButton", "localButton", "socialButton", "globalButton"}) {
    player.Press(tab);
    player.Pass(2);
  }
  // The global tab is pressed last, so the name is looked for there.
  player.Need("the ranking", [] { return Player::Sees("Nova Ursina"); });
});

const Road support("writes to the support", Road::GROWN, [](Player& player) {
  auto count = [] { return Services::Get().support.GetConversation().size(); };
  player.Ask(
      "sendButton", [&] { return count() > 0; },
      [&] {
        player.Close();
        player.Press("feedback");
        player.Write("letter", "My gladiator is lost");
      });
  // Ask is content with one letter or more. This gives a second one time to turn up, and then
  // there must be exactly one.
  player.Pass(5);
  if (count() != 1) throw Player::Stuck("he has written twice");
});

const Road hearing(
    "wants to hear of his clan's orders", Road::GROWN,
    [](Player& player) {
      // A toggle that is still waiting has no settled state, so what it shows does not count yet.
      auto isKnown = [] {
        auto seen = Player::Find("warOrdersPush");
        return seen && !seen->object->Get<Toggle>()->waiting;
      };
      auto isOn = [&] { return isKnown() && Player::Find("warOrdersPush")->object->Get<Toggle>()->IsOn(); };
      auto open = [&] {
        player.Close();
        player.Press("options");
        player.Press("Notifications");
        player.Until(isKnown);
      };
      // isOn needs the toggle to be found, so its page is opened before Ask.
      open();
      player.Ask("warOrdersPush", isOn, open);
    },
    [](Player& player) {
      player.Cheat("Clan");
      player.Need("a clan", Clan::HasClan);
    });

const Road travelling("goes to the map and back", Road::GROWN, [](Player& player) {
  player.Press("missions");
  player.Need("the map", [] { return Player::Sees("cityBtn"); });
  player.Pass(3);
  player.Press("cityBtn");
  player.Need("his city", WhatMustHold::IsHome);
});

const Road returning("comes back after an hour", Road::GROWN, [](Player& player) { player.Leave(3600); });

// Gives a borrowed pointer to the first letter with a gift, or null.
OnlineMessage* LetterWithGift() {
  for (auto& letter : OnlineMessagesController::GetMessages())
    if (OnlineMessagesController::HasGift(*letter)) return letter.get();
  return nullptr;
}
const Road gifts(
    "takes gifts out of his letters", Road::GROWN,
    [](Player& player) {
      while (OnlineMessage* letter = LetterWithGift()) {
        // The id is copied because the letter may be gone once its gift is taken. With gifts in
        // letters A and B, A is done when the first such letter is B; the loop ends when none is
        // left.
        std::string id = letter->id;
        player.Ask(
            "openGift", [&] { return !LetterWithGift() || LetterWithGift()->id != id; },
            [&] {
              player.Close();
              player.Press("messages");
              player.Press(Words::Key(LetterWithGift()->titleKey).Get());
            });
        player.Close();
      }
    },
    [](Player& player) {
      // The clock moves before the check for messages, so that the check sees the later date.
      DeviceClock::Advance(TimeSpan::Days(8));
      OnlineMessagesController::Instance->ForceCheckForNewOnlineMessages();
      player.Need("gifts", LetterWithGift);
    });
}  // namespace

#pragma once
#include "engine/base/event.h"
#include "services/Reply.h"

// Texts, pictures and links that leave the game.
class Sharing {
 public:
  virtual ~Sharing() = default;
  virtual void Share(std::string text, std::string picturePath, Reply<bool> shared) = 0;
  virtual void Mail(std::string to, std::string subject, std::string body) = 0;
  // False for anything but web and mail addresses.
  virtual bool OpenLink(std::string address) = 0;

  Event<const std::string&> onOpen;  // for whoever can show it
};

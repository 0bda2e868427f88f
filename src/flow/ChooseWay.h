#pragma once
#include "online/AuthenticateRequest.h"

// Which city goes on once the server has been asked who plays: the device's, or the one that the server keeps.
enum class Way {
  Offline,       // the device's, without the server: it lets nobody in, or its city can't be read
  Wait,          // he has to update or to make room first, and is told so by the next step
  SaveOwnFirst,  // he is asked as soon as the server has all that he did here
  Stay,          // the device's
  TakeOnline,    // the server's, without a question
  AskWhich,      // something would be lost by either: the player says it
  AskForAccount  // the same, and the server's is another one, to which an account leads
};

// What the server can't know.
struct CityOnDevice {
  bool isNew = false;         // nobody has played it
  bool isUntouched = false;   // it has come from the server, and nobody has entered it yet
  bool isOnlineOne = false;   // it is the one that the server keeps, gone on with
  bool isSent = false;        // the server has all of it, or can never get it
  bool hasSignedOut = false;  // its player has, just now, of the account that led to it
  bool mustWait = false;      // for room, or for a newer version of the game: no other one can be taken
};

Way ChooseWay(const AuthenticateRequest& login, const CityOnDevice& here);

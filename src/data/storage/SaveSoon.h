#pragma once
#include "services/Reply.h"

// Whoever changes records asks for their save with one of these. It is written at the end of the frame: what changes in
// one go is saved whole or not at all. Nothing where nobody saves.
//
// A deed with a name is also uploaded after three quiet seconds, unless the server has had the game lately, and counted
// under that name.
void SaveSoon(const std::string& deed = "");
// What others see, or what was paid for with money: the server has it at once.
void SaveAndUploadSoon(const std::string& deed = "");
// Saves as well. The answer comes once what the records hold now is safe on the device; never, when the game ends
// before.
void WhenSaved(Reply<> then);
// Uploads as well, and answers once the server has it, too. Whoever gives the player something for good waits for this
// before he forgets it: the player may go on with the city that the server has.
void WhenUploaded(Reply<> then);

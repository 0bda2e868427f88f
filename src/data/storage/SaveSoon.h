#pragma once

// Saves the game on the device with the next frame. Nothing where nobody saves.
void SaveSoon();
void SaveAndUploadSoon();  // what the server should know as well

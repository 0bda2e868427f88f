// The player's records as they are, all of them.
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserInfo.h"
#include "data/player/UserLocalData.h"
#include "devtools/RecordForm.h"

namespace {
// Keeps the address of the shared pointer, not a copy of it, so a record that is replaced later is
// shown as the new one. The pointer itself must therefore outlive the page.
template <class T>
Panel::Row RecordRow(const std::string& label, const std::shared_ptr<T>* record) {
  return RecordForm::ValueRow(label, Place::Of<T>([record] { return record->get(); }));
}

PANEL("Records") {
  return {RecordRow("Saved game", &CurrentGame::gameData),
          RecordForm::ValueRow("Profile", Place::Of<UserInfo>(&CurrentGame::User)),
          RecordRow("This device", &CurrentGame::userSaveGame)};
}
}  // namespace

/*
 * Signs a staff member in on the server session named "staff" and keeps isStaff_, the flag without
 * which Ask refuses every request. SignIn logs in with an id made from the key, then CheckStaff
 * asks for that account, and only a successful answer sets the flag. Employ takes a longer way: it
 * logs in as new, lets the server employ that id in the background, and then runs SignIn. Whether
 * he may write is a preference, apart from being signed in.
 */
#include "devtools/staff/StaffDesk.h"

#include "devtools/DeveloperMenu.h"
#include "engine/base/plain_text.h"
#include "engine/files/background.h"
#include "engine/files/codec/secrets.h"
#include "engine/files/codec/text_codes.h"
#include "engine/files/preferences.h"
#include "engine/ui/words.h"
#include "engine/world/world.h"
#include "services/Services.h"
#include "services/backend/BackendServer.h"
#include "services/backend/PlayerRequests.h"
#include "services/backend/StaffRequests.h"

DESCRIBE(StaffDesk) { type.Base<Component>(); }

namespace {
constexpr size_t SHORTEST_KEY = 8;

// The same key has to give the same id each time, so a change to the prefix or the hash would shut
// out everybody who was employed before.
LoginWithCustomID LoginOf(const std::string& key, bool isNew) {
  if (key.size() < SHORTEST_KEY) throw Cheats::Fault{"a key has at least 8 letters"};
  return {"staff:" + ToHex(Sha256("carvalon staff " + key)), isNew};  // the server does not learn the key itself
}
}  // namespace

// Made on first use, on the object of the DeveloperMenu, which therefore has to be in the world
// already.
StaffDesk& StaffDesk::Get() {
  if (auto* desk = World::Get().Find<StaffDesk>()) return *desk;
  return World::Get().Find<DeveloperMenu>()->object->Add<StaffDesk>();
}

BackendStandIn& StaffDesk::ServerHere() {
  auto* here = dynamic_cast<BackendStandIn*>(&Services::Get().backend);
  if (!here) throw Cheats::Fault{"the server is not on this machine"};
  return *here;
}

void StaffDesk::OnCreate() {
  session_ = &ServerHere().WayOf("staff");
  isStaff_ = session_->IsSignedIn();
  // Without a stored value it is 0, the preview. A session that is still signed in keeps the
  // server it is on.
  if (!isStaff_) session_->UsePreview(Preferences::GetInt(SERVER_KEY, 0) < 1);
}

void StaffDesk::SetPreviewMode(bool preview) {
  if (IsSignedIn()) throw Cheats::Fault{"sign out first"};
  Preferences::SetInt(SERVER_KEY, preview ? 0 : 1);
  session_->UsePreview(preview);
}

bool StaffDesk::CanWrite() { return Preferences::GetInt(WRITE_KEY, 1) > 0; }

// Whoever went to the staff's page for it would have to drop what he has written.
void StaffDesk::RefuseToWrite() {
  auto write = [] {
    Panel::Back();
    Preferences::SetInt(WRITE_KEY, 1);
  };
  Open({"Read only", [write] {
          return std::vector<Panel::Row>{{"From now on what you send is changed at once", {}, {{"Write", write}}}};
        }});
  // The throw stops Change before it gets to Ask, so nothing is sent. Pressing "Write" doesn't
  // repeat the request: he has to send it again.
  throw Cheats::Fault{"you are only looking: choose \"Write\" first"};
}

void StaffDesk::Open(const Panel& panel) {
  StaffDesk& desk = Get();
  // Outside an answer it opens at once. Within one, Turns() has to be what Send kept when he
  // asked: asked at 4 and now at 5, the page is dropped.
  if (!desk.isAnswered_ || desk.page_ == QevWindow::Of<DeveloperWindow>().Turns()) Panel::Open(panel);
}

void StaffDesk::MustHaveTexts(const std::vector<std::string>& keys) {
  for (const std::string& key : keys) {
    Words::Key(key).Get();  // which also looks for it
    if (!key.empty() && Language::IsMissing(key)) throw Cheats::Fault{"there is no text with the key " + key};
  }
}

std::string StaffDesk::Unsent(size_t changes) {
  return changes ? Counted(changes, "change") + (changes == 1 ? " is" : " are") : "";
}

void StaffDesk::SignIn(const std::string& key) {
  // Comes before the key is looked at, so a key that is too short or unknown leaves nobody signed
  // in.
  SignOut();
  Tell("Asking the server ...");
  session_->Ask(LoginOf(key, false), {this, [this](const auto& login) {
                                        if (login.IsSuccess()) return CheckStaff();
                                        bool isUnknown = login.error.code == BackendErrorCode::AccountNotFound;
                                        Tell(isUnknown ? "Nobody has this key on this server" : login.error.message);
                                      }});
}

// Only the staff is told anything of an account. Whoever has signed in anew by then is asked about again.
void StaffDesk::CheckStaff() {
  std::string id = Id();
  if (id.empty()) return;
  session_->Ask(GetPlayerAccount{id}, {this, [this, id](const auto& account) {
                                         // The id was kept when asking; an answer about an earlier
                                         // account must not sign the present one in or out.
                                         if (id != Id()) return;
                                         if (!account.IsSuccess()) SignOut();
                                         isStaff_ = account.IsSuccess();
                                         Tell(isStaff_ ? "You are signed in as " + Id() : account.error.message);
                                         Refresh();
                                       }});
}

void StaffDesk::SignOut() {
  session_->SignOut();
  isStaff_ = false;
}

void StaffDesk::Employ(const std::string& key) {
  Send(LoginOf(key, true), [this, key](const LoginWithCustomID::Answer& login) {
    // SignIn has to wait until the server has employed him, or CheckStaff would find no staff. The
    // desk may be gone by then, hence the Ref that is tested.
    Background::Run([&server = session_->Server(), id = login.playerId] { server.Employ(id); },
                    [self = Ref(this), key] {
                      if (self) self->SignIn(key);
                    });
  });
}

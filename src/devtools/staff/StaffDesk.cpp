#include "devtools/staff/StaffDesk.h"

#include "devtools/DeveloperMenu.h"
#include "engine/files/background.h"
#include "engine/files/preferences.h"
#include "engine/world/world.h"
#include "services/Services.h"
#include "services/backend/BackendServer.h"
#include "services/backend/PlayerRequests.h"
#include "services/backend/StaffRequests.h"
#include "services/standins/BackendStandIn.h"

DESCRIBE(StaffDesk) { type.Base<Component>(); }

namespace {
constexpr size_t SHORTEST_KEY = 8;

BackendStandIn& ServerHere() {
  auto* here = dynamic_cast<BackendStandIn*>(&Services::Get().backend);
  if (!here) throw Cheats::Fault{"the server is not on this machine"};
  return *here;
}

LoginWithCustomID LoginOf(const std::string& key, bool isNew) {
  if (key.size() < SHORTEST_KEY) throw Cheats::Fault{"a key has at least 8 letters"};
  return {"staff:" + key, isNew};
}
}  // namespace

StaffDesk& StaffDesk::Get() {
  if (auto* desk = World::Get().Find<StaffDesk>()) return *desk;
  return World::Get().Find<DeveloperMenu>()->object->Add<StaffDesk>();
}

void StaffDesk::OnCreate() { session_ = &ServerHere().OpenSession(); }

std::string StaffDesk::Id() const { return isStaff_ ? session_->PlayerId() : ""; }
bool StaffDesk::CanWrite() { return Preferences::GetInt(WRITE_KEY, 1) > 0; }

void StaffDesk::SignIn(const std::string& key) {
  SignOut();
  Send(LoginOf(key, false), [this](const LoginWithCustomID::Answer& login) {
    Send(GetPlayerAccount{login.playerId}, [this](const auto&) {  // which only the staff is told
      isStaff_ = true;
      Tell("You are signed in as " + session_->PlayerId());
    });
  });
}

void StaffDesk::SignOut() {
  session_->SignOut();
  isStaff_ = false;
}

void StaffDesk::Employ(const std::string& key) {
  BackendStandIn& here = ServerHere();
  Send(LoginOf(key, true), [this, key, &here](const LoginWithCustomID::Answer& login) {
    Background::Run([&server = here.Server(), id = login.playerId] { server.Employ(id); },
                    [self = Ref(this), key] {
                      if (self) self->SignIn(key);
                    });
  });
}

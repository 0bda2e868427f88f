#pragma once
#include "online/AuthenticateRequest.h"
#include "services/Reply.h"

// The way in for a device without an id of its own: by a user name and a password that are made once and kept in the
// data folder, where only the owner of the device can read them.
namespace UserNameLogin {
// With the stored name and password; where none are stored, or nobody has that name yet, an account is made.
void Authenticate(Reply<const AuthenticateRequest&> answer);
}  // namespace UserNameLogin

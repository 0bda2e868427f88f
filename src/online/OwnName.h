#pragma once

namespace OwnName {
// Others see the name that the player's city has had since its first day. The server hears of it when it is another.
void Tell();
}  // namespace OwnName

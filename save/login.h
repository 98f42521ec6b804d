// The account on the game server: signing in, and what its answer changes here.
//
// The server hears of runs, but not of what the menu sells and raises. So what the player has on this phone counts, and
// an answer takes nothing of it back. Its copy takes the place of everything when an account comes that was never here,
// and when a phone hears of an account for the first time, or again, and that copy has got further. Whoever signs in
// again finds what was left here: Player::ChangeAccount.
#pragma once

#include <functional>

#include "save/doors.h"

namespace LocalSave {

using Done = std::function<void()>;

// Start-up: signs in at the publisher, then at the game server. Goes on whatever they answer.
void DoLogin_Start(Done done);
void DoLogin(GameServer::Mode mode, Done done);
bool TakesOver(const GameProtocol::CRespUserLoginPacket& reply);  // it replaces what is here
// Applies a reply; without one only goes on.
void DoLoginCallBack(const GameProtocol::CRespUserLoginPacket* reply, const Done& done);

// Has the player signed in with another account meanwhile? The reply of that one is then to be taken over, if the
// player agrees. Without an answer nothing is called.
using LoginTried = std::function<void(bool sameAccount, const GameProtocol::CRespUserLoginPacket* reply)>;
void TryLogin(LoginTried done);
void TryLoginServer(LoginTried done);

}  // namespace LocalSave

/*
 * Carries match messages as JSON text over one web socket. Incoming texts wait in heard_ until
 * Deliver parses them on the main queue, drops those of strangers, keeps the latest of each kind
 * and calls onMessage. Closing from this side throws the waiting texts away and does not call
 * onEnd; an end from elsewhere delivers them first and then calls it.
 */
#include "modes/match/match_connection.h"

#include "core/debugger.h"
#include "engine/json.h"
#include "engine/numbers.h"
#include "engine/threads.h"

void MatchConnection::Connect(const std::string& address) {
  if (webSocket_) return;
  mState_ = ConnectState::eConnecting;
  // The opponent is fixed anew on each connection; an id left from the last one would shut out the
  // new player.
  otheruserid_.clear();
  webSocket_ = std::make_unique<engine::WebSocket>();
  webSocket_->onOpen = {this, &MatchConnection::Opened};
  webSocket_->onText = {this, &MatchConnection::Received};
  webSocket_->onBinary = [](const std::string& bytes) { Debugger::Log(engine::ToText(bytes.size()) + " bytes"); };
  webSocket_->onClosed = {this, [this](const std::string& reason) { Ended("onclose " + reason); }};
  webSocket_->onError = engine::Bound(this, [this](const engine::WebSocketError& error) {
    std::string answer = error.status == 0 ? std::string()
                                           : "Status Code from Server: " + engine::ToText(error.status) +
                                                 " and Message: " + error.reason;
    Ended("OnError " + answer);
  });
  webSocket_->Connect(address);
}

void MatchConnection::Opened() {
  Debugger::Log("connected");
  mState_ = ConnectState::eConnected;
  Send(MatchMessageType::eUserComeIn);
}

void MatchConnection::Close() {
  if (!webSocket_) return;
  // Has to come before the reset, since Send does nothing without an open socket.
  Send(MatchMessageType::eUserLeave);
  webSocket_.reset();
  heard_.clear();
  mState_ = ConnectState::eClose;
}

bool MatchConnection::IsSilent() const {
  constexpr double kLongestAnswer = 2.5;
  return webSocket_ && webSocket_->SecondsOfSilence() > kLongestAnswer;
}

void MatchConnection::Ended(const std::string& why) {
  Debugger::Log(why);
  Deliver();  // what was said last still counts
  // A handler called by Deliver may have closed the connection itself; then onEnd is not called.
  if (!webSocket_) return;
  webSocket_.reset();
  mState_ = ConnectState::eClose;
  if (onEnd) onEnd();
}

void MatchConnection::Send(MatchMessageType type, int arg) {
  if (!webSocket_ || !webSocket_->IsOpen()) return;
  Player player = me ? me() : Player();
  std::string id = engine::ToText(player.id);
  // A player without a name is announced by id: "17" for id 17.
  myname_ = player.name.empty() ? id : player.name;
  webSocket_->Send(engine::WriteJson(engine::JsonFrom(MatchMessage{myname_, id, int16_t(type), arg, 0})));
}

std::optional<MatchMessage> ReadMatchMessage(const std::string& text) {
  constexpr size_t kLongest = 4096, kLongestName = 48;
  auto json = text.size() > kLongest ? std::nullopt : engine::ParseJson(text);
  MatchMessage message;
  std::vector<std::string> problems;
  if (!json || !engine::ReadJson(*json, message, &problems) || !problems.empty()) return std::nullopt;
  std::string& name = message.nickname;
  std::erase_if(name, [](char c) { return uint8_t(c) < ' '; });  // it stands on one line
  if (name.size() > kLongestName) {
    // Steps back from a UTF-8 continuation byte to the start of its letter. If a three-byte letter
    // begins at byte 47, byte 48 is a continuation, so the name is cut to 47 bytes.
    size_t end = kLongestName;
    while (end > 0 && (uint8_t(name[end]) & 0xc0) == 0x80) --end;  // not within a letter
    name.resize(end);
  }
  return message;
}

void MatchConnection::Received(const std::string& text) {
  constexpr size_t kMost = 200;
  // Only the first text in an empty queue posts a delivery; the later ones are taken along by it.
  if (heard_.empty()) {
    engine::MainQueue::Get().Post([me = engine::Ref<MatchConnection>(this)] {
      if (me) me->Deliver();
    });
  }
  heard_.push_back(text);
  // Beyond 200 waiting texts the oldest goes first.
  if (heard_.size() > kMost) heard_.pop_front();
}

void MatchConnection::Deliver() {
  std::vector<MatchMessage> last;
  // The queue is emptied before any handler runs, so a handler may call Close, which clears
  // heard_, without disturbing this loop.
  for (const std::string& text : std::exchange(heard_, {})) {
    auto message = ReadMatchMessage(text);
    if (!message) continue;
    if (!message->userid.empty()) {  // the first who gives a name stays the opponent
      if (otheruserid_.empty()) otheruserid_ = message->userid;
      if (otheruserid_ != message->userid) continue;
    }
    // A newer message replaces the older of its kind and moves to the end: score 5, dead, score 7
    // becomes dead, score 7.
    std::erase_if(last, [&](const MatchMessage& one) { return one.msgtype == message->msgtype; });
    last.push_back(std::move(*message));
  }
  for (const MatchMessage& message : last) {
    // Asked before each call, because the handler of an earlier message may have closed the
    // connection.
    if (webSocket_ && onMessage) onMessage(message);
  }
}

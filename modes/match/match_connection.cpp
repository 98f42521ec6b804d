#include "modes/match/match_connection.h"

#include "core/debugger.h"
#include "engine/json.h"
#include "engine/numbers.h"

void MatchConnection::Connect(const std::string& address) {
  if (webSocket_) return;
  mState_ = ConnectState::eConnecting;
  otheruserid_.clear();
  webSocket_ = std::make_unique<engine::WebSocket>();
  webSocket_->onOpen = {this, &MatchConnection::Opened};
  webSocket_->onText = {this, &MatchConnection::Received};
  webSocket_->onBinary = [](const std::string& bytes) { Debugger::Log(engine::ToText(bytes.size()) + " bytes"); };
  webSocket_->onClosed = {this, [this](const std::string& reason) { Ended("onclose " + reason); }};
  webSocket_->onError = {this, [this](const engine::WebSocketError& error) {
                           std::string answer = error.status == 0 ? std::string()
                                                                  : "Status Code from Server: " +
                                                                        engine::ToText(error.status) +
                                                                        " and Message: " + error.reason;
                           Ended("OnError " + answer);
                         }};
  webSocket_->Connect(address);
}

void MatchConnection::Opened() {
  Debugger::Log("connected");
  mState_ = ConnectState::eConnected;
  Send(MatchMessageType::eUserComeIn);
}

void MatchConnection::Close() {
  if (!webSocket_) return;
  Send(MatchMessageType::eUserLeave);
  webSocket_.reset();
  mState_ = ConnectState::eClose;
}

void MatchConnection::Ended(const std::string& why) {
  Debugger::Log(why);
  webSocket_.reset();
  mState_ = ConnectState::eClose;
  if (onEnd) onEnd();
}

void MatchConnection::Send(MatchMessageType type, int arg) {
  if (!webSocket_ || !webSocket_->IsOpen()) return;
  Player player = me ? me() : Player();
  std::string id = engine::ToText(player.id);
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
  if (name.size() > kLongestName) {
    size_t end = kLongestName;
    while (end > 0 && (uint8_t(name[end]) & 0xc0) == 0x80) --end;  // not within a letter
    name.resize(end);
  }
  return message;
}

// The first who gives a name stays the opponent.
void MatchConnection::Received(const std::string& text) {
  auto message = ReadMatchMessage(text);
  if (!message) return;
  if (!message->userid.empty()) {
    if (otheruserid_.empty()) otheruserid_ = message->userid;
    if (otheruserid_ != message->userid) return;
  }
  if (onMessage) onMessage(*message);
}

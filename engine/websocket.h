// A WebSocket over TLS. Certificate and host name are always checked.
//
//   WebSocket socket;
//   socket.onText = {this, &Match::OnText};
//   socket.Connect("wss://match.example.org:4443/matching");
//
// Everything it tells arrives with the posted work of a later frame, never inside Connect.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/callback.h"
#include "engine/service.h"

namespace engine {

struct WebSocketError {
  std::string text;
  int status = 0;           // of the server's answer when it refused the connection over HTTP, else 0
  std::string reason = {};  // the words beside that status
};

class WebSocket {
 public:
  WebSocket() = default;
  ~WebSocket() { Close(); }
  WebSocket(const WebSocket&) = delete;
  WebSocket& operator=(const WebSocket&) = delete;

  Callback<void()> onOpen;
  Callback<void(const std::string&)> onText, onBinary;  // whole messages, up to 16 MiB
  Callback<void(const std::string& reason)> onClosed;   // by the other side
  Callback<void(const WebSocketError&)> onError;

  void Connect(const std::string& address);
  bool IsOpen() const;
  // Since the other side was last heard. It is pinged every second; whoever has not answered for eight is hung up on.
  double SecondsOfSilence() const;
  void Send(std::string text);  // nothing happens while it is not open
  void Close();                 // what was sent still goes out, then a goodbye; nothing is told any more

 private:
  std::shared_ptr<class WebSocketLink> link_;
};

// The thread that serves all WebSockets. It begins with the first of them.
class WebSockets : public Service<WebSockets> {
 public:
  // `authority`: PEM of who signs the servers' certificates, in place of the system's authorities.
  explicit WebSockets(std::string authority = {});
  ~WebSockets();

 private:
  friend class WebSocket;
  void Do(std::function<void()> task);  // on that thread, in order

  std::shared_ptr<class WebSocketThread> thread_;
  std::unique_ptr<class Worker> worker_;
};

}  // namespace engine

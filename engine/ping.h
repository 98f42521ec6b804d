// How long a server takes to answer. Needs no special rights: where echo requests are not allowed, it knocks at a door.
//
//   Ping ping("203.0.113.9");
//   ... frames later: if (ping.Done()) Show(ping.Milliseconds());
//
// It never gives up by itself; letting go of it ends it.
#pragma once

#include <string>
#include <vector>

namespace engine {

class Ping {
 public:
  explicit Ping(const std::string& ipv4);
  ~Ping();
  Ping(const Ping&) = delete;
  Ping& operator=(const Ping&) = delete;

  bool Done();
  int Milliseconds() const { return milliseconds_; }  // -1 before the answer

 private:
  void Answered(double milliseconds);

  std::vector<int> sockets_;
  bool echo_ = false;
  double sent_ = 0;
  int milliseconds_ = -1;
};

}  // namespace engine

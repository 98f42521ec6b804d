/*
 * Measures a round trip without blocking. The constructor sends one echo request through an ICMP
 * datagram socket or, where that socket is not to be had, starts TCP connections to ports 443 and
 * 80. Done then polls whatever sockets_ holds, with no wait, until the first answer puts a time
 * into milliseconds_, after which it polls no more. The destructor closes the sockets.
 */
#include "engine/ping.h"

#include <arpa/inet.h>
#include <netinet/ip_icmp.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>
#include <ctime>

namespace engine {
namespace {

double Milliseconds(const timespec& time) { return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6; }
double Now() {
  timespec now{};
  clock_gettime(CLOCK_REALTIME, &now);  // the clock of the stamps on what arrives
  return Milliseconds(now);
}

// When the packet arrived, which may be long before anybody asks; 0 when it is no answer.
double ReadEcho(int socket) {
  icmphdr answer{};
  iovec part{&answer, sizeof(answer)};
  alignas(cmsghdr) char control[256];
  msghdr message{};
  message.msg_iov = &part;
  message.msg_iovlen = 1;
  message.msg_control = control;
  message.msg_controllen = sizeof(control);
  if (recvmsg(socket, &message, 0) < ssize_t(sizeof(answer)) || answer.type != ICMP_ECHOREPLY) return 0;
  for (cmsghdr* one = CMSG_FIRSTHDR(&message); one; one = CMSG_NXTHDR(&message, one)) {
    if (one->cmsg_level != SOL_SOCKET || one->cmsg_type != SCM_TIMESTAMPNS) continue;
    timespec stamp;
    std::memcpy(&stamp, CMSG_DATA(one), sizeof(stamp));
    return Milliseconds(stamp);
  }
  return Now();
}

}  // namespace

Ping::Ping(const std::string& ipv4) {
  sockaddr_in address{};
  address.sin_family = AF_INET;
  // With an address that does not parse there are no sockets, and Done stays false.
  if (inet_pton(AF_INET, ipv4.c_str(), &address.sin_addr) != 1) return;
  auto* to = reinterpret_cast<sockaddr*>(&address);

  int echo = socket(AF_INET, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, IPPROTO_ICMP);
  if (echo >= 0) {
    echo_ = true;
    sockets_ = {echo};
    int on = 1;
    setsockopt(echo, SOL_SOCKET, SO_TIMESTAMPNS, &on, sizeof(on));
    icmphdr request{};
    // The kernel fills in the checksum and the id, so the rest may stay zero.
    request.type = ICMP_ECHO;
    sent_ = Now();
    sendto(echo, &request, sizeof(request), 0, to, sizeof(address));
    return;
  }
  sent_ = Now();
  for (uint16_t door : {443, 80}) {
    int knock = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    if (knock < 0) continue;
    address.sin_port = htons(door);
    (void)connect(knock, to, sizeof(address));  // its outcome is asked for in Done
    sockets_.push_back(knock);
  }
}

Ping::~Ping() {
  for (int one : sockets_) close(one);
}

bool Ping::Done() {
  for (size_t i = 0; i < sockets_.size() && milliseconds_ < 0; ++i) {
    // A connecting socket turns writable when the connection stands or has failed.
    pollfd ready{sockets_[i], short(echo_ ? POLLIN : POLLOUT), 0};
    if (poll(&ready, 1, 0) <= 0) continue;
    if (echo_) {
      if (double arrived = ReadEcho(sockets_[i])) Answered(arrived - sent_);
      continue;
    }
    int error = 0;
    socklen_t length = sizeof(error);
    getsockopt(sockets_[i], SOL_SOCKET, SO_ERROR, &error, &length);
    if (error == ECONNREFUSED) Answered(Now() - sent_);  // a closed door is an answer too
    if (error) continue;
    tcp_info info{};
    length = sizeof(info);
    // The kernel's own measure, in microseconds, does not depend on how late Done is called: 23400
    // gives 23.4. Now() - sent_ also holds the wait until this call.
    bool known = !getsockopt(sockets_[i], IPPROTO_TCP, TCP_INFO, &info, &length) && info.tcpi_rtt;
    Answered(known ? info.tcpi_rtt / 1e3 : Now() - sent_);
  }
  return milliseconds_ >= 0;
}

// Rounds to the nearest, 23.5 to 24. A clock that was set back could give a negative time, which
// would read as no answer, so 0 is the least.
void Ping::Answered(double milliseconds) { milliseconds_ = std::max(0, int(milliseconds + 0.5)); }

}  // namespace engine

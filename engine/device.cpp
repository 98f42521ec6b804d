/*
 * Answers questions about the machine: a lasting id, the system language as a number and the kind
 * of network. It also hands checked addresses to the browser. Id settles the id at the first call
 * and serves it from memory after that, while SetPaused and TellQuitting track the state of the
 * app and announce changes through onPaused and onQuitting.
 */
#include "engine/device.h"

#include <ifaddrs.h>
#include <net/if.h>
#include <netinet/in.h>

#include <algorithm>
#include <cstdlib>

#include "engine/files.h"
#include "engine/log.h"
#include "engine/random.h"

namespace engine {

Device::Device() { running_ = true; }
Device::~Device() { running_ = false; }

const std::string& Device::Id() {
  if (!id_.empty()) return id_;
  // Not among the settings: they travel to other devices with the player's archive.
  std::string path = Files::Get().Path("device_id");
  auto isId = [](const std::string& text) {
    return text.size() == 32 && text.find_first_not_of("0123456789abcdef") == text.npos;
  };
  std::string spare = path + ".backup";
  Reading found = ReadKept(path, 1000, Spare::ForMissing, [&](std::string& text) {
    if (!isId(text)) return kNonsense;
    id_ = text;
    return size_t(0);
  });
  bool known = !id_.empty();
  if (!known) id_ = RandomId();
  // The new id serves for this run but is not written, so the stored one is not overwritten.
  if (found.unread) {  // it counts again as soon as it can be read
    Report(LogKind::Error, "the device id cannot be read: " + path + ": " + found.unread.message());
    return id_;
  }
  // Stored things are enciphered with the id: without it they could not be read at the next start.
  for (const std::string& place : {path, spare}) {
    // A known id just fills in a copy that is missing; a new one replaces both files.
    if (known && FileExists(place)) continue;
    if (auto error = ReplaceFile(place, id_)) {
      Report(LogKind::Error, "the device id cannot be stored: " + place + ": " + error.message());
    }
  }
  return id_;
}

bool Device::OpenAddress(const std::string& address) {
  constexpr std::string_view kScheme = "https://";
  bool good = address.size() > kScheme.size() && address.starts_with(kScheme) && address[kScheme.size()] != '/' &&
              std::none_of(address.begin(), address.end(), [](unsigned char c) { return c <= ' ' || c == 127; });
  if (!good) {
    Report(LogKind::Warning, "only https addresses are opened");
    return false;
  }
  return browser && browser(address);
}

void Device::SetPaused(bool paused) {
  Life life = paused ? Life::Paused : Life::Active;
  if (life == life_) return;
  // A device that starts out paused is first announced as active, so listeners hear false before
  // their first true.
  if (life_ == Life::New && paused) SetPaused(false);
  life_ = life;
  onPaused(paused);
}

void Device::TellQuitting() {
  // A second call does nothing. The flags change before the callback, so listeners already see the
  // new state.
  if (!running_) return;
  quitAsked_ = true;
  running_ = false;
  onQuitting();
}

int Device::SystemLanguage() {
  for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
    const char* locale = std::getenv(name);
    // A variable that is set but empty is passed over like a missing one.
    if (locale && *locale) return LanguageNumber(locale);
  }
  return LanguageNumber("C");
}

// The number is the place of the code in the list: "de_AT.UTF-8" is cut to "de", found at position
// 45, and 45 / 3 gives 15. Chinese is told apart by region, so "zh_TW" gives 41. The comparison
// minds case.
int Device::LanguageNumber(std::string_view locale) {
  // By number, two letters each; where a language has several codes they follow below.
  static constexpr std::string_view kCodes =
      "af ar eu be bg ca zh cs da nl en et fo fi fr de el he hu is id it ja ko lv lt no pl pt ro ru sr sk sl es sv th "
      "tr uk vi ";
  static constexpr std::pair<std::string_view, std::string_view> kOthers[] = {
      {"nb", "no"}, {"nn", "no"}, {"iw", "he"}, {"in", "id"}, {"hr", "sr"}, {"bs", "sr"}, {"sh", "sr"}};
  constexpr int kEnglish = 10, kSimplified = 40, kTraditional = 41, kUnknown = 42;

  std::string_view region = locale.substr(0, locale.find_first_of(".@"));
  std::string_view code = region.substr(0, region.find_first_of("_-"));
  if (code == "C" || code == "POSIX") return kEnglish;
  if (code == "zh") {
    for (std::string_view place : {"TW", "HK", "MO", "Hant"}) {
      if (region.find(place) != region.npos) return kTraditional;
    }
    return kSimplified;
  }
  for (auto& [other, usual] : kOthers) {
    if (code == other) code = usual;
  }
  // Without the check of the size, a lone "e" would be found inside "be ".
  size_t at = code.size() == 2 ? kCodes.find(std::string(code) + " ") : kCodes.npos;
  return at == kCodes.npos ? kUnknown : int(at / 3);
}

// A local interface outranks a carrier's, whatever their order in the list. Carriers are
// recognised by the start of the interface name.
Reachability Device::NetworkInterfaces() {
  ifaddrs* all = nullptr;
  if (getifaddrs(&all) != 0) return Reachability::None;
  Reachability best = Reachability::None;
  for (ifaddrs* one = all; one; one = one->ifa_next) {
    constexpr unsigned kUp = IFF_UP | IFF_RUNNING;
    // An entry may come without an address, so that is tested before the family is read.
    if (!one->ifa_addr || (one->ifa_flags & kUp) != kUp || one->ifa_flags & IFF_LOOPBACK) continue;
    if (one->ifa_addr->sa_family == AF_INET6) {
      auto& address = reinterpret_cast<sockaddr_in6*>(one->ifa_addr)->sin6_addr;
      if (IN6_IS_ADDR_LINKLOCAL(&address)) continue;  // every cable has one of these
    } else if (one->ifa_addr->sa_family != AF_INET) {
      continue;
    }
    std::string_view name = one->ifa_name;
    bool carrier = name.starts_with("ww") || name.starts_with("ppp") || name.starts_with("rmnet");
    if (!carrier) best = Reachability::Local;
    if (carrier && best == Reachability::None) best = Reachability::Carrier;
  }
  freeifaddrs(all);
  return best;
}

}  // namespace engine

// The plug-in that gets advertisements from several networks. Units are the ids that its makers give out.
#pragma once

#include <functional>
#include <mutex>
#include <set>
#include <string>
#include <vector>

#include "ads/ad_film.h"
#include "engine/service.h"

enum class AdKind { Rewarded, Interstitial };  // for a prize, between two screens
enum class AdEvent {
  Loaded,
  FailedToLoad,
  Shown,
  FailedToPlay,
  Closed,
  Clicked,
  LeavingApplication,
  Expired,
  RewardReceived
};

struct AdNews {
  std::string unit;
  std::string message{};  // of a failure
  std::string reward{};   // its name
  float amount = 0;
};

class Mediation : public engine::Service<Mediation> {
 public:
  struct Setup {
    std::string unit;
    std::vector<std::string> networks;
    bool legitimateInterest = false;
    int logLevel = 0;
  };
  virtual ~Mediation() = default;

  virtual void Initialise(const Setup& setup, std::function<void(const std::string&)> done) = 0;
  virtual void LoadRewardedPlugins(const std::vector<std::string>& units) = 0;
  virtual void Request(AdKind kind, const std::string& unit) = 0;
  virtual void Show(AdKind kind, const std::string& unit) = 0;
  virtual bool IsRewardedReady(const std::string& unit) const = 0;  // of the others only their events tell

  // Listeners hear the events of every unit of the kind, on whatever thread they happen, and stay.
  using Listener = std::function<void(AdEvent event, const AdNews& news)>;
  void Listen(AdKind kind, Listener listener);

 protected:
  void Tell(AdKind kind, AdEvent event, const AdNews& news);

 private:
  std::mutex mutex_;
  std::vector<Listener> listeners_[2];
};

// Has the game's own film for every unit. Its events come a frame later, on the main thread.
class LocalMediation : public Mediation {
 public:
  explicit LocalMediation(ShowFilm show = ShowAdFilm) : show_(std::move(show)) {}

  void Initialise(const Setup& setup, std::function<void(const std::string&)> done) override;
  void LoadRewardedPlugins(const std::vector<std::string>&) override {}
  void Request(AdKind kind, const std::string& unit) override;
  void Show(AdKind kind, const std::string& unit) override;
  bool IsRewardedReady(const std::string& unit) const override { return ready_.contains(unit); }

 private:
  void TellLater(AdKind kind, AdEvent event, AdNews news);
  ShowFilm show_;
  std::set<std::string> ready_;  // rewarded ones
  std::shared_ptr<bool> alive_ = std::make_shared<bool>(true);
};

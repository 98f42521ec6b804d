/*
 * Keeps an advertisement loaded for the units of a started adapter and tells registered callbacks
 * how loading and showing went. Plug-in events reach Source::Heard on any thread; it sets atomic
 * flags at once and queues the rest. FrameStep takes one queued action, which lands in Arrived,
 * where AdsAdapter::Tell informs the callbacks before the status changes. Check follows in the
 * same frame and repeats requests that failed, went unanswered or grew stale. An adapter gets its
 * sources at the first getter call after Init, so callbacks may register earlier.
 */
#include "ads/ads_request_helper.h"

#include <algorithm>
#include <atomic>

#include "ads/mediation.h"
#include "core/lists.h"
#include "engine/clock.h"
#include "engine/log.h"
#include "engine/numbers.h"
#include "engine/random.h"
#include "engine/settings.h"

using namespace engine;
using Helper = AdsRequestHelper;

namespace {

// Seconds of real time: a paused game asks on.
constexpr double kRetry = 10, kNoAnswer = 600, kMayBeStale = 300, kShowsTooLong = 300;

constexpr const char* kNetwork = "mediation";  // as screens hear it
constexpr const char* kExpired = "mediation ADS Expired";
constexpr const char* kUnitSetting = "mediation_rewarded_unit";  // the default is the game's own film

double Now() { return Clock::Get().RealTime(); }

}  // namespace

// --- the queue ---

void Helper::MsgQueue::Run(std::function<void()> action) {
  std::lock_guard lock(mutex_);
  actions_.push_back(std::move(action));
}

void Helper::MsgQueue::Update() {
  std::unique_lock lock(mutex_);
  if (actions_.empty()) return;
  auto action = std::move(actions_.front());
  actions_.pop_front();
  // Unlocked before the action runs, because on a Close Arrived calls Request, which posts to this
  // same queue and would lock the mutex a second time.
  lock.unlock();
  action();
}

// --- a source ---

struct Helper::Source : std::enable_shared_from_this<Source> {
  enum class Status { REQUESTING, FAILED, LOADED, SHOWING };

  AdKind kind;
  std::string unit;
  AdsAdapter* adapter;
  std::shared_ptr<MsgQueue> queue;

  // Written on the plug-in's thread.
  std::atomic<bool> playing = false, busy = false, loaded = false;

  Status status = Status::REQUESTING;
  double lastRequestTime = 0;
  double lastLoadedTime = 0;  // or when the last show began

  Source(AdKind kind, std::string unit, AdsAdapter* adapter, std::shared_ptr<MsgQueue> queue)
      : kind(kind), unit(std::move(unit)), adapter(adapter), queue(std::move(queue)) {}

  void Start() {
    // Listening comes before the first request, so that no answer is missed. The listener stays in
    // Mediation and therefore holds a weak pointer; weak_from_this needs an owner, so this cannot
    // be done in the constructor.
    Mediation::Get().Listen(kind, [me = weak_from_this()](AdEvent event, const AdNews& news) {
      if (auto source = me.lock()) source->Heard(event, news);
    });
    Request();
  }

  void Request() {
    Mediation::Get().Request(kind, unit);
    Post(News::Request, kNetwork);
    lastRequestTime = Now();
    status = Status::REQUESTING;
  }

  bool isLoaded() const { return kind == AdKind::Rewarded ? Mediation::Get().IsRewardedReady(unit) : loaded.load(); }

  void Show() {
    status = Status::SHOWING;
    lastLoadedTime = Now();
    // Set before the call, since the plug-in may report the end from its own thread before Show
    // returns; set afterwards, busy would stay true.
    busy = true;
    Mediation::Get().Show(kind, unit);
  }

  // On the plug-in's thread, for whatever unit it is.
  void Heard(AdEvent event, const AdNews& news) {
    using enum AdEvent;
    if (event == Shown) playing = true;
    if (event == FailedToPlay || event == Closed) playing = busy = false;
    if (event == Loaded || event == FailedToLoad || event == FailedToPlay || event == Closed || event == Expired) {
      loaded = event == Loaded;
    }
    switch (event) {
      case Loaded:
        return Post(News::Load, kNetwork);
      case FailedToLoad:
        return Post(News::Fail, news.message);
      case Shown:
        return Post(News::Open, kNetwork);
      case FailedToPlay:
        // The Close makes Arrived request the next advertisement, and the Fail behind it sets
        // FAILED. A Load that follows makes it LOADED; without one, Check asks again ten seconds
        // after that request.
        Post(News::Close, kNetwork);
        return Post(News::Fail, news.message);
      case Closed:
        return Post(News::Close, kNetwork);
      case Clicked:
      case LeavingApplication:
        return Post(News::Click, kNetwork);
      case Expired:
        return Post(News::Fail, kExpired);
      case RewardReceived:
        return Post(News::Reward, kNetwork);
    }
  }

  void Post(News news, std::string text) {
    queue->Run([me = weak_from_this(), news, text = std::move(text)] {
      if (auto source = me.lock()) source->Arrived(news, text);
    });
  }

  void Arrived(News news, const std::string& text) {
    adapter->Tell(news, *this, text);
    if (news == News::Load) {
      lastLoadedTime = Now();
      status = Status::LOADED;
    } else if (news == News::Fail) {
      status = Status::FAILED;
    } else if (news == News::Close) {
      Request();
    }
  }

  void Check() {
    auto again = [this](const char* error) {
      Post(News::Fail, error);
      Request();
    };
    double now = Now();
    switch (status) {
      case Status::REQUESTING:
        if (now >= lastRequestTime + kNoAnswer) again("ADS Requesting Timeout");
        break;
      case Status::FAILED:
        // The wait counts from the request, not from the failure: one that failed after 4 seconds
        // is repeated 6 seconds later, one that failed after 12 in the same frame.
        if (now >= lastRequestTime + kRetry) Request();
        break;
      case Status::LOADED:
        if (now >= lastLoadedTime + kMayBeStale && !isLoaded()) again("ADS Expired");
        break;
      case Status::SHOWING:
        if (now >= lastLoadedTime + kShowsTooLong) again("ADS Showing too long");
        break;
    }
  }
};

// --- the adapter ---

Helper::AdsCallback::~AdsCallback() {
  // Instance() would create the helper here just to take off a callback that it cannot hold.
  if (!instance_) return;
  for (AdsAdapter& adapter : instance_->adapters_) adapter.Forget(*this);
}

void Helper::AdsAdapter::RemoveCallback(AdsCallback& callback) { core::EraseFirst(callbacks_, &callback); }

void Helper::AdsAdapter::Forget(AdsCallback& callback) {
  std::erase(callbacks_, &callback);
  // An optional that holds null differs from an empty one: Tell finds no such callback and the
  // rest of the show is heard by nobody, while an empty one would open it to all.
  if (exclusive_ == &callback) exclusive_ = nullptr;  // what it began is still nobody else's
}

void Helper::AdsAdapter::Start(AdKind kind, const std::map<char, std::string>& units, std::shared_ptr<MsgQueue> queue) {
  for (auto& [letter, unit] : units) {
    sources_[letter] = std::make_shared<Source>(kind, unit, this, queue);
    drivers_.push_back({sources_[letter].get(), 0});
  }
  if (!config_.empty()) UpdateConfig(std::exchange(config_, {}));
  for (auto& [letter, source] : sources_) source->Start();
}

void Helper::AdsAdapter::UpdateConfig(std::string_view config) {
  if (!Started()) {
    config_ = config;
    return;
  }
  drivers_.clear();
  random_ = false;
  // For "A20,B5" the first round cuts off "A20" and leaves "B5"; the second finds no comma, sets
  // end to npos and so is the last. An empty text gives one empty piece, which matches no source
  // and leaves nothing to show.
  for (size_t end = 0; end != config.npos; config.remove_prefix(end == config.npos ? 0 : end + 1)) {
    end = config.find(',');
    std::string_view piece = config.substr(0, end);
    auto source = piece.empty() ? sources_.end() : sources_.find(piece[0]);
    if (source == sources_.end()) continue;
    int weight = piece.size() > 1 ? ParseNumber(piece.substr(1), 0) : 0;
    // "A" is kept with weight 0, but "A0" is dropped. Once one piece has a weight, Left passes
    // over those without: of "A20,B" only A can be shown.
    if (piece.size() > 1 && weight < 1) continue;
    drivers_.push_back({source->second.get(), weight});
    random_ |= weight > 0;
  }
}

bool Helper::AdsAdapter::Left(const Choice& choice) const {
  return (!random_ || choice.weight > 0) && choice.source->isLoaded();
}
bool Helper::AdsAdapter::isLoaded() const {
  return std::ranges::any_of(drivers_, [this](auto& choice) { return Left(choice); });
}
bool Helper::AdsAdapter::isBusy() const {
  return std::ranges::any_of(drivers_, [](auto& choice) { return choice.source->busy.load(); });
}
bool Helper::AdsAdapter::isPlaying() const {
  return std::ranges::any_of(drivers_, [](auto& choice) { return choice.source->playing.load(); });
}

bool Helper::AdsAdapter::Show(AdsCallback* enabledCallback) {
  if (!Started()) return false;
  exclusive_ = enabledCallback ? std::optional(enabledCallback) : std::nullopt;
  std::vector<Choice> ready;
  std::ranges::copy_if(drivers_, std::back_inserter(ready), [this](auto& choice) { return Left(choice); });
  if (ready.empty()) return false;
  size_t chosen = 0;
  if (random_) {
    static Generator chance = Generator::FromClock();  // the rules of the game have nothing to do with it
    double total = 0;
    for (const Choice& choice : ready) total += choice.weight;
    // Weights count among the ready ones alone. With 20 and 5 a draw of 0.9 gives 22.5 - 20 = 2.5,
    // still above zero, so the second is taken; a draw of 0.5 gives -7.5 and the first stays. The
    // bound on chosen keeps a rounding remainder inside the list.
    double left = chance.Float(0, 1) * total - ready[0].weight;
    while (left > 0 && chosen + 1 < ready.size()) left -= ready[++chosen].weight;
  }
  ready[chosen].source->Show();
  return true;
}

void Helper::AdsAdapter::Tell(News news, const Source& from, const std::string& text) {
  bool aboutLoading = news == News::Request || news == News::Load || news == News::Fail;
  // News about loading matters only for units in use, but news of a show passes even when a new
  // configuration has dropped its source meanwhile.
  if (aboutLoading && std::ranges::find(drivers_, &from, &Choice::source) == drivers_.end()) return;
  // A copy, because a callback may register or remove others while it runs. The loop looks each
  // pointer up again before using it, as its object may be gone by then.
  auto all = callbacks_;
  if (!aboutLoading && exclusive_) all = {*exclusive_};
  for (AdsCallback* callback : all) {
    if (std::ranges::find(callbacks_, callback) == callbacks_.end()) continue;  // not any more
    Guarded("an advertisement's listener", [&] {
      switch (news) {
        case News::Request:
          return callback->onRequest(*this, text);
        case News::Load:
          return callback->onLoad(*this, text);
        case News::Fail:
          return callback->onFail(*this, text);
        case News::Open:
          return callback->onOpen(*this, text);
        case News::Close:
          return callback->onClose(*this, text);
        case News::Click:
          return callback->onClick(*this, text);
        case News::Reward:
          return callback->onReward(*this, text);
      }
    });
  }
}

void Helper::AdsAdapter::Check() {
  for (auto& [letter, source] : sources_) source->Check();
}

// --- the helper ---

AdsRequestHelper& Helper::Instance() {
  if (!instance_) instance_ = &Object::Make("AdsHelperObject").Add<AdsRequestHelper>();
  return *instance_;
}

void Helper::Init() { Init({"", Settings::Get().GetText(kUnitSetting, "film")}); }

void Helper::Init(const AdsConfiguration& config, std::function<void(const std::string&)> onComplete) {
  if (isInitialized() || config.mediationRewarded.empty() || !Mediation::Exists()) return;
  constexpr int kDebugLog = 0;
  Mediation::Get().Initialise(
      {config.mediationRewarded, {"AdMob", "AppLovin", "Facebook", "ironSource", "Engine"}, false, kDebugLog},
      std::move(onComplete));
  Mediation::Get().LoadRewardedPlugins({config.mediationRewarded});
  // Set last, because Adapter takes it as leave to start the sources, and they call the plug-in at
  // once. Nothing here waits for onComplete.
  Instance().config_ = config;
}

bool Helper::isInitialized() { return instance_ && instance_->config_; }

Helper::AdsAdapter& Helper::Adapter(AdKind kind, const std::string& unit) {
  AdsAdapter& adapter = adapters_[int(kind)];
  if (config_ && !adapter.Started()) adapter.Start(kind, {{'M', unit}}, queue_);
  return adapter;
}
Helper::AdsAdapter& Helper::getRewardedAdapter() {
  AdsRequestHelper& helper = Instance();
  return helper.Adapter(AdKind::Rewarded, helper.config_ ? helper.config_->mediationRewarded : "");
}
Helper::AdsAdapter& Helper::getInterstitialAdapter() {
  AdsRequestHelper& helper = Instance();
  return helper.Adapter(AdKind::Interstitial, helper.config_ ? helper.config_->mediationInterstitial : "");
}

void Helper::FrameStep() {
  // The queue goes first, so that Check judges by the status that this frame's news has set.
  queue_->Update();
  for (AdsAdapter& adapter : adapters_) adapter.Check();
}

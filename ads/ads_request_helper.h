// Videos by way of the mediation plug-in: one is always asked for ahead, and a screen hears how its own went.
//
//   class Wheel : public Window, public AdsRequestHelper::AdsCallback { … };
//   AdsRequestHelper::getRewardedAdapter().AddCallback(*this);
//   if (!AdsRequestHelper::getRewardedAdapter().Show(this)) …              // there is none
//
// The plug-in's events come from any thread. They reach the screens one a frame, in their order.
#pragma once

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/object.h"

enum class AdKind;

class AdsRequestHelper : public engine::Component {
 public:
  class AdsAdapter;

  // Hears of advertisements while it is registered. Its end takes it off.
  class AdsCallback {
   public:
    AdsCallback() = default;
    AdsCallback(const AdsCallback&) = delete;
    AdsCallback& operator=(const AdsCallback&) = delete;
    virtual ~AdsCallback();
    virtual void onRequest(AdsAdapter&, const std::string& /*networkName*/) {}
    virtual void onLoad(AdsAdapter&, const std::string& /*networkName*/) {}
    virtual void onFail(AdsAdapter&, const std::string& /*msg*/) {}
    virtual void onOpen(AdsAdapter&, const std::string& /*networkName*/) {}
    virtual void onClose(AdsAdapter&, const std::string& /*networkName*/) {}
    virtual void onClick(AdsAdapter&, const std::string& /*networkName*/) {}
    virtual void onReward(AdsAdapter&, const std::string& /*networkName*/) {}
  };
  enum class News { Request, Load, Fail, Open, Close, Click, Reward };

  // Work from any thread; one piece a frame.
  class MsgQueue {
   public:
    void Run(std::function<void()> action);
    void Update();

   private:
    std::mutex mutex_;
    std::deque<std::function<void()>> actions_;
  };

  struct Source;  // a unit of the plug-in, and the loop that keeps an advertisement of it loaded

  // What screens hold. Before the plug-in has been started it shows nothing, but remembers what it is told.
  class AdsAdapter {
   public:
    void AddCallback(AdsCallback& callback) { callbacks_.push_back(&callback); }  // twice: it hears everything twice
    void RemoveCallback(AdsCallback& callback);                                   // once

    bool isLoaded() const;   // something can be shown now
    bool isBusy() const;     // from a Show to the end of what it showed
    bool isPlaying() const;  // something is on the screen
    // False when there is nothing to show. From its opening to its end an advertisement is everybody's business, or
    // only that of the one given; who must be registered then.
    bool Show(AdsCallback* enabledCallback = nullptr);

    // Which of its units are shown: "A,B" the first that has something, "A20,B5" by chance with these weights.
    void UpdateConfig(std::string_view config);

    // Begins to load. Units have letters; all of them are shown, in their order, until a configuration says otherwise.
    void Start(AdKind kind, const std::map<char, std::string>& units, std::shared_ptr<MsgQueue> queue);
    bool Started() const { return !sources_.empty(); }
    void Check();  // once a frame

   private:
    friend class AdsCallback;
    friend struct Source;
    struct Choice {
      Source* source;
      int weight;  // 0: it is not left to chance
    };
    bool Left(const Choice& choice) const;  // may be shown
    void Tell(News news, const Source& from, const std::string& text);
    void Forget(AdsCallback& callback);

    std::vector<AdsCallback*> callbacks_;
    std::optional<AdsCallback*> exclusive_;  // none of them, once it has ended
    std::map<char, std::shared_ptr<Source>> sources_;
    std::vector<Choice> drivers_;
    bool random_ = false;
    std::string config_;  // kept until there are sources
  };

  // Units as the plug-in's makers give them out.
  struct AdsConfiguration {
    std::string mediationInterstitial, mediationRewarded;
  };
  static void Init();  // with the unit that the settings name
  static void Init(const AdsConfiguration& config, std::function<void(const std::string&)> onComplete = {});
  static bool isInitialized();
  static AdsAdapter& getRewardedAdapter();
  static AdsAdapter& getInterstitialAdapter();

  void FrameStep() override;

 private:
  static AdsRequestHelper& Instance();
  AdsAdapter& Adapter(AdKind kind, const std::string& unit);

  static inline engine::Ref<AdsRequestHelper> instance_;
  std::optional<AdsConfiguration> config_;  // once the plug-in has been started
  std::shared_ptr<MsgQueue> queue_ = std::make_shared<MsgQueue>();
  AdsAdapter adapters_[2];
};

// How services and windows talk without knowing each other.
//
//   Facade::Instance().SendNotification(NotifyConst::BATTLE_GET_GOLD, 12.f);
//       every window that lists it hears it at once, in the order of opening
//   struct PopWindowProxy {                                                        what a window is opened with
//     static constexpr const char* NAME = "PopWindowProxy";
//     struct Transfer { std::string title, content; engine::Callback<void()> callback; };
//   };
//   Facade::Instance().RegisterProxy<PopWindowProxy>({title, content, callback});   before it opens
//   const PopWindowProxy::Transfer* mTransfer = Arguments<PopWindowProxy>();        in its controller's OnOpen
//
// A proxy stays until the next of its name: a window that is opened without one shows what it was last opened with.
#pragma once

#include <any>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/callback.h"
#include "engine/service.h"

namespace Pivotra::Patterns {

class Facade;

struct Notification {
  std::string_view Name;
  std::any Body;
  std::string Type;

  bool operator==(std::string_view name) const { return Name == name; }
  // The body as what its name promises, or none.
  template <class T>
  const T* Get() const {
    return std::any_cast<T>(&Body);
  }
  std::string ToString() const;
};

// Whoever is registered with a core knows it.
class Notifier : public engine::Live {
 public:
  std::string MultitonKey;  // empty until then
  Facade& GetFacade() const;
  void SendNotification(std::string_view name, std::any body = {}, std::string type = {}) const;
};

// Hears what it lists, and answers questions that are put to it by name.
class Mediator : public Notifier {
 public:
  explicit Mediator(std::string name = "Mediator") : MediatorName(std::move(name)) {}
  const std::string MediatorName;

  virtual std::vector<std::string_view> ListNotificationInterests() const { return {}; }
  virtual void HandleNotification(const Notification&) {}
  virtual void OnRegister() {}
  virtual void OnRemove() {}
  virtual std::any GetEvent(std::string_view /*eventName*/) { return {}; }  // nothing: it has no answer
};

// A named record.
class Proxy : public Notifier {
 public:
  explicit Proxy(std::string name = "Proxy", std::any data = {}) : ProxyName(std::move(name)), Data(std::move(data)) {}
  const std::string ProxyName;
  std::any Data;
  engine::Callback<void()> Event_Para0;  // the window calls it when it closes
  engine::Callback<void(const std::any&)> Event_Para1;

  virtual void OnRegister() {}
  virtual void OnRemove() {}
};

// Runs when a notification of the name that it is registered for is sent.
class SimpleCommand : public Notifier {
 public:
  virtual void Execute(const Notification&) {}
};
using CommandType = std::function<engine::Own<SimpleCommand>()>;  // makes a fresh one for each notification

// Runs each of its commands once, in their order.
class MacroCommand : public SimpleCommand {
 public:
  explicit MacroCommand(std::vector<CommandType> commands = {}) : commands_(std::move(commands)) {}
  void AddSubCommand(CommandType command) { commands_.push_back(std::move(command)); }
  void Execute(const Notification& notification) override;

 private:
  std::vector<CommandType> commands_;
};

class DelegateCommand : public SimpleCommand {
 public:
  explicit DelegateCommand(std::function<void(const Notification&)> call) : call_(std::move(call)) {}
  void Execute(const Notification& notification) override { call_(notification); }

 private:
  std::function<void(const Notification&)> call_;
};

// One core of the framework, with all who are registered there. The game has one.
class Facade {
 public:
  static constexpr const char* DEFAULT_KEY = "Pivotra";
  static Facade& Instance() { return GetInstance(); }
  static Facade& GetInstance(std::string_view key = DEFAULT_KEY);  // made when it is first asked for
  static bool HasCore(std::string_view key);
  static void RemoveCore(std::string_view key);  // nobody in it is told
  static std::vector<std::string> ListCore();
  static void BroadcastNotification(const Notification& notification);  // to all cores

  explicit Facade(std::string key) : key_(std::move(key)) {}

  void SendNotification(std::string_view name, std::any body = {}, std::string type = {}) {
    NotifyObservers({name, std::move(body), std::move(type)});
  }
  void NotifyObservers(const Notification& notification);

  // The first one of a name stays; another is dropped.
  void RegisterMediator(engine::Own<Mediator> mediator);
  Mediator* RetrieveMediator(std::string_view name) const;
  bool HasMediator(std::string_view name) const { return RetrieveMediator(name); }
  bool RemoveMediator(std::string_view name);  // false: there was none

  // The last one of a name counts.
  void RegisterProxy(engine::Own<Proxy> proxy);
  template <class P>
  void RegisterProxy(typename P::Transfer data, engine::Callback<void()> onClose = {}) {
    auto proxy = engine::MakeOwn<Proxy>(P::NAME, std::move(data));
    proxy->Event_Para0 = std::move(onClose);
    RegisterProxy(std::move(proxy));
  }
  Proxy* RetrieveProxy(std::string_view name) const;
  bool HasProxy(std::string_view name) const { return RetrieveProxy(name); }
  engine::Own<Proxy> RemoveProxy(std::string_view name);

  void RegisterCommand(std::string_view name, CommandType type);
  void RegisterCommand(std::string_view name, engine::Own<SimpleCommand> command);
  bool RemoveCommand(std::string_view name);
  bool HasCommand(std::string_view name) const { return commands_.find(name) != commands_.end(); }

 private:
  struct Command {
    CommandType make;
    engine::Own<SimpleCommand> one;
  };
  // Who hears a name: a mediator, or none for the name's command.
  using Observers = std::vector<engine::Keep<Mediator>>;
  void Observe(std::string_view name, Mediator* mediator) { observers_[std::string(name)].push_back(mediator); }
  void Forget(std::string_view name, const Mediator* mediator);
  void Execute(const Notification& notification);
  Command& CommandOf(std::string_view name);

  std::string key_;
  std::map<std::string, Observers, std::less<>> observers_;
  std::map<std::string, engine::Own<Mediator>, std::less<>> mediators_;
  std::map<std::string, engine::Own<Proxy>, std::less<>> proxies_;
  std::map<std::string, Command, std::less<>> commands_;
};

}  // namespace Pivotra::Patterns

using Pivotra::Patterns::Facade;
using Pivotra::Patterns::Notification;

namespace Pivotra {
// Where the cores live; a part of the window manager.
struct Cores : engine::Service<Cores> {
  std::map<std::string, Facade, std::less<>> all;
};
}  // namespace Pivotra

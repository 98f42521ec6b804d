/*
 * Delivers named notifications to mediators and commands within separate cores, one Facade for
 * each key. Registering hands the core's key to a mediator, proxy or command, and through that key
 * its SendNotification finds the way back to the Facade. observers_ lists for each name who hears
 * it; a null entry stands for the command of that name. NotifyObservers walks such a list and
 * calls either HandleNotification or Execute.
 */
#include "ui/facade.h"

#include <algorithm>
#include <stdexcept>

#include "core/notify_const.h"
#include "core/text.h"

using engine::Keep;
using engine::Own;

namespace Pivotra::Patterns {
namespace {

// What a body says of itself in a log.
std::string TextOf(const std::any& body) {
  // any_cast matches the exact type only: a body holding a const char* or a double falls through
  // to the type's name at the end.
  if (!body.has_value()) return "null";
  if (auto* text = std::any_cast<std::string>(&body)) return *text;
  if (auto* number = std::any_cast<int>(&body)) return Vyx::Util::Utils::GetString(*number);
  if (auto* number = std::any_cast<int64_t>(&body)) return Vyx::Util::Utils::GetString(*number);
  if (auto* number = std::any_cast<float>(&body)) return Vyx::Util::Utils::GetString(*number);
  if (auto* flag = std::any_cast<bool>(&body)) return *flag ? "True" : "False";
  return body.type().name();
}

template <class Map>
auto* FindIn(const Map& map, std::string_view name) {
  auto found = map.find(name);
  return found == map.end() ? nullptr : found->second.get();
}

}  // namespace

std::string Notification::ToString() const {
  return "Notification Name: " + std::string(Name) + "\nBody:" + TextOf(Body) +
         "\nType:" + (Type.empty() ? "null" : Type);
}

Facade& Notifier::GetFacade() const {
  // The key is set at registration, so sending from a constructor ends here.
  if (MultitonKey.empty()) throw std::logic_error("Multiton key for this Notifier not yet initialized!");
  return Facade::GetInstance(MultitonKey);
}
void Notifier::SendNotification(std::string_view name, std::any body, std::string type) const {
  GetFacade().SendNotification(name, std::move(body), std::move(type));
}

void MacroCommand::Execute(const Notification& notification) {
  // The list is emptied before the first part runs; a second Execute on the same object does
  // nothing unless parts are added again.
  for (CommandType& make : std::exchange(commands_, {})) {
    Own<SimpleCommand> command = make();
    if (!command) throw std::logic_error("a part of a macro command makes no command");
    command->MultitonKey = MultitonKey;
    command->Execute(notification);
  }
}

// --- cores ---

Facade& Facade::GetInstance(std::string_view key) {
  auto& all = Cores::Get().all;
  auto found = all.find(key);
  // An unknown key makes a new core, so asking is enough to create one; HasCore looks without
  // doing so.
  return found != all.end() ? found->second : all.emplace(key, std::string(key)).first->second;
}
bool Facade::HasCore(std::string_view key) { return Cores::Get().all.count(std::string(key)) != 0; }
void Facade::RemoveCore(std::string_view key) { Cores::Get().all.erase(std::string(key)); }
std::vector<std::string> Facade::ListCore() {
  std::vector<std::string> keys;
  for (auto& [key, core] : Cores::Get().all) keys.push_back(key);
  return keys;
}
void Facade::BroadcastNotification(const Notification& notification) {
  // Walks a copy of the keys, since a handler may add or remove cores.
  for (const std::string& key : ListCore()) GetInstance(key).NotifyObservers(notification);
}

// --- observers ---

// A copy is walked: who is registered meanwhile does not hear it, who is removed meanwhile still does.
void Facade::NotifyObservers(const Notification& notification) {
  auto found = observers_.find(notification.Name);
  if (found == observers_.end()) return;
  for (const Keep<Mediator>& observer : Observers(found->second)) {
    observer ? observer->HandleNotification(notification) : Execute(notification);
  }
}
void Facade::Forget(std::string_view name, const Mediator* mediator) {
  auto found = observers_.find(name);
  if (found == observers_.end()) return;
  Observers& all = found->second;
  auto place = std::find_if(all.begin(), all.end(), [&](auto& one) { return one.get() == mediator; });
  if (place != all.end()) all.erase(place);
  // Only lists with somebody in them stay in the map.
  if (all.empty()) observers_.erase(found);
}

// --- mediators: they may remove each other and themselves in any of these calls ---

void Facade::RegisterMediator(Own<Mediator> mediator) {
  // A second mediator of the same name is dropped without OnRegister, and the first one stays.
  if (!mediator || HasMediator(mediator->MediatorName)) return;
  // Holds the mediator through the calls below, in which it may remove itself.
  Keep<Mediator> made = mediator.get();
  made->MultitonKey = key_;
  mediators_.emplace(made->MediatorName, std::move(mediator));
  for (std::string_view name : made->ListNotificationInterests()) Observe(name, made.get());
  Observe(NotifyConst::PUB_NOTIFICATION, made.get());
  made->OnRegister();
}
Mediator* Facade::RetrieveMediator(std::string_view name) const { return FindIn(mediators_, name); }
bool Facade::RemoveMediator(std::string_view name) {
  auto found = mediators_.find(name);
  if (found == mediators_.end()) return false;
  Own<Mediator> removed = std::move(found->second);
  for (std::string_view interest : removed->ListNotificationInterests()) Forget(interest, removed.get());
  Forget(NotifyConst::PUB_NOTIFICATION, removed.get());
  mediators_.erase(found);
  // Comes last: by now the name is free again and the mediator hears nothing more, while removed
  // still keeps it alive.
  removed->OnRemove();
  return true;
}

// --- proxies ---

void Facade::RegisterProxy(Own<Proxy> proxy) {
  proxy->MultitonKey = key_;
  Keep<Proxy> made = proxy.get();
  // Unlike a mediator, a proxy replaces an earlier one of the same name, whose OnRemove is not
  // called.
  proxies_[made->ProxyName] = std::move(proxy);
  made->OnRegister();
}
Proxy* Facade::RetrieveProxy(std::string_view name) const { return FindIn(proxies_, name); }
Own<Proxy> Facade::RemoveProxy(std::string_view name) {
  auto found = proxies_.find(name);
  if (found == proxies_.end()) return {};
  Own<Proxy> removed = std::move(found->second);
  proxies_.erase(found);
  removed->OnRemove();
  return removed;
}

// --- commands ---

Facade::Command& Facade::CommandOf(std::string_view name) {
  // The null observer is added only once for a name. Registering again swaps the command, which
  // keeps its place among the observers and still runs once.
  if (!HasCommand(name)) Observe(name, nullptr);
  // Clears both make and one, so that the caller's choice is the only one set.
  return commands_[std::string(name)] = {};
}
void Facade::RegisterCommand(std::string_view name, CommandType type) { CommandOf(name).make = std::move(type); }
void Facade::RegisterCommand(std::string_view name, Own<SimpleCommand> command) {
  command->MultitonKey = key_;
  CommandOf(name).one = std::move(command);
}
bool Facade::RemoveCommand(std::string_view name) {
  if (!HasCommand(name)) return false;
  Forget(name, nullptr);
  commands_.erase(commands_.find(name));
  return true;
}
void Facade::Execute(const Notification& notification) {
  auto found = commands_.find(notification.Name);
  if (found == commands_.end()) return;
  // A factory makes a new command for each notification; a command registered as an object is used
  // again each time.
  Own<SimpleCommand> fresh = found->second.make ? found->second.make() : nullptr;
  // Holds the command while it runs, as it may remove its own registration.
  Keep<SimpleCommand> command = fresh ? fresh.get() : found->second.one.get();
  if (!command) return;
  command->MultitonKey = key_;
  command->Execute(notification);
}

}  // namespace Pivotra::Patterns

/*
 * Answers the calls of the ad service inside the game, with a film in place of a real
 * advertisement. MakeService builds the table of methods that LocalAds registers under kClass. The
 * game names its event object first; LoadAd and ShowAd then send their events to it.
 */
#include "ads/local_ads.h"

#include "engine/json.h"
#include "engine/log.h"
#include "engine/resources.h"

using namespace engine;

namespace {

// What every event says: the unit as the game described it.
std::string EventOf(const Json& unit) {
  return WriteJson(Json::Object{{"revert", unit["revert"]}, {"code", 0}, {"msg", ""}});
}

Json Parse(BridgeArguments arguments, size_t place) {
  std::string fault;
  // Unreadable text is logged and becomes a null value, so the calls that use it carry on.
  auto json = ParseJson(ArgumentAt<std::string>(arguments, place), &fault);
  if (!json) Log(LogKind::Warning, "the ad service was told something unreadable: " + fault);
  return json.value_or(Json());
}

std::string DefaultConfig() {
  auto file = Resources::Get().Load<TextAsset>("ads/config");
  return file ? file->text : "";
}

BridgeObject::Methods MakeService(ShowFilm show) {
  // Shared by the methods below, so that a name set later is seen by all of them.
  auto events = std::make_shared<std::string>();  // the object that hears them
  return {
      {"setEventObjName",
       [events](BridgeArguments arguments) {
         *events = ArgumentAt<std::string>(arguments, 0);
         return BridgeValue();
       }},
      {"hasAdType", [](BridgeArguments) { return true; }},
      {"getDefaultAdConfig", [](BridgeArguments) { return DefaultConfig(); }},
      // No server has a newer one.
      {"getAdConfig",
       [](BridgeArguments arguments) {
         Bridge::Send(ArgumentAt<std::string>(arguments, 0), ArgumentAt<std::string>(arguments, 1), "");
         return BridgeValue();
       }},
      {"LoadAd",
       [events](BridgeArguments arguments) {
         Json units = Parse(arguments, 1);
         for (const Json& unit : units.Items()) Bridge::Send(*events, "onLoadSuccess", EventOf(unit));
         return BridgeValue();
       }},
      {"ShowAd",
       [events, show](BridgeArguments arguments) {
         std::string event = EventOf(Parse(arguments, 1));
         Bridge::Send(*events, "onStartShow", event);
         // Takes the name by copy: a show that ends after setEventObjName was called again still
         // reports to the object it began with.
         show([to = *events, event](bool seen) {
           Bridge::Send(to, seen ? "onPlaySuccess" : "onPlayFail", event);
           Bridge::Send(to, "onClose", event);
         });
         return BridgeValue();
       }},
  };
}

}  // namespace

LocalAds::LocalAds(ShowFilm show) : service_(kClass, MakeService(std::move(show))) {}

// The device and the life of the app: what the game asks about the machine it runs on, and when it is paused or ended.
// The game takes every machine for an Android phone. Main thread only, but for AppRunning.
#pragma once

#include <atomic>
#include <functional>
#include <string>
#include <string_view>

#include "engine/callback.h"
#include "engine/service.h"

namespace engine {

// How the device could reach the internet. Whether anybody answers there is another question.
enum class Reachability { None, Carrier, Local };

class Device : public Service<Device> {
 public:
  // Answers that a window or a test may replace.
  bool inEditor = false;
  float notchHeight = 0, bottomInset = 0;  // kept free at the top and the bottom of the screen, in interface units
  int language = SystemLanguage();
  std::function<Reachability()> reachability = NetworkInterfaces;

  // 32 hex digits, drawn at the first start in this files folder and kept there.
  const std::string& Id();
  bool Online() const { return reachability() != Reachability::None; }

  // Opens an https address in the browser or the store; false for others and where there is no browser.
  bool OpenAddress(const std::string& address);
  std::function<bool(const std::string& address)> browser;

  // --- the life of the app ---
  CallbackList<void(bool paused)> onPaused;  // begins with one "resumed" at the start
  CallbackList<void()> onQuitting;

  void Quit() { quitAsked_ = true; }  // the app ends after this frame
  bool QuitAsked() const { return quitAsked_; }
  // False from the quitting event on, and without a device. From any thread.
  static bool AppRunning() { return running_; }

  // For the window and the engine.
  void SetPaused(bool paused);  // tells everybody when it has changed
  bool Paused() const { return life_ == Life::Paused; }
  void TellQuitting();  // once

  // A number from 0 to 42, alphabetical from Afrikaans on; 42 is an unknown one.
  static int SystemLanguage();
  static int LanguageNumber(std::string_view locale);  // "pt_BR.UTF-8"
  static Reachability NetworkInterfaces();

  Device();
  ~Device();

 private:
  static inline std::atomic<bool> running_ = false;
  std::string id_;
  bool quitAsked_ = false;
  enum class Life { New, Active, Paused } life_ = Life::New;
};

}  // namespace engine

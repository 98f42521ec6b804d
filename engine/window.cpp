/*
 * Opens an SDL window with an OpenGL ES 3 context, visible or hidden, paces the frames and passes
 * on what people do. ReadEvents() drains SDL's events: touches, the mouse as touch 0, keys and
 * text go to Input, quitting and pausing to Device. Positions are turned from shares of the window
 * into Screen units with y up. Flip() shows the picture and sleeps until the next frame is due;
 * while the game is paused ReadEvents() itself does the waiting.
 */
#include "engine/window.h"

#include <SDL.h>

#include <chrono>
#include <stdexcept>
#include <thread>

#include "engine/device.h"
#include "engine/input.h"
#include "engine/screen.h"

namespace engine {

struct Window::Parts {
  SDL_Window* window = nullptr;
  SDL_GLContext context = nullptr;
  std::vector<SDL_FingerID> fingers;          // by touch id; none: free
  std::chrono::steady_clock::time_point due;  // of the next frame
  std::chrono::nanoseconds pace{1'000'000'000 / 60};

  void Open(const char* title, int width, int height, uint32_t flags);
  void Finger(const SDL_TouchFingerEvent& event);
  static Vec2 InScreen(float x, float y);  // from shares of the window, y down
  // Context before window before the video subsystem, as each needs the one after it. This runs
  // too when a constructor of Window throws, because parts_ is complete by then; hence the checks
  // for null.
  ~Parts() {
    if (context) SDL_GL_DeleteContext(context);
    if (window) SDL_DestroyWindow(window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
  }
};

void Window::Parts::Open(const char* title, int width, int height, uint32_t flags) {
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  window =
      SDL_CreateWindow(title, SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height, flags | SDL_WINDOW_OPENGL);
  if (window) context = SDL_GL_CreateContext(window);
  if (!context) throw std::runtime_error(std::string("no OpenGL ES 3: ") + SDL_GetError());
}

Window::Window() : parts_(std::make_unique<Parts>()) {
  // In force for this one start only: it is reset before the error is looked at, so it is lifted
  // also when this throws.
  SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
  int failed = SDL_InitSubSystem(SDL_INIT_VIDEO);
  SDL_ResetHint(SDL_HINT_VIDEODRIVER);
  if (failed) throw std::runtime_error(SDL_GetError());
  // Loading the driver takes longer than most pictures: once loaded it stays.
  static const bool keeps = SDL_InitSubSystem(SDL_INIT_VIDEO) == 0 && SDL_GL_LoadLibrary(nullptr) == 0;
  (void)keeps;
  parts_->Open("", 16, 16, SDL_WINDOW_HIDDEN);
}

Window::Window(const std::string& title, int width, int height) : parts_(std::make_unique<Parts>()) {
  // Otherwise SDL would also report a finger as a mouse and the mouse as a finger, and Input would
  // get the same press twice.
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
  if (SDL_InitSubSystem(SDL_INIT_VIDEO)) throw std::runtime_error(SDL_GetError());
  // Where there is no display SDL draws into memory without being asked to: a game that nobody sees.
  const std::string_view driver = SDL_GetCurrentVideoDriver();
  // The hint includes SDL's environment variable, so whoever asks for the offscreen driver by name
  // still gets it.
  const char* asked = SDL_GetHint(SDL_HINT_VIDEODRIVER);
  if (driver == "offscreen" && !(asked && *asked)) throw std::runtime_error("there is no display");
  SDL_Rect room;
  // Only ever shrinks, by one factor for both sides so that the shape stays. 1920 x 1080 with 1920
  // x 1040 usable: 0.96 across, 977.6 / 1080 = 0.905 up, so it opens at 1737 x 977.
  float fits = 1;
  if (!SDL_GetDisplayUsableBounds(0, &room)) {
    // A title bar and a border need a little room too.
    fits = std::min({1.f, float(room.w) * 0.96f / float(width), float(room.h) * 0.94f / float(height)});
  }
  parts_->Open(title.c_str(), int(float(width) * fits), int(float(height) * fits), SDL_WINDOW_ALLOW_HIGHDPI);
  SDL_DisableScreenSaver();
  float dpi = 0;
  if (!SDL_GetDisplayDPI(SDL_GetWindowDisplayIndex(parts_->window), &dpi, nullptr, nullptr) && dpi > 0) {
    Screen::Get().SetDpi(dpi);
  }
  Device::Get().browser = [](const std::string& address) { return SDL_OpenURL(address.c_str()) == 0; };
  SDL_DisplayMode mode;
  bool follows = SDL_GL_SetSwapInterval(1) == 0;
  // 16.67 ms become 13.67, so the sleep in Flip() ends before the display's next beat and the swap
  // does the rest of the waiting. A 144 Hz display keeps the full pace, and the sleep holds it to
  // 60.
  if (follows && !SDL_GetWindowDisplayMode(parts_->window, &mode) && mode.refresh_rate >= 58 &&
      mode.refresh_rate <= 61) {
    parts_->pace -= std::chrono::milliseconds(3);  // the display itself keeps the time; never wait past its beat
  }
}

Window::~Window() = default;

int Window::Width() const {
  int width = 0;
  SDL_GL_GetDrawableSize(parts_->window, &width, nullptr);
  return width;
}
int Window::Height() const {
  int height = 0;
  SDL_GL_GetDrawableSize(parts_->window, nullptr, &height);
  return height;
}

void Window::Flip(bool drawn) {
  if (drawn) SDL_GL_SwapWindow(parts_->window);
  auto now = std::chrono::steady_clock::now();
  // With a pace of 16.67 ms, a frame due at 100 and now at 105, the next is due at 116.67. With
  // now at 200 it becomes 183.33, already past: no sleep, and the one after is due at 200, so the
  // lost frames do not follow in a rush.
  parts_->due = std::max(parts_->due + parts_->pace, now - parts_->pace);  // a late frame is not made up for
  std::this_thread::sleep_until(parts_->due);
}

double FrameDelta(double measured) {
  constexpr double kFrame = 1.0 / 60;
  // 13.3 to 20 ms count as 1/60 s; 25 ms stay as they are, 500 ms become 100 and a negative time
  // becomes 0.
  return std::fabs(measured - kFrame) <= kFrame / 5 ? kFrame : std::clamp(measured, 0.0, 0.1);
}

Vec2 Window::Parts::InScreen(float x, float y) {
  const Screen& screen = Screen::Get();
  return {x * float(screen.Width()), (1 - y) * float(screen.Height())};
}

void Window::Parts::Finger(const SDL_TouchFingerEvent& event) {
  constexpr SDL_FingerID kFree = -1;
  // SDL's finger ids can be any number; the place in the list is the small id that Input gets.
  // Fingers 7 and 9 become 0 and 1. When 7 lifts, its place is marked free and not removed, so 9
  // stays 1 and the next finger gets 0.
  auto known = std::find(fingers.begin(), fingers.end(), event.fingerId);
  if (event.type == SDL_FINGERDOWN && known == fingers.end()) {
    known = std::find(fingers.begin(), fingers.end(), kFree);
    if (known == fingers.end()) known = fingers.insert(known, kFree);
    *known = event.fingerId;
  }
  if (known == fingers.end()) return;
  int id = int(known - fingers.begin());
  Vec2 at = InScreen(event.x, event.y);
  Input& input = Input::Get();
  if (event.type == SDL_FINGERDOWN) input.TouchDown(id, at);
  if (event.type == SDL_FINGERMOTION) input.TouchMove(id, at);
  if (event.type == SDL_FINGERUP) {
    input.TouchUp(id, at);
    *known = kFree;
  }
}

void Window::ReadEvents() {
  Input& input = Input::Get();
  int width = 1, height = 1;
  // Mouse events count in these window coordinates, not in the pixels of Width() and Height(),
  // which differ on dense displays.
  SDL_GetWindowSize(parts_->window, &width, &height);
  auto mouse = [&](int x, int y) { return Parts::InScreen(float(x) / float(width), float(y) / float(height)); };
  static constexpr std::pair<SDL_Keycode, Key> kKeys[] = {
      {SDLK_ESCAPE, Key::Back},          {SDLK_AC_BACK, Key::Back}, {SDLK_RETURN, Key::Return},
      {SDLK_KP_ENTER, Key::KeypadEnter}, {SDLK_a, Key::A},          {SDLK_g, Key::G},
      {SDLK_BACKSPACE, Key::Backspace},  {SDLK_LEFT, Key::Left},    {SDLK_RIGHT, Key::Right},
      {SDLK_DELETE, Key::Delete}};
  SDL_Event event;
  // While nobody sees the game it stands still here, until it is seen again or shall end. A signal to end is only
  // noticed by who looks for it.
  constexpr int kLook = 250;  // ms
  auto next = [&] {
    // Asked again after each wait and each event, as SetPaused(false) comes from an event handled
    // in the loop below.
    while (Device::Get().Paused() && !Device::Get().QuitAsked()) {
      if (SDL_WaitEventTimeout(&event, kLook)) return true;
    }
    return SDL_PollEvent(&event) != 0;
  };
  while (next()) {
    switch (event.type) {
      case SDL_QUIT:
        Device::Get().Quit();
        break;
      case SDL_FINGERDOWN:
      case SDL_FINGERMOTION:
      case SDL_FINGERUP:
        parts_->Finger(event.tfinger);
        break;
      case SDL_MOUSEBUTTONDOWN:
        if (event.button.button == SDL_BUTTON_LEFT) input.TouchDown(0, mouse(event.button.x, event.button.y));
        break;
      case SDL_MOUSEBUTTONUP:
        if (event.button.button == SDL_BUTTON_LEFT) input.TouchUp(0, mouse(event.button.x, event.button.y));
        break;
      case SDL_MOUSEMOTION:
        input.TouchMove(0, mouse(event.motion.x, event.motion.y));
        break;
      case SDL_KEYDOWN:
        // A held key counts once, except that Backspace goes on deleting.
        if (event.key.repeat && event.key.keysym.sym != SDLK_BACKSPACE) break;
        for (auto [code, key] : kKeys) {
          if (code == event.key.keysym.sym) input.KeyDown(key);
        }
        break;
      case SDL_TEXTINPUT:
        input.Type(event.text.text);
        break;
      case SDL_APP_WILLENTERBACKGROUND:
        Device::Get().SetPaused(true);
        break;
      case SDL_APP_DIDENTERFOREGROUND:
        Device::Get().SetPaused(false);
        break;
      case SDL_WINDOWEVENT:
        if (event.window.event == SDL_WINDOWEVENT_MINIMIZED) Device::Get().SetPaused(true);
        // A large window comes back as a large one.
        if (event.window.event == SDL_WINDOWEVENT_RESTORED || event.window.event == SDL_WINDOWEVENT_MAXIMIZED) {
          Device::Get().SetPaused(false);
        }
        break;
      default:
        break;
    }
  }
}

}  // namespace engine

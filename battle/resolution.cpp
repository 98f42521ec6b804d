/*
 * Turns the stored quality into a width in pixels, never wider than the screen. UpdateResolution
 * reads the choice through QualityID, which stores a default at the first reading, and
 * SetResolution alone writes the width to the graphics, only when it changes.
 */
#include "battle/resolution.h"

#include "core/debugger.h"
#include "core/platform_helper.h"
#include "core/player_prefs.h"
#include "engine/graphics/graphics.h"
#include "engine/screen.h"

namespace GameLogic {
namespace {

constexpr const char* QualityString = "SettingQuality";

}  // namespace

int QualityID() {
  if (!PlayerPrefsEncrypt::HasKey(QualityString)) SetQualityID(PlatformHelper::GetFlagShip() ? 3 : 1);
  return PlayerPrefsEncrypt::GetInt(QualityString, 1);
}
void SetQualityID(int id) { PlayerPrefsEncrypt::SetInt(QualityString, id); }

bool SetResolution(int width) {
  // On a screen 720 wide, 1080 draws 720 and returns false; 480 draws 480 and returns true.
  int screen = engine::Screen::Get().Width(), drawn = width < screen ? width : screen;
  int& now = engine::Graphics::Get().mostWidth;
  if (drawn != now) {
    now = drawn;
    Debugger::LogFormat("SetResolution w {0} h {1}", drawn, engine::Screen::Get().Height() * drawn / screen);
  }
  return screen >= width;
}
void UpdateResolution() {
  int quality = QualityID();  // old settings may hold any number
  SetResolution(quality == 3 ? 1080 : quality == 2 ? 720 : 480);
}
void ResetMaxResolution() { SetResolution(1080); }

}  // namespace GameLogic

// What somebody sees who holds the phone: buttons, what hangs on them, and which of them a finger would meet.
#pragma once

#include <string>
#include <vector>

#include "ui/button_ctrl.h"

namespace Eyes {

std::vector<ButtonCtrl*> Buttons();  // all on the screen, covered ones too
std::string Windows();               // the numbers of all that wait for an answer, each after a space

// The advertisement that runs: it is watched to its end, or left by its cross. False when there is none.
bool EndFilm(bool seen);

// A button that can be pressed now, as it looks.
struct Button {
  ButtonCtrl* button;
  const engine::Object* place;  // the window or page that it lies in, or none
  std::string name;             // that place and the way to it from there: the same one next time
  std::string text;             // all that is written on it
  bool lit = true;              // not grey
  bool closes = false;          // as its cross or its name says
  int badge = 0;                // 1: a green one; 2: a red one, or a hand that taps there
  enum Currency { Free, Gold, Diamonds, Keys } currency = Free;
  int price = 0;
};
std::vector<Button> Look();

std::string PlaceName(const engine::Object& place);

}  // namespace Eyes

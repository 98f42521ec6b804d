// Reads what windows and pages say, and finds what cannot be read: words that are broken or leave the screen or their
// button, and texts that lie on each other. Each place is read once in each language, when it has stood still.
//
//   Reader reader;
//   reader.onBad = [](const std::string& what, const engine::Object& where) { … };
//   play.onFrame = [&] { reader.Frame(); };
#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>

#include "engine/object.h"

class Reader {
 public:
  std::function<void(const std::string& what, const engine::Object& where)> onBad;
  bool strict = false;  // also what a list cuts a little, and letters that are too small for many eyes
  std::function<void(const std::string& place)> onNew;  // somewhere it has never been
  std::set<std::string> read;                           // places, with the language

  void Frame();
  void ReadAll();  // what is open now
  void Read(const engine::Object& place);

 private:
  int frame_ = 0;
  std::map<uint64_t, int> stood_;  // looks, by the place's object
};

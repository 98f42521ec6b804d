// What programs that show things have in common: settings by environment, and one picture made of many.
//
//   int every = int(Setting("EVERY", 4));                          EVERY=2 strips …
//   Picture sheet = Sheet(4 * 360, 640);
//   Paste(Smaller(play.TakePicture(), 360), sheet, 360, 0);
//   return Save(arguments[2], sheet);
#pragma once

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <string>
#include <string_view>
#include <vector>

#include "engine/files.h"
#include "engine/numbers.h"
#include "engine/parts.h"
#include "engine/picture.h"

inline float Setting(const char* name, float usual = 0) {
  const char* text = std::getenv(name);
  return text ? engine::ParseNumber(text, usual) : usual;
}
// LANGUAGES=DE,RU
inline std::vector<std::string> SettingList(const char* name, const char* usual = "") {
  const char* text = std::getenv(name);
  std::vector<std::string> parts;
  for (std::string_view rest = text ? text : usual; !rest.empty();) parts.emplace_back(engine::TakePart(rest, ','));
  return parts;
}

inline engine::Picture Sheet(int width, int height) {  // black
  return {width, height, std::vector<uint32_t>(size_t(width) * size_t(height), 0xff000000)};
}

inline void Paste(const engine::Picture& one, engine::Picture& sheet, int left, int top) {
  for (int y = 0; y < one.height; ++y) {
    std::copy_n(&one.pixels[size_t(y) * size_t(one.width)], one.width, &sheet.At(left, top + y));
  }
}

// A part of it; black where that lies beside it.
inline engine::Picture Cut(const engine::Picture& from, int left, int top, int width, int height) {
  engine::Picture part = Sheet(width, height);
  for (int y = std::max(0, -top); y < std::min(height, from.height - top); ++y) {
    for (int x = std::max(0, -left); x < std::min(width, from.width - left); ++x) {
      part.At(x, y) = from.At(left + x, top + y);
    }
  }
  return part;
}

// So many pixels wide, each of them the mean of those that it stands for.
inline engine::Picture Smaller(const engine::Picture& from, int width) {
  engine::Picture small = Sheet(width, from.height * width / from.width);
  for (int y = 0; y < small.height; ++y) {
    for (int x = 0; x < width; ++x) {
      uint32_t sum[4] = {}, all = 0;
      for (int v = y * from.height / small.height; v < (y + 1) * from.height / small.height; ++v) {
        for (int u = x * from.width / width; u < (x + 1) * from.width / width; ++u, ++all) {
          for (uint32_t part = 0; part < 4; ++part) sum[part] += from.At(u, v) >> (8 * part) & 255;
        }
      }
      small.At(x, y) = sum[0] / all | sum[1] / all << 8 | sum[2] / all << 16 | sum[3] / all << 24;
    }
  }
  return small;
}

// What the program answers: 1, and a word about it, when it cannot be written.
inline int Save(const std::string& path, const engine::Picture& picture) {
  std::error_code fault = engine::WriteFile(path, engine::ToPng(picture));
  return fault ? std::fprintf(stderr, "%s: %s\n", path.c_str(), fault.message().c_str()), 1 : 0;
}

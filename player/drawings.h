// Which drawings the rooms of a run are: luck draws one of several, and whether it is mirrored. This takes the n-th of
// each room instead, so that six runs go through all of them.
//
//   Drawings drawn(4, run);              // of chapter 4, before its run begins
//   Drawings drawn(4, run, "c4r13_2");   // all its rooms but those of bosses are this one
//   drawn.Name("c4r13_2")        // "c4r13_1 mirrored", when that one was put in its place
#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/resources.h"
#include "tables/chapters.h"
#include "tables/registry.h"

class Drawings {
 public:
  static constexpr int kMost = 6;  // of a room: three, each of them mirrored

  Drawings() = default;
  Drawings(int chapter, int run, const std::string& only = {}) {
    const auto& rooms = Tables().Stage_Level_chapter1();
    for (int room = 1; room <= rooms.GetStageLevel_MaxLevel(chapter); ++room) {
      std::vector<Drawing> all;
      auto maps = rooms.GetStageLevel_RoomIds(chapter, room, 1);
      bool boss = room % 5 == 0;
      if (!only.empty() && !boss) Read(PathOf(chapter, only), only, all);
      for (auto& map : only.empty() || boss ? maps : std::vector<std::string>()) Read(PathOf(chapter, map), map, all);
      if (!all.empty()) {
        for (auto& map : maps) now_[map] = all[size_t(run) % all.size()];
      }
    }
    for (auto& [map, drawing] : now_) {
      engine::Resources::Get().AddFile({PathOf(chapter, map), "tmx", drawing.text, "drawings", 1});
    }
  }
  std::string Name(const std::string& map) const {
    auto found = now_.find(map);
    return found == now_.end() ? map : found->second.name;
  }

 private:
  struct Drawing {
    std::string name, text;
  };
  static std::string PathOf(int chapter, const std::string& map) {
    return "Game/Map/Tiled/eLevel/Main" + std::to_string(chapter) + "/" + map;
  }
  // The game draws one of a map's layers, unless they are waves: these belong together.
  static void Read(const std::string& path, const std::string& map, std::vector<Drawing>& all) {
    auto file = engine::Resources::Get().Load<engine::TextAsset>(path);
    if (!file) return;
    const std::string& text = file->text;
    size_t first = text.find(" <layer"), end = text.find("</map>");
    if (text.find("\"wave\"") != text.npos) return all.push_back({map, text});
    for (size_t at = first; at < end;) {
      size_t next = std::min(text.find(" <layer", at + 1), end);
      all.push_back(
          {at == first ? map : map + " mirrored", text.substr(0, first) + text.substr(at, next - at) + "</map>\n"});
      at = next;
    }
  }
  std::map<std::string, Drawing> now_;  // by the map that luck draws
};

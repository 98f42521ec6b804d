// What packers have made before, in any work tree and build of this user. Drawing, mixing and filming take half a
// minute; this takes none.
//
// An entry is named by all that went into it: sources, the packer's code, the programs that it runs. Where the folder
// cannot be read or written, everything is made anew.
#pragma once

#include <atomic>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace pack {

// FNV-1a: enough to notice a change.
uint64_t Hash(std::string_view bytes, uint64_t hash = 0xcbf29ce484222325u);

class Cache {
 public:
  static std::string UsualFolder();  // ~/.cache/tolvane

  struct Entry {
    std::string lines, bytes;  // of the index, and the packed file
  };

  // None: nothing is found, nothing is kept.
  explicit Cache(std::string folder, uint64_t most = 500'000'000);
  std::optional<Entry> Find(const std::string& job, const std::string& stamp) const;
  void Keep(const std::string& job, const std::string& stamp, const Entry& entry);
  void Tidy() const;  // when it has grown too large, those go that nobody has asked for the longest

 private:
  std::string PathOf(std::string job, const std::string& stamp) const;
  std::string folder_;
  uint64_t most_, makers_ = 0;
  std::atomic<int> kept_ = 0;
};

}  // namespace pack

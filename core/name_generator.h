// Names that count up: "Equipkey1", "Equipkey2". From any thread.
#pragma once

#include <cstdint>
#include <map>
#include <mutex>
#include <string>

namespace U2 {

class NameGeneratorManager {
 public:
  static constexpr const char* EquipKey = "Equipkey";

  void RegisterNameGenerator(const std::string& prefix) {
    std::lock_guard lock(mutex_);
    next_.emplace(prefix, 1);
  }
  void UnregisterNameGenerator(const std::string& prefix) {
    std::lock_guard lock(mutex_);
    next_.erase(prefix);
  }
  // The next name; the prefix itself when it is not registered.
  std::string Generator(const std::string& prefix) {
    std::lock_guard lock(mutex_);
    auto found = next_.find(prefix);
    return found == next_.end() ? prefix : prefix + std::to_string(found->second++);
  }

 private:
  std::mutex mutex_;
  std::map<std::string, uint64_t> next_;
};

}  // namespace U2

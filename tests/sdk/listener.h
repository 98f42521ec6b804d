// A side on the phone that answers nothing and writes down all it is asked: "sendLog 2".
#pragma once

#include <string>
#include <vector>

#include "engine/bridge.h"

class Listener {
 public:
  std::vector<std::string> asked;
  std::string last;  // text that was passed

  engine::BridgeObject::Methods Listen(const auto& methods) {
    engine::BridgeObject::Methods all;
    for (std::string method : methods) {
      all[method] = [this, method](engine::BridgeArguments arguments) {
        std::string line = method;
        for (auto& argument : arguments) {
          if (auto* text = std::get_if<std::string>(&argument)) line += " " + (last = *text);
          if (auto* number = std::get_if<int>(&argument)) line += " " + std::to_string(*number);
        }
        asked.push_back(line);
        return engine::BridgeValue();
      };
    }
    return all;
  }
  engine::BridgeObject::Methods Listen(std::initializer_list<const char*> methods) {
    return Listen<std::initializer_list<const char*>>(methods);
  }
};
